/*
 * Loads, saves, animates and draws a shape made of mesh parts. The owner first sets the frame and
 * the placement. Tick then applies the keys at that frame, builds one world matrix and passes it
 * to each part, and Render draws from what the parts worked out there. The bounding box comes from
 * the parts' world corners, so it is as fresh as their last Tick.
 */
#include "engine/fx/J8FXShape.h"

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "base/CodePage.h"
#include "engine/core/J8VMesh.h"

namespace
{
constexpr size_t kSmallestPartRecord = 116;
constexpr size_t kUnusedTail = 5 * sizeof(int32_t);

// Where the name itself starts, behind any folders.
size_t FolderLength(std::string_view path)
{
    // The last separator wins: "fx\a\b.key" gives 5, a bare name gives 0.
    size_t length = 0;
    for (const std::string_view character : cp949::Characters(path))
    {
        if (character == "\\" || character == "/")
            length = static_cast<size_t>(character.data() - path.data()) + 1;
    }
    return length;
}
}  // namespace

void CJ8FXShape::Release()
{
    m_parts.clear();
    CJ8TransformCollision::Release();
}

bool CJ8FXShape::Load(LoadContext& file)
{
    m_parts.clear();
    if (!CJ8TransformCollision::Load(file))
        return false;

    m_parts.resize(file.ReadCount(kSmallestPartRecord));
    for (CJ8FXShapePart& part : m_parts)
    {
        // The part looks up its mesh and textures in the managers of its own resource set, so it
        // needs the set before it loads.
        part.SetResourceSet(GetResourceSet());
        if (!part.Load(file))
            return false;
    }
    file.Skip(kUnusedTail);
    CalcBoundingBox();
    return !file.Failed();
}

// The keys lie beside the shape, wherever they were when it was made.
std::string CJ8FXShape::KeySetFileName(std::string storedName) const
{
    // A shape "fx\a\s.x" with the stored name "old\k.y" gives "fx\a\k.y".
    return GetFileName().substr(0, FolderLength(GetFileName())) + storedName.substr(FolderLength(storedName));
}

bool CJ8FXShape::Save(ByteWriter& file)
{
    SaveTransform(file);
    file.Text32(FileNameOf(m_collisionMesh)).Text32(SecondMeshNameToSave());
    file.I32(static_cast<int32_t>(m_parts.size()));
    for (CJ8FXShapePart& part : m_parts)
        part.Save(file);
    file.Zeros(kUnusedTail);
    return true;
}

std::string CJ8FXShape::SecondMeshNameToSave() const
{
    if (m_secondMesh && m_secondMesh->GetFileName().find("fx\\") == std::string::npos)
        return NormalizeFileName("fx\\" + m_secondMesh->GetName() + ".J8VMesh");
    return FileNameOf(m_secondMesh);
}

void CJ8FXShape::CopyFrom(const CJ8FXShape& source)
{
    source.CopyTo(*this);
    SetFileName(source.GetFileName());
    m_frame = 0;
    m_switches = source.m_switches;
    m_radius = source.m_radius;
    m_box = {source.m_box.min * source.m_matrix, source.m_box.max * source.m_matrix};

    m_parts.clear();
    if (source.m_parts.size() <= kMaxParts)
        m_parts = source.m_parts;
}

void CJ8FXShape::SetFrameTime(float frame)
{
    if (frame != kAdvanceFrame)
    {
        // Taken as it is, without the range check that the advance below makes.
        m_frame = frame;
        return;
    }
    // At the end the remainder is dropped, so the next round starts at exactly 0. With a frame
    // count of 0 the shape stays at 0.
    m_frame += g_fFrameTime;
    if (m_frame < 0 || m_frame >= m_frameCount)
        m_frame = 0;
}

void CJ8FXShape::SetRenderSwitches(const FXRenderSwitches& switches)
{
    // Kept for the parts that are drawn at once, and packed into each part's flags, which decide
    // whether it is queued instead.
    m_switches = switches;
    for (CJ8FXShapePart& part : m_parts)
        part.SetSwitchFlags(switches);
}

void CJ8FXShape::Tick(float)
{
    // The keys come first, as the matrix is built from what they set, and the parts need the
    // finished world matrix.
    ApplyKeys(m_frame);
    ReCalcMatrix();
    m_world = m_matrix * m_placement;
    for (CJ8FXShapePart& part : m_parts)
        part.Tick(m_world);
}

void CJ8FXShape::Render() const
{
    for (const CJ8FXShapePart& part : m_parts)
        part.Render(m_switches);
}

void CJ8FXShape::CalcBoundingBox()
{
    // The parts give world corners only. They are brought back to the shape's space to be merged
    // and measured there, so the radius leaves out the scale of the world matrix.
    const Matrix44 toShape = m_world.Inverse();
    BoundingBox box;  // a shape without parts is a point
    for (const CJ8FXShapePart& part : m_parts)
    {
        const BoundingBox own{part.GetWorldMin() * toShape, part.GetWorldMax() * toShape};
        // The first part's box replaces the starting point instead of joining it, or the box would
        // reach out to that point as well.
        box = &part == &m_parts.front() ? own : BoundingBox{box.min.Min(own.min), box.max.Max(own.max)};
    }
    m_radius = box.Radius();
    m_box = {box.min * m_world, box.max * m_world};
}

Vector3 CJ8FXShape::GetCentre()
{
    CalcBoundingBox();
    return m_box.Center();
}
