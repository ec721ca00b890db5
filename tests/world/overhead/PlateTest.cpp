/*
 * Drives the plate that shows an entity's name, title, guild, marks and bars, and reads the
 * results back from its child controls by id. The fixture holds a world, a bare entity and a
 * plate. Tests usually change the entity or the zone first and call the plate afterwards, because
 * the colour of a name depends on both. Positions are compared once ShowNameAt or ShowBarsAt has
 * placed the parts, and some changes have to appear after a Tick or a world frame without another
 * setter call.
 */
#include "world/overhead/UISelectEntity.h"

#include "data/TableMgr.h"
#include "platform/gfx/Texture.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIProgress.h"
#include "ui/J8UIString.h"
#include "world/MunpaDataMgr.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

namespace
{
class Plate : public testing::Test
{
protected:
    const CJ8UIString& Text(std::string_view id) const { return *plate->GetChildByID<CJ8UIString>(id); }
    bool Shows(std::string_view id) const { return plate->GetChildByID(id)->IsVisible(); }

    // Members are destroyed from last to first, so the plate goes before the entity it was given
    // and before the world.
    TestWorld world;
    CLifeEntity stranger{EntityKind::Player};
    UIPtr<CUISelectEntity> plate = CUISelectEntity::Create();
};

TEST_F(Plate, IsCopiedWithoutTheFileAndFollowsItsOwnerOffTheScreen)
{
    plate->SetName(&stranger, "Not for the copy");
    // The fixture's plate was created while the file was still there. The next one has to do
    // without it, and must start with an empty name instead of the one set above.
    std::filesystem::remove(world.Folder() / "UI/SelectEntity.uif");
    plate = CUISelectEntity::Create();
    ASSERT_EQ(Text("Text_1").GetString(), "");

    plate->SetName(&stranger, "Mira");
    plate->SetTitle("Wanderer");
    plate->SetFaction(2);
    plate->ShowNameAt({100, 100});
    // This second place lies to the left of the screen, where the layout must still hold: title
    // and name stand side by side as one group centred on x = -300. The tolerance of 1 allows for
    // halving an odd width.
    plate->ShowNameAt({-300, 5});

    const Rect title = Text("Text_0").GetRegion();
    const Rect name = Text("Text_1").GetRegion();
    EXPECT_EQ(name.TopLeft(), (Point{title.right, title.top}));
    EXPECT_EQ(name.bottom, 5);
    EXPECT_NEAR((title.left + name.right) / 2, -300, 1);
    EXPECT_NEAR(Text("Text_2").GetRegion().Center().x, -300, 1);
    EXPECT_EQ(Text("Text_2").GetString(), "[Ember Pact]");
}

TEST_F(Plate, APartThatWasHiddenOnTheWayAppearsInItsPlace)
{
    const auto adorn = [](CUISelectEntity& adorned) {
        adorned.ShowBars(MarkMode::Enemy);
        adorned.SetMarks(1);
        adorned.SetFaction(1);
        adorned.ShowAutoHunting(true);
    };
    stranger.m_kind = EntityKind::Npc;
    stranger.m_iCamp = 1000;
    // The twin gets all its parts before it is placed once. The plate takes the long way round,
    // and equal regions at the end mean that no part was left behind at {90, 700}.
    const UIPtr<CUISelectEntity> twin = CUISelectEntity::Create();
    twin->SetName(&stranger, "Wolf");
    adorn(*twin);
    twin->ShowBarsAt({400, 300});

    plate->SetName(&stranger, "Wolf");
    plate->ShowBarsAt({90, 700});
    adorn(*plate);
    // Hover hides the hit point bar, so the following move happens while the bar is not shown.
    plate->ShowBars(MarkMode::Hover);
    plate->ShowBarsAt({400, 300});
    plate->ShowBars(MarkMode::Enemy);

    for (const char* id : {"Text_1", "Text_2", "Image_HP_BG", "ProgressBar_HP", "Image_Cake", "AutoHunting"})
    {
        EXPECT_TRUE(Shows(id)) << id;
        EXPECT_EQ(plate->GetChildByID(id)->GetRegion(), twin->GetChildByID(id)->GetRegion()) << id;
    }
}

TEST_F(Plate, ThePKMarkCrowdsTheOthersOutUntilItGoes)
{
    plate->SetName(&stranger, "Mira");
    plate->SetMarks(3);
    plate->SetMarks(9);
    EXPECT_EQ(plate->GetChildByID("Image_Cake")->GetRegion().right,
              plate->GetChildByID("Image_Haksamo")->GetPos().x);

    // These are set before SetName so that the name is coloured, and the PK mark chosen, with them
    // in place.
    stranger.m_iSID = 8;
    stranger.m_iLevel = 5;
    stranger.m_iCamp = 1500;
    g_pMyPlayer->SetPosition({232, 11, 292});  // outside the safe village
    plate->SetName(&stranger, "Mira the Red");
    // The marks arrive while the PK mark is up, so neither of the other images shows yet. Once
    // SetPKMark(false) makes room, 2 has replaced the earlier 9 and brings Image_Haksamo without
    // Image_Cake.
    plate->SetMarks(2);
    EXPECT_EQ(Text("Text_1").GetColor(), 0xFFFF0000);
    EXPECT_TRUE(Shows("Image_PK") && !Shows("Image_Cake") && !Shows("Image_Haksamo"));

    plate->SetPKMark(false);
    EXPECT_TRUE(!Shows("Image_Cake") && Shows("Image_Haksamo"));
}

TEST_F(Plate, AnAllysNameIsColouredOnlyWherePlayersFightEachOther)
{
    stranger.m_iSID = 8;
    stranger.m_iLevel = 5;
    stranger.m_iCamp = g_pMyPlayer->m_iCamp = 3;
    g_pMyPlayer->SetPosition({232, 11, 292});  // outside the safe village
    // Each zone type gets a fresh plate, so no colour can be left over from the zone before.
    const auto colourIn = [&](ZoneType type) {
        g_pTableMgr->zones.Find(TestWorld::kZoneId)->zoneType = type;
        plate = CUISelectEntity::Create();
        plate->SetName(&stranger, "Mira");
        return Text("Text_1").GetColor();
    };
    EXPECT_EQ(colourIn(ZoneType::Ordinary), 0xFFFFFFFF);
    EXPECT_EQ(colourIn(ZoneType::Battle), 0xFF00FF00);
}

TEST_F(Plate, InAnArenaANameFollowsItsOwnersSide)
{
    g_pTableMgr->zones.Find(TestWorld::kZoneId)->zoneType = ZoneType::Arena;
    g_pMyPlayer->m_bPKMode = true;
    g_pMyPlayer->SetPosition({232, 11, 292});  // outside the safe village
    CPlayer& mira = world.AddPlayer(8, {234, 11, 292});
    // No setter of the plate is called here: two frames must be enough for mira's own plate to
    // take up the change.
    const auto colour = [&] {
        world.Frames(2);
        return mira.GetPlate()->GetChildByID<CJ8UIString>("Text_1")->GetColor();
    };
    mira.m_iCamp = 3500;
    g_pMyPlayer->m_iCamp = 3501;
    EXPECT_EQ(colour(), 0xFFFF0000);
    // The party colour wins over the hostile camps, still 3500 against 3501, and red returns when
    // the party ends.
    mira.SetInParty(true);
    EXPECT_EQ(colour(), 0xFF8BDB7C);
    mira.SetInParty(false);
    EXPECT_EQ(colour(), 0xFFFF0000);
    g_pMyPlayer->m_iCamp = 3500;
    EXPECT_EQ(colour(), 0xFF00FF00);
}

TEST_F(Plate, TheGuildAppearsWhenItsMarkArrives)
{
    CMunpaDataMgr guilds;
    g_pMunpaDataMgr = &guilds;
    plate->SetName(&stranger, "Mira");
    // The pointer is taken once and read after every update, so the plate has to refill this
    // texture instead of replacing it.
    const gfx::Texture* emblem = plate->GetEmblemTexture();
    // Guild 12 is not known yet, so its line stays empty until the mark is stored and SetMunpa is
    // called again.
    plate->SetMunpa(12, false);
    EXPECT_EQ(Text("Text_2").GetString(), "");

    MunpaMark mark{.dwID = 12, .byFaction = 2, .strName = "Cranes"};
    guilds.UpdateMunpaMark(mark);
    plate->SetMunpa(12, false);
    EXPECT_EQ(std::pair(Text("Text_2").GetString(), Text("Text_2").GetColor()),
              std::pair(std::string("[Cranes]"), Color{0xFFF7941D}));
    EXPECT_EQ(emblem->Decode().back(), 0u);

    mark.dwStamp = 1;
    // The bytes are ordered blue, green, red, and the first three end up in the last pixel: 10 20
    // 30 becomes 0xFF302010.
    mark.byMark = {0x10, 0x20, 0x30};
    guilds.UpdateMunpaMark(mark);
    plate->SetMunpa(12, false);
    EXPECT_EQ(std::pair(emblem->Decode().front(), emblem->Decode().back()),
              std::pair(0xFF000000u, 0xFF302010u));

    mark.dwStamp = 2;
    mark.byMark = {0x40, 0x50, 0x60};
    guilds.UpdateMunpaMark(mark);
    // From here on a Tick alone has to bring in the new emblem and then the new name; SetMunpa is
    // not called for either.
    plate->SetVisible(true);
    plate->Tick();
    EXPECT_EQ(emblem->Decode().back(), 0xFF605040u) << "a new emblem shows by itself";
    guilds.Rename(12, "Herons");
    plate->Tick();
    EXPECT_EQ(Text("Text_2").GetString(), "[Herons]");

    plate->SetMunpa(13, false);
    EXPECT_TRUE(Text("Text_2").GetString().empty() && !plate->HasEmblem())
        << "another guild's, still unknown";
    plate->SetMunpa(kNoGuild, false);
    EXPECT_FALSE(plate->HasGuildLine());
}

TEST_F(Plate, WithoutAnEmblemTheNameStandsInTheMiddleUnderTheGuildLine)
{
    plate->SetName(&stranger, "Mira");
    plate->SetFaction(1);
    EXPECT_NEAR(Text("Text_2").GetRegion().Center().x, Text("Text_1").GetRegion().Center().x, 1);
}

TEST_F(Plate, OnlyAnNpcWithACampHasABarThatFollowsItsHitPoints)
{
    // The first row meets every condition for a bar. Each of the others breaks one: the mode, the
    // camp or the kind of entity.
    const struct
    {
        EntityKind kind;
        int camp;
        MarkMode mode;
        bool bar;
    } cases[] = {
        {EntityKind::Npc, 1000, MarkMode::Enemy, true},
        {EntityKind::Npc, 1000, MarkMode::Hover, false},
        {EntityKind::Npc, kNoCamp, MarkMode::Enemy, false},
        {EntityKind::Player, 1, MarkMode::Enemy, false},
    };
    for (const auto& test : cases)
    {
        stranger.m_kind = test.kind;
        stranger.m_iCamp = test.camp;
        plate = CUISelectEntity::Create();
        stranger.SetMaxHP(200);
        plate->SetName(&stranger, "Wolf");
        plate->ShowBars(test.mode);
        plate->ShowBarsAt({100, 100});
        // The hit points drop after the bar has been set up, so the Tick has to carry them over:
        // 50 of 200 is 0.25, which a float holds exactly.
        stranger.SetHP(50);
        plate->Tick();

        EXPECT_EQ(Shows("ProgressBar_HP") && Shows("Image_HP_BG"), test.bar);
        if (test.bar)
        {
            EXPECT_EQ(plate->GetChildByID<J8UIProgress>("ProgressBar_HP")->GetFill(), 0.25f);
        }
    }
}
}  // namespace
