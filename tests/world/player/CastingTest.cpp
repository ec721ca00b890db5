// Skills that take a while to cast, most of them aimed at the ground.

#include "data/TableMgr.h"
#include "settings/OptionMgr.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "windows/shell/UIGameInfo.h"

#include <gmock/gmock.h>

using namespace testing;
using namespace sample_skill;

using Casting = MyPlayerFixture;

// UseSkill only starts the aiming; ExecuteSkill with a point sends the request, and a second try a
// moment later is turned down. In the request C11B0000 is the skill, 0x1BC1 or 7105, then come 12
// bytes of position, and 214E is sid 20001, the foe found near the point although no target was
// passed.
TEST_F(Casting, ASkillAimedAtTheGroundAsksOnceForItsCast)
{
    AddFoe(kFoe, 6, 0);
    EXPECT_EQ(me.UseSkill(kFallingStar), SkillResult::Waiting);
    const Vector3 point = world.Near(6, 1);
    me.ExecuteSkill(kFallingStar, &point, kNoSid, true);
    world.RunFor(1);
    EXPECT_EQ(me.ExecuteSkill(kFallingStar, &point, kNoSid, true), SkillResult::NotNow);
    EXPECT_THAT(world.TakeRequests("49"), ElementsAre(MatchesRegex("4910C11B0000.{24}214E")));
}

TEST_F(Casting, ASkillAimedAtTheGroundFallsOnWhoeverMayBeFoughtThere)
{
    AddFoe(kFoe, 14, 0);
    CPlayer& rival = world.AddPlayer(8, world.Near(6, 0));
    rival.m_iCamp = 3500;
    me.m_iCamp = 3501;
    // Returns the last four digits of the cast request, the sid of the target with its low byte
    // first, or nothing if no cast was sent. 0800 is the rival with sid 8. The foe stands 14 units
    // away at first and is out of the question.
    const auto targetIn = [&](ZoneType zone) {
        g_pTableMgr->zones.Find(TestWorld::kZoneId)->zoneType = zone;
        world.RunFor(4);  // nobody answers the cast before
        const Vector3 point = world.Near(6, 1);
        me.ExecuteSkill(kFallingStar, &point, kNoSid, true);
        world.RunFor(1);
        const std::vector<std::string> casts = world.TakeRequests("49");
        return casts.empty() ? "" : casts[0].substr(casts[0].size() - 4);
    };
    EXPECT_EQ(targetIn(ZoneType::Ordinary), "0800");
    EXPECT_EQ(targetIn(ZoneType::Cooperative), "");
    // Protection spares the rival in an ordinary zone but not in a contested one or in battle.
    rival.AddBuff(TestWorld::Buff(BuffKind::Protection));
    EXPECT_EQ(targetIn(ZoneType::Ordinary), "");
    EXPECT_EQ(targetIn(ZoneType::Contested), "0800");
    EXPECT_EQ(targetIn(ZoneType::Battle), "0800");
    // Now the foe stands where the rival does, and the request must name the foe, 214E, and not
    // 0800.
    g_pLifeEntityMgr->Find(kFoe)->SetPosition(world.Near(6, 0));
    EXPECT_EQ(targetIn(ZoneType::Contested), "214E") << "or the skill would hit nobody but the player";
}

TEST_F(Casting, ASkillFallsOnTheSpotThatWasChosen)
{
    AddFoe(kFoe, 6, 0);
    me.Teleport(GridCellCentre(me.GetPosition()));
    BeginStar(world.Near(6, 1));
    // The foe moves after the cast has begun. The skill must still carry the first 8 bytes of the
    // chosen point and not follow the foe.
    g_pLifeEntityMgr->Find(kFoe)->SetPosition(world.Near(7, 0));
    world.RunFor(3);
    EXPECT_THAT(world.TakeRequests("42"), ElementsAre(HasSubstr(HexOf(world.Near(6, 1)).substr(0, 16))));
}

