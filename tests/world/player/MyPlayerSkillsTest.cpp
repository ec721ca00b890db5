/*
 * Drives the local player's skills through whole exchanges: a skill is asked for or a server
 * message arrives, the world runs for some time, and the requests that the player sent are
 * compared as hex text. Foes stand at offsets from the starting point, which decides whether a
 * skill goes out at once or after an approach. Several tests edit rows of the shared skill table
 * before the skill starts, because the behaviour under test is read from there. Taking the
 * requests also empties the queue, so each check sees what was sent since the one before.
 */
#include "base/ByteWriter.h"
#include "data/TableMgr.h"
#include "settings/OptionMgr.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "world/player/Relations.h"

#include <gmock/gmock.h>

using namespace testing;
using namespace sample_item;
using namespace sample_skill;

using MyPlayerSkills = MyPlayerFixture;

// The expected tail reads as target 224E, count 02, then 224E and 214E. Ids are little-endian, so
// 20002 or 0x4E22 is written 224E. The third foe stands 12 units beyond the target and must not be
// named.
TEST_F(MyPlayerSkills, WalksIntoRangeAndNamesEverybodyInTheArea)
{
    AddFoe(kFoe, 14, -2);
    AddFoe(kFoe + 1, 14, 0);
    AddFoe(kFoe + 2, 26, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe + 1);

    me.SetMP(1);
    EXPECT_EQ(me.UseSkill(kWhirlingLeaves), SkillResult::Refused);
    me.SetMP(100);
    me.SetMoveMode(MoveMode::LightStep);  // the pace that no skill interrupts
    EXPECT_EQ(me.UseSkill(kWhirlingLeaves), SkillResult::NotNow);
    world.RunFor(4);
    EXPECT_THAT(world.TakeRequests("42"), ElementsAre(EndsWith("224E02224E214E")));
}

// With a villager selected, the skill has to move the selection to the foe nearby. On a safe tile
// it is refused and the selection stays as it was.
TEST_F(MyPlayerSkills, ASkillPicksAFoeBesideAVillagerAndNobodyWhereOneMayNotFight)
{
    constexpr int kElder = kFoe + 1;
    AddFoe(kFoe, 2, 0);
    world.AddNpc(kElder, 1001, world.Near(-2, 0), kNoCamp);
    me.Teleport(GridCellCentre(me.GetPosition()));
    struct
    {
        bool safe;
        int selected;
        SkillResult result;
        int target;
    } const cases[] = {
        {true, kNoSid, SkillResult::Refused, kNoSid},
        {true, kElder, SkillResult::Refused, kElder},
        {false, kElder, SkillResult::Sent, kFoe},
    };
    for (const auto& [safe, selected, result, target] : cases)
    {
        SCOPED_TRACE(testing::Message() << safe << " " << selected);
        // This is a reference into the map, so a change outlives the round. Each case therefore
        // sets or clears the flag explicitly.
        uint8_t& flags = TileAt(me.GetPosition()).flags;
        flags = safe ? flags | tile_flag::kSafeZone : flags & ~tile_flag::kSafeZone;
        g_pLifeEntityMgr->SelectTarget(selected);
        EXPECT_EQ(me.UseSkill(kWillowCut), result);
        EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), target);
    }
}

