/*
 * Translates between a stored flag word and separate switches, which serve two ways of drawing.
 * Apply sets a device from the switches, while Queue hands the flag word to the translucent queue.
 * Changing a switch by hand therefore does not alter what Queue sends.
 */
#include "engine/fx/FXRenderSwitches.h"

#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "platform/gfx/Device.h"

using namespace render_flag;

void FXRenderSwitches::Unpack(uint32_t flagWord)
{
    // Several flags turn something off: a word of 0 gives no blending, but depth test, depth
    // write, lighting and culling are all on.
    flags = flagWord;
    blending = flags & kAlphaBlend;
    depthTest = !(flags & kNoDepthTest);
    depthWrite = !(flags & kNoDepthWrite);
    lighting = !(flags & kNoLighting);
    cull = flags & kTwoSided ? gfx::Cull::None : gfx::Cull::CounterClockwise;
}

uint32_t FXRenderSwitches::Pack() const
{
    // Fog and diffuse alpha have no switch, so their flags go into each packed word.
    return kNoFog | kDiffuseAlpha | (blending ? kAlphaBlend : 0) | (depthTest ? 0 : kNoDepthTest) |
           (depthWrite ? 0 : kNoDepthWrite) | (lighting ? 0 : kNoLighting) |
           (cull == gfx::Cull::None ? kTwoSided : 0);
}

void FXRenderSwitches::Apply(gfx::Device& device) const
{
    device.SetBlending(blending);
    device.SetBlendFactors(sourceBlend, destBlend);
    device.SetDepthTest(depthTest);
    device.SetDepthWrite(depthWrite);
    device.SetLighting(lighting);
    device.SetCull(cull);
}

AlphaPrimitive* FXRenderSwitches::Queue(const gfx::Texture* texture, float depth) const
{
    AlphaPrimitive* entry = CJ8AlphaPrimitiveMgr::AddOrLog();
    if (entry)
    {
        entry->depth = depth;
        entry->flags = QueuedEffectFlags(flags);
        entry->texture = texture;
        entry->sourceBlend = sourceBlend;
        entry->destBlend = destBlend;
    }
    return entry;
}

uint32_t QueuedEffectFlags(uint32_t flags)
{
    return (flags & ~kNoDepthTest) | kNoFog | kNoDepthWrite;
}