TEST_F(Casting, AnAreaSkillIsCastWhereverThePlayerClicks)
{
    AddFoe(kFoe, 2, 3);
    me.Teleport(GridCellCentre(me.GetPosition()));
    const Vector3 spot = world.Near(3, 3);
    // Each case sets up something that could swallow the click or turn it into another order: an
    // option, loot on the ground, the player's own body or a running skill.
    const std::tuple<const char*, Vector3, std::function<void()>> cases[] = {
        {"without walking by mouse", spot, [] { g_pOptionMgr->mouseMove = false; }},
        {"at loot", spot, [&] { world.DropCoins(5, spot); }},
        {"at its own feet", me.GetPosition(), [] {}},
        {"during another skill", spot,
         [this] {
             world.Receive("42 0A00 0700 01 BD1B0000" + HexOf(me.GetPosition()) + "00 214E 01 214E 01");
         }},
    };
    for (const auto& [what, place, prepare] : cases)
    {
        SCOPED_TRACE(what);
        world.RunFor(4);  // nobody answers the cast before
        // The frames let the preparation take effect, and the requests it caused are thrown away
        // before the count.
        prepare();
        world.Frames(2);
        world.TakeRequests();
        ASSERT_EQ(me.UseSkill(kFallingStar), SkillResult::Waiting);
        world.Click(PixelOf(place));
        world.ClickAgain();  // who clicks twice does not walk there instead
        world.RunFor(2);
        EXPECT_THAT(world.TakeRequests("49"), SizeIs(1));
        EXPECT_FALSE(me.IsAiming());
        // Undoes the first case, so that the later ones run with walking by mouse again.
        g_pOptionMgr->mouseMove = true;
    }

    // A cast that cannot reach is not begun.
    AddFoe(kFoe + 1, 4, 24);
    me.UseSkill(kFallingStar);
    world.Click(PixelOf(world.Near(4, 24)));
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests("49"), IsEmpty());

    g_pLifeEntityMgr->SelectTarget(kNoSid);
    me.UseSkill(kFallingStar);
    // The right button is pressed right on a foe. It must end the aiming without selecting that
    // foe as well.
    world.Click(PixelOf(g_pLifeEntityMgr->Find(kFoe)->GetMidPos()), platform::MouseButton::Right);
    EXPECT_FALSE(me.IsAiming());
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kNoSid) << "this press only ended the aiming";
}

TEST_F(Casting, ACastEndsInItsSkillOrTheServerIsTold)
{
    const std::string skill = "42";
    const std::string cancel = "4911";
    // Each event comes in the middle of a cast. The last column is the one message that must
    // follow: 42 if the skill goes ahead, 4911 if the cast is called off.
    const std::tuple<const char*, std::function<void()>, std::string> events[] = {
        {"whoever stood there first is gone", [] { g_pLifeEntityMgr->Delete(kFoe); }, skill},
        {"another skill", [this] { me.UseSkill(kWillowCut); }, skill},
        {"meditation",
         [this] {
             me.SetCombatStance(false, true);
             CUIGameInfo::RequestModeToggle();
         },
         skill},
        {"the mana is gone", [this] { me.SetMP(0); }, cancel},
        {"nobody is left there",
         [] {
             g_pLifeEntityMgr->Delete(kFoe);
             g_pLifeEntityMgr->Delete(kFoe + 1);
         },
         cancel},
    };
    for (const auto& [what, happen, answer] : events)
    {
        SCOPED_TRACE(what);
        // Events may delete the foes, so both are added anew in every round. With two of them near
        // the spot, one can go and the skill still has somebody to hit.
        AddFoe(kFoe, 6, 0);
        AddFoe(kFoe + 1, 6, 1);
        g_pLifeEntityMgr->SelectTarget(kFoe + 1);
        me.Teleport(GridCellCentre(world.Near(0, 0)));
        me.ResetToStand();
        me.SetMP(100);
        world.RunFor(1);
        world.TakeRequests();
        BeginStar(world.Near(6, 1));
        world.RunFor(0.5);
        happen();
        world.RunFor(1.2);
        // The prefix 4 covers both 42 and 49, so this also rules out a cancelled cast that sends
        // its skill anyway, or one that ends without a word.
        EXPECT_THAT(world.TakeRequests("4"), ElementsAre(StartsWith(answer)));
        EXPECT_TRUE(me.IsReadyForCommand());
        // An attack that goes on repeating would send requests into the next round.
        me.m_attack.repeats = false;
    }
}

