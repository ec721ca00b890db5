/*
 * Follows a dungeon party and a timed mission as the server reports them. Messages that start with
 * C0 change the party or the mission, the windows redraw in the next frame, and clicks turn into
 * C0 requests. Party tests share a fixture that collects the messages shown to the player, while
 * the mission test builds its own world. Helpers that read texts run a frame first, since the
 * windows would otherwise still show the old state.
 */
#include "world/Dungeon.h"
#include "tests/support/Messages.h"
#include "tests/support/TestWorld.h"
#include "tests/support/WarBodies.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIString.h"
#include "windows/maps/UIDunGeon.h"
#include "windows/maps/UIDunGeonMission.h"
#include "windows/maps/UIDunGeonTime.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Player.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
constexpr uint32_t kMe = 1;
const DungeonFellow kMyself{kMe, "Mira", 50};

class DungeonParty : public testing::Test
{
protected:
    std::vector<std::string> ShownNames()
    {
        world.Frames();
        std::vector<std::string> names;
        // Goes through the rows there can be and keeps the visible ones, so the result also shows
        // their order on the screen.
        for (size_t i = 0; i < CUIDunGeon::kRowCount; ++i)
            if (const CJ8UIString& name = Text("String_Name_", i); name.IsVisible())
                names.push_back(name.GetString());
        return names;
    }

    CJ8UIString& Text(std::string_view id, size_t row)
    {
        return *window.GetChildByID<CJ8UIString>(fmt::format("{}{}", id, row));
    }
    const CJ8UIBase& Part(std::string_view id) { return *window.GetChildByID(id); }

    TestWorld world;
    Messages messages;
    CUIDunGeon& window = *g_pUIHandler->GetUIDunGeon();
};

TEST_F(DungeonParty, FollowsWhatTheServerTells)
{
    const DungeonFellow dead{3, "Dorn", 0};
    const DungeonFellow absent{4, "Ines", 100, false};
    world.Receive(DungeonRoomBody(3, {kMyself, dead, absent}));
    EXPECT_THAT(messages.Take(), ElementsAre("Dorn leads the dungeon party.", "The dungeon is now: Normal.",
                                             "The loot: In turn."));
    ASSERT_TRUE(window.IsVisible());
    // The leader is moved to the top, and the others keep the order in which they were sent.
    EXPECT_THAT(ShownNames(), ElementsAre("Dorn", "Mira", "Ines"));
    EXPECT_EQ(Text("String_hp_", 0).GetString(), "0%");
    // Mira has 50 points, a quarter of a full 200.
    EXPECT_EQ(Text("String_hp_", 1).GetString(), "25%");
    EXPECT_FALSE(Part("Pro_hp_2").IsVisible());
    EXPECT_TRUE(Part("Image_off_2").IsVisible());
    // With three members the window reaches down over a fourth, unused row. A click there, or
    // beside the column, must still get through to the world.
    EXPECT_EQ(window.GetRegion().bottom, Part("Image_3").GetRegion().bottom);
    EXPECT_EQ(window.GetRegion().right, Part("Image_0").GetRegion().right);
    const Point beside = Part("image_pos").GetRegion().Center() + Point{Part("image_pos").GetWidth(), 0};
    const Point below = Part("Image_3").GetRegion().Center();
    for (const Point point : {beside, below})
        EXPECT_EQ(window.MouseProc(mouse::kLeftPress, point, point), kMouseIgnored)
            << "a click for the world";

    world.Receive("C0 01 09000000 01 " + HexMember({5, "Lio"}));
    world.Receive("C0 01 09000000 01 " + HexMember({5, "Lio"}));  // is there already
    EXPECT_THAT(messages.Take(), ElementsAre("Lio has joined the dungeon party."));
    // Dorn leads when he leaves. Nobody is named in his place until a message says so.
    world.Receive("C0 02 03000000");
    world.Receive("C0 02 63000000");  // nobody
    EXPECT_THAT(messages.Take(), ElementsAre("Dorn has left the dungeon party."));
    // Two entries, for members 4 and 99. The first brings Ines back with 200 of 200 points, C8 in
    // hex. The second belongs to nobody and must be passed over.
    world.Receive("C0 08 02  04000000 01 C8000000 C8000000 32000000 32000000 00"
                  "          63000000 01 C8000000 C8000000 32000000 32000000 00");
    EXPECT_THAT(ShownNames(), ElementsAre("Mira", "Ines", "Lio"));
    EXPECT_EQ(Text("String_hp_", 1).GetString(), "100%");
    EXPECT_TRUE(Text("String_hp_", 1).IsVisible());

    for (int i = 0; i < 2; ++i)  // the second tells nothing new
        world.Receive("C0 12 05000000 01 02");
    // Only what has changed is announced. The dungeon was Normal already, so there is no word of
    // it.
    EXPECT_THAT(messages.Take(), ElementsAre("Lio leads the dungeon party.", "The loot: Shared by all."));
    EXPECT_THAT(ShownNames(), ElementsAre("Lio", "Mira", "Ines"));
    // B90B0000 is item 3001, whose name is taken for the message.
    world.Receive("C0 13 05000000 B90B0000");
    EXPECT_THAT(messages.Take(), ElementsAre("+ Lio: Red Potion"));

    // A second list takes the place of the first.
    std::vector<DungeonFellow> many;
    for (uint32_t id = 1; id <= 12; ++id)
        many.push_back({id, fmt::format("M{}", id)});
    world.Receive(DungeonRoomBody(1, many));
    EXPECT_EQ(ShownNames().size(), 12);
    // Twelve members need a second column: rows 0 to 9 set the height, and row 10 sets the width.
    EXPECT_EQ(window.GetRegion().right, Part("Image_10").GetRegion().right);
    EXPECT_EQ(window.GetRegion().bottom, Part("Image_9").GetRegion().bottom);

    world.Receive("C0 07");
    EXPECT_FALSE(window.IsVisible());
    EXPECT_FALSE(g_Dungeon.HasParty());
}

