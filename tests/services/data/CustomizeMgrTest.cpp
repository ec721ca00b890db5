/*
 * Steps through the choices offered for a new character and checks which value and name come back.
 * The fixture loads a sample installation, then swaps three of its tables for a few known rows.
 * The lists for heads and faces belong to one class at a time: MakeLists or ChangeClass sets them,
 * and the later ChangeHead and ChangeFace calls answer from them.
 */
#include "data/CustomizeMgr.h"

#include "data/TableMgr.h"
#include "tests/support/TempInstallation.h"

#include <gmock/gmock.h>

namespace
{

using testing::FieldsAre;

struct CustomizeMgr : testing::Test
{
    CustomizeMgr()
    {
        tables.heads.Clear();
        tables.faces.Clear();
        tables.items.Clear();
        tables.heads.Add(1) = {1, 53, 101};
        tables.heads.Add(2) = {2, 54, 201};
        tables.heads.Add(3) = {3, 53, 102};
        tables.heads.Add(4) = {4, 53, 103};
        tables.faces.Add(1) = {1, 54, 301};
        tables.items.Add(101).name = "Topknot";
        tables.items.Add(103).name = "Braid";
    }

    TempInstallation installation{TempInstallation::Contents::Sample};
    CTableMgr tables;
    CCustomizeMgr customize;
};

TEST_F(CustomizeMgr, HeadsGoRoundWithinTheClassAndItsPromotions)
{
    for (int classCode : {53, 73})
    {
        customize.MakeLists(classCode);
        EXPECT_THAT(customize.ChangeHead(101, 0), FieldsAre(101, "Topknot"));
        // Item 102 was given no row, so the head is offered under a fallback name.
        EXPECT_THAT(customize.ChangeHead(101, 1), FieldsAre(102, "Plain"));
        EXPECT_THAT(customize.ChangeHead(101, -1), FieldsAre(103, "Braid"));
        EXPECT_EQ(customize.ChangeHead(103, 1).value, 101);
        // 201 belongs to class 54 and is not in this list, so the first entry takes its place.
        EXPECT_EQ(customize.ChangeHead(201, 0).value, 101) << "another class's head";
        EXPECT_EQ(customize.ChangeFace(5, 1).value, 5) << "nothing on offer";
    }
}

TEST_F(CustomizeMgr, ClassesGoRoundTheCreatableOnesAndBringTheirLists)
{
    tables.players.Clear();
    tables.players.Add(53) = {.id = 53, .name = "First", .creatable = 1};
    tables.players.Add(63) = {.id = 63, .name = "Promoted"};
    tables.players.Add(54) = {.id = 54, .name = "Second", .creatable = 1};

    // Row 63 is not creatable and is passed over, so one step on from 54 wraps to 53.
    EXPECT_THAT(customize.ChangeClass(54, 1), FieldsAre(53, "First"));
    EXPECT_THAT(customize.ChangeClass(64, 0), FieldsAre(54, "Second")) << "its class before the promotion";
    EXPECT_THAT(customize.ChangeClass(53, 1), FieldsAre(54, "Second"));
    EXPECT_EQ(customize.ChangeHead(101, 0).value, 201);
    EXPECT_EQ(customize.ChangeFace(0, 0).value, 301);
}

TEST_F(CustomizeMgr, TheScaleStopsAtItsEnds)
{
    EXPECT_THAT(CCustomizeMgr::ChangeScale(0, 1), FieldsAre(1, "3 of 4"));
    EXPECT_THAT(CCustomizeMgr::ChangeScale(2, 1), FieldsAre(2, "4 of 4"));
    // 1 - 4 is -3, held at the lower end -2; the label counts from that end, so -2 reads "0 of 4".
    EXPECT_THAT(CCustomizeMgr::ChangeScale(1, -4), FieldsAre(-2, "0 of 4"));
}

}  // namespace
