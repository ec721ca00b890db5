#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

class LoadContext;

// Moves plugs from one mount to another when its frame is passed.
struct ClipEvent
{
    enum class Kind : int32_t
    {
        MoveMount = 1,
        FirstMounts = 2,
        SecondMounts = 3,
    };

    float frame = 0;
    Kind kind{};
    int32_t fromMount = 0;  // these two for MoveMount
    int32_t toMount = 0;
};

// A range of a joint tree's frames, and what happens while it plays. An event at frame 0 does not exist.
struct J8AnimClip
{
    struct Segment
    {
        float start = 0;
        float end = 0;
        float speed = 0;
    };

    struct Cue
    {
        float frame = 0;
        int32_t id = -1;
    };

    static constexpr size_t kCueCount = 4;

    void Load(LoadContext& file);
    // Seconds from start to end at normal speed.
    float GetMotionPlayTime() const;

    std::string name;
    float startFrame = 0;
    float endFrame = 0;
    float frameRate = 30;
    float trailStartFrame = 0;
    float trailEndFrame = 0;
    float blendTime = 0.25f;
    float holdTime = 0;  // seconds on the last frame before the clip counts as ended
    bool loop = false;
    std::array<float, 2> motionEventFrames{};
    std::array<Cue, kCueCount> sounds{};   // ids of the sound table
    std::array<Cue, kCueCount> effects{};  // indices into the character's action effects
    std::vector<Segment> segments;         // stretches that play slower or faster
    std::vector<ClipEvent> events;
};
