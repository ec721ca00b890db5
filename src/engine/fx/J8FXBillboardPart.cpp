/*
 * Plays and draws a textured quad. Load or CopyFrom fills the record of settings, and Reset copies
 * the starting size and growth from it into running values. Tick advances texture frame, colour,
 * position and size, and Render builds the quad for the present camera and submits it.
 */
#include "engine/fx/J8FXBillboardPart.h"

#include "base/ByteWriter.h"
#include "base/Clock.h"

#include <algorithm>

namespace
{
// The versions of the record, by what each added.
enum Version : uint8_t
{
    kUpright = 3,
    kGrowth,
    kColorTable,
    kFixedRotation,
};

// By then even the faintest colour has added up to white.
constexpr int32_t kMaxDrawnQuads = 255;
constexpr float kNearPlaneMargin = 0.1f;
}  // namespace

CJ8FXBillboardPart::CJ8FXBillboardPart() : CJ8FXPart(FXPartKind::Billboard, kFixedRotation) {}

bool CJ8FXBillboardPart::Load(LoadContext& file)
{
    if (!CJ8FXPart::Load(file))
        return false;

    const uint8_t version = GetKindVersion();
    m_record = {};
    m_record.quadCount = file.I32();
    m_record.size = file.Finite<Vector2>();
    m_record.loopsTextures = file.Bool8();
    m_record.cameraPull = file.FiniteF32();
    // The blocks follow the file's order, not the order of versions: the newest field, the fixed
    // rotation, is stored before older ones. Sorting them by version would misread the file.
    if (version >= kFixedRotation)
    {
        m_record.hasFixedRotation = file.Bool8();
        m_record.fixedRotation = file.Finite<Vector3>();
    }
    if (version >= kUpright)
        m_record.upright = file.Bool8();
    if (version >= kGrowth)
    {
        m_record.sizeVelocity = file.Finite<Vector2>();
        m_record.sizeAcceleration = file.Finite<Vector2>();
    }
    if (version >= kColorTable)
        m_record.colors.Read(file);

    Reset();
    return !file.Failed();
}

bool CJ8FXBillboardPart::Save(ByteWriter& file)
{
    if (!CJ8FXPart::Save(file))
        return false;

    file.I32(m_record.quadCount).Write(m_record.size).U8(m_record.loopsTextures).F32(m_record.cameraPull);
    file.U8(m_record.hasFixedRotation).Write(m_record.fixedRotation).U8(m_record.upright);
    file.Write(m_record.sizeVelocity).Write(m_record.sizeAcceleration);
    m_record.colors.Write(file);
    return true;
}

void CJ8FXBillboardPart::CopyFrom(const CJ8FXPart& source)
{
    CJ8FXPart::CopyFrom(source);
    // The cast needs a source of this same class. The bundle sees to that by making the new part
    // from the source's kind.
    m_record = static_cast<const CJ8FXBillboardPart&>(source).m_record;
    Reset();
}

void CJ8FXBillboardPart::Reset()
{
    CJ8FXPart::Reset();
    m_size = m_record.size;
    m_sizeVelocity = m_record.sizeVelocity;
    m_textureFrame = 0;
    m_color = kWhite;
}

bool CJ8FXBillboardPart::Tick()
{
    if (!CJ8FXPart::Tick())
        return false;

    m_textureFrame = TextureFrameAt(m_age, m_record.loopsTextures);
    m_color = CurrentColor(m_record.colors);
    Move();
    // Speed changes before size. With an acceleration of 2, no starting speed and frames of 0.5,
    // the size grows by 0.5 in the first frame and by 1 in the second.
    m_sizeVelocity = m_sizeVelocity + m_record.sizeAcceleration * g_fFrameTime;
    m_size = m_size + m_sizeVelocity * g_fFrameTime;
    return true;
}

void CJ8FXBillboardPart::Render()
{
    // This also covers a part without textures, where frame 0 is already past the end.
    if (m_textureFrame >= GetTextureCount())
        return;

    BuildQuad();
    // The depth comes from the finished quad, so BuildQuad has to run first. The copies share one
    // depth.
    const float depth = GetQuadDepthKey(m_quad);
    for (int32_t i = 0; i < std::min(m_record.quadCount, kMaxDrawnQuads); ++i)
        Submit(gfx::Primitive::TriangleFan, m_quad, {}, GetTexture(m_textureFrame), depth);
}

void CJ8FXBillboardPart::BuildQuad()
{
    m_turnedPosition = m_position * OwnerRotation();
    Vector3 center = m_turnedPosition + m_worldPosition;
    const Vector3 toEye = g_CameraState.eye - center;
    const Vector2 size = m_size * OwnerScale();
    // The quad is built around its centre, so half the height puts its lower edge on the ground:
    // ground 3 and height 4 give a centre of 5.
    if (StandsOnGround())
        center.y = GetGroundHeight() + size.y / 2;

    // The spin comes first, in the quad's own plane, and the orientation then turns the result.
    // The first two rows of the product are the directions of its width and height.
    const Matrix44 turn = Matrix44::RotationZ(SpinAngle(m_common.spin.x)) * Orientation(toEye);
    m_quad = MakeFXQuad(center + CameraPull(toEye) + turn.GetPos(), turn.Row(0) * size.x,
                        turn.Row(1) * size.y, m_color);
}

// A quad that would be pulled past the eye stops just beyond the near plane.
Vector3 CJ8FXBillboardPart::CameraPull(const Vector3& toEye) const
{
    // A pull of 2 with the eye 5 away moves the quad 2 nearer. With a pull of 0 and the centre
    // exactly at the eye the test fails, so a zero vector is not normalised.
    if (m_record.cameraPull < toEye.Magnitude())
        return toEye.Normalized() * m_record.cameraPull;

    // The first term brings the centre to the eye, and the step along the line of sight then sets
    // it in front.
    const Vector3 sight = (g_CameraState.lookAt - g_CameraState.eye).Normalized();
    return toEye + sight * (g_CameraState.nearDistance + kNearPlaneMargin);
}

Matrix44 CJ8FXBillboardPart::Orientation(const Vector3& toEye) const
{
    // A fixed rotation wins over the upright switch, and it is the one case that turns with the
    // owner.
    if (m_record.hasFixedRotation)
        return Matrix44::RotationXYZ(m_record.fixedRotation) * OwnerRotation();
    // Turning about the vertical axis alone keeps the quad from tipping towards an eye above it.
    // Equal x and z offsets, both positive, give 45 degrees.
    if (m_record.upright)
        return Matrix44::RotationY(std::atan2(toEye.x, toEye.z));
    return g_CameraState.billboard;
}
