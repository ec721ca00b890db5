/*
 * Decides which lasting effects a player shows and keeps them on its body. RefreshStateFX matches
 * them to the player's state, while overridden hooks settle whether a slot may show, which effect
 * it takes and where it is anchored. PlaceStateEffects moves those that are running and starts
 * none, so it has to be called again as the body moves. Ground effects stand apart and depend on
 * the tile and the depth of the water.
 */
#include "base/CodeSet.h"
#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXBundle.h"
#include "engine/world/J8Terrain.h"
#include "world/MasterGroup.h"
#include "world/characters/Player.h"
#include "world/movement/GridCell.h"

#include <algorithm>

namespace
{
// Smaller skeletons lack the joints below, and use their root.
constexpr size_t kFullSkeleton = 64;
constexpr int kHeadJoint = 48;
// Joint 64 does not exist in a skeleton of exactly 64 joints, so classes 56 and 66 need a larger
// minimum of their own.
constexpr size_t kHuntersSkeleton = 80;
constexpr int kHuntersHeadJoint = 64;

constexpr int kShownGMEffect = 1;

constexpr float kShieldLiftOfRider = 0.7f;
constexpr int kShieldLinkRow = 1;

// These two tell how to fight the player, so they show even with effects off.
constexpr std::array kAlwaysShown{static_cast<StateSlot>(32), static_cast<StateSlot>(33)};

// By tile value.
constexpr std::array kGroundEffects{20007, 20004, 20003, 20005, 20006, 20002, 20005};

// On a light step the body lies in the air behind the position: its height over this is how far.
struct FlightLength
{
    int classCode;
    float divisor;
};
constexpr FlightLength kFlightLengths[] = {{52, 1.25f}, {53, 1.25f}, {54, 1.35f},
                                           {56, 1},     {57, 1.55f}, {59, 1}};

constexpr Vector3 Raised(const Vector3& point, float height)
{
    return {point.x, point.y + height, point.z};
}

Vector3 JointPos(const CJ8Chr& model, int index)
{
    // Joint matrices are relative to the model, so its own matrix brings the point into the world.
    // A missing joint gives the model's position.
    const Matrix44* joint = model.GetJointMatrix(index);
    return joint ? joint->GetPos() * model.GetMatrix() : model.GetPos();
}

Vector3 RootPos(const CJ8Chr& model)
{
    return JointPos(model, 0);
}

Vector3 JointOrRootPos(const CJ8Chr& model, int index, float lift, size_t skeleton = kFullSkeleton)
{
    // The lift is for the joint alone: a small skeleton gets its bare root, without it.
    return model.GetJointMatrices().size() >= skeleton ? Raised(JointPos(model, index), lift)
                                                       : RootPos(model);
}

Vector3 HeadPos(const CPlayer& player)
{
    constexpr float kLift = -0.2f;
    if (player.m_iClass == 56 || player.m_iClass == 66)
        return JointOrRootPos(player.Model(), kHuntersHeadJoint, kLift, kHuntersSkeleton);
    return JointOrRootPos(player.Model(), kHeadJoint, kLift);
}

Vector3 WaistPos(const CPlayer& player)
{
    const bool isFull = player.Model().GetJointMatrices().size() >= kFullSkeleton;
    return isFull ? player.GetQuarterPos() : RootPos(player.Model());
}

// A shield has a form for each kind of weapon.
int ChooseShieldEffect(int weaponCode, int otherwise)
{
    const FxLinkRow* link = TableLookup<&GameTables::fxLinks>::Find(kShieldLinkRow);
    // A negative code becomes a huge column here and so falls back on the listed effect, like one
    // past the end.
    const auto column = static_cast<size_t>(weaponCode);
    return link && column < link->effects.size() ? link->effects[column] : otherwise;
}

bool IsWet(int tileValue)
{
    return tileValue == tile_value::kWater || tileValue == tile_value::kMarsh ||
           tileValue == tile_value::kStillWater;
}
}  // namespace

