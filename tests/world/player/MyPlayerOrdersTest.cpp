// What becomes of an order that comes while the local player is still busy with another.

#include "base/Clock.h"
#include "data/TableMgr.h"
#include "settings/OptionMgr.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/shell/UIHandler.h"
#include "world/GameEng.h"
#include "world/creatures/Pet.h"
#include "world/movement/MoveController.h"
#include "world/player/Relations.h"
#include "world/player/WalkUpTo.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace testing;
using namespace sample_item;
using namespace sample_skill;

using MyPlayerOrders = MyPlayerFixture;

// Gives each list of orders at intervals of 0.2 seconds and looks at the first request left after
// the walk. What counts is the purpose of the last order, even where the way there is the same.
TEST_F(MyPlayerOrders, TheLastOrderCountsThoughItLeadsToTheSameCell)
{
    // 20002 is 0x4E22, which stands in the requests with its low byte first, as 224E.
    constexpr int kElder = kFoe + 1;
    AddFoe(kFoe, 20, 0);
    const Vector3 home = world.AddNpc(kElder, 1001, world.Near(20, 4), 0).GetPosition();
    const auto select = [](int sid) { return [sid] { g_pLifeEntityMgr->SelectTarget(sid); }; };
    const auto attack = [this] { world.Press(platform::Key::Space); };
    const auto beHit = [] { g_pLifeEntityMgr->SetActionOf(TestWorld::kMySid, {ActionType::Hit}); };
    const auto useSkill = [this] { me.UseSkill(kWillowCut); };
    // Walks to the very point where the current walk ends, so the route stays as it is and only
    // the reason for it changes: after an attack order nothing may be struck on arrival.
    const auto walkThere = [this] { me.MoveToPoint(me.Mover().GetRecord().end); };
    const auto talk = [&] {
        me.SetInteractTarget(InteractKind::Npc, kElder, home, 0);
        me.Interact();
    };
    const std::pair<std::vector<std::function<void()>>, std::string> cases[] = {
        {{select(kFoe), attack, useSkill}, "42"}, {{select(kFoe), attack, walkThere}, ""},
        {{talk, walkThere, talk}, "5701224E"},    {{talk, select(kFoe)}, "5701224E"},
        {{talk, select(kFoe), attack}, "41"},     {{select(kFoe), beHit, attack}, "41"},
    };
    for (const auto& [orders, outcome] : cases)
    {
        SCOPED_TRACE(outcome);
        me.Teleport(world.Near(0, 0));
        me.ResetToStand();
        world.Frames(3);
        for (const auto& order : orders)
        {
            order();
            world.RunFor(0.2);
        }
        world.RunFor(7);
        std::vector<std::string> requests = world.TakeRequests();
        // These requests can go out along the way, whatever the order was, and would hide the one
        // that the case is about.
        std::erase_if(requests, [](const std::string& body) {
            return body.starts_with("22") || body.starts_with("27") || body.starts_with("CF");
        });
        EXPECT_THAT(requests.empty() ? "" : requests.front(), StartsWith(outcome));
        // Needed beside the line above, because every string starts with an empty outcome.
        EXPECT_EQ(requests.empty(), outcome.empty());
    }
}

// The player follows a leader when the order comes, and its target then moves on. The order has to
// end the following and keep up with the target until the request can be sent.
TEST_F(MyPlayerOrders, GoesAfterWhoMovesOnAndNoLongerAfterItsLeader)
{
    const std::pair<const char*, std::function<void()>> orders[] = {
        {"41", [this] { me.AttackTarget(); }},
        {"42",
         [this] {
             me.m_iFollowSid = kNoSid;  // or it would be refused
             me.UseSkill(kWillowCut);
         }},
        {"57",
         [this] {
             me.SetInteractTarget(InteractKind::Npc, kFoe, world.Near(16, 0), 0);
             me.Interact();
         }},
    };
    // The leader has 36 to go at a speed of 4, which takes 9 seconds. It thus walks for nearly the
    // whole pass of 9.5 seconds and would draw a player that still followed it away from the foe.
    const Vector3 far = world.Near(-4, 40);
    for (const auto& [request, order] : orders)
    {
        SCOPED_TRACE(request);
        AddFoe(kFoe, 16, 0);
        me.Teleport(world.Near(0, 0));
        me.ResetToStand();
        CPlayer& leader = world.AddPlayer(8, world.Near(-4, 4));
        leader.SetMove(
            {.start = leader.GetPosition(), .end = far, .speed = 4, .startTime = GetElapsedTime()});
        g_pLifeEntityMgr->SetActionOf(8, {.type = ActionType::Move, .point = far});
        me.m_iFollowSid = 8;
        world.RunFor(0.5);

        g_pLifeEntityMgr->SelectTarget(kFoe);
        order();
        world.RunFor(1);
        // Moves the foe 10 further off while the player is under way, so walking to the place
        // where it stood at first is not enough.
        g_pLifeEntityMgr->Find(kFoe)->SetPosition(world.Near(26, 0));
        world.RunFor(8);
        EXPECT_THAT(world.TakeRequests(request), Not(IsEmpty()));
        // Both are removed because the next pass adds them again under the same ids.
        g_pLifeEntityMgr->Delete(kFoe);
        g_pLifeEntityMgr->Delete(8);
    }
}

