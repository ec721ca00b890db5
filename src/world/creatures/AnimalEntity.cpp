/*
 * Lets an animal wander about a fixed place on the client alone. Create loads the model from the
 * animal table and leaves the animal standing and ready for its first choice. Each Tick then has
 * Wander choose an activity, UpdateMotion carry it on and MoveUpdate walk. m_bAdvanceNow ties them
 * together: the end of a walk or of a clip's time sets it, and Wander waits for it.
 */
#include "world/creatures/AnimalEntity.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "data/TableMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/NoHeight.h"

namespace
{
constexpr int kWalkClip = 1;
constexpr int kStandClip = 2;
constexpr int kIdleClip = 3;

std::string ModelFile(const std::string& stem, const char* extension)
{
    return "Character\\Chr\\" + stem + extension;
}

// Off the terrain the point keeps its height.
Vector3 OnTerrain(const Vector3& point)
{
    const float height = g_pTerrain ? g_pTerrain->GetHeight(point.x, point.z) : kNoHeight;
    return {point.x, height == kNoHeight ? point.y : height, point.z};
}

ActionType ChooseActivity(int wanderRadius)
{
    // With a radius of 1 or less each random offset would be 0, so there is nowhere to walk to.
    if (wanderRadius <= 1)
        return Random::Below(2) == 0 ? ActionType::Idle : ActionType::Stand;

    constexpr ActionType kActivities[] = {ActionType::Move, ActionType::Stand, ActionType::Idle};
    return kActivities[Random::Below(std::size(kActivities))];
}

// Strictly between -radius and radius.
float RandomOffset(int radius)
{
    // A radius of 3 gives whole numbers from -2 to 2.
    const int sign = Random::Below(2) == 0 ? -1 : 1;
    return static_cast<float>(sign * Random::Below(radius));
}
}  // namespace

bool CAnimalEntity::Create(const AnimalPositionRow& place)
{
    const AnimalTableRow* row = g_pTableMgr->animals.Find(place.animalId);
    // Fails before anything of the animal has been changed.
    if (!row)
        return false;

    m_iSID = place.id;
    m_iTID = place.animalId;
    m_fMoveSpeed = row->speed;
    m_fBaseWalkSpeed = 1;

    m_chr.ScaleSet(row->scale, row->scale, row->scale);
    m_chr.JointSet(ModelFile(row->jointStem, ".j8Joint"));
    m_chr.AnimListSet(ModelFile(row->animationStem, ".j8Anim"));
    m_chr.PartAlloc(1);
    m_chr.PartSet(0, ModelFile(row->partStem, ".j8cpart"));

    SetPosition(OnTerrain({place.x, 0, place.z}));
    // Taken after the position was set, so the centre already has the terrain's height.
    m_wanderCentre = GetPosition();
    m_wanderRadius = place.wanderRadius;

    m_clip = m_previousClip = {kStandClip};
    m_chr.SetAnimation(kStandClip, true);
    m_motion = {Motion::Stand};
    // Together with the Stand motion this lets Wander choose an activity on the first Tick.
    m_bAdvanceNow = true;
    return true;
}

void CAnimalEntity::Tick()
{
    Wander();
    UpdateMotion();
    if (m_actionState == ActionState::Moving)
        MoveUpdate();
    CLifeEntity::Tick();

    // A clip that loops never reports its end.
    if (m_actionState != ActionState::Moving && GetElapsedTime() - m_fClipStart >= GetClipLength(GetClip()))
    {
        m_fClipStart = GetElapsedTime();
        m_bAdvanceNow = true;
    }
}

// The point is counted from the fixed centre and not from where the animal stands, so walks cannot
// add up to a drift. With a radius of 5 it lies at most 4 units off along each axis.
void CAnimalEntity::Wander()
{
    if (GetMotion() != Motion::Stand || !m_bAdvanceNow)
        return;

    const ActionType activity = ChooseActivity(m_wanderRadius);
    const Vector3 offset{RandomOffset(m_wanderRadius), 0, RandomOffset(m_wanderRadius)};
    SetAction({.type = activity, .point = m_wanderCentre + offset});
}

int CAnimalEntity::GetStandClip() const
{
    return kStandClip;
}

int CAnimalEntity::GetWalkClip() const
{
    return kWalkClip;
}

void CAnimalEntity::ProcessMotion()
{
    CLifeEntity::ProcessMotion();
    if (GetMotion() == Motion::Idle)
    {
        QueueClip({kIdleClip});
    }
    else if (GetMotion() == Motion::Walk)
    {
        LookAtPos(m_actionInProgress.point, false);
        QueueClip({kWalkClip});
    }
}

void CAnimalEntity::StartMove(bool)
{
    BeginAction(ActionState::Moving);
    // Replaces the table's speed that Create had set.
    m_fMoveSpeed = m_fBaseWalkSpeed;
    LookAtPos(m_actionInProgress.point, true);
    QueueClip({kWalkClip});
}

void CAnimalEntity::MoveUpdate()
{
    const Vector3& destination = m_actionInProgress.point;
    const float step = m_fMoveSpeed * g_fFrameTime;
    const float wayLeft = destination.FlatDistance(GetPosition());

    // The animal turns first, since the step below goes in the direction it faces.
    LookAtPos(destination, true);
    // The step is cut to the way left, so the animal cannot overshoot, and each new place is put
    // back on the ground.
    SetPosition(OnTerrain(GetPosition() + GetDirection() * std::min(step, wayLeft)));
    // Ends the walk when what remains after this step is no longer than another one. With a step
    // of 0.2 that holds from 0.4 units, so it may stop up to one step short.
    if (step >= wayLeft - step)
        m_bAdvanceNow = true;
}
