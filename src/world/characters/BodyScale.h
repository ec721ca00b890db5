#pragma once

#include "base/Math.h"

#include <cstdint>

class CJ8Chr;
enum class ZoneScaleRule : int32_t;

// The size of a player, and of a pet in a player's shape.

// What the server may make of it.
enum class BodySize
{
    Plain = 0,
    Marked = 1,  // the normal size, with an effect
    Resized = 2,
};

// Each step is a twentieth of the model's size.
constexpr float GetScaleFactor(int8_t step)
{
    return 1 + 0.05f * static_cast<float>(step);
}

// Of the current zone.
ZoneScaleRule GetScaleRule();
int8_t ScaleStepInZone(int8_t naturalStep);
// What the highest PK ranks add.
int GetRankScaleSteps(int pkState);
// Also measures the model anew.
void Resize(CJ8Chr& model, const Vector3& scale);