// The second order comes between the first request and its answer. It must wait for the answer and
// for the action that the answer starts, and then go out without being given again.
TEST_F(MyPlayerOrders, WhatIsOrderedBeforeTheAnswerFollowsWhatWasAskedFor)
{
    AddFoe(kFoe, 2, 0);
    me.Teleport(GridCellCentre(me.GetPosition()));
    g_pLifeEntityMgr->SelectTarget(kFoe);
    // Keeps the cast short enough to end within the 2.5 seconds that the test runs after the
    // answer.
    g_pTableMgr->skills.Find(kWhirlingLeaves)->castTime.base = 0.5f;

    const std::string point = HexOf(me.GetPosition());
    const auto skill = [&](const char* id) {
        return "42 0A00 0700 05 " + std::string(id) + point + "00 214E 01 214E 01";
    };
    const auto use = [this](int id) { return [this, id] { me.UseSkill(id); }; };
    const auto attack = [this] { me.AttackTarget(); };
    const auto pressAttack = [this] { world.Press(platform::Key::Space); };
    // The first call only starts the aiming; the second one names the spot and thereby gives the
    // order.
    const auto star = [this] {
        me.UseSkill(kFallingStar);
        me.UseAimedSkill(world.Near(2, 1));
    };
    const std::tuple<const char*, std::function<void()>, std::string, std::function<void()>, std::string>
        cases[] = {
            {"a skill after one on itself", use(kIronVigour), skill("C01B0000"), use(kWillowCut), "4201"},
            {"an attack after a skill", use(kIronVigour), skill("C01B0000"), pressAttack, "4100"},
            {"a skill after a cast", use(kWhirlingLeaves), "49 10 0700" + point + "214E BE1B0000",
             use(kWillowCut), "4201"},
            {"a spot after a blow", attack, "41 00 0700 05 214E 00 00 01 00", star, "4910"},
        };
    for (const auto& [what, first, answer, second, request] : cases)
    {
        SCOPED_TRACE(what);
        me.ResetToStand();
        world.RunFor(4);
        g_SkillBook.StartSharedCoolDown(0);
        first();
        // The prefix 4 covers blows (41), skills (42) and casts (49) alike, so no other kind of
        // order can slip out unseen.
        ASSERT_THAT(world.TakeRequests("4"), SizeIs(1));
        second();
        world.Frames(2);
        EXPECT_THAT(world.TakeRequests("4"), IsEmpty());
        world.Receive(answer);
        // The answer has only just begun the first action, so the second order still has to wait.
        EXPECT_THAT(world.TakeRequests("4"), IsEmpty());
        world.RunFor(2.5);
        EXPECT_THAT(world.TakeRequests("4"), Contains(StartsWith(request)));
    }
}

