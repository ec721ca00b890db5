/*
 * Checks which clip numbers a player picks for standing, attacking and idling. The table cases
 * write fields straight onto a bare CPlayer and ask it for a clip, while the combo and the gesture
 * run inside a TestWorld because they come out of actions and elapsed time. The selected target is
 * kept in the global g_pLifeEntityMgr and not in the player, so the standing cases need a world as
 * well.
 */
#include "tests/support/TestWorld.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Player.h"

#include <gtest/gtest.h>

namespace
{
struct Look
{
    int classCode = 53;
    AttackKind weapon = AttackKind::Sword;
    bool battle = true;
    bool riding = false;
    int furyState = 0;
    // Apply leaves this field out, because the target belongs to g_pLifeEntityMgr; the test
    // selects it.
    bool enemySelected = false;
};

void Apply(CPlayer& player, const Look& look)
{
    player.m_iClass = look.classCode;
    player.m_attackKind = look.weapon;
    player.m_bCombatStance = look.battle;
    player.m_bRiding = look.riding;
    player.m_iFuryState = look.furyState;
}
}  // namespace

TEST(PlayerClips, StandingFollowsWeaponStanceSizeAndTarget)
{
    using enum AttackKind;
    // The size threshold lies between 200 and 201: a bow stands in 44 at 200 and in 692 at 201.
    // Being enlarged gives way to the saddle, as the 151 at 201 shows.
    const struct
    {
        const char* name;
        Look look;
        int clip;
    } cases[] = {
        {"at peace", {.battle = false}, 21},
        {"at peace in the saddle", {.battle = false, .riding = true, .furyState = 201}, 151},
        {"at peace, enlarged, with a staff", {.weapon = Staff, .battle = false, .furyState = 201}, 692},
        {"at peace, enlarged, with a fan", {.weapon = Fan, .battle = false, .furyState = 201}, 21},
        {"a bow", {.classCode = 56, .weapon = Bow}, 44},
        {"a bow and an enemy", {.classCode = 56, .weapon = Bow, .enemySelected = true}, 45},
        {"a bow, enlarged", {.classCode = 56, .weapon = Bow, .furyState = 201}, 692},
        {"a bow, not quite enlarged", {.classCode = 56, .weapon = Bow, .furyState = 200}, 44},
        {"a staff, twice promoted", {.classCode = 72, .weapon = Staff}, 691},
        {"a tool, twice promoted", {.classCode = 73, .weapon = Tool}, 33},
        {"unarmed", {.weapon = Unarmed}, 32},
        {"an unarmed hunter", {.classCode = 56, .weapon = Unarmed}, 50},
        {"an unarmed beast, twice promoted", {.classCode = 70, .weapon = Unarmed}, 26},
        {"an unarmed beast and an enemy", {.classCode = 50, .weapon = Unarmed, .enemySelected = true}, 51},
        {"a spear in the saddle", {.classCode = 73, .weapon = Spear, .riding = true}, 177},
    };

    TestWorld world;
    const int wolf = world.AddNpc(20001, 2101, world.Near(3, 0)).GetSID();
    for (const auto& [name, look, clip] : cases)
    {
        CPlayer player;
        Apply(player, look);
        // The selection outlives the player of one round, so kNoSid has to clear what an earlier
        // case selected.
        g_pLifeEntityMgr->SelectTarget(look.enemySelected ? wolf : kNoSid);
        EXPECT_EQ(player.GetStandClip(), clip) << name;
    }
}

TEST(PlayerClips, AWeaponWithoutSuchAClipNamesNone)
{
    CPlayer player;
    Apply(player, {.weapon = AttackKind::HeavyTool});
    EXPECT_EQ(player.GetReadyClip(), kNoClip);
    EXPECT_EQ(player.GetCriticalAttackClip(), kNoClip);
    EXPECT_EQ(player.GetSkillClip(), kNoClip);
}

TEST(PlayerClips, AttackClipsDependOnTheClass)
{
    // Clip 685 counts for class 74 but not for 53, so the same number needs both classes to be
    // checked.
    const struct
    {
        int classCode;
        int clip;
        bool isAttack;
    } cases[] = {{50, 650, true},  {53, 650, true},  {53, 685, false}, {74, 685, true},
                 {52, 722, false}, {55, 100, false}, {53, 0, false}};

    CPlayer player;
    for (const auto& [classCode, clip, isAttack] : cases)
    {
        player.m_iClass = classCode;
        EXPECT_EQ(player.IsAttackClip(clip), isAttack) << classCode << " " << clip;
    }
}

TEST(PlayerClips, TheFifthAttackStartsTheComboAgain)
{
    TestWorld world;
    const int wolf = world.AddNpc(20001, 2101, world.Near(3, 0)).GetSID();
    CPlayer& player = world.AddPlayer(1, world.Near(2, 0));
    player.m_attackKind = AttackKind::Sabre;

    for (const int clip : {79, 80, 81, 82, 79})
    {
        // The combo keeps its place over the 1.5 seconds between blows; the fifth blow wraps round
        // to 79.
        g_pLifeEntityMgr->SetActionOf(1, {ActionType::MeleeAttack, wolf});
        EXPECT_EQ(player.Model().Primary().clipIndex, clip);
        world.RunFor(1.5);
    }
}

TEST(PlayerClips, AnIdlePlayerMakesAGesture)
{
    TestWorld world;
    CPlayer& player = world.AddPlayer(1, world.Near(2, 0));
    const auto isGesturing = [&] { return player.GetClip() == 22; };

    // The second wait starts where the first ended, so the gesture has to come between 9.5 and
    // 20.5 seconds.
    EXPECT_FALSE(world.RunUntil(isGesturing, 9.5));
    EXPECT_TRUE(world.RunUntil(isGesturing, 11));
}