bool CPlayer::MayShowStateFX(StateSlot slot) const
{
    const bool evenWithoutEffects = std::ranges::count(kAlwaysShown, slot) > 0;
    // Slots 32 and 33 get past a refusal by the parent, but not past a shop, death or
    // CanShowEffects.
    return !IsKeepingShop() && (CHumanEntity::MayShowStateFX(slot) ||
                                (evenWithoutEffects && !IsDyingOrDead() && CanShowEffects()));
}

int CPlayer::ChooseStateEffect(StateSlot slot, int listed) const
{
    return slot == StateSlot::Shield ? ChooseShieldEffect(GetWeaponFXCode(), listed) : listed;
}

void CPlayer::RefreshStateFX()
{
    CHumanEntity::RefreshStateFX();
    if (!CanShowEffects())
        return;

    RefreshLevelAura();
    RefreshSizeFX();
    SetStateFX(StateSlot::GameMaster, m_byGMMode == GMMode::Visible && m_iGMEffect == kShownGMEffect);
    SetStateFX(StateSlot::Master, g_MasterGroup.Marks(m_iTID));
    if (!AreEffectsOn())
    {
        // Both end when effects are switched off. Once they are on again, the branch below
        // restarts the aura of a player still meditating, but no trail.
        StopStateFX(StateSlot::Meditation);
        StopStateFX(StateSlot::MoveTrail);
    }
    else if (IsOneOf(GetMotion(), Motion::StartMeditation, Motion::Meditate) &&
             !GetStateFX(StateSlot::Meditation))
        StartMeditationAura();
}

void CPlayer::RefreshLevelAura()
{
    // At most one of the three holds. Level 150 has none, and from 201 on only a second-tier class
    // has one.
    const bool promoted = m_iLevel > 200 && GetClassTier(m_iClass) == 2;
    SetStateFX(StateSlot::AuraLevel100, m_iLevel == 100);
    SetStateFX(StateSlot::AuraLevel200, m_iLevel == 200);
    SetStateFX(StateSlot::AuraPromoted, promoted);
}

std::optional<Vector3> CPlayer::GetStateAnchor(StateAnchor anchor) const
{
    switch (anchor)
    {
    case StateAnchor::Head: return HeadPos(*this);
    case StateAnchor::FarBelowJoint: return JointOrRootPos(m_chr, kHeadJoint, -2.3f);
    case StateAnchor::BelowJoint: return std::nullopt;
    default: return CHumanEntity::GetStateAnchor(anchor);
    }
}

void CPlayer::RestartAtFeet(StateSlot slot, int effect)
{
    StopStateFX(slot);
    if (CanShowEffects())
        StateFX(slot) = StartEffect(effect, GetPosition());
}

// ---- Following the body

void CPlayer::PlaceStateEffects()
{
    // The place is passed as a function, so that it is worked out only for an effect that runs.
    const auto place = [this](StateSlot slot, auto where) {
        CJ8FXBundle* effect = GetStateFX(slot);
        if (effect)
            effect->SetPosition(where());
        return effect != nullptr;
    };
    // Half the height of the mount, such as 0.9 for one of 1.8, and 0 on foot.
    const float saddle = IsRiding() && m_pMount ? m_pMount->Model().GetExtents().height / 2 : 0;

    place(StateSlot::Shield, [&] {
        return Raised(RootPos(m_chr).Flat(), GetPosition().y + (IsRiding() ? kShieldLiftOfRider : 0));
    });
    place(StateSlot::Meditation, [&] { return RootPos(m_chr); });

    for (const StateSlot aura : {StateSlot::AuraLevel100, StateSlot::AuraLevel200, StateSlot::AuraPromoted})
    {
        // The local player keeps its own aura when invisible; on others it is stopped, and place
        // then finds nothing.
        if (!IsMyPlayer() && m_byGMMode == GMMode::Invisible)
            StopStateFX(aura);
        place(aura, [&] { return Raised(WaistPos(*this), saddle); });
    }
    for (const StateSlot size : {StateSlot::SizeFirst, StateSlot::SizeSecond, StateSlot::SizeThird})
    {
        // Only the first running one is moved; a second would stay behind where it was.
        if (place(size, [&] { return Raised(GetPosition(), saddle); }))
            break;
    }
    for (const StateSlot size :
         {StateSlot::BodySizeNormal, StateSlot::BodySizeChanged, StateSlot::BodySizeChangedSecond})
    {
        if (CJ8FXBundle* effect = GetStateFX(size))
            PlaceBodySizeEffect(*effect);
    }

    place(StateSlot::GameMaster, [&] { return JointOrRootPos(m_chr, 0, -0.3f); });
    place(StateSlot::Master, [&] { return GetPosition(); });
    place(StateSlot::Halo, [&] { return GetTopPos(); });
}