// The attack is sent first, then comes another order, and only then the server's answer to the
// attack. The player has to strike that blow and afterwards carry out the later order.
TEST_F(MyPlayerOrders, ALateBlowOnlyDelaysWhatIsOrderedSinceItWasAskedFor)
{
    constexpr int kElder = 20005;
    const Vector3 goal = world.Near(12, 0);
    AddFoe(kFoe, 2, 2);
    world.AddNpc(kElder, 1001, goal, kNoCamp);
    world.DropCoins(5, goal);
    const std::tuple<const char*, std::function<void()>, std::string> orders[] = {
        {"a walk", [&] { me.SetOff(goal); }, ""},
        {"loot", [&] { WalkUpTo(InteractKind::GroundObject, 5, goal); }, "5901"},
        {"a talk", [&] { WalkUpTo(InteractKind::Npc, kElder, goal); }, "5701"},
        {"a skill", [this] { me.UseSkill(kWillowCut); }, "42"},
    };
    for (const auto& [what, order, request] : orders)
    {
        SCOPED_TRACE(what);
        me.Teleport(GridCellCentre(world.Near(0, 0)));
        me.ResetToStand();
        g_pLifeEntityMgr->SelectTarget(kFoe);
        ASSERT_EQ(me.AttackTarget(), AttackResult::Sent);
        order();
        world.Frames(2);
        // Drops the attack request and whatever the order has sent so far, so a match at the end
        // was sent after the blow began.
        world.TakeRequests();
        BeginBlow();
        world.Frames(2);
        // Makes sure that the late blow really interrupted the order; otherwise the rest would
        // prove nothing.
        ASSERT_EQ(me.GetMotion(), Motion::MeleeAttack);
        world.RunFor(5);
        if (request.empty())
            EXPECT_LT(me.GetPosition().FlatDistance(goal), 2);
        else
            EXPECT_THAT(world.TakeRequests(), Contains(StartsWith(request)));
    }
}

TEST_F(MyPlayerOrders, ALateBlowOnTheWayToASkillLeavesThePlayerFree)
{
    AddFoe(kFoe, 14, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    // The foe is 14 away, too far for the skill, so the call only starts a walk towards it.
    ASSERT_EQ(me.UseSkill(kWhirlingLeaves), SkillResult::NotNow);
    world.RunFor(0.5);
    // No attack was asked for in this test, so its target and the single strike are set by hand
    // before the blow arrives.
    me.m_iAttackRepeat = CMyPlayer::kSingleAttack;
    me.m_attack.targetSid = kFoe;
    BeginBlow();
    world.TakeRequests();
    ASSERT_TRUE(world.RunUntil([this] { return !world.TakeRequests("42").empty(); })) << "it goes on to it";
    world.RunFor(1);
    // The skill request gets no answer here, and yet one second later the player must take new
    // commands.
    EXPECT_TRUE(me.IsReadyForCommand());
}

// The spot on the ground has to be worked out when the click is made, not when the blow ends.
TEST_F(MyPlayerOrders, AClickDuringABlowLeadsToWhereItWas)
{
    AddFoe(kFoe, 2, 2);
    const Vector3 goal = GridCellCentre(world.Near(3, 8));
    me.m_iAttackRepeat = CMyPlayer::kSingleAttack;
    g_pLifeEntityMgr->SetActionOf(TestWorld::kMySid, {ActionType::MeleeAttack, kFoe});
    world.Frames(2);
    world.Click(ProjectToScreen(goal).value().point);
    // Turning the camera makes the same pixel show other ground, so a player that kept the pixel
    // would end up somewhere else.
    g_pGameEng->Turn(0.6f);
    world.RunFor(4);
    EXPECT_LT(me.GetPosition().FlatDistance(goal), 1);
}

// Whatever is ordered in the middle of a blow, the blow must still send its FE01 exactly once, and
// the order must then lead to its place. Orders that lead nowhere have the starting point as their
// place.
TEST_F(MyPlayerOrders, WhatIsOrderedDuringABlowTakesNothingFromIt)
{
    constexpr int kLeader = 8;
    constexpr float kNear = 4;
    const Vector3 home = GridCellCentre(world.Near(0, 0));
    const Vector3 goal = GridCellCentre(world.Near(-3, 8));
    const Vector3 river = GridCellCentre(world.Near(0, -8));
    const auto aimAndPress = [this](platform::Key key) {
        return [this, key] {
            me.UseSkill(kFallingStar);
            world.KeyDown(key);
            world.RunFor(0.3);
            world.KeyUp(key);
        };
    };
    const auto follow = [&] {
        g_pLifeEntityMgr->SelectTarget(kLeader);
        CJ8UIBase& menu = *g_pUIHandler->GetUIPartyMenuTarget();
        menu.SetVisible(true);
        world.Click(menu.GetPos() + Point{40, 55});
        // Confirms that the click at this offset hit the entry that starts the following, as the
        // case depends on it.
        EXPECT_EQ(me.m_iFollowSid, kLeader);
    };
    const std::tuple<const char*, std::function<void()>, Vector3> orders[] = {
        {"the large map", [&] { me.m_autoMove.AutoMoveTo(goal); }, goal},
        {"a leap into the river", [&] { me.SetOff(river); }, river},
        {"following", follow, goal},
        {"a step, while it aims", aimAndPress(platform::Key::W), home},
        {"the weapon, while it aims", aimAndPress(platform::Key::X), home},
        {"the other weapon, while it aims", aimAndPress(platform::Key::E), home},
        {"an appraisal", [this] { me.m_casting.OnAppraiseConfirmed(); }, home},
    };
    AddFoe(kFoe, 2, 0);
    world.AddPlayer(kLeader, goal);
    TileAt(home).flags |= tile_flag::kArcPassable;
    // Replaces all flags of the river tile, while the tile at home only gains this one, so the
    // river can be reached by the leap alone.
    TileAt(river).flags = tile_flag::kArcPassable;
    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = kFeatherStep, .level = 7};
    for (const auto& [what, order, place] : orders)
    {
        SCOPED_TRACE(what);
        // Three cases leave a skill being aimed, which would otherwise carry over into the next
        // pass.
        me.StopAiming();
        me.Teleport(home);
        me.ResetToStand();
        // Only the leap needs the run level; the other cases start without one.
        me.SetRunLevel(place == river ? RunLevel::Middle : RunLevel::None, place == river);
        g_pLifeEntityMgr->SelectTarget(kFoe);
        // Clears what the former pass sent, so that its FE01 is not counted again.
        world.TakeRequests();
        BeginBlow();
        world.Frames(2);
        order();
        world.RunFor(6);
        EXPECT_THAT(world.TakeRequests(), Contains("FE01").Times(1));
        EXPECT_LT(me.GetPosition().FlatDistance(place), kNear);
    }
}

