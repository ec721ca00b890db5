/*
 * Plays animation clips on a character and turns steps of the primary layer into events.
 * SetAnimation starts a clip there, AdvanceAnimation moves both layers by the scaled frame time,
 * and the queries then ask the primary state which event frames the step has met. They therefore
 * belong after the advance of the same frame. Clip events end in plugs being moved between mounts.
 */
#include "base/Clock.h"
#include "engine/character/J8AnimList.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8Chr.h"
#include "engine/character/Slots.h"
#include "engine/sound/J8SoundMgr.h"

namespace
{
// Of the events that are wanted, the one with the largest frame; the first of them on a tie.
template <class Predicate>
const ClipEvent* LatestEvent(const J8AnimClip* clip, Predicate isWanted)
{
    const ClipEvent* latest = nullptr;
    for (int i = 0; clip && HasIndex(clip->events, i); ++i)
    {
        // The strict comparison keeps the earlier entry on a tie: with frames 5, 12 and 12 the
        // result is the second entry.
        if (isWanted(i) && (!latest || clip->events[i].frame > latest->frame))
            latest = &clip->events[i];
    }
    return latest;
}

constexpr uint16_t SoundFlag(size_t index)
{
    // Flags sit four bits apart, so indices 0 to 3 give 0x1, 0x10, 0x100 and 0x1000; index 4 would
    // fall outside the 16 bits and give 0.
    return static_cast<uint16_t>(1 << 4 * index);
}
}  // namespace

const CJ8AnimList* CJ8Chr::AnimListSet(std::string_view fileName)
{
    // Both layers point into the old list.
    for (Layer& layer : m_layers)
        layer.state.Reset();
    m_animList = CJ8Mng<CJ8AnimList>::Of(GetResourceSet()).GetOrLoad(fileName);
    return m_animList.get();
}

const J8AnimClip* CJ8Chr::GetAnimClip(int index) const
{
    return m_animList ? m_animList->GetClip(index) : nullptr;
}

// An index without a clip leaves everything as it was and returns -1; otherwise the result is the
// index that was set before.
int CJ8Chr::SetAnimation(int index, bool keepPrimary, bool once, float blendTime, float holdTime,
                         bool resetSecondary)
{
    const J8AnimClip* clip = GetAnimClip(index);
    if (!clip)
        return -1;

    AnimState& state = Primary();
    const float shownFrame = state.previousFrame;
    const int previousIndex = state.clipIndex;
    if (resetSecondary)
        Secondary().Reset();
    if (!keepPrimary)
        state.Reset();

    state.clip = clip;
    state.clipIndex = index;
    state.once = once;
    state.endCount = 0;
    // A hold time of 0 asks for the clip's own if that is positive: 0 with a clip value of 1.5
    // gives 1.5, while 2 stays 2.
    state.holdTime = holdTime == 0 && clip->holdTime > 0 ? clip->holdTime : holdTime;
    if (!clip->segments.empty())
    {
        state.segmentIndex = 0;
        state.segment = clip->segments.front();
    }

    // With the previous frame at the end, no event lies within the first step.
    state.frame = clip->startFrame;
    state.previousFrame = clip->endFrame;

    // A looping clip set again to itself restarts without a blend.
    if (clip->loop && index == previousIndex)
        state.blendTime = 0;
    else
        state.blendTime = blendTime == kClipBlendTime ? clip->blendTime : blendTime;
    state.blendFromFrame = state.blendTime > 0 ? shownFrame : clip->startFrame;

    ResetFXPlugs();
    return previousIndex;
}

void CJ8Chr::AdvanceAnimation()
{
    Primary().AdvancePrimary(m_speed * g_fFrameTime);
    Secondary().AdvanceSecondary(m_speed * g_fFrameTime);
}

int CJ8Chr::GetMotionEvent()
{
    AnimState& state = Primary();
    if (!state.clip)
        return 0;
    // After a wrap or a fresh start the frame lies before the previous one, so the step is
    // measured from the clip's start. This writes to the state, so queries made later in the frame
    // see the changed value.
    if (state.frame < state.previousFrame)
        state.previousFrame = state.clip->startFrame;

    // Of two within one long frame the later counts, as a blow is reported at its last.
    int met = 0;
    for (int i = 0; HasIndex(state.clip->motionEventFrames, i); ++i)
    {
        // A step that ends exactly on the event has met it; the next one must not meet it again.
        const float eventFrame = state.clip->motionEventFrames[i];
        // Covers an event on the clip's first frame: with a start of 10, it is reported as the
        // frame goes from 10 to 10.5.
        const bool leavesStart = eventFrame != 0 && eventFrame == state.clip->startFrame &&
                                 state.previousFrame == eventFrame && state.frame > eventFrame;
        if (state.HasReached(eventFrame) || leavesStart)
            met = i + 1;
    }
    return met;
}

uint16_t CJ8Chr::GetSoundEventFlags() const
{
    uint16_t flags = 0;
    for (size_t i = 0; Primary().clip && i < J8AnimClip::kCueCount; ++i)
    {
        if (Primary().HasPassed(Primary().clip->sounds[i].frame))
            flags |= SoundFlag(i);
    }
    return flags;
}

void CJ8Chr::PlayMotionSounds() const
{
    const uint16_t flags = GetSoundEventFlags();
    for (size_t i = 0; g_pSoundMgr && i < J8AnimClip::kCueCount; ++i)
    {
        if ((flags & SoundFlag(i)) && Primary().clip->sounds[i].id >= 0)
            g_pSoundMgr->PlaySoundByID(Primary().clip->sounds[i].id, &m_position);
    }
}

bool CJ8Chr::IsClipEventPassed(int index) const
{
    const J8AnimClip* clip = Primary().clip;
    return clip && HasIndex(clip->events, index) && clip->events[index].frame > 0 &&
           Primary().HasReached(clip->events[index].frame);
}

void CJ8Chr::ApplyPassedClipEvent()
{
    if (m_level != kCulled)
        ApplyClipEvent(LatestEvent(Primary().clip, [this](int index) { return IsClipEventPassed(index); }));
}

// Looks neither at the current frame nor at the level, so the clip's latest event is applied even
// if playback has not got there.
void CJ8Chr::ApplyLastClipEvent()
{
    ApplyClipEvent(LatestEvent(Primary().clip, [](int) { return true; }));
}

void CJ8Chr::ApplyClipEvent(const ClipEvent* event)
{
    if (!event)
        return;
    if (event->kind != ClipEvent::Kind::MoveMount)
        return ApplyMountEvent(event->kind);

    ForEachFilled(m_plugs, [event](CJ8CPlug& plug) {
        if (plug.GetMountIndex() == event->fromMount)
            plug.SetMountIndex(event->toMount);
    });
}

void CJ8Chr::ApplyMountEvent(ClipEvent::Kind kind)
{
    if (kind == ClipEvent::Kind::FirstMounts || kind == ClipEvent::Kind::SecondMounts)
        SwitchPlugMounts(kind == ClipEvent::Kind::FirstMounts);
}