TEST_F(Casting, ACastThatEndsEarlyIsSeenToEnd)
{
    AddFoe(kFoe, 6, 0);
    const CPlayer& caster = world.AddPlayer(8, world.Near(2, 2));
    const std::string spot = HexOf(world.Near(6, 1));
    // The three ways a cast can end: it is called off, its skill hits the foe, or its skill hits
    // nobody, which is the 00 at the end of the last message.
    for (const std::string& end :
         {std::string("49 11 0800"), "42 0A00 0800 01 C11B0000" + spot + "00 214E 01 214E 01",
          "42 0A00 0800 01 C11B0000" + spot + "00 214E 00"})
    {
        SCOPED_TRACE(end);
        world.Receive("49 10 0800" + spot + "214E C11B0000");
        world.RunFor(0.3);
        ASSERT_EQ(caster.GetActionState(), ActionState::Casting);
        world.Receive(end);
        // Checked without a frame in between: the message itself has to end the casting state, and
        // the 4 seconds after it are for the body to come to rest.
        EXPECT_NE(caster.GetActionState(), ActionState::Casting);
        world.RunFor(4);
        EXPECT_EQ(caster.GetMotion(), Motion::Stand);
    }
}

TEST_F(Casting, ASkillThatIsChosenDuringACastFollowsIt)
{
    AddFoe(kFoe, 2, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.Teleport(GridCellCentre(me.GetPosition()));
    const std::string spot = HexOf(world.Near(2, 1));
    world.Receive("49 10 0700" + spot + "214E C11B0000");
    world.RunFor(1);
    // Chosen while the star is still being cast, so it has to wait. First the star's own 42 goes
    // out with C11B0000, and only after the server has granted it does BD1B0000 follow.
    me.UseSkill(kWillowCut);
    world.RunFor(0.6);
    EXPECT_THAT(world.TakeRequests("42"), ElementsAre(HasSubstr("C11B0000")));
    world.Receive("42 0A00 0700 01 C11B0000" + spot + "00 214E 01 214E 01");
    world.RunFor(3);
    EXPECT_THAT(world.TakeRequests("42"), ElementsAre(HasSubstr("BD1B0000")));
}

TEST_F(Casting, NoBlowTakesThePlaceOfACastThatAFighterHasAskedFor)
{
    // Gives this skill a cast time, so that it asks with 4910 first instead of striking at once.
    g_pTableMgr->skills.Find(kWillowCut)->castTime.base = 2;
    AddFoe(kFoe, 2, 0);
    me.Teleport(GridCellCentre(me.GetPosition()));
    g_pLifeEntityMgr->SelectTarget(kFoe);
    // The repeating attack would strike whenever the player seems idle; while the answer to the
    // cast is outstanding it must hold back.
    me.m_attack.repeats = true;
    EXPECT_EQ(me.UseSkill(kWillowCut), SkillResult::Sent);
    // The sid is 8, so this must not end the player's own waiting, or a blow would slip in.
    world.Receive("49 11 0800");  // somebody else's ends
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests("4"), ElementsAre(StartsWith("4910")));
}

TEST_F(Casting, TheWeaponStaysDrawnDuringACast)
{
    AddFoe(kFoe, 6, 0);
    BeginStar(world.Near(6, 1));
    world.TakeRequests();
    // Outside a cast this key draws or sheathes the weapon and sends a 43.
    world.Press(platform::Key::X);
    EXPECT_TRUE(me.m_bCombatStance && me.m_casting.running);
    EXPECT_THAT(world.TakeRequests("43"), IsEmpty());
}

TEST_F(Casting, WalkingAwayFromACastIsNotStoppedByItsEcho)
{
    AddFoe(kFoe, 6, 0);
    BeginStar(world.Near(6, 1));
    ASSERT_TRUE(me.m_casting.running);
    ASSERT_TRUE(me.MoveToPoint(world.Near(3, 30)));
    EXPECT_THAT(world.TakeRequests("49"), ElementsAre("4911"));
    // The server repeats the cancellation with the player's own sid. By then the body is walking,
    // and this late echo must not stop it.
    world.Receive("49 11 0700");
    world.RunFor(0.5);
    EXPECT_TRUE(me.IsBusy());
}

TEST_F(Casting, WhoeverWalksOffBeforeItsCastBeginsGoesOn)
{
    AddFoe(kFoe, 6, 0);
    ASSERT_TRUE(me.MoveToPoint(world.Near(3, 30)));
    // The server's consent arrives when the body is already on its way. The cast is refused with
    // 4911 and the walk goes on.
    BeginStar(world.Near(6, 1));
    world.RunFor(0.5);
    EXPECT_TRUE(me.IsBusy());
    EXPECT_FALSE(me.m_casting.running);
    EXPECT_THAT(world.TakeRequests("49"), ElementsAre("4911"));
}

