/*
 * Turns the recent places of a blade into a triangle strip that darkens towards its oldest sample,
 * and queues it for translucent drawing. Load sets the sample count on which the rest depends:
 * Alloc sizes the vertices by it and SetSample scales colour and texture position with it. So Load
 * comes first, then Alloc, then a SetSample for each index, and Queue last.
 */
#include "engine/character/SwordTrail.h"

#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Mng.h"

namespace
{
constexpr std::string_view kUsualTexture = "fx\\particle\\sword_line04.dxt";
// Each sample costs a pose in every frame, so a file may not ask for any number.
constexpr int kMaxSamples = 1024;
constexpr int kMinDrawnSamples = 2;

Color Dimmed(Color color, uint32_t numerator, uint32_t denominator)
{
    // Multiplies before it divides, since the integer fraction alone would round to 0. Alpha is
    // passed through unchanged.
    const auto dim = [&](uint32_t channel) { return channel * numerator / denominator; };
    return Argb(AlphaOf(color), dim(RedOf(color)), dim(GreenOf(color)), dim(BlueOf(color)));
}
}  // namespace

void SwordTrail::Load(LoadContext& file, bool withTextureName, ResourceSet set)
{
    *this = {};
    const int32_t sampleCount = file.I32();
    if (sampleCount > kMaxSamples)
        file.Fail();
    if (sampleCount < 1 || file.Failed())
        return;

    m_sampleCount = sampleCount;
    m_color = file.U32();
    m_start = file.FiniteF32();
    m_end = file.FiniteF32();
    // Has to follow the sample count, which SetTexture checks. A name in the file is read even for
    // a single sample, so the reading position stays right.
    SetTexture(withTextureName ? file.ReadName() : std::string(), set);
}

void SwordTrail::SetTexture(std::string_view fileName, ResourceSet set)
{
    if (m_sampleCount >= kMinDrawnSamples)
        m_texture = CJ8Mng<J8Texture>::Of(set).GetOrLoad(fileName.empty() ? kUsualTexture : fileName);
}

void SwordTrail::Alloc()
{
    m_vertices.assign(2 * static_cast<size_t>(m_sampleCount), {.color = 0});
}

void SwordTrail::SetSample(int index, const Matrix44& blade)
{
    // A negative index wraps to a huge value here, so the one comparison drops it too.
    const size_t first = 2 * static_cast<size_t>(index);
    if (first >= m_vertices.size())
        return;

    // Of 4 samples, sample 0 keeps the full colour and sample 3 a quarter of it: a channel of 200
    // becomes 50.
    const Color color = Dimmed(m_color, m_sampleCount - index, m_sampleCount);
    const float u = static_cast<float>(index) / static_cast<float>(m_sampleCount);
    m_vertices[first] = {Vector3{0, m_start, 0} * blade, Dimmed(color, 1, 4), {u, 0}};
    m_vertices[first + 1] = {Vector3{0, m_end, 0} * blade, color, {u, 1}};
}

void SwordTrail::Queue(const Matrix44& world, float depth, bool fog) const
{
    using namespace render_flag;

    if (!m_on || m_sampleCount < kMinDrawnSamples || !m_texture)
        return;
    AlphaPrimitive* entry = CJ8AlphaPrimitiveMgr::AddOrLog();
    if (!entry)
        return;

    entry->depth = depth;
    entry->flags = kTwoSided | kNoLighting | kDiffuseAlpha | kNoDepthWrite | (fog ? 0 : kNoFog);
    entry->texture = m_texture->Get();
    entry->sourceBlend = gfx::Blend::SrcColor;
    entry->destBlend = gfx::Blend::SrcAlpha;
    entry->primitive = gfx::Primitive::TriangleStrip;
    entry->vertices = m_vertices;
    entry->world = world;
}