TEST_F(DungeonParty, ItsLeaderPassesTheLeadAndExpels)
{
    using Button = TestClient::MouseButton;
    const CPlayer& fellow = world.AddPlayer(0x0123, TestWorld::Near(3, 0));
    // The party knows its members by this id, while the target is set by the SID, 0x0123. The
    // click on a row has to get from one to the other.
    const auto id = static_cast<uint32_t>(fellow.GetTID());
    // Sends the same two members with the given leader and drops the requests made so far. The
    // leader is in row 0, so the rows change places with the lead.
    const auto lead = [&](uint32_t leader) {
        world.Receive(DungeonRoomBody(leader, {kMyself, {id, "Dorn"}}));
        world.Frames();
        world.TakeRequests();
    };
    const std::string hisId = ToHex(Hex(HexU32(id)));
    const CJ8UIBase& pass = Part("Btn_0");

    lead(id);
    world.Click(Part("Image_0"));
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), 0x0123);
    // Row 1 is the player, who does not lead now. No menu opens.
    world.Click(Part("Image_1"), Button::Right);
    EXPECT_FALSE(pass.IsVisible());

    lead(kMe);
    // Even a leader gets no menu on the own row.
    world.Click(Part("Image_0"), Button::Right);
    EXPECT_FALSE(pass.IsVisible());
    world.Click(Part("Image_1"), Button::Right);
    ASSERT_TRUE(pass.IsVisible());
    world.Click(pass);
    // The request names the new leader and repeats the two settings of the party, both 01.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("C012" + hisId + "0101"));
    world.Click(Part("Image_1"), Button::Right);
    world.Click(Part("Btn_1"));
    EXPECT_THAT(world.TakeRequests(), ElementsAre("C005" + hisId));

    world.Click(Part("Image_1"), Button::Right);
    world.Receive("C0 02 " + hisId);  // he leaves before the click
    // The menu must not outlive its member, or a click would be about somebody who has left.
    EXPECT_FALSE(pass.IsVisible());

    lead(kMe);
    world.Click(Part("Image_1"), Button::Right);
    world.Receive("C0 12 " + hisId + " 01 01");  // he leads from now on
    // Having lost the lead, the player may no longer pass it on or expel.
    EXPECT_FALSE(pass.IsVisible());
}