TEST_F(MyPlayerSkills, ASkillRefusedAtTheEndOfItsApproachLeavesThePlayerFree)
{
    AddFoe(kFoe, 20, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    ASSERT_EQ(me.UseSkill(kWhirlingLeaves), SkillResult::NotNow);
    // The mana is there when the approach begins and gone when it ends. The second check of the
    // cost must drop the stored skill and send nothing.
    me.SetMP(0);
    world.RunFor(6);
    EXPECT_THAT(world.TakeRequests("42"), IsEmpty());
    EXPECT_TRUE(me.IsReadyForCommand());
    EXPECT_FALSE(me.HasPendingAction());
}

TEST_F(MyPlayerSkills, WhoIsFelledByOthersIsNotRunUpTo)
{
    AddFoe(kFoe, 20, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    ASSERT_EQ(me.UseSkill(kWillowCut), SkillResult::NotNow);
    world.RunFor(0.5);
    // The message names the foe, 214E, and player 8, 0800. With the foe dead, the approach that is
    // under way has lost its purpose and must stop within the half unit allowed below.
    world.Receive("16 214E 0800 00000000 00000000 FFFFFFFF 00 00000000 00 00");
    world.Frames(2);
    const Vector3 place = me.GetPosition();
    world.RunFor(1);
    EXPECT_LT(me.GetPosition().Distance(place), 0.5f);
}

TEST_F(MyPlayerSkills, AShapeShifterHasTheSkillsOfItsForm)
{
    constexpr uint8_t kSnake = 4;
    g_pTableMgr->skills.Find(kIronVigour)->weaponReq = kSnake;
    // Form 113 alone meets the requirement set above. Forms on either side of it, 102 and 114, and
    // no form at all are refused without a message box.
    for (const uint8_t other : {0, 102, 114})
    {
        me.m_byForm = other;
        EXPECT_EQ(me.UseSkill(kIronVigour), SkillResult::Refused) << int{other};
        EXPECT_EQ(world.MessageBoxText(), "") << "an error";
    }
    me.m_byForm = 113;
    EXPECT_EQ(me.UseSkill(kIronVigour), SkillResult::Sent);
}

TEST_F(MyPlayerSkills, AHelpingSkillIsForThePlayerWhileItsPetIsSelected)
{
    g_pTableMgr->skills.Find(kIronVigour)->targetType = static_cast<uint8_t>(TargetType::Friend);
    me.m_iCamp = 2000;
    world.AddPet(TestWorld::kMyPetSid, kFox, world.Near(1, 0), me.m_iCamp);
    g_pLifeEntityMgr->SelectTarget(TestWorld::kMyPetSid);
    world.TakeRequests();
    me.UseSkill(kIronVigour);
    world.RunFor(1);
    // The tail is target 0700, count 01, then 0700 again: the skill went to the player, whose id
    // is 7, and not to the selected pet.
    EXPECT_THAT(world.TakeRequests("42"), ElementsAre(EndsWith("0700010700")));
}

TEST_F(MyPlayerSkills, TheProtectedFightMonstersAndHelpTheirFriends)
{
    AddFoe(kFoe, 2, 1);
    AddFoe(kFoe + 1, 2, 2);
    me.m_iCamp = 2000;
    world.AddPlayer(8, world.Near(1, 1)).m_iCamp = me.m_iCamp;
    // Protection must not stop the player from hitting monsters. Player 8 stands in the same area
    // but shares the camp, so the first request names the two foes and the second, once the skill
    // is a friendly one, names 7 and 8.
    me.AddBuff(TestWorld::Buff(BuffKind::Protection));
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.UseSkill(kWhirlingLeaves);
    world.RunFor(4);
    EXPECT_THAT(world.TakeRequests("42"), ElementsAre(EndsWith("02214E224E")));

    SkillTableRow& whirl = *g_pTableMgr->skills.Find(kWhirlingLeaves);
    whirl.targetType = static_cast<uint8_t>(TargetType::Friend);
    whirl.areaKind = 1;
    me.UseSkill(kWhirlingLeaves);
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests("42"), ElementsAre(EndsWith("0207000800")));
}

TEST_F(MyPlayerSkills, TheServerHearsOfASkillThatMissesAndOfASlowOne)
{
    AddFoe(kFoe, 2, 0);
    g_pTableMgr->skills.Find(kWillowCut)->reactionFlag = 1;
    // The byte after the skill's target says whether it landed. The report FE with the sequence
    // number 05 is due both for a miss and for a hit at a low attack speed.
    for (const auto& [speed, landed] : {std::pair(1000, "00"), {400, "01"}})
    {
        SCOPED_TRACE(speed);
        me.m_wAttackSpeed = static_cast<uint16_t>(speed);
        world.Receive("42 0A00 0700 05 BD1B0000" + HexOf(world.Near(2, 0)) + "00 214E 01 214E" + landed);
        world.RunFor(3);
        EXPECT_THAT(world.TakeRequests("FE"), ElementsAre("FE05"));
    }
}

TEST_F(MyPlayerSkills, AWeaponThatFliesOnReportsItsSkillAndNotTheNextBlow)
{
    FaceFoe(world.Near(0, 8));
    me.AddInvenItem(ItemAt(item_slot::kWeapon, kSword));
    g_pOptionMgr->motionBlurLevel = 0;
    SkillTableRow& thrown = *g_pTableMgr->skills.Find(kWillowCut);
    thrown.statCode = 20;
    // The strike comes after 1.5 seconds, but the body must stand again within 1.4. That leaves a
    // gap in which the next blow can begin while the first strike is still on its way.
    thrown.strikeSeconds = 1.5f;
    std::swap(thrown.phases[0], thrown.phases[1]);

    me.m_hitTargets = {kFoe};
    g_pLifeEntityMgr->SetActionOf(me.GetSID(), {ActionType::Skill, kFoe, kWillowCut, {}, 41});
    ASSERT_TRUE(world.RunUntil([this] { return me.GetMotion() == Motion::Stand; }, 1.4));
    me.m_attack.targetSid = kFoe;
    GrantAttack(42);
    world.RunFor(2);
    // The sequence numbers 41 and 42 are 29 and 2A in hex. Both must be reported, so the late
    // strike may neither take the number of the new blow nor be lost to it.
    EXPECT_THAT(world.TakeRequests(), AllOf(Contains("FE29"), Contains("FE2A")));
}

TEST_F(MyPlayerSkills, ASkillThatTheBodyCannotShowLeavesItFree)
{
    AddFoe(kFoe, 2, 0);
    // No motion can be played for this clip number. The skill still locks the player at first, and
    // the lock has to end by itself.
    g_pTableMgr->skills.Find(kWillowCut)->phases[1].clip = 99'999;
    world.Receive("42 0A00 0700 05 BD1B0000" + HexOf(world.Near(2, 0)) + "00 214E 01 214E 01");
    EXPECT_TRUE(me.IsMotionLocked());
    world.RunFor(1);
    EXPECT_FALSE(me.IsMotionLocked());
}

TEST_F(MyPlayerSkills, AnItemsSkillDisturbsNoOther)
{
    AddFoe(kFoe, 2, 0);
    const std::string point = HexOf(world.Near(2, 0));
    world.Receive("42 0A00 0700 05 BD1B0000" + point + "00 214E 01 214E 01");
    me.m_skillInHand.itemTargetSid = TestWorld::kMySid;
    me.StartSkillFromItem(kIronVigour);
    world.Receive("42 0A00 0700 06 C01B0000" + point + "00 0700 01 0700 01");
    world.RunFor(2);
    // The item's skill, number 06, reports first and the skill that was already running, number
    // 05, still reports afterwards. Neither report replaces the other.
    EXPECT_THAT(world.TakeRequests("FE"), ElementsAre("FE06", "FE05"));
}

TEST_F(MyPlayerSkills, ASkillThatBeginsDuringAMeditationEndsIt)
{
    const auto castFromItem = [this] {
        me.m_skillInHand.itemTargetSid = TestWorld::kMySid;
        me.StartSkillFromItem(kIronVigour);
    };
    // The first round asks for the skill through an item and the second does nothing, so there the
    // skill begins by the server's word alone. Both have to end the meditation in the same way.
    for (const auto& ask : {std::function<void()>(castFromItem), std::function<void()>([] {})})
    {
        me.SetCombatStance(false, true);
        g_pLifeEntityMgr->SetStance(TestWorld::kMySid, true, false);
        world.RunFor(2);
        ask();
        BeginVigour();
        world.Frames(3);
        EXPECT_THAT(world.TakeRequests("82"), SizeIs(1)) << "the server hears of it";
        // The answer to the request that ended the meditation arrives while the skill is playing.
        // Treating it as a fresh change of stance would cut the skill short and lose its report.
        world.Receive("82 05 0700 00");
        world.RunFor(3);
        EXPECT_THAT(world.TakeRequests("FE"), SizeIs(1)) << "its answer does not cut the skill off";
        EXPECT_FALSE(me.m_bMeditating);
        EXPECT_EQ(me.GetClip(), me.GetStandClip());
        EXPECT_TRUE(me.IsReadyForCommand());
    }
}

TEST_F(MyPlayerSkills, ASkillThatIsHeldLandsWhateverIsInTheHands)
{
    SkillTableRow& held = *g_pTableMgr->skills.Find(kWillowCut);
    held.statCode = 20;
    // Swapping the first two phases puts the motions in another order. The strike must still land
    // for each of the listed weapon kinds, and the lock must be gone after 5 seconds.
    std::swap(held.phases[0], held.phases[1]);
    AddFoe(kFoe, 2, 0);
    for (const AttackKind kind :
         {AttackKind::Unarmed, AttackKind::Fan, AttackKind::Charm, AttackKind::Bow, AttackKind::Sword})
    {
        SCOPED_TRACE(static_cast<int>(kind));
        me.m_attackKind = kind;
        world.Receive("42 0A00 0700 05 BD1B0000" + HexOf(world.Near(2, 0)) + "00 214E 01 214E 01");
        world.RunFor(5);
        EXPECT_THAT(world.TakeRequests("FE"), ElementsAre("FE05"));
        EXPECT_FALSE(me.IsMotionLocked());
    }
}

TEST_F(MyPlayerSkills, ADashEndsWhereTheServerPutsThePlayer)
{
    // At 10 units a second the dash covers about 3 units in the 0.3 seconds below, so it is
    // clearly under way when the server moves the player.
    g_pTableMgr->skills.Find(kWillowCut)->phases[1].moveSpeed = 10;
    AddFoe(kFoe, 20, 0);
    g_pLifeEntityMgr->SetActionOf(me.GetSID(), {ActionType::Skill, kFoe, kWillowCut});
    world.RunFor(0.3);
    ASSERT_GT(me.GetPosition().FlatDistance(world.Near(0, 0)), 1);

    const Vector3 home = world.Near(-20, 8);
    world.Receive("24" + ToHex(ByteWriter().F32(home.x).F32(home.z).Data()));
    world.RunFor(2);
    EXPECT_LT(me.GetPosition().FlatDistance(home), 0.1f);
}

TEST_F(MyPlayerSkills, AFormThatBeginsOrEndsInAFightHoldsUpNeitherSkillNorBlow)
{
    AddFoe(kFoe, 2, 0);
    me.m_iClass = 50;
    me.m_wAttackSpeed = 2000;
    const std::string skill = "42 0A00 0700 05 BD1B0000" + HexOf(world.Near(2, 0)) + "00 214E 01 214E 01";
    // Both a skill and a blow are interrupted, each by the message that starts a form and by the
    // one that ends it. The action's number 05 must still be reported and the lock released.
    for (const std::string& action : {skill, std::string("41 00 0700 05 214E 00 00 01 00")})
    {
        for (const char* form : {"4D 02 AD1F0000 01 0A000000 01", "4D 03 AD1F0000"})
        {
            SCOPED_TRACE(action + ", " + form);
            world.Receive(action);
            world.Frames(2);
            world.Receive(form);
            world.RunFor(2);
            EXPECT_FALSE(me.IsMotionLocked());
            EXPECT_THAT(world.TakeRequests("FE"), ElementsAre("FE05"));
        }
    }
}