TEST_F(Casting, AHarvestIsAskedForOnlyByWhoeverIsStillAtWork)
{
    // The harvest begins with the weapon put away, and what this sends is cleared first, because
    // the checks below look at all requests without a filter.
    me.SetCombatStance(false, true);
    world.RunFor(2);
    world.TakeRequests();
    world.Receive("AC 07 0A00 14000100 07000000 01000000 00000000");
    world.RunFor(1);
    // Meditation is asked for in the middle of the work and must be refused without interrupting
    // it. The harvest is requested by 3.2 seconds after it began.
    CUIGameInfo::RequestModeToggle();
    EXPECT_FALSE(me.m_bMeditating);
    world.RunFor(2.2f);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("AC09140001003D000000"));

    world.Receive("AC 07 0A00 14000100 07000000 01000000 00000000");
    world.RunFor(1);
    // Drawing the weapon ends the work: the client reports the stance and the cancellation, and no
    // AC09 follows in the next 3 seconds.
    world.Press(platform::Key::X);
    world.RunFor(3);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("4301", "4911")) << "it draws its weapon instead";
}

TEST_F(Casting, AHarvestIsTheSameInAnyShapeAndAfterAHit)
{
    AddFoe(kFoe, 2, 2);
    me.SetCombatStance(false, true);
    // First in the player's own shape, then in another; a hit in the middle may not end the work
    // or change its request.
    for (const char* shape : {"38", "37 D1070000"})
    {
        world.Receive(shape);
        world.RunFor(1);
        world.TakeRequests();
        world.Receive("AC 07 0A00 14000100 07000000 02000000 00000000");
        world.RunFor(1);
        g_pLifeEntityMgr->ReactToHit(kFoe, TestWorld::kMySid);
        world.RunFor(2.2f);
        // The last number follows the order received: 01 was answered with 3D in the test above,
        // 02 is answered with 3E here.
        EXPECT_THAT(world.TakeRequests("AC"), ElementsAre("AC09140001003E000000")) << shape;
    }
}

TEST_F(Casting, AnAppraisalIsSentAtTheEndOfItsBarUnlessCancelled)
{
    constexpr int32_t kSword = 1001;
    me.AddInvenItem({.itemId = kSword, .count = 1, .slot = 12});
    me.m_casting.offeredSlot = 12;
    me.m_casting.OnAppraiseConfirmed();
    EXPECT_TRUE(me.m_casting.CancelCasting(false));
    // Nothing is running any more, so the second call returns false and sends no further 4911.
    EXPECT_FALSE(me.m_casting.CancelCasting(false));
    EXPECT_THAT(world.TakeRequests("49"), ElementsAre("4911"));

    // Another like it may have come into its place.
    me.m_casting.OnAppraiseConfirmed();
    // The item in slot 12 changes while the bar is running. The appraisal was meant for the one
    // before, so nothing may be sent for the new one.
    me.UpdateInvenItem({.itemId = kSword, .grade = 1, .count = 1, .slot = 12});
    world.RunFor(4);
    EXPECT_THAT(world.TakeRequests("59"), testing::IsEmpty());

    me.m_casting.OnAppraiseConfirmed();
    // The bar ends between 3.4 and 3.7 seconds. The request is sent then and names slot 12 as
    // 0C00, with the low byte first.
    world.RunFor(3.4f);
    EXPECT_TRUE(me.m_casting.IsAppraising());
    world.RunFor(0.3f);
    EXPECT_FALSE(me.m_casting.IsCastingBarShown());
    EXPECT_THAT(world.TakeRequests("59"), ElementsAre("59410C00"));

    BeginStar(world.Near(6, 1));
    me.m_casting.OnAppraiseConfirmed();
    EXPECT_THAT(world.TakeRequests("49"), ElementsAre("4911")) << "the cast is over";
    // Here the server's consent to a cast arrives while the appraisal is running. The cast is
    // called off, and the appraisal keeps its bar.
    BeginStar(world.Near(6, 1));
    EXPECT_THAT(world.TakeRequests("49"), ElementsAre("4911")) << "one that comes late does not begin";
    EXPECT_TRUE(me.m_casting.IsAppraising());
}
