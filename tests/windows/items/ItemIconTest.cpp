/*
 * Takes the item record and its icon from bytes to screen: parsing a dropped item, the class and
 * group rules, the count text, item values, the chat link and the cool-down. The first two tests
 * need no client. The ItemIcon tests start a TestClient, load the game tables and build their
 * icons through Show, which attaches them to the UI manager and makes them visible. They then read
 * the result from the icon's child strings, stat block or delay.
 */
#include "windows/items/UIItemIcon.h"

#include "data/TableMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/TestClient.h"
#include "tests/support/TestItems.h"
#include "ui/J8UIManager.h"
#include "ui/J8UIString.h"
#include "world/items/ItemPrices.h"
#include "world/items/ItemRules.h"

#include <gtest/gtest.h>

using namespace sample_item;

namespace
{
TEST(ItemInstance, ReadsADroppedItemWithItsHeightInTheMiddleAndNoState)
{
    // Numbers are little-endian: 0700 is drop 7 and E9030000 is item 1001. The floats are 1, 2 and
    // 3 and go to posX, posY and posZ in that order. The grade A5 (165) is followed directly by
    // the count. The options are the 9 and 29 zero bytes, 30 in all, before D1070000, which is
    // 2001.
    const Bytes body = Hex("0700 01 02 0000803F 00000040 00004040  E9030000 A5 0300 0B00 09" +
                           std::string(58, '0') + "D1070000");
    ByteReader in(body);
    ItemInstance item;
    item.ReadDropped(in);

    EXPECT_FALSE(in.Failed());
    EXPECT_EQ(item, (ItemInstance{.dropId = 7,
                                  .itemId = 1001,
                                  .grade = 165,
                                  .count = 3,
                                  .slot = 11,
                                  .options = {9},
                                  .appearanceId = 2001,
                                  .posX = 1,
                                  .posZ = 3,
                                  .posY = 2,
                                  .dropKind = DropKind::Item}));
}

TEST(ItemRules, AdmitClassesAndGroups)
{
    // One struct serves both tables: code is a class in the first and a group in the second, and
    // requirement is what the item asks for.
    struct Case
    {
        int code;
        int requirement;
        bool admitted;
    };
    const Case classes[] = {{53, 0, true},   {72, 1, true},  {72, 52, true},  {72, 62, true},
                            {52, 62, false}, {13, 3, false}, {200, 10, true}, {59, 10, false},
                            {54, 55, true},  {54, 65, false}};
    for (const Case& c : classes)
        EXPECT_EQ(CanClassUseItem(c.code, c.requirement), c.admitted) << c.code << " for " << c.requirement;

    const Case groups[] = {{0, 1, true},    {25, 7, true},  {29, 7, false}, {7, 7, true},   {29, 20, true},
                           {30, 30, false}, {31, 30, true}, {42, 12, true}, {21, 12, false}};
    for (const Case& c : groups)
        EXPECT_EQ(IsGroupAllowedForItem(c.code, c.requirement), c.admitted)
            << c.code << " for " << c.requirement;
}

class ItemIcon : public testing::Test
{
protected:
    void SetUp() override
    {
        // A failure here ends SetUp and skips the test body, so no test goes on without a client.
        ASSERT_TRUE(client.Start());
        g_pTableMgr->LoadGameTables(0);
    }

    static UIPtr<CUIItemIcon> Show(const ItemInstance& item)
    {
        UIPtr<CUIItemIcon> icon = CUIItemIcon::Create(item, g_pJ8UIManager);
        icon->SetVisible(true);
        return icon;
    }

