#pragma once

#include "engine/core/BoundingBox.h"
#include "engine/fx/FXColorTable.h"

#include <string>

// Any other number emits nothing.
enum class FXEmitterType : int32_t
{
    None = 0,
    Cone,
    ToTarget,
};

// What a particle emitter stores behind the common part record.
struct FXEmitterRecord
{
    static constexpr uint8_t kNewestVersion = 6;

    // Fails the reader for a version that is too old.
    void Read(ByteReader& in, uint8_t version);
    void Write(ByteWriter& out) const;

    int32_t particleCount = 0;
    float smallestSize = 0;
    float largestSize = 0;
    float shortestLife = 0;
    float longestLife = 0;

    BoundingBox box;  // in which particles appear
    float interval = 0.01f;
    int32_t burstSize = 1;
    FXEmitterType type = FXEmitterType::None;
    float spread = 0;  // the cone's full opening, in degrees
    Vector3 target;
    Vector3 axis{0, 0, -1};

    float speed = 0;
    float acceleration = 0;
    float spinSpeed = 0;  // radians a second at which a particle circles the axis
    float gravity = 0;
    FXColorTable colors;

    bool hasPath = false;
    float pathFrameRate = 30;
    std::string pathFile;  // an effect shape, whose centre the emitter follows

    bool alignsWithTravel = false;
    bool particlesFollow = false;
};