TEST_F(MyPlayerOrders, WithoutWalkingByMouseAClickDuringABlowLeadsNowhereEither)
{
    AddFoe(kFoe, 2, 2);
    g_pOptionMgr->mouseMove = false;
    const Vector3 place = me.GetPosition();
    g_pLifeEntityMgr->SetActionOf(TestWorld::kMySid, {.type = ActionType::MeleeAttack, .targetSid = kFoe});
    world.Frames();
    // Without this the click might come outside the blow, and the test would say nothing about one
    // made during it.
    ASSERT_TRUE(me.IsMotionLocked());
    world.Click(PixelOf(world.Near(-4, 9)));
    world.RunFor(4);
    EXPECT_EQ(me.GetPosition(), place);
}

TEST_F(MyPlayerOrders, AClickOnItsOwnTileDuringABlowEndsNoFight)
{
    AddFoe(kFoe, 2, 2);
    // From the centre, the click 0.9 to the side on both axes still falls on the player's own
    // tile.
    me.Teleport(GridCellCentre(me.GetPosition()));
    world.Frames(2);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    BeginBlow();
    ASSERT_TRUE(me.m_attack.repeats);
    world.Click(PixelOf(me.GetPosition() + Vector3{-0.9f, 0, -0.9f}));
    EXPECT_TRUE(me.m_attack.repeats);
}

// A waiting skill is not bound to the foe that was selected when it was ordered: it goes to
// whoever is selected when it is used, here 20002, written 224E.
TEST_F(MyPlayerOrders, WhoFightsOnUsesTheSkillThatWaitsOnWhoIsChosenMeanwhile)
{
    constexpr int kNext = kFoe + 1;
    AddFoe(kFoe, 2, 2);
    AddFoe(kNext, -2, 2);
    me.Teleport(GridCellCentre(me.GetPosition()));
    world.Frames(2);
    for (const bool byKey : {false, true})
    {
        SCOPED_TRACE(byKey ? "by Tab" : "by a click");
        me.ResetToStand();
        g_pLifeEntityMgr->SelectTarget(kFoe);
        BeginBlow();
        ASSERT_EQ(me.UseSkill(kWillowCut), SkillResult::Waiting);
        if (byKey)
            world.Press(platform::Key::Tab);
        else
            world.Click(ProjectToScreen(g_pLifeEntityMgr->Find(kNext)->GetMidPos()).value().point);
        // The attack key is pressed while the skill waits and must neither displace it nor bring
        // the old target back.
        world.Press(platform::Key::Space);
        world.RunFor(3);
        EXPECT_THAT(world.TakeRequests("42"), ElementsAre(HasSubstr("224E")));
    }
}

