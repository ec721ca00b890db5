/*
 * Turns the zone's rule and a PK state into scale steps, and applies a scale to a model. Without a
 * current zone the natural step holds.
 */
#include "world/characters/BodyScale.h"

#include "base/CodeSet.h"
#include "engine/character/J8Chr.h"
#include "world/CurrentZone.h"

#include <utility>

namespace
{
constexpr int kShrunkZoneSteps = 10;
constexpr CodeSet kTowering{1, 2, 4, 14};  // PK states
constexpr int kToweringSteps = 2;
}  // namespace

ZoneScaleRule GetScaleRule()
{
    const ZoneTableRow* zone = GetCurrentZone();
    return zone ? zone->scaleRule : ZoneScaleRule::Natural;
}

int8_t ScaleStepInZone(int8_t naturalStep)
{
    switch (GetScaleRule())
    {
    // A natural step of 2 becomes -8, for which GetScaleFactor gives 0.6.
    case ZoneScaleRule::Shrunk: return static_cast<int8_t>(naturalStep - kShrunkZoneSteps);
    case ZoneScaleRule::Uniform: return 0;
    default: return naturalStep;
    }
}

int GetRankScaleSteps(int pkState)
{
    return kTowering.Holds(pkState) ? kToweringSteps : 0;
}

void Resize(CJ8Chr& model, const Vector3& scale)
{
    model.ScaleSet(scale);
    model.ReCalcMatrix();

    // Measured as it stands, though it may sit or lie by now.
    const J8AnimClip* firstClip = model.GetAnimClip(0);
    // The box is rebuilt at the first clip's start frame, or at 0 without a clip; the running
    // frame is put back afterwards, so the animation goes on from where it was.
    const float frame = std::exchange(model.Primary().frame, firstClip ? firstClip->startFrame : 0);
    model.RebuildCollisionBox();
    model.Primary().frame = frame;
}
