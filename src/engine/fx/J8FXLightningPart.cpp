/*
 * Draws a bolt as a ribbon of separate quads. Each Tick picks new random ends in the two boxes and
 * lets the far end grow out; the base class ticks only once the bolt has arrived. Flicker then
 * decides whether a new path is due, which BuildPath bends and BuildStrip widens into vertices.
 * Between paths the old vertices stay and only their colour changes.
 */
#include "engine/fx/J8FXLightningPart.h"

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "engine/core/CameraState.h"
#include "engine/fx/FXChance.h"

#include <algorithm>

namespace
{
// The versions of the record, by what each added.
enum Version : uint8_t
{
    // The numbers tell when a field was added, not where it stands: the boxes are the newest, yet
    // Load reads them first.
    kColorTable = 1,
    kBoxes,
};

// 98 bends make 99 segments, so at most 396 vertices, which 16-bit indices can address.
constexpr size_t kMaxSegments = CJ8FXLightningPart::kMaxBends + 1;
constexpr size_t kSegmentVertices = 4;
// Corners 0 and 1 are the near edge of a segment, 2 and 3 the far one; both triangles share the
// diagonal from 0 to 3.
constexpr std::array<uint16_t, 6> kSegmentIndices = {0, 3, 1, 0, 2, 3};
constexpr int kUntextured = -1;

// The two ends take their width from the lowest fifth of the range, so that the bolt tapers.
constexpr int kEndWidthSteps = 20;
constexpr int kBendWidthSteps = 100;

constexpr auto kStripIndices = [] {
    std::array<uint16_t, kMaxSegments * kSegmentIndices.size()> indices{};
    for (size_t i = 0; i < indices.size(); ++i)
    {
        const size_t segment = i / kSegmentIndices.size();
        // Index 8, for example, is in segment 1 at place 2, which gives 1 * 4 + 1 = 5.
        indices[i] =
            static_cast<uint16_t>(segment * kSegmentVertices + kSegmentIndices[i % kSegmentIndices.size()]);
    }
    return indices;
}();
}  // namespace

CJ8FXLightningPart::CJ8FXLightningPart() : CJ8FXPart(FXPartKind::Lightning, kBoxes) {}

bool CJ8FXLightningPart::Load(LoadContext& file)
{
    if (!CJ8FXPart::Load(file))
        return false;

    m_record = {};
    if (GetKindVersion() >= kBoxes)
    {
        m_record.startBox = file.Finite<BoundingBox>();
        m_record.endBox = file.Finite<BoundingBox>();
    }
    // The upper limit comes first because it bounds the lower one: 200 and 150 in the file both
    // become 98. BuildPath relies on this for the size of its array and for a random range of at
    // least 1.
    m_record.maxBends = std::clamp(file.I32(), 0, kMaxBends);
    m_record.minBends = std::clamp(file.I32(), 0, m_record.maxBends);
    m_record.growthDuration = file.FiniteF32();
    m_record.loopsTextures = file.Bool8();
    m_record.flat = file.Bool8();
    m_record.jitter = file.FiniteF32();
    m_record.minHalfWidth = file.FiniteF32();
    m_record.maxHalfWidth = file.FiniteF32();
    m_record.longestFlicker = file.FiniteF32();
    if (GetKindVersion() >= kColorTable)
        m_record.colors.Read(file);

    Reset();
    return !file.Failed();
}

bool CJ8FXLightningPart::Save(ByteWriter& file)
{
    if (!CJ8FXPart::Save(file))
        return false;

    // The order must match Load, with maxBends before minBends.
    file.Write(m_record.startBox).Write(m_record.endBox).I32(m_record.maxBends).I32(m_record.minBends);
    file.F32(m_record.growthDuration).U8(m_record.loopsTextures).U8(m_record.flat);
    file.F32(m_record.jitter)
        .F32(m_record.minHalfWidth)
        .F32(m_record.maxHalfWidth)
        .F32(m_record.longestFlicker);
    m_record.colors.Write(file);
    return true;
}

void CJ8FXLightningPart::CopyFrom(const CJ8FXPart& source)
{
    CJ8FXPart::CopyFrom(source);
    m_record = static_cast<const CJ8FXLightningPart&>(source).m_record;
    Reset();
}

void CJ8FXLightningPart::Reset()
{
    CJ8FXPart::Reset();
    m_end = {};
    m_growthTime = 0;
    m_arrived = false;
    // Makes the next Flicker build a path at once.
    m_timeToNextPath = 0;
    // With no textures, a frame of 0 would make Render return early, so a part that names none
    // gets a value of its own.
    m_textureFrame = m_common.textureBaseName.empty() ? kUntextured : 0;
    // Room for the longest path: 4 bends make 5 segments and 20 vertices.
    m_vertices.reserve(static_cast<size_t>(m_record.maxBends + 1) * kSegmentVertices);
}

BoundingBox CJ8FXLightningPart::BoxAround(const Vector3& center, float halfSize)
{
    const Vector3 half{halfSize, halfSize, halfSize};
    return {center - half, center + half};
}

void CJ8FXLightningPart::SetBox(BoundingBox& target, const BoundingBox& box, bool reset)
{
    target = box;
    if (reset)
        Reset();
}

BoundingBox CJ8FXLightningPart::ToOwnerSpace(const BoundingBox& box) const
{
    // Undoes what Tick does to a point of a box, in reverse: first the position is taken off, then
    // the rotation.
    const Matrix44 back = OwnerRotation().Inverse();
    return {(box.min - OwnerPosition()) * back, (box.max - OwnerPosition()) * back};
}

