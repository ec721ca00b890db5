/*
 * Steps a layer through its clip: a running blend is worked off first, and only then does the
 * frame move. The primary path takes its speed from StepSegments and hands the wanted frame to
 * KeepInClip, which holds, loops or rests at the end and rewinds the segments. The secondary path
 * ignores segments and starts a second blend at its end.
 */
#include "engine/character/AnimState.h"

#include "base/Log.h"

#include <algorithm>

void AnimState::Reset()
{
    const float keptHoldTime = holdTime;
    *this = {};
    holdTime = keptHoldTime;
}

void AnimState::AdvancePrimary(float seconds)
{
    if (!clip)
        return;

    // The frame stands still while the pose blends towards it.
    if (blendTime != 0)
    {
        blendElapsed += seconds;
        if (blendElapsed > blendTime)
            blendTime = blendElapsed = 0;
        return;
    }
    frame = KeepInClip(frame + seconds * clip->frameRate * StepSegments(), seconds);
}

// Gives the speed factor at the current frame, and moves on from a segment that lies behind it.
float AnimState::StepSegments()
{
    if (clip->segments.empty() || frame < std::min(segment.start, segment.end))
        return 1;
    if (frame < segment.end)
        return segment.speed;

    // The first step past the opening segment only raises the index to 1; the step after it loads
    // segments[1]. Both steps run at normal speed.
    if (segmentIndex > 0 && segmentIndex < clip->segments.size())
        segment = clip->segments[segmentIndex];
    ++segmentIndex;
    return 1;
}

void AnimState::RewindSegments()
{
    if (clip->segments.empty())
        return;

    const bool isUnderWay = segmentIndex > 0 && segmentIndex < clip->segments.size();
    if (!isUnderWay && frame < clip->endFrame)  // once, not for every frame that the clip rests on its end
        WriteLog("값이 오버 했다!?");
    segmentIndex = 0;
    segment = clip->segments.front();
}

float AnimState::KeepInClip(float wantedFrame, float seconds)
{
    if (wantedFrame <= clip->endFrame)
        return std::max(wantedFrame, clip->startFrame);

    RewindSegments();
    if (holdTime > 0)
    {
        holdTime -= seconds;
        if (holdTime > 0)
            return clip->endFrame;
        if (holdTime < 0)
            ++endCount;
    }

    // The hold is used up: a later round of a looping clip holds again only if holdTime is set
    // anew.
    holdTime = 0;
    if (clip->loop && !once)
    {
        endCount = 0;
        return clip->startFrame;
    }
    ++endCount;
    return clip->endFrame;
}

void AnimState::AdvanceSecondary(float seconds)
{
    if (!clip)
        return;

    if (blendTime != 0)
    {
        blendElapsed += seconds;
        // A blend with endCount above 0 is the fade-out; Reset then drops the clip, which stops
        // the layer.
        if (blendElapsed > blendTime && endCount > 0)
            Reset();
        else if (blendElapsed > blendTime)
            blendTime = 0;
        return;
    }

    frame = std::max(frame + seconds * clip->frameRate, clip->startFrame);
    if (frame <= clip->endFrame)
        return;

    if (holdTime > 0)
    {
        frame = clip->endFrame;
        holdTime = std::max(holdTime - seconds, 0.0f);
        return;
    }
    ++endCount;
    blendFromFrame = clip->endFrame;
    blendTime = clip->blendTime;
    blendElapsed = 0;
}

bool AnimState::HasPassed(float eventFrame) const
{
    const bool wrapped = endCount > 0 && previousFrame > frame;
    // Once the clip has ended, a step from frame 28 round to 3 passes events at 29 and 2, but not
    // one at 15.
    return HasReached(eventFrame) || (wrapped && (previousFrame < eventFrame || eventFrame <= frame));
}
