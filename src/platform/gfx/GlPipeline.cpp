/*
 * Translates a render state into OpenGL settings and sends the driver only what changed.
 * GlSettings::For builds the wanted settings as a value, and Apply compares them with m_current
 * piece by piece through Take, which also records the new value. This holds only as long as the
 * same switches are not changed elsewhere without being put back. Uploads therefore bind to a unit
 * of their own, and deleted textures are struck from the record.
 */
#include "platform/gfx/GlPipeline.h"

namespace gfx
{
namespace
{

constexpr float kMaxPointSize = 256;

GLenum ToGl(Compare compare)
{
    switch (compare)
    {
    case Compare::Never: return GL_NEVER;
    case Compare::Less: return GL_LESS;
    case Compare::Equal: return GL_EQUAL;
    case Compare::LessEqual: return GL_LEQUAL;
    case Compare::Greater: return GL_GREATER;
    case Compare::NotEqual: return GL_NOTEQUAL;
    case Compare::GreaterEqual: return GL_GEQUAL;
    default: return GL_ALWAYS;
    }
}

GLenum ToGl(StencilOp op)
{
    switch (op)
    {
    case StencilOp::Replace: return GL_REPLACE;
    // Wraps round to 0 past the greatest value instead of stopping there.
    case StencilOp::Increment: return GL_INCR_WRAP;
    default: return GL_KEEP;
    }
}

// Whatever the back buffer holds as alpha, it counts as 1.
GLenum ToGl(Blend factor, GLenum unknown)
{
    // With a destination alpha of 1, its inverse is 0, and so is the saturating factor, the lesser
    // of source alpha and 1 - 1.
    switch (factor)
    {
    case Blend::Zero:
    case Blend::InvDestAlpha:
    case Blend::SrcAlphaSaturate: return GL_ZERO;
    case Blend::One:
    case Blend::DestAlpha: return GL_ONE;
    case Blend::SrcColor: return GL_SRC_COLOR;
    case Blend::InvSrcColor: return GL_ONE_MINUS_SRC_COLOR;
    case Blend::SrcAlpha: return GL_SRC_ALPHA;
    case Blend::InvSrcAlpha: return GL_ONE_MINUS_SRC_ALPHA;
    case Blend::DestColor: return GL_DST_COLOR;
    case Blend::InvDestColor: return GL_ONE_MINUS_DST_COLOR;
    default: return unknown;
    }
}

GlSettings::Blending ToGl(Blend source, Blend dest)
{
    // These two set both factors at once, so `dest` is ignored.
    if (source == Blend::BothSrcAlpha)
        return {GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA};
    if (source == Blend::BothInvSrcAlpha)
        return {GL_ONE_MINUS_SRC_ALPHA, GL_SRC_ALPHA};
    // Unknown factors fall back to one and zero, which amounts to no blending.
    return {ToGl(source, GL_ONE), ToGl(dest, GL_ZERO)};
}

// Returns `on` so that callers can chain the call that sets the details, which is needed only when
// the switch is on.
bool Enable(GLenum capability, bool on)
{
    if (on)
        glEnable(capability);
    else
        glDisable(capability);
    return on;
}

}  // namespace

GlSettings GlSettings::For(const RenderState& state, Size backBuffer)
{
    GlSettings settings;
    settings.viewport = state.viewport;
    // No scissor when the whole back buffer may be drawn on. The area can also come out empty,
    // which GlBackend::Apply checks for.
    if (const Rect area = DrawableArea(state, backBuffer); area != Rect::At({}, backBuffer))
        settings.scissor = area;

    // Left empty, the depth test is switched off, and OpenGL then writes no depth either, whatever
    // depthWrite says.
    if (state.depthTest)
        settings.depthCompare = ToGl(state.depthCompare);
    settings.depthWrite = state.depthWrite;
    if (state.stencilTest)
        settings.stencil = {ToGl(state.stencilCompare), state.stencilReference, ToGl(state.stencilPass)};
    if (state.blending)
        settings.blending = ToGl(state.sourceBlend, state.destBlend);

    // The picture is upside down to OpenGL, which makes our clockwise faces its front ones.
    if (state.cull == Cull::Clockwise)
        settings.culledFace = GL_FRONT;
    else if (state.cull == Cull::CounterClockwise)
        settings.culledFace = GL_BACK;

    settings.wireframe = state.wireframe;
    // Sizes up to 1 become 1 and large ones are cut: 0.5 gives 1, 300 gives 256.
    settings.pointSize = state.pointSize > 1 ? std::min(state.pointSize, kMaxPointSize) : 1;
    return settings;
}

void GlPipeline::Apply(const GlSettings& next)
{
    ApplyBindings(next);
    ApplyArea(next);
    ApplyTests(next);
    ApplyDrawing(next);
    // Set last: until then Take lets everything through, so the first Apply also sends values that
    // happen to equal our defaults.
    m_known = true;
}

void GlPipeline::ApplyBindings(const GlSettings& next)
{
    if (Take(m_current.program, next.program))
        glUseProgram(next.program);

    for (GLuint unit = 0; unit < kStageCount; ++unit)
    {
        if (Take(m_current.textures[unit], next.textures[unit]))
        {
            // Has to be named each time, because BindForUpload leaves another unit active.
            // Samplers are bound by unit number and do not depend on it.
            glActiveTexture(GL_TEXTURE0 + unit);
            glBindTexture(GL_TEXTURE_2D, next.textures[unit]);
        }
        if (Take(m_current.samplers[unit], next.samplers[unit]))
            glBindSampler(unit, next.samplers[unit]);
    }
}

void GlPipeline::ApplyArea(const GlSettings& next)
{
    if (Take(m_current.viewport, next.viewport))
    {
        const Viewport& view = next.viewport;
        // OpenGL rejects a negative width or height and would keep the old viewport.
        glViewport(view.x, view.y, std::max(view.width, 0), std::max(view.height, 0));
        glDepthRange(view.minZ, view.maxZ);
    }
    // Take comes first, so an unchanged scissor costs no driver call, and the rectangle is read
    // only when there is one.
    if (Take(m_current.scissor, next.scissor) && Enable(GL_SCISSOR_TEST, next.scissor.has_value()))
        glScissor(next.scissor->left, next.scissor->top, next.scissor->Width(), next.scissor->Height());
}

void GlPipeline::ApplyTests(const GlSettings& next)
{
    if (Take(m_current.depthCompare, next.depthCompare) &&
        Enable(GL_DEPTH_TEST, next.depthCompare.has_value()))
        glDepthFunc(*next.depthCompare);
    if (Take(m_current.depthWrite, next.depthWrite))
        glDepthMask(next.depthWrite);
    if (Take(m_current.culledFace, next.culledFace) && Enable(GL_CULL_FACE, next.culledFace.has_value()))
        glCullFace(*next.culledFace);
    // The default stencil always passes and changes nothing, so it is the same as having the test
    // off.
    if (Take(m_current.stencil, next.stencil) &&
        Enable(GL_STENCIL_TEST, next.stencil != GlSettings::Stencil{}))
    {
        glStencilFunc(next.stencil.compare, next.stencil.reference, 0xFF);
        // Only a pixel that passes both the stencil and the depth test changes the stencil.
        glStencilOp(GL_KEEP, GL_KEEP, next.stencil.pass);
    }
}

void GlPipeline::ApplyDrawing(const GlSettings& next)
{
    // One and zero simply overwrite the target, so blending is switched off for them.
    if (Take(m_current.blending, next.blending) && Enable(GL_BLEND, next.blending != GlSettings::Blending{}))
        glBlendFunc(next.blending.source, next.blending.dest);
    // The core profile takes both faces together only.
    if (Take(m_current.wireframe, next.wireframe))
        glPolygonMode(GL_FRONT_AND_BACK, next.wireframe ? GL_LINE : GL_FILL);
    if (Take(m_current.pointSize, next.pointSize))
        glPointSize(next.pointSize);
}

void GlPipeline::BindForUpload(GLuint texture)
{
    // The unit after the last stage. It is not part of m_current, so the remembered textures stay
    // true.
    glActiveTexture(GL_TEXTURE0 + kStageCount);
    glBindTexture(GL_TEXTURE_2D, texture);
}

void GlPipeline::DeleteTexture(GLuint texture)
{
    // The driver unbinds it, and may give the same handle to the next texture.
    glDeleteTextures(1, &texture);
    // Otherwise Take could mistake a new texture with this number for the bound one and skip
    // binding it.
    std::replace(m_current.textures.begin(), m_current.textures.end(), texture, GLuint{0});
}

}  // namespace gfx
