/*
 * Reads a clip whose layout depends on a version, and works out how long it plays. Load settles
 * the version from the first value, then calls the readers in the order of the stored data, so
 * their order must not change. What an older version lacks keeps the default that Load sets at the
 * start.
 */
#include "engine/character/J8AnimClip.h"

#include "engine/core/LoadContext.h"

#include <algorithm>
#include <cmath>

namespace
{
// Versions count downwards; each is the first to have what it is named for.
constexpr float kTwoEffects = -1;
constexpr float kFourEffects = -2;
constexpr float kEffectIndices = -3;
constexpr float kSoundIds = -3.1f;
constexpr float kClipEvents = -4;
constexpr float kFourSounds = -5;

constexpr size_t kMaxSoundNameLength = 255;

using Cues = std::span<J8AnimClip::Cue>;

void ReadFrames(LoadContext& file, Cues cues)
{
    for (J8AnimClip::Cue& cue : cues)
        cue.frame = file.FiniteF32();
}

void ReadSegments(LoadContext& file, std::vector<J8AnimClip::Segment>& segments)
{
    using Segment = J8AnimClip::Segment;
    // The file holds all the starts, then all the ends, then all the speeds, not one segment after
    // another.
    segments.resize(file.ReadCount(sizeof(Segment)));
    for (float Segment::*field : {&Segment::start, &Segment::end, &Segment::speed})
    {
        for (Segment& segment : segments)
            segment.*field = file.FiniteF32();
    }
}

void ReadEffects(LoadContext& file, float version, Cues effects)
{
    if (version <= kTwoEffects)
        ReadFrames(file, effects.first(version <= kFourEffects ? 4 : 2));
    if (version <= kEffectIndices)
    {
        for (J8AnimClip::Cue& effect : effects)
            effect.id = file.I32();
    }
}

void ReadSoundIds(LoadContext& file, float version, Cues sounds)
{
    if (version <= kSoundIds)
    {
        for (J8AnimClip::Cue& sound : sounds)
        {
            sound.id = file.I32();
            // Frame 0 marks an event that does not exist, so a cue without a sound never counts as
            // one.
            if (sound.id == -1)
                sound.frame = 0;
        }
    }
    else if (version <= kEffectIndices)
    {
        // This version named its sounds by file, which nothing plays any more.
        for (J8AnimClip::Cue& sound : sounds)
        {
            // The name is read only to move past it; otherwise the reads that follow would start
            // in the wrong place.
            file.ReadName(kMaxSoundNameLength);
            sound = {};
        }
    }
}

void ReadEvents(LoadContext& file, std::vector<ClipEvent>& events)
{
    events.resize(file.ReadCount(sizeof(ClipEvent)));
    // Braces make the four reads run from left to right, as the file has them.
    for (ClipEvent& event : events)
        event = {file.FiniteF32(), file.Read<ClipEvent::Kind>(), file.I32(), file.I32()};
}

float SecondsFor(float frames, float framesPerSecond)
{
    return framesPerSecond != 0 ? frames / framesPerSecond : 0;
}
}  // namespace

void J8AnimClip::Load(LoadContext& file)
{
    *this = {};
    const float firstValue = file.FiniteF32();
    // The oldest layout has no version and starts with the hold time. A first value of 1.5 gives
    // version 0 and a hold of 1.5 seconds; -4 is the version, and the hold time follows it.
    const float version = std::min(firstValue, 0.0f);
    const Cues storedSounds = Cues(sounds).first(version <= kFourSounds ? 4 : 2);

    holdTime = version < 0 ? file.FiniteF32() : firstValue;
    for (float* value : {&startFrame, &endFrame, &frameRate, &trailStartFrame, &trailEndFrame})
        *value = file.FiniteF32();
    ReadFrames(file, storedSounds);
    blendTime = file.FiniteF32();
    loop = file.Bool32();
    motionEventFrames = {file.FiniteF32(), file.FiniteF32()};
    ReadSegments(file, segments);
    name = file.ReadName(ByteReader::kNoLimit);
    ReadEffects(file, version, effects);
    ReadSoundIds(file, version, storedSounds);
    if (version <= kClipEvents)
        ReadEvents(file, events);
}

// Segments must not overlap, since each takes its whole frames off the plain ones. For frames 0 to
// 60 at 30 a second with a segment from 10 to 25 at speed 0.5, 15 frames take 1 second and the
// other 45 take 1.5, so 2.5 in all. Hold and blend times are not included.
float J8AnimClip::GetMotionPlayTime() const
{
    float plainFrames = endFrame - startFrame;
    float seconds = 0;
    for (const Segment& segment : segments)
    {
        const float frames = std::trunc(segment.end - segment.start);
        plainFrames -= frames;
        seconds += SecondsFor(frames, frameRate * segment.speed);
    }
    return seconds + SecondsFor(plainFrames, frameRate);
}
