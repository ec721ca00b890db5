#pragma once

#include "engine/character/J8AnimClip.h"

// Where one layer of a character stands in its clip. Times are seconds, scaled by the character's speed.
struct AnimState
{
    // Keeps the hold time.
    void Reset();

    // The primary layer blends in, then plays and loops; the secondary plays once and fades out.
    void AdvancePrimary(float seconds);
    void AdvanceSecondary(float seconds);
    // Where the primary layer goes when it wants this frame; passing the end holds, counts and loops.
    float KeepInClip(float wantedFrame, float seconds);

    // Whether the last step passed or reached the frame.
    bool HasReached(float eventFrame) const { return previousFrame < eventFrame && eventFrame <= frame; }
    // The same, or that step went round the end of a clip that has ended before.
    bool HasPassed(float eventFrame) const;

    const J8AnimClip* clip = nullptr;
    int clipIndex = -1;
    size_t segmentIndex = 0;
    J8AnimClip::Segment segment;
    bool once = false;  // stay on the last frame, even of a looping clip
    float frame = 0;
    float previousFrame = 0;
    int endCount = 0;  // above 0 once the clip has ended
    float blendFromFrame = 0;
    float blendElapsed = 0;
    float blendTime = 0;
    float holdTime = 0;

private:
    float StepSegments();
    void RewindSegments();
};