TEST_F(MyPlayerOrders, EachPressOfTheAttackKeyStrikesOnceInAnyShape)
{
    AddFoe(kFoe, 2, 2);
    me.Teleport(GridCellCentre(me.GetPosition()));
    // With single attacks, a further blow can come only from a further press, so requests can be
    // counted against presses.
    me.m_iAttackRepeat = CMyPlayer::kSingleAttack;
    g_pLifeEntityMgr->SelectTarget(kFoe);
    // The number in the second message is 0x07D1, which is 2001, the same as kBandit. The first
    // carries none.
    for (const char* shape : {"38", "37 D1070000"})
    {
        SCOPED_TRACE(shape);
        world.Receive(shape);
        world.RunFor(2);
        world.Press(platform::Key::Space);
        EXPECT_THAT(world.TakeRequests("41"), SizeIs(1));
        BeginBlow();
        world.Frames(2);
        // This press falls into the running blow: it is kept and sent once the blow is over,
        // neither lost nor sent at once.
        world.Press(platform::Key::Space);
        EXPECT_THAT(world.TakeRequests("41"), IsEmpty()) << "it waits for the blow";
        ASSERT_TRUE(world.RunUntil([this] { return !world.TakeRequests("41").empty(); }, 3));
        BeginBlow();
        world.RunFor(3);
        EXPECT_THAT(world.TakeRequests("41"), IsEmpty());
    }
}

// The player is busy with one skill while a second one waits. The attack key must leave the second
// in place, so 42 goes out next.
TEST_F(MyPlayerOrders, TheAttackKeyTakesNoSkillAwayThatWaits)
{
    AddFoe(kFoe, 2, 2);
    me.Teleport(GridCellCentre(me.GetPosition()));
    me.m_iAttackRepeat = CMyPlayer::kSingleAttack;
    g_pLifeEntityMgr->SelectTarget(kFoe);
    BeginVigour();
    ASSERT_EQ(me.UseSkill(kWillowCut), SkillResult::Waiting);
    world.Press(platform::Key::Space);
    ASSERT_TRUE(world.RunUntil([this] { return !world.TakeRequests("42").empty(); }, 5));

    // Once it has been used, a blow can follow it.
    world.Receive("42 0A00 0700 01 BD1B0000" + HexOf(me.GetPosition()) + "00 214E 01 214E 01");
    world.Frames(2);
    // With no skill waiting any more, the same key pressed during the skill now leads to a blow.
    world.Press(platform::Key::Space);
    EXPECT_TRUE(world.RunUntil([this] { return !world.TakeRequests("41").empty(); }, 5));
}

TEST_F(MyPlayerOrders, LootAndPetsCanBeClickedDuringABlow)
{
    AddFoe(kFoe, 2, 2);
    const CPet& pet = world.AddPet(TestWorld::kMyPetSid, kFox, world.Near(4, 8));
    const Vector3 coins = world.Near(-4, 8);
    world.DropCoins(5, coins);
    const Vector3 place = me.GetPosition();
    // Starts a blow, clicks in the middle of it and checks that the click did not break it off;
    // the four seconds after that leave time for a walk.
    const auto clickDuringBlow = [&](Point pixel) {
        g_pLifeEntityMgr->SetActionOf(TestWorld::kMySid, {ActionType::MeleeAttack, kFoe});
        world.Frames(2);
        world.Click(pixel);
        EXPECT_EQ(me.GetActionState(), ActionState::MeleeAttack);
        world.RunFor(4);
    };

    clickDuringBlow(ProjectToScreen(pet.GetMidPos()).value().point);
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), TestWorld::kMyPetSid);
    // A click on the pet only selects it; the player does not walk there.
    EXPECT_EQ(me.GetPosition(), place);

    world.TakeRequests();
    clickDuringBlow(PixelOf(coins));
    // The coins lie some way off, so the request shows that the player went there after the blow.
    // The 0500 in it is their id, 5.
    EXPECT_THAT(world.TakeRequests("59"), ElementsAre("5901020500"));
}

// Letting go of the walking key normally ends a walk. Here a blow has taken its place, and the
// release must not stop the repeated attack.
TEST_F(MyPlayerOrders, AKeyThatIsLetGoDuringABlowEndsNoFight)
{
    AddFoe(kFoe, 0, 4);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    world.KeyDown(platform::Key::W);
    world.RunFor(0.3);
    world.Press(platform::Key::Space);
    ASSERT_TRUE(world.RunUntil([this] { return !world.TakeRequests("41").empty(); }));
    BeginBlow();
    world.KeyUp(platform::Key::W);
    world.RunFor(2);
    EXPECT_TRUE(me.m_attack.repeats);
}