bool CJ8FXLightningPart::Tick()
{
    // Asked here because the base Tick is not reached while the bolt grows.
    if (!IsRunning())
        return false;

    // Both ends move on every tick, but the ribbon follows them only when a new path is built.
    m_start = RandomPointIn(m_record.startBox) * OwnerRotation() + OwnerPosition();
    const Vector3 target = RandomPointIn(m_record.endBox) * OwnerRotation() + OwnerPosition();
    const Color color = CurrentColor(m_record.colors);

    if (m_arrived)
    {
        m_end = target;
        if (!CJ8FXPart::Tick())
            return false;
    }
    else
        GrowTowards(target);

    if (GetTextureCount() > 0)
        m_textureFrame = TextureFrameAt(m_age, m_record.loopsTextures);
    Flicker();
    for (gfx::ColorUvVertex& vertex : m_vertices)
        vertex.color = color;
    return true;
}

void CJ8FXLightningPart::GrowTowards(const Vector3& target)
{
    const float duration = m_record.growthDuration;
    // Tested before the time is added. With a duration of 0.5 s and frames of 0.25 s, the end is
    // halfway in the first tick and at the target in the second; the third sets the flag, and the
    // fourth is the first to reach the base Tick. A duration of 0 arrives at once and never
    // divides.
    m_arrived = m_growthTime >= duration;
    if (!m_arrived)
        m_growthTime += g_fFrameTime;
    m_end = m_growthTime < duration ? Lerp(m_start, target, m_growthTime / duration) : target;
}

void CJ8FXLightningPart::Flicker()
{
    if (m_timeToNextPath > 0)
    {
        m_timeToNextPath -= g_fFrameTime;
        return;
    }
    // A longest time of 0.25 s gives a random wait of 0 to 0.249 s. At 0 or less, each tick builds
    // a new path.
    const int milliseconds = ToInt(m_record.longestFlicker * 1000);
    m_timeToNextPath = milliseconds > 0 ? static_cast<float>(Random::Below(milliseconds)) / 1000 : 0;
    BuildPath();
}

void CJ8FXLightningPart::BuildPath()
{
    // One segment more than there are bends: limits of 2 and 5 give 3 to 6 segments.
    const int segments = m_record.minBends + Random::Below(m_record.maxBends - m_record.minBends + 1) + 1;
    const BoundingBox jitter = BoxAround({}, m_record.jitter);

    std::array<Vector3, kMaxSegments + 1> path;
    path[0] = m_start;
    for (int i = 1; i < segments; ++i)
    {
        // Shares what is left of the way among the segments left, which steers the path back after
        // each jitter. Over 12 units in 4 segments the first step is 3; if jitter pushes the point
        // on to 6, the next step is 6 / 3 = 2.
        const Vector3 step = (m_end - path[i - 1]) / static_cast<float>(segments + 1 - i);
        path[i] = path[i - 1] + step + RandomPointIn(jitter);
    }
    // The end gets no jitter, so the bolt meets its target exactly.
    path[segments] = m_end;
    BuildStrip(std::span(path).first(segments + 1));
}

// Every segment shows the whole texture.
void CJ8FXLightningPart::BuildStrip(std::span<const Vector3> path)
{
    const size_t last = path.size() - 1;
    Vector3 side = SideOffset(path[0], path[1] - path[0], kEndWidthSteps);
    // No point follows the last one, so its side comes from the segment that leads to it.
    const Vector3 lastSide = SideOffset(path[last], path[last] - path[last - 1], kEndWidthSteps);

    const auto addEdge = [this](const Vector3& point, const Vector3& offset, float v) {
        m_vertices.push_back({point - offset, kWhite, {0, v}});
        m_vertices.push_back({point + offset, kWhite, {1, v}});
    };
    m_vertices.clear();
    for (size_t i = 1; i <= last; ++i)
    {
        addEdge(path[i - 1], side, 0);
        // The next segment starts with this same side, so neighbours meet without a gap although
        // they share no vertices.
        side = i == last ? lastSide : SideOffset(path[i], path[i + 1] - path[i], kBendWidthSteps);
        addEdge(path[i], side, 1);
    }
}

Vector3 CJ8FXLightningPart::SideOffset(const Vector3& point, const Vector3& direction, int widthSteps) const
{
    // At right angles to both the line of sight and the segment, so the ribbon faces the camera
    // unless it is flat. Normalizing keeps the width independent of the distance.
    const Vector3 side = (g_CameraState.eye - point).Cross(direction);
    const float halfWidth = RandomBetween(m_record.minHalfWidth, m_record.maxHalfWidth, widthSteps);
    return (m_record.flat ? side.Flat() : side).Normalized() * halfWidth;
}

void CJ8FXLightningPart::Render()
{
    if (m_textureFrame >= GetTextureCount() || m_vertices.empty())
        return;

    // Three segments have 12 vertices and use the first 18 indices.
    const size_t indexCount = m_vertices.size() / kSegmentVertices * kSegmentIndices.size();
    Submit(gfx::Primitive::TriangleList, m_vertices, std::span(kStripIndices).first(indexCount),
           GetTexture(m_textureFrame), g_CameraState.eye.Distance(Lerp(m_start, m_end, 0.5f)));
}
