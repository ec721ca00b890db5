/*
 * Turns draws, clears, uploads and presents into OpenGL work on a back buffer. Draw brings the
 * driver in line with the requested state, then adds the call to a batch or sends it at once, and
 * Flush sends the merged batch. What the driver is set up for is remembered in m_state and
 * m_format. An operation that changes the pipeline's settings or a texture must flush first and
 * empty m_format, so that the next Draw applies everything again.
 */
#include "platform/gfx/GlBackend.h"

#include "base/Bytes.h"
#include "platform/Window.h"

#include <cstring>

namespace gfx
{
namespace
{

// A software rasteriser's threads stand idle until the driver is flushed, so a frame is handed over in slices
// and drawn while the rest of it is put together. Work is counted in elements; a draw costs like 200 of them.
constexpr size_t kWorkPerSlice = 160'000;
constexpr size_t kWorkPerDraw = 200;

// Gives each level its storage but no contents, and leaves the texture bound for upload. The top
// level is named because OpenGL otherwise expects a chain down to 1x1 and treats a shorter one as
// incomplete: three levels give a maximum of 2.
GLuint MakeTexture(GlPipeline& pipeline, const Texture& texture)
{
    GLuint handle = 0;
    glGenTextures(1, &handle);
    pipeline.BindForUpload(handle);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, texture.LevelCount() - 1);
    for (int level = 0; level < texture.LevelCount(); ++level)
    {
        const Size size = texture.LevelSize(level);
        glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, size.width, size.height, 0, GL_BGRA, GL_UNSIGNED_BYTE,
                     nullptr);
    }
    return handle;
}

// Every format becomes 32 bits here: a software rasteriser samples those several times faster than
// compressed blocks, and no extension is needed.
void UploadChanges(const Texture& texture, int level)
{
    const Rect area = texture.ChangedArea(level);
    if (area.IsEmpty())
        return;

    // Declared out here because `texels` may point into it until the upload is done.
    std::vector<Color> decoded;
    const uint8_t* texels = texture.Read(level).data();
    if (texture.Format() != PixelFormat::A8R8G8B8)
    {
        decoded = texture.Decode(level);
        texels = reinterpret_cast<const uint8_t*>(decoded.data());
    }

    const int width = texture.LevelSize(level).width;
    // Rows of the changed area lie a full level width apart in memory. In a level 64 wide, an area
    // at left 8, top 2 begins 2 * 64 + 8 = 136 colours in.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, width);
    glTexSubImage2D(GL_TEXTURE_2D, level, area.left, area.top, area.Width(), area.Height(), GL_BGRA,
                    GL_UNSIGNED_BYTE, texels + (area.top * width + area.left) * sizeof(Color));
    // The row length belongs to the whole context and would skew the next upload of another width.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

}  // namespace

GlBackend::~GlBackend()
{
    // Members are destroyed after this body, so the default settings first take their program,
    // textures and samplers out of use.
    m_pipeline.Apply({});
}

bool GlBackend::Resize(Size size)
{
    // Waiting draws belong to the old picture, and the scissor worked out in Apply depends on the
    // back buffer's size.
    FlushAndForgetState();
    return m_backBuffer.Resize(size);
}

void GlBackend::Clear(const ClearValues& values, const Rect& area)
{
    FlushAndForgetState();
    // glClear obeys the scissor and the depth mask, so it needs these defaults, which have depth
    // writing on.
    GlSettings settings;
    if (area.GetSize() != m_backBuffer.GetSize())
        settings.scissor = area;
    m_pipeline.Apply(settings);

    const ColorF color = ColorF::From(values.color.value_or(kBlack));
    glClearColor(color.r, color.g, color.b, 1);
    glClearDepth(values.depth.value_or(1));
    glClearStencil(values.stencil.value_or(0));
    // A value that was not given leaves its buffer out of the mask, so the stand-by values above
    // never show.
    glClear((values.color ? GL_COLOR_BUFFER_BIT : 0) | (values.depth ? GL_DEPTH_BUFFER_BIT : 0) |
            (values.stencil ? GL_STENCIL_BUFFER_BIT : 0));
}

void GlBackend::Draw(const DrawCall& call, const RenderState& state, const LightSet& lights)
{
    if (!IsApplied(state, call.vertices.Format()))
    {
        // The waiting draws were gathered under the old state and have to go out before it is
        // replaced.
        Flush();
        Apply(state, lights, call.vertices.Format());
    }
    if (!m_canDraw)
        return;

    // A call that cannot join the batch sends the batch ahead of itself, which keeps draws in the
    // order they were made.
    const bool merge = DrawBatch::IsWorthMerging(call);
    if (!merge || !m_batch.Accepts(call))
        Flush();

    if (merge)
        m_batch.Add(call);
    else
        Send(call);
}

