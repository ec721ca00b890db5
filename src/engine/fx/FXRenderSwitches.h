#pragma once

#include "engine/core/DrawState.h"
#include "platform/gfx/RenderState.h"

#include <cstdint>

struct AlphaPrimitive;

namespace gfx
{
class Device;
}

// How an effect part is drawn.
struct FXRenderSwitches
{
    // Takes the flag word and sets the switches from it.
    void Unpack(uint32_t flagWord);
    // The flag word that says what the switches say.
    uint32_t Pack() const;

    // Sets blending, depth test, depth write, lighting and culling. The caller holds a state scope.
    void Apply(gfx::Device& device) const;
    // An entry of the translucent queue with these blend factors and flags; null when the queue is full.
    AlphaPrimitive* Queue(const gfx::Texture* texture, float depth) const;

    // As last unpacked. Old records have no flag word: they set only `blending`, and are queued with these.
    uint32_t flags = render_flag::kAlphaBlend | render_flag::kNoFog | render_flag::kTwoSided |
                     render_flag::kNoLighting | render_flag::kDiffuseAlpha | render_flag::kNoDepthWrite;
    gfx::Blend sourceBlend = gfx::Blend::One;
    gfx::Blend destBlend = gfx::Blend::One;
    bool blending = true;
    bool depthTest = true;
    bool depthWrite = true;
    bool lighting = false;
    gfx::Cull cull = gfx::Cull::None;
};

// Queued effect geometry always tests depth, never writes it, and is not fogged.
uint32_t QueuedEffectFlags(uint32_t flags);
