/*
 * Keeps a flat quad on the ground under its owner. Load and CopyFrom fill the record, and Reset
 * takes from it the values that change during play. Each Tick picks the texture frame, moves,
 * grows and then places the four corners, in that order, so that the corners show this tick's
 * size. Render submits the corners as the last Tick left them.
 */
#include "engine/fx/J8FXDecalPart.h"

#include "base/ByteWriter.h"
#include "base/Clock.h"

#include <algorithm>

namespace
{
// The versions of the record, by what each added.
enum Version : uint8_t
{
    // Load reads these fields only from this version on, while Save writes them all.
    kHeightOffset = 1,
    kColorTable,
};

constexpr FXQuad kUnitQuad = {{{{-0.5f, 0, -0.5f}, kWhite, {0, 1}},
                               {{-0.5f, 0, 0.5f}, kWhite, {0, 0}},
                               {{0.5f, 0, 0.5f}, kWhite, {1, 0}},
                               {{0.5f, 0, -0.5f}, kWhite, {1, 1}}}};

// The same rotation, but it leaves every height as it is.
Matrix44 KeepingHeights(Matrix44 rotation)
{
    // Column 1 becomes 0, 1, 0, 0, so y comes out as it went in. A tilted owner narrows the quad's
    // footprint instead of tipping it.
    for (int row = 0; row < 4; ++row)
        rotation.m[row][1] = row == 1 ? 1 : 0;
    return rotation;
}
}  // namespace

CJ8FXDecalPart::CJ8FXDecalPart() : CJ8FXPart(FXPartKind::Decal, kColorTable) {}

bool CJ8FXDecalPart::Load(LoadContext& file)
{
    if (!CJ8FXPart::Load(file))
        return false;

    // Fields that an older record lacks keep these defaults.
    m_record = {};
    m_record.size = file.Finite<Vector2>();
    m_record.growth = file.Finite<Vector2>();
    m_record.growthAcceleration = file.Finite<Vector2>();
    m_record.loopsTextures = file.Bool8();
    if (GetKindVersion() >= kHeightOffset)
        m_record.heightOffset = file.FiniteF32();
    if (GetKindVersion() >= kColorTable)
        m_record.colors.Read(file);

    BuildQuad();
    Reset();
    return !file.Failed();
}

bool CJ8FXDecalPart::Save(ByteWriter& file)
{
    if (!CJ8FXPart::Save(file))
        return false;

    file.Write(m_record.size).Write(m_record.growth).Write(m_record.growthAcceleration);
    file.U8(m_record.loopsTextures).F32(m_record.heightOffset);
    m_record.colors.Write(file);
    return true;
}

void CJ8FXDecalPart::CopyFrom(const CJ8FXPart& source)
{
    CJ8FXPart::CopyFrom(source);
    // The caller must pass a decal part, as the cast does not check it.
    m_record = static_cast<const CJ8FXDecalPart&>(source).m_record;
    BuildQuad();
    Reset();
}

void CJ8FXDecalPart::BuildQuad()
{
    m_quad = kUnitQuad;
    for (gfx::ColorUvVertex& vertex : m_quad)
        vertex.position.y = Height();
}

void CJ8FXDecalPart::Reset()
{
    CJ8FXPart::Reset();
    m_size = m_record.size;
    m_growth = m_record.growth;
    m_textureFrame = 0;
}

bool CJ8FXDecalPart::Tick()
{
    if (!CJ8FXPart::Tick())
        return false;

    m_textureFrame = TextureFrameAt(m_age, m_record.loopsTextures);
    Move();
    Grow();
    PlaceQuad();
    return true;
}

void CJ8FXDecalPart::Grow()
{
    // The speed changes before the size uses it: growth 2, acceleration 4 and a frame of 0.5 s
    // give growth 4 and add 2 to the size. The floor of 0 keeps a shrinking quad from turning
    // inside out.
    m_growth = m_growth + m_record.growthAcceleration * g_fFrameTime;
    m_size = m_size + m_growth * g_fFrameTime;
    m_size = {std::max(m_size.x, 0.0f), std::max(m_size.y, 0.0f)};
}

void CJ8FXDecalPart::PlaceQuad()
{
    const Matrix44 heading = KeepingHeights(OwnerRotation());
    const Matrix44 turn = Matrix44::RotationY(SpinAngle(m_common.spin.y)) * heading;
    const Vector3 size = Vector3{m_size.x, 0, m_size.y} * OwnerScale();
    const Color color = CurrentColor(m_record.colors);
    // Turned by the heading alone, so the quad spins about its own centre.
    m_center = m_position * heading;

    for (size_t i = 0; i < m_quad.size(); ++i)
    {
        gfx::ColorUvVertex& vertex = m_quad[i];
        // Starts from the unit corner each time, so no error builds up. With a size of 4 by 2, the
        // corner at -0.5, -0.5 lies at -2, -1 before the turn.
        const Vector3 place = kUnitQuad[i].position.Modulate(size) * turn + m_center + m_worldPosition;
        // A corner that stays where it is keeps its height, even when the bundle rises.
        if (place.Flat() != vertex.position.Flat())
            vertex.position = {place.x, Height(), place.z};
        vertex.color = color;
    }
}

void CJ8FXDecalPart::Render()
{
    if (m_textureFrame < GetTextureCount())
        Submit(gfx::Primitive::TriangleFan, m_quad, {}, GetTexture(m_textureFrame),
               g_CameraState.eye.Distance(m_quad[0].position));
}