// Comparing bytes may see a difference where there is none, which only costs a merge.
bool GlBackend::IsApplied(const RenderState& state, VertexFormat format) const
{
    // An empty m_format equals no format, which is how forgetting the state forces a new Apply.
    return m_format == format && HaveSameBytes(m_state, state);
}

void GlBackend::Apply(const RenderState& state, const LightSet& lights, VertexFormat format)
{
    // Copied as bytes because IsApplied compares bytes: an assignment need not carry padding over.
    std::memcpy(&m_state, &state, sizeof state);
    m_format = format;

    const ShaderKey key = ShaderKey::For(state, lights, format);
    // Compiles only for a new key. A shader that failed stays in the map with handle 0, so it is
    // not tried again for each draw.
    GlShader& shader = m_shaders.try_emplace(key, key).first->second;
    GlSettings settings = GlSettings::For(state, m_backBuffer.GetSize());
    m_canDraw = shader.Handle() && !(settings.scissor && settings.scissor->IsEmpty());
    if (!m_canDraw)
        return;

    settings.program = shader.Handle();
    // These vertices bring their final depth along, so the viewport's depth range must not scale
    // it a second time.
    if (format.screenSpace)
    {
        settings.viewport.minZ = 0;
        settings.viewport.maxZ = 1;
    }
    for (size_t i = 0; i < kStageCount; ++i)
    {
        if (!key.stages[i].textured)
            continue;

        const Stage& stage = state.stages[i];
        settings.textures[i] = stage.texture->Handle();
        settings.samplers[i] = m_samplers.Get(stage.sampler, stage.texture->LevelCount() > 1);
    }
    m_pipeline.Apply(settings);
    // Uniforms go to the program in use, so this has to follow the pipeline's Apply.
    shader.Update(state, lights);
}

void GlBackend::Send(const DrawCall& call)
{
    m_geometry.Draw(call);
    ++m_stats.driverDraws;

    // A draw of 1000 elements counts 1200, so the 134th such draw in a row passes the limit and
    // flushes the driver.
    m_waitingWork += kWorkPerDraw + call.Elements();
    if (m_waitingWork >= kWorkPerSlice)
    {
        glFlush();
        m_waitingWork = 0;
    }
}

void GlBackend::Flush()
{
    if (m_batch.IsEmpty())
        return;

    Send(m_batch.Merged());
    m_batch.Clear();
}

void GlBackend::FlushAndForgetState()
{
    Flush();
    m_format.reset();
}

void GlBackend::Present()
{
    FlushAndForgetState();
    m_backBuffer.CopyToWindow(m_window.ClientSize());
    m_window.Swap();
    m_waitingWork = 0;
}

void GlBackend::Finish()
{
    Flush();
    glFinish();
}

void GlBackend::Read(platform::Image& backBuffer)
{
    // Draws still in the batch are part of the picture being read.
    Flush();
    m_backBuffer.Read(backBuffer);
}

void GlBackend::SetGammaRamp(const GammaRamp& ramp)
{
    m_backBuffer.SetGammaRamp(ramp);
}

uint32_t GlBackend::UploadTexture(const Texture& texture)
{
    // Waiting draws may sample this texture and must see its old contents.
    FlushAndForgetState();
    const GLuint handle = texture.Handle() ? texture.Handle() : MakeTexture(m_pipeline, texture);
    m_pipeline.BindForUpload(handle);
    for (int level = 0; level < texture.LevelCount(); ++level)
        UploadChanges(texture, level);
    return handle;
}

// The batch holds copies of its vertices, so buffers may change or go without a flush.
uint32_t GlBackend::UploadBuffer(const Resource& buffer, std::span<const std::byte> bytes)
{
    return m_geometry.Upload(buffer.Handle(), bytes);
}

void GlBackend::Destroy(const Resource& resource)
{
    // Handle 0 means that nothing was ever uploaded, so there is nothing to delete.
    if (!resource.Handle())
        return;

    if (resource.GetKind() == Resource::Kind::Buffer)
    {
        m_geometry.Delete(resource.Handle());
        return;
    }
    // The batch copies vertices but not textures, so draws that use this one must go out before it
    // is deleted.
    FlushAndForgetState();
    m_pipeline.DeleteTexture(resource.Handle());
}

}  // namespace gfx
