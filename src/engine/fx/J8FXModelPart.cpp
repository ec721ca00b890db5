/*
 * Plays one copied shape as a part of an effect. Load and CopyFrom both fill the record and the
 * template, rebuild the private shape from them and then Reset, because Reset writes to that
 * shape. A tick lets the base part advance age and state first, then hands the shape its colour,
 * animation frame and placement before ticking it. Render draws what the last tick left in the
 * shape.
 */
#include "engine/fx/J8FXModelPart.h"

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "engine/core/Device.h"
#include "engine/core/J8AnimKeySet.h"
#include "engine/core/J8Mng.h"
#include "platform/gfx/Device.h"

namespace
{
// The versions of the record, by what each added.
enum Version : uint8_t
{
    // ReadRecord compares with >=, so the order here is the order of the fields in a file. Version
    // 4, for example, has the texture loop, scale acceleration and frame rate, but no base scale
    // or colours.
    kTextureLoop = 2,
    kScaleAcceleration,
    kFrameRate,
    kBaseScale,
    kColorTable,
};
}  // namespace

CJ8FXModelPart::CJ8FXModelPart() : CJ8FXPart(FXPartKind::Model, kColorTable) {}

bool CJ8FXModelPart::Load(LoadContext& file)
{
    if (!CJ8FXPart::Load(file))
        return false;
    ReadRecord(file);
    if (file.Failed())
        return false;

    m_template = CJ8Mng<CJ8FXShape>::Of(GetResourceSet()).GetOrLoad(m_record.shapeFile, file.Option());
    // Such files hold no scale. Without a template the default of 1, 1, 1 stays.
    if (m_template && GetKindVersion() < kBaseScale)
        m_record.scale = TemplateScale();
    CreateShape();
    Reset();
    return true;
}

void CJ8FXModelPart::ReadRecord(LoadContext& file)
{
    const uint8_t version = GetKindVersion();
    // Clearing first gives the fields that an older version lacks their defaults, such as a frame
    // rate of 30, even when the part is loaded a second time.
    m_record = {};
    m_record.shapeFile = file.FixedText(kFileNameField);
    m_record.scrollsUv = file.Bool8();
    m_record.uvSpeed = file.Finite<Vector2>();
    m_record.scaleVelocity = file.Finite<Vector3>();
    if (version >= kTextureLoop)
        m_record.loopsTextures = file.Bool8();
    if (version >= kScaleAcceleration)
        m_record.scaleAcceleration = file.Finite<Vector3>();
    if (version >= kFrameRate)
        m_record.frameRate = file.FiniteF32();
    if (version >= kBaseScale)
        m_record.scale = file.Finite<Vector3>();
    if (version >= kColorTable)
        m_record.colors.Read(file);
}

bool CJ8FXModelPart::Save(ByteWriter& file)
{
    if (!CJ8FXPart::Save(file))
        return false;

    file.FixedText(m_record.shapeFile, kFileNameField);
    // Nothing depends on the loaded version here: the base has already written the newest one, so
    // the whole record must follow, in ReadRecord's order.
    file.U8(m_record.scrollsUv).Write(m_record.uvSpeed).Write(m_record.scaleVelocity);
    file.U8(m_record.loopsTextures).Write(m_record.scaleAcceleration);
    file.F32(m_record.frameRate).Write(m_record.scale);
    m_record.colors.Write(file);
    return true;
}

void CJ8FXModelPart::CopyFrom(const CJ8FXPart& source)
{
    CJ8FXPart::CopyFrom(source);
    const auto& model = static_cast<const CJ8FXModelPart&>(source);
    m_record = model.m_record;
    m_template = model.m_template;
    CreateShape();
    Reset();
}

Vector3 CJ8FXModelPart::TemplateScale() const
{
    Vector3 scale = m_template->GetScale();
    if (const auto& keys = m_template->GetKeySet())
        keys->ScaleKeys().GetVector(0, scale);
    return scale;
}

void CJ8FXModelPart::CreateShape()
{
    m_shape->Release();
    m_shape->SetResourceSet(GetResourceSet());
    if (m_template)
        m_shape->CopyFrom(*m_template);
    // This must follow the copy, which brings in the parts that are set up here.
    for (CJ8FXShapePart& part : m_shape->Parts())
        part.SetTextureAnimation(m_common.textureFrameRate, m_record.loopsTextures);
}

void CJ8FXModelPart::Reset()
{
    CJ8FXPart::Reset();
    // GrowScale changes this copy while the part plays, so a restart has to fetch it from the
    // record again.
    m_scaleVelocity = m_record.scaleVelocity;
    // The placement starts there too, so the position counts twice. Effect files allow for that.
    m_shape->PosSet(m_common.position);
    m_shape->SetRenderSwitches(m_common.render);
}

void CJ8FXModelPart::Play()
{
    for (CJ8FXShapePart& part : m_shape->Parts())
        part.SetBlend(m_common.render);
    CJ8FXPart::Play();
}

bool CJ8FXModelPart::Tick()
{
    // When the part has just finished, the base has also called Reset on it, so the shape must not
    // be moved on.
    if (!CJ8FXPart::Tick())
        return false;

    const Color color = CurrentColor(m_record.colors);
    for (CJ8FXShapePart& part : m_shape->Parts())
    {
        part.SetColor(color);
        if (m_record.scrollsUv)
            part.ScrollUV(m_record.uvSpeed * g_fFrameTime);
    }
    m_shape->SetFrameTime(ShapeFrame());
    m_shape->SetPlacement(NextPlacement());
    m_shape->Tick();
    return true;
}

float CJ8FXModelPart::ShapeFrame() const
{
    // Time wraps at the last frame's index, not at the count. With 31 frames at 30 a second, an
    // age of 1.5 gives frame 45, which wraps to 15. A shape of one frame or none stays at 0, which
    // also keeps zero out of fmod.
    const float last = m_shape->GetFrameCount() - 1;
    if (last <= 0)
        return 0;
    const double frame = m_record.frameRate * m_age;
    return static_cast<float>(frame > last ? std::fmod(frame, double{last}) : frame);
}

Matrix44 CJ8FXModelPart::NextPlacement()
{
    // This call also changes m_scaleVelocity, so NextPlacement may run just once a tick.
    const Vector3 scale = GrowScale(m_record.scale, m_scaleVelocity, m_record.scaleAcceleration);
    Matrix44 placement = Matrix44::Scaling(scale) * SpinRotation() * GeometryRotation();

    // Only the motion follows the owner's rotation; the starting point does not.
    m_velocity += m_common.acceleration * g_fFrameTime;
    // The velocity itself stays unturned. When the owner turns, later steps take the new
    // direction, and the path already covered stays where it was.
    m_position += m_velocity * OwnerRotation() * g_fFrameTime;
    placement.SetPos(m_position + m_worldPosition);
    return placement;
}

void CJ8FXModelPart::Render()
{
    if (!g_pD3DDevice)
        return;

    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    // The fade works through alpha, so blending is switched on for it even in a part that is
    // otherwise opaque.
    const bool fading = m_state == FXPartState::Ending || m_age < m_common.fadeIn;
    device.SetBlending(m_common.render.blending || fading);
    device.SetBlendFactors(m_common.render.sourceBlend, m_common.render.destBlend);
    device.DisableStage(1);
    m_shape->Render();
}
