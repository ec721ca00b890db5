/*
 * Picks the clip number for what a player does, from its weapon, stance, mount and shape. The
 * attack kind selects a row of kWeaponClips, which refers to a carry that similar weapons share,
 * and each pair then yields its foot or saddle number. A player in an NPC's shape gets npc_clip
 * numbers instead, mostly through OwnOrNpcClip. The choice is made anew at each call, so a clip
 * already playing can fall out of date, which StandAnew looks for.
 */
#include "base/CodeSet.h"
#include "data/ClassCode.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Player.h"
#include "world/characters/Standing.h"

#include <algorithm>

namespace
{
// A clip on foot and its counterpart in the saddle.
struct Clips
{
    int onFoot;
    int riding;

    constexpr int Of(const CPlayer& player) const { return player.m_bRiding ? riding : onFoot; }
};

constexpr Clips kNone{kNoClip, kNoClip};

// Whatever the weapon.
constexpr Clips kStand{21, 151};
constexpr Clips kGesture{22, 152};
constexpr Clips kWalk{23, 153};
constexpr Clips kRun{24, 154};
constexpr Clips kFall{25, 155};
constexpr Clips kGuard{131, 211};
constexpr Clips kHit{132, 212};
constexpr Clips kCriticalHit{133, 213};

constexpr int kBeastStand = 26;
constexpr int kGreatLightStand = 691;
constexpr int kGreatHeavyStand = 692;
constexpr int kNpcCriticalAttack = npc_clip::kFirstAttack + 1;

// How a weapon is carried.
struct CarryClips
{
    Clips draw;
    Clips stand;  // in battle, with no enemy selected
    // Has no saddle counterpart, because ChooseBattleStand answers for riders before it looks at
    // the selection.
    int face;     // with one
    Clips walk;
    Clips run;
    Clips sheathe;
};

constexpr CarryClips kSwordCarry{{31, 161}, {32, 162}, 33, {34, 163}, {35, 164}, {36, 165}};
constexpr CarryClips kSabreCarry{{37, 166}, {38, 167}, 39, {40, 168}, {41, 169}, {42, 170}};
constexpr CarryClips kBowCarry{{43, 171}, {44, 172}, 45, {46, 173}, {47, 174}, {48, 175}};
constexpr CarryClips kSpearCarry{{49, 176}, {50, 177}, 51, {52, 178}, {53, 179}, {54, 180}};
constexpr CarryClips kFistCarry{{55, 181}, {56, 182}, 57, {58, 183}, {59, 184}, {60, 185}};
constexpr CarryClips kStaffCarry{{61, 186}, {62, 187}, 63, {64, 188}, {65, 189}, {66, 190}};
constexpr CarryClips kThrownCarry{{215, 229}, {216, 230}, 217, {218, 231}, {219, 232}, {220, 233}};
constexpr CarryClips kFanCarry{{49, 176}, {51, 177}, 51, {52, 178}, {53, 179}, {54, 180}};
constexpr CarryClips kToolCarry{{31, 26}, {33, 33}, 33, {34, 34}, {35, 35}, {36, 21}};
constexpr CarryClips kHeavyToolCarry{{37, 26}, {39, 39}, 39, {40, 40}, {41, 41}, {42, 21}};

struct WeaponClips
{
    const CarryClips& carry;
    Clips attack;  // on foot, the first of a combo
    Clips ready;
    Clips skill;
    Clips critical;
    Clips repeatedCritical;
    int enlargedStand;  // at peace
    int greatStand;     // in battle, when enlarged or twice promoted
};

constexpr int kLight = kGreatLightStand;
constexpr int kHeavy = kGreatHeavyStand;

// By AttackKind.
// clang-format off
constexpr WeaponClips kWeaponClips[kAttackKindCount] = {
    // carry          attack      ready           skill           critical        repeated        enlarged great
    {kSwordCarry,     {71, 200},  {94, 138},      {94, 138},      {74, 200},      {104, 200},     kLight,  kLight},
    {kSwordCarry,     {75, 191},  {78, 122},      {78, 122},      {78, 191},      {108, 201},     kLight,  kLight},
    {kSabreCarry,     {79, 192},  {82, 126},      {82, 126},      {82, 192},      {112, 202},     kLight,  kLight},
    {kBowCarry,       {83, 193},  {86, 130},      {86, 129},      {86, 193},      {116, 203},     kHeavy,  kHeavy},
    {kSpearCarry,     {87, 194},  {90, 134},      {90, 134},      {90, 194},      {120, 204},     kLight,  kLight},
    {kFistCarry,      {91, 195},  {94, 138},      {94, 138},      {94, 195},      {124, 205},     kHeavy,  kHeavy},
    {kThrownCarry,    {221, 234}, {224, 234},     {224, 234},     {224, 234},     {228, 235},     kHeavy,  kHeavy},
    {kStaffCarry,     {95, 196},  kNone,          kNone,          {98, 196},      {128, 206},     kHeavy,  kLight},
    {kFistCarry,      {91, 195},  {195, 195},     {195, 195},     {94, 195},      {124, 195},     kHeavy,  kHeavy},
    {kSpearCarry,     {87, 194},  {194, 194},     {194, 194},     {90, 194},      {120, 194},     kLight,  kHeavy},
    {kFanCarry,       {87, 194},  {194, 194},     {194, 194},     {kNoClip, 194}, {kNoClip, 194}, kNoClip, kHeavy},
    {kFanCarry,       {91, 195},  {195, 195},     {195, 195},     {kNoClip, 195}, {kNoClip, 195}, kNoClip, kHeavy},
    {kToolCarry,      {71, 71},   {74, kNoClip},  {195, kNoClip}, {74, kNoClip},  {74, kNoClip},  kLight,  kNoClip},
    {kHeavyToolCarry, {71, 71},   kNone,          kNone,          kNone,          kNone,          kHeavy,  kNoClip},
};
// clang-format on

// Buffs that hold a player in a pose; the first one counts.
struct Pose
{
    BuffKind buff;
    int clip;
};
constexpr Pose kPoses[] = {{BuffKind{11}, 693}, {BuffKind{12}, 694}, {BuffKind{21}, 695}};

// The clips whose speed follows the attack speed. Ranges that are not needed are empty.
struct AttackClips
{
    struct Range
    {
        // An unset range runs from 0 to -1 and so holds nothing; with both at 0 it would hold clip
        // 0.
        int first = 0;
        int last = -1;
    };