TEST_F(MyPlayerOrders, AKeyThatIsLetGoDuringASkillLeadsNoFurther)
{
    world.KeyDown(platform::Key::W);
    world.RunFor(0.4);
    BeginVigour();
    world.Frames(2);
    world.KeyUp(platform::Key::W);
    // Taken after the key is released and with the skill still running: no rest of the walk may be
    // made up for when the skill ends.
    const Vector3 place = me.GetPosition();
    world.RunFor(4);
    EXPECT_EQ(me.GetPosition(), place);
}

TEST_F(MyPlayerOrders, WhoIsClickedDuringASkillIsVisitedAfterIt)
{
    AddFoe(kFoe, 2, 2);
    world.Receive("42 0A00 0700 01 BD1B0000" + HexOf(me.GetPosition()) + "00 214E 01 214E 01");
    // Ends the repeated attack, so that after the skill only the visit is left to do.
    me.m_attack.repeats = false;
    ASSERT_TRUE(me.IsOwnAndEngaged());
    world.AddNpc(20005, 1001, world.Near(14, 0), kNoCamp);
    me.SetInteractTarget(InteractKind::Npc, 20005, world.Near(14, 0), 0);
    // Clears earlier walking requests, so that the check below sees only one caused by the
    // interaction.
    world.TakeRequests("22");
    me.Interact();
    world.Frames(2);
    EXPECT_THAT(world.TakeRequests("22"), IsEmpty()) << "the server would see it walk";
    world.RunFor(5);
    EXPECT_THAT(world.TakeRequests("57"), ElementsAre(StartsWith("5701")));
}

// The player is walking up for a talk, an attack or a skill when it uses another skill on the way.
// That skill may hold the first order up but not replace it.
TEST_F(MyPlayerOrders, ASkillUsedInPassingOnlyDelaysWhatThePlayerWalksUpFor)
{
    constexpr int kElder = 20005;
    const Vector3 home = world.Near(14, 2);
    world.AddNpc(kElder, 1001, home, kNoCamp);
    AddFoe(kFoe, 14, 0);
    const auto talk = [&] { WalkUpTo(InteractKind::Npc, kElder, home); };
    const auto attack = [this] { me.AttackTarget(); };
    const auto useSkill = [this] { me.UseSkill(kWhirlingLeaves); };
    // The number is the distance still to go when the second skill is used. At 6 the answer finds
    // the player still walking, at 1.2 already there.
    const std::tuple<std::function<void()>, float, std::string, TargetType> cases[] = {
        {talk, 6.0f, "5701", TargetType::Self},     {attack, 6.0f, "4100", TargetType::Self},
        {attack, 1.2f, "4100", TargetType::Self},  // it is there before the answer
        {attack, 6.0f, "4100", TargetType::Friend}, {useSkill, 6.0f, "42....BE1B0000", TargetType::Self},
    };
    for (const auto& [order, left, request, helped] : cases)
    {
        // Changes whom the skill is for, because the foe is selected and a skill for friends has
        // to find its target in another way than one for the player itself.
        g_pTableMgr->skills.Find(kIronVigour)->targetType = static_cast<uint8_t>(helped);
        SCOPED_TRACE(fmt::format("{}, {}", request, left));
        me.Teleport(GridCellCentre(world.Near(0, 0)));
        me.ResetToStand();
        g_SkillBook.StartSharedCoolDown(0);
        g_pLifeEntityMgr->SelectTarget(kFoe);
        order();
        ASSERT_TRUE(world.RunUntil(
            [this, near = left] { return me.GetPosition().FlatDistance(me.Mover().GetTarget()) < near; }));
        // A skill refused for want of mana must not cost the player its order either.
        me.SetMP(0);
        EXPECT_EQ(me.UseSkill(kWillowCut), SkillResult::Refused);
        me.SetMP(100);
        EXPECT_EQ(me.UseSkill(kIronVigour), SkillResult::Sent);
        // Removes the request of the skill used in passing. In the last case, the id BE1B0000 also
        // tells the awaited skill from it.
        world.TakeRequests();
        world.RunFor(0.4);
        BeginVigour();
        world.RunFor(6);
        EXPECT_THAT(world.TakeRequests(), Contains(ContainsRegex(request)));
    }
}