    TestClient client;
};

TEST_F(ItemIcon, FitsItsCountIntoTheCell)
{
    // Without a need the count is cut to 9999. With one it is cut to 999, so 1200 of 5 reads
    // 999/5. The colour tells 3 of 5, which falls short, from 1200 of 5, which is enough.
    const struct
    {
        int count;
        uint16_t needed;
        const char* text;
        Color color;
    } cases[] = {{7, 0, "7", kWhite},
                 {12345, 0, "9999", kWhite},
                 {3, 5, "3/5", 0xFFED1C24},
                 {1200, 5, "999/5", 0xFFFFF200}};

    for (const auto& c : cases)
    {
        ItemInstance item = ItemAt(11, kPelt, c.count);
        item.needCount = c.needed;
        const auto icon = Show(item);
        const auto* text = icon->GetChildByID<CJ8UIString>("CountString");
        EXPECT_EQ(text->GetString(), c.text);
        EXPECT_EQ(text->GetColor(), c.color) << c.text;
    }
}

TEST_F(ItemIcon, ItsCountFollowsTheRecordAndStaysHiddenWhenItIsShownAgain)
{
    const auto icon = Show(ItemAt(11, kPelt, 5));
    // The string is fetched once and read after each change, so the icon has to update this child
    // in place.
    const auto* text = icon->GetChildByID<CJ8UIString>("CountString");
    icon->SetItemInstance(ItemAt(11, kPelt, 8));
    EXPECT_EQ(text->GetString(), "8");
    icon->SetCount(8, true);
    icon->SetVisible(true);
    EXPECT_EQ(text->GetString(), "");
}

TEST_F(ItemIcon, CountsWhatIsSetIntoIt)
{
    ItemInstance sword = ItemAt(11, kSword, 40);
    sword.options = {kRuby, kRuby, 200, kJade};
    sword.options[20] = kRuby;  // past its sockets
    const auto icon = Show(sword);

    EXPECT_EQ(GetSetItems(sword, *icon->GetRow()).size(), 3u);
    // 600 / 8 is 75, and 75 * 3 * 60 is 13500. The three pelts below come to 21, which is 7 each.
    EXPECT_EQ(GetItemValue(sword), 600u / 8 * 3 * 60);
    EXPECT_EQ(icon->GetStatBlock().opt29, 4);
    EXPECT_EQ(icon->GetStatBlock().opt62, 20u);
    EXPECT_EQ(GetItemValue(ItemAt(11, kPelt, 3)), 21u);
}

TEST_F(ItemIcon, WritesTheLinkThatOtherClientsParse)
{
    ItemInstance ring = ItemAt(11, kRing, 3);
    ring.grade = item_grade::kPrecious;
    ring.options[0] = 7;
    const std::string zeros = "0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,";
    // The fields are the id, the colour 0xFF00FF00 as a signed number, the grade, 30 options, the
    // count and the name. Option 0 is the 7, the 24 zeros are options 1 to 24, and options 25 to
    // 29 follow, so the 2 and 1 set below land right behind the zeros.
    EXPECT_EQ(Show(ring)->GetChatLink(),
              "<item>2301,-16711936,165,7," + zeros + "0,0,0,0,0,3,[Jade Ring]</item>");

    ring.grade = 0;
    ring.options[25] = 2;
    ring.options[26] = 1;
    EXPECT_EQ(Show(ring)->GetChatLink(),
              "<item>2301,-16711936,0,7," + zeros + "2,1,0,0,0,3,[Flawless Jade Ring]</item>");
    EXPECT_FALSE(Show(ItemAt(11, 424242))->WriteChatLink());
}

TEST_F(ItemIcon, SweepsWhatIsLeftOfACoolDownAndDropsItsUseEffectWhenThatEnds)
{
    // The count of a running tonic is in minutes: 15 leaves 900 seconds of a full sweep of 3600.
    const auto icon = Show(ItemAt(11, kTonic, 15, ItemState::Running));
    EXPECT_NEAR(icon->delay.GetRemaining(), 15 * 60, 0.01);
    EXPECT_EQ(icon->delay.GetState().duration, 60 * 60);

    const size_t children = icon->GetChildren().size();
    icon->PlayUseEffect();
    EXPECT_EQ(icon->GetChildren().size(), children + 1);
    client.RunFor(1);
    EXPECT_EQ(icon->GetChildren().size(), children);
}
}  // namespace