    // Unpromoted codes, both ends included: the first row serves 50, 51 and 52. A class without a
    // row, such as 55, has no attack clips.
    int firstClass;
    int lastClass;
    Range ranges[10];
};

// clang-format off
constexpr AttackClips kAttackClips[] = {
    {50, 52, {{70, 130}, {194, 210}, {250, 350}, {401, 478}, {639, 689}, {700, 721}}},
    {53, 53, {{70, 86}, {101, 116}, {191, 203}, {250, 250}, {358, 478}, {550, 680}, {700, 721}}},
    {54, 54, {{70, 82}, {101, 112}, {191, 202}, {221, 228}, {234, 245}, {250, 250}, {260, 292}, {358, 451},
              {550, 689}, {700, 721}}},
    {56, 56, {{70, 128}, {194, 206}, {250, 350}, {358, 478}, {550, 689}, {700, 721}}},
    {57, 57, {{70, 129}, {194, 210}, {250, 350}, {358, 478}, {550, 689}, {700, 721}}},
    {59, 59, {{70, 130}, {194, 210}, {250, 350}, {400, 478}, {503, 540}, {600, 689}, {700, 721}}},
};
// clang-format on

const WeaponClips& ClipsOf(const CPlayer& player)
{
    // The rows must stay in the order of AttackKind, as its value is the index.
    return kWeaponClips[static_cast<size_t>(player.m_attackKind)];
}

// Only the first class line holds its bare hands like a sword.
const CarryClips& CarryOf(const CPlayer& player)
{
    const bool isUnarmed = player.m_attackKind == AttackKind::Unarmed;
    return isUnarmed && GetClassLine(player.m_iClass) != 0 ? kSpearCarry : ClipsOf(player).carry;
}

int ChooseGait(const CPlayer& player, Clips atPeace, Clips inBattle)
{
    // Out of normal life neither saddle nor stance counts. Otherwise a run with the sword's carry
    // is 24 at peace, 35 in battle and 164 in battle when riding.
    if (!player.IsLifeNormal())
        return atPeace.onFoot;
    return (player.m_bCombatStance ? inBattle : atPeace).Of(player);
}

bool IsEnemySelected()
{
    // This is the manager's one target, not a target of the player in question, so it sways the
    // stand of whichever player asks.
    const CLifeEntity* target = g_pLifeEntityMgr ? g_pLifeEntityMgr->GetTarget() : nullptr;
    return target && target->IsNpc() && target->HasCamp();
}

int ChooseBattleStand(const CPlayer& player)
{
    const CarryClips& carry = CarryOf(player);
    if (player.IsRiding())
        return carry.stand.riding;
    if (player.m_attackKind == AttackKind::Unarmed && IsClassLine4(player.m_iClass))
        return IsEnemySelected() ? carry.face : kBeastStand;

    const int great = ClipsOf(player).greatStand;
    // Tools have kNoClip here and go on to the ordinary stands. With the sword's carry a
    // second-tier class stands in 691 instead of 32 or 33.
    if (great != kNoClip && (player.IsEnlarged() || GetClassTier(player.m_iClass) == 2))
        return great;
    return IsEnemySelected() ? carry.face : carry.stand.onFoot;
}
}  // namespace