TEST_F(DungeonParty, AnInvitationIsAnswered)
{
    // The answer repeats the number of the invitation, 7, and ends in 01 or 00. A refusal is sent
    // too and not just dropped.
    for (const auto& [answer, request] :
         {std::pair{BoxAnswer::Ok, "C0040700000001"}, {BoxAnswer::Cancel, "C0040700000000"}})
    {
        world.Receive("C0 03 07000000 04 'Sora'");
        EXPECT_THAT(messages.Take(), ElementsAre("Sora asks you into a dungeon party. Do you agree?"));
        messages.TakeAnswer()(answer);
        EXPECT_THAT(world.TakeRequests(), ElementsAre(request));
    }
}

TEST(DungeonMission, RunsAgainstTheClock)
{
    TestWorld world;
    CUIDunGeonMission& window = *g_pUIHandler->GetUIDunGeonMission();
    CUIDunGeonTime& clock = *g_pUIHandler->GetUIDunGeonTime();
    const auto text = [&](std::string_view id) {
        world.Frames();
        return window.GetChildByID<CJ8UIString>(id)->GetString();
    };
    const auto hasAlarm = [] {
        return g_pUIHandler->GetUIAlramButton()->HasAlarm(AlarmKind::DungeonMission);
    };
    g_pMyPlayer->m_iLevel = 1;
    g_SkillBook.experience = 1000;

    // 5D020000 is 605 seconds, shown as 10 : 05.
    world.Receive("C0 17 5D020000 01000000");
    ASSERT_TRUE(window.IsVisible() && clock.IsVisible());
    EXPECT_EQ(text("sz_goal_2"), "10 : 05");
    // Half of the 1000 points set above.
    EXPECT_EQ(text("sz_exp"), "500 Experience");
    // 18 reports on the first goal and 19 on the second. The number is the new count, here 1 and
    // 2.
    world.Receive("C0 18 0100");
    world.Receive("C0 19 0200");
    EXPECT_EQ(text("sz_goal_0"), "Snow Wolf ( 1 / 1 )");
    EXPECT_EQ(text("sz_goal_1"), "2 / 3");

    world.Click("btn_0");
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "it could not be read yet";
    world.RunFor(1);
    world.Click("btn_1");
    // btn_1 leaves a sign beside the mini map. A click on that sign brings the window back and
    // removes it.
    EXPECT_TRUE(hasAlarm());
    g_pUIHandler->GetUIAlramButton()->OnAlarmClicked(AlarmKind::DungeonMission);
    EXPECT_TRUE(window.IsVisible());
    EXPECT_FALSE(hasAlarm());

    // Another clock leaves the mission alone.
    world.Receive("C0 17 41000000 02000000");
    EXPECT_EQ(text("sz_goal_1"), "2 / 3");
    // 41 in hex is 65 seconds. The counts of the goals must survive the new time.
    EXPECT_EQ(text("sz_goal_2"), "01 : 05");
    // Moves the clock in one step, so the display has to follow from the time itself and not from
    // counted frames.
    world.GetClock().Advance(64);
    EXPECT_EQ(text("sz_goal_2"), "00 : 01");
    world.GetClock().Advance(1);
    EXPECT_EQ(text("sz_goal_2"), "0");

    // Drops what was sent before, so that C01A can only come from the click.
    world.TakeRequests();
    world.Click("btn_0");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("C01A"));
    // Ending the window also ends the mission itself, not just the display.
    window.SetActive(false);
    EXPECT_FALSE(hasAlarm());
    EXPECT_FALSE(g_Dungeon.onMission);

    // Half of this no longer fits into 32 bits, so the reward has to be worked out in 64.
    g_SkillBook.experience = 10'000'000'000;
    world.Receive("C0 17 5D020000 01000000");
    EXPECT_EQ(text("sz_exp"), "5000000000 Experience");
}
}  // namespace
