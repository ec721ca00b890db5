/*
 * Works out how large a player is drawn. A scale step and the model file's own scale give
 * m_vBaseScale, and GetShownScale applies the body percentage on top. RefreshScale chooses the
 * step from the natural size, the rank, the giant state and the zone, then lets an NPC form
 * replace the result. The mount follows the step alone.
 */
#include "base/Log.h"
#include "data/TableMgr.h"
#include "engine/character/CharacterCaches.h"
#include "world/CurrentZone.h"
#include "world/characters/Player.h"
#include "world/characters/Standing.h"

#include <algorithm>

namespace
{
constexpr int8_t kMaxScaleStep = 12;

constexpr int kFirstSizeState = 201;
constexpr int kGiantSizeState = 203;
constexpr int kGiantSteps = 10;
constexpr std::array kSizeEffects{StateSlot::SizeFirst, StateSlot::SizeSecond, StateSlot::SizeThird};
}  // namespace

float CPlayer::SetScaleStep(int8_t step)
{
    if (!m_pClassRow)
        return 0;
    // The scale comes from the cached file model and not from m_chr, which is already scaled, so
    // steps do not pile up.
    const ResourceRef<CJ8Chr> model =
        g_ChrResManager.GetOrLoad(m_pClassRow->modelFile, m_chr.GetResourceSet());
    if (!model || step > kMaxScaleStep)
        return 0;

    m_byScaleStep = step;
    const float factor = GetScaleFactor(step);
    SetBaseScale((IsTransformed() ? Vector3{1, 1, 1} : model->GetScale()) * factor);
    ScaleMount();
    return factor;
}

void CPlayer::SetBaseScale(const Vector3& scale)
{
    m_vBaseScale = scale;
    Resize(m_chr, GetShownScale());
}

Vector3 CPlayer::GetShownScale() const
{
    return m_bodySize == BodySize::Resized ? m_vBaseScale * (m_byBodyPercent / 100.0f) : m_vBaseScale;
}

void CPlayer::RefreshScale()
{
    const ZoneScaleRule rule = GetScaleRule();
    const bool giant = m_iFuryState == kGiantSizeState;
    const bool zoneDecides = !giant && (rule == ZoneScaleRule::Shrunk || rule == ZoneScaleRule::Uniform);
    // With a natural step of 1 and no rank steps a giant gets 11. A natural step of 3 would give
    // 13, which SetScaleStep refuses, so the old step stays.
    const int ownStep = m_byNaturalScaleStep + GetRankScaleSteps(m_iPKState) + (giant ? kGiantSteps : 0);

    // Must run before ApplyNpcScale, or the step would overwrite the NPC's scale.
    SetScaleStep(zoneDecides ? GetZoneScaleStep() : static_cast<int8_t>(ownStep));
    ApplyNpcScale();
}

int8_t CPlayer::GetZoneScaleStep() const
{
    return ScaleStepInZone(m_byNaturalScaleStep);
}

void CPlayer::SetNaturalScaleStep(int step)
{
    m_byNaturalScaleStep = static_cast<int8_t>(step);
    RefreshScale();
}

void CPlayer::ApplyNpcScale()
{
    if (const NpcTableRow* npc = IsTransformed() ? NpcTable::Find(m_iTransformNpcId) : nullptr)
        SetBaseScale(Vector3{1, 1, 1} * (npc->scalePercent != 0 ? npc->scalePercent / 100.0f : 1.0f));
}

void CPlayer::ScaleMount()
{
    if (m_pMount)
        Resize(m_pMount->Model(), m_vMountBaseScale * GetScaleFactor(m_byScaleStep));
}

void CPlayer::ApplySizeState(int code)
{
    // The code decides only whether a state shows; the size itself comes from m_iFuryState, which
    // therefore has to be set first.
    const bool shows = code >= kFirstSizeState && code <= kGiantSizeState;
    // Not judged by the effects: they do not run for those who have switched effects off.
    if (!std::exchange(m_bSizeStateShown, shows) && !shows)
        return;

    RefreshScale();
    RefreshSizeFX();
    StandAnew(*this);
}

void CPlayer::SetBodySize(BodySize kind, uint8_t percent)
{
    // At 0 percent the body would shrink to nothing.
    if (kind == BodySize::Resized && percent == 0)
        return WriteLog("문파 크기가 0이 들어 왔다.");

    m_bodySize = kind;
    m_byBodyPercent = percent;
    RefreshSizeFX();
    if (GetShownScale() != m_chr.GetScale())
        Resize(m_chr, GetShownScale());
}

void CPlayer::RefreshSizeFX()
{
    // The index maps to the state, so 202 runs SizeSecond and ends the other two.
    for (size_t i = 0; i < std::size(kSizeEffects); ++i)
        SetStateFX(kSizeEffects[i], m_iFuryState == kFirstSizeState + static_cast<int>(i));
    SetStateFX(StateSlot::BodySizeNormal, m_bodySize == BodySize::Marked);
    SetStateFX(StateSlot::BodySizeChanged, m_bodySize == BodySize::Resized);
    SetStateFX(StateSlot::BodySizeChangedSecond, m_bodySize == BodySize::Resized);
}