// Sets m_bAdvanceNow on another player whose clip is neither its present stand nor its gesture, as
// after a change of stance. The local player is left alone.
void StandAnew(CPlayer& player)
{
    // Standing never ends by itself. A gesture does.
    if (!player.IsMyPlayer() && player.GetMotion() == Motion::Stand &&
        !IsOneOf(player.GetClip(), player.GetStandClip(), player.GetGestureClip()))
        player.m_bAdvanceNow = true;
}

bool CPlayer::IsAttackClip(int clip) const
{
    if (IsTransformed())
        return CHumanEntity::IsAttackClip(clip);

    const int classCode = GetUnpromotedClass(m_iClass);
    const auto holdsClip = [clip](AttackClips::Range range) {
        return clip >= range.first && clip <= range.last;
    };
    // Class and clip must fit the same row. Clip 90 counts for class 56, within 70 to 128, but not
    // for 53, where it falls between 86 and 101.
    return std::ranges::any_of(kAttackClips, [&](const AttackClips& clips) {
        return classCode >= clips.firstClass && classCode <= clips.lastClass &&
               std::ranges::any_of(clips.ranges, holdsClip);
    });
}

int CPlayer::GetStandClip() const
{
    if (IsTransformed())
        return m_bCombatStance ? npc_clip::kBattleStand : npc_clip::kStand;

    for (const Pose& pose : kPoses)
    {
        // Tested before life and stance, so on foot a pose wins over both the battle stand and the
        // enlarged one. In the saddle no pose is taken.
        if (!IsRiding() && HasBuff(pose.buff))
            return pose.clip;
    }

    if (!IsLifeNormal())
        return kStand.onFoot;
    if (m_bCombatStance)
        return ChooseBattleStand(*this);

    const int enlarged = ClipsOf(*this).enlargedStand;
    return IsEnlarged() && !IsRiding() && enlarged != kNoClip ? enlarged : kStand.Of(*this);
}

int CPlayer::GetGestureClip() const
{
    return IsTransformed() || IsEnlarged() || !IsLifeNormal() ? GetStandClip() : kGesture.Of(*this);
}

int CPlayer::GetRunClip() const
{
    // In its own body this is the walking pair, whatever the move mode. An NPC's shape has to
    // answer for both gaits, so the mode decides between 4 and 3.
    return OwnOrNpcClip(ChooseGait(*this, kWalk, CarryOf(*this).walk),
                        m_moveMode == MoveMode::Run ? npc_clip::kRun : npc_clip::kWalk);
}

int CPlayer::GetPlayerRunClip() const
{
    return OwnOrNpcClip(ChooseGait(*this, kRun, CarryOf(*this).run), npc_clip::kRun);
}

int CPlayer::GetAttackClip()
{
    // An NPC has three attacks, so blows 0 to 2 give 5 to 7; a blow of 3 would already be
    // kSpecialAttack.
    if (IsTransformed())
        return npc_clip::kFirstAttack + m_byAttackCombo;

    // The blows of a combo follow one another in number, as in 75, 76 and 77; one more would run
    // into the critical clip 78. The saddle has a single attack clip, so nothing is added there.
    const bool hasCombo = !IsRiding() && m_attackKind != AttackKind::HeavyTool;
    return ClipsOf(*this).attack.Of(*this) + (hasCombo ? m_byAttackCombo : 0);
}

int CPlayer::GetHitClip()
{
    return m_bNpcLook ? CHumanEntity::GetHitClip() : (m_bCriticalHit ? kCriticalHit : kHit).Of(*this);
}

int CPlayer::GetDrawWeaponClip() const
{
    // Both numbers are worked out before one is picked, so the weapon lookup runs for a
    // transformed player too. The NPC's shape goes straight to its battle stand.
    return OwnOrNpcClip(CarryOf(*this).draw.Of(*this), npc_clip::kBattleStand);
}

int CPlayer::GetSheatheWeaponClip() const
{
    return OwnOrNpcClip(CarryOf(*this).sheathe.Of(*this), npc_clip::kStand);
}

int CPlayer::GetGuardClip() const
{
    return OwnOrNpcClip(kGuard.Of(*this), npc_clip::kGuard);
}

int CPlayer::GetFallClip() const
{
    return OwnOrNpcClip(kFall.Of(*this), npc_clip::kFall);
}

int CPlayer::GetReadyClip() const
{
    return OwnOrNpcClip(ClipsOf(*this).ready.Of(*this), npc_clip::kSpecialAttack);
}

int CPlayer::GetCriticalAttackClip() const
{
    // A repeating attack has critical clips of its own: with the bow's carry 116 instead of 86 on
    // foot, and 203 instead of 193 riding.
    if (m_iAttackRepeat == kRepeatingAttack)
        return OwnOrNpcClip(ClipsOf(*this).repeatedCritical.Of(*this), kNpcCriticalAttack);
    return OwnOrNpcClip(ClipsOf(*this).critical.Of(*this), npc_clip::kFirstAttack);
}

int CPlayer::GetSkillClip() const
{
    return OwnOrNpcClip(ClipsOf(*this).skill.Of(*this), npc_clip::kSpecialAttack);
}