void CPlayer::PlaceBodySizeEffect(CJ8FXBundle& effect) const
{
    const Vector3 waist = WaistPos(*this);
    if (m_moveMode != MoveMode::LightStep || m_fMoveSpeed <= 0)
    {
        // Turned back to upright, since the same effect may have been laid flat during a light
        // step.
        effect.SetRotation(Matrix44::Identity());
        effect.SetPosition(Raised(waist, -0.6f));
        return;
    }

    const auto flight = std::ranges::find(kFlightLengths, m_iClass, &FlightLength::classCode);
    // A height of 2 puts the effect of class 53 1.6 behind the waist. A class code without a row
    // gets no shift.
    const float behind = flight != std::end(kFlightLengths) ? GetHeight() / flight->divisor : 0;
    // The quarter turn about X lays the effect down first, and the yaw then points it along the
    // flight. The other way round it would tip about the same world axis whatever the heading.
    effect.SetRotation(Matrix44::RotationX(kPi / 2) * Matrix44::RotationY(GetYaw()));
    effect.SetPosition(Raised(waist - GetDirection() * behind, 1.2f));
}

bool CPlayer::TickMoveTrail()
{
    CJ8FXBundle* trail = GetStateFX(StateSlot::MoveTrail);
    if (!trail)
        return false;
    if (!IsOnTheMove())
    {
        StopStateFX(StateSlot::MoveTrail);
        return false;
    }

    trail->SetPosition(GetPosition());
    trail->SetDirection(GetDirection());
    trail->SetRotation(Matrix44::RotationFromDirection(GetDirection()));
    return true;
}

// ---- The ground under the feet

int CPlayer::GetTileValue() const
{
    const GridCell cell = GridCell::Of(GetPosition());
    return g_pTerrain ? g_pTerrain->GetTileValue(cell.x, cell.z) : tile_value::kNoTile;
}

void CPlayer::TickWaterEffect()
{
    switch (m_actionState)
    {
    case ActionState::Moving:
    case ActionState::SkillCast:
    case ActionState::Approaching:
    case ActionState::Chasing:
    case ActionState::LightStep: return;
    default: break;
    }

    const int tile = GetTileValue();
    // Only one at a time, and a refusal is tried again at the next call.
    if ((tile == tile_value::kWater || tile == tile_value::kMarsh) && !m_hGroundFx)
        m_hGroundFx = StartGroundEffect();
}

CJ8FXBundle* CPlayer::StartGroundEffect() const
{
    const int tile = GetTileValue();
    // The cast also refuses negative tile values, which become huge.
    if (static_cast<size_t>(tile) >= kGroundEffects.size() || !AreEffectsOn() || !CanShowEffects())
        return nullptr;

    Vector3 point = GetPosition();
    if (IsWet(tile))
    {
        const float depth = g_pTerrain->GetHeight(point.x, point.z) - point.y;
        // Refuses a body that stands above the surface or is wholly under it. With the surface at
        // 5 and the feet at 4.2 the depth is 0.8, and the effect rises to 5; in a marsh it stays
        // at the feet.
        if (depth < 0 || depth >= GetHeight())
            return nullptr;
        if (tile != tile_value::kMarsh)
            point.y += depth;
    }
    return StartEffect(kGroundEffects[static_cast<size_t>(tile)], point);
}
