/*
 * Plays an animated mesh through a shared template and an instance of its own. Load and CopyFrom
 * take the template, make the instance and reset; Play passes on the render switches and starts.
 * Each Tick advances the age, sets frame and colour on the template and has it fill the instance
 * at the new placement, which Render then draws. Other parts set the same template, so its frame
 * and colour must be chosen right before the instance is updated.
 */
#include "engine/fx/J8FXVtxAniMeshPart.h"

#include "base/ByteWriter.h"
#include "engine/core/J8Mng.h"

namespace
{
// Brought the fixed rotation.
constexpr uint8_t kNewestVersion = 1;

// Among the common record's extra values.
constexpr size_t kGroundFollowSwitch = 2;
}  // namespace

CJ8FXVtxAniMeshPart::CJ8FXVtxAniMeshPart() : CJ8FXPart(FXPartKind::VtxAniMesh, kNewestVersion) {}

bool CJ8FXVtxAniMeshPart::Load(LoadContext& file)
{
    if (!CJ8FXPart::Load(file))
        return false;

    const std::string meshName = file.FixedText(kFileNameField);
    m_record.scaleVelocity = file.Finite<Vector3>();
    // The byte is in the record only when the common part lacks the switch. Save makes the same
    // choice, or the fields behind it would shift.
    if (!HasCommonLoopSwitch())
        m_common.loops = file.Bool8();
    m_record.scaleAcceleration = file.Finite<Vector3>();
    m_record.frameRate = file.FiniteF32();
    m_record.scale = file.Finite<Vector3>();
    m_record.colors.Read(file);
    if (GetKindVersion() >= kNewestVersion)
        m_record.rotation = file.Finite<Vector3>();
    // Tested before the values are used. From here on a missing mesh no longer stops the set-up
    // and shows only in the result.
    if (file.Failed())
        return false;

    m_template = CJ8Mng<CJ8FXMesh>::Of(GetResourceSet()).GetOrLoad(meshName, file.Option());
    CreateInstance();
    Reset();
    return m_template != nullptr;
}

bool CJ8FXVtxAniMeshPart::Save(ByteWriter& file)
{
    // The template is tested first, so nothing is written for a part without a mesh.
    if (!m_template || !CJ8FXPart::Save(file))
        return false;

    file.FixedText(m_template->GetFileName(), kFileNameField).Write(m_record.scaleVelocity);
    if (!HasCommonLoopSwitch())
        file.U8(m_common.loops);
    file.Write(m_record.scaleAcceleration).F32(m_record.frameRate).Write(m_record.scale);
    m_record.colors.Write(file);
    file.Write(m_record.rotation);
    return true;
}

void CJ8FXVtxAniMeshPart::CopyFrom(const CJ8FXPart& source)
{
    CJ8FXPart::CopyFrom(source);
    // The cast is unchecked, so the source must be a part of this same kind.
    const auto& other = static_cast<const CJ8FXVtxAniMeshPart&>(source);
    m_record = other.m_record;
    m_template = other.m_template;
    // The template is shared but the instance is not, so two copies can show different frames at
    // once.
    CreateInstance();
    Reset();
}

void CJ8FXVtxAniMeshPart::CreateInstance()
{
    m_instance = m_template ? m_template->CreateInstance() : CJ8FXMesh();
    // A new instance replaces the old one with its switches, so this one is set again each time.
    m_instance.SetGroundFollow(m_common.extras[kGroundFollowSwitch] != 0);
}

void CJ8FXVtxAniMeshPart::Reset()
{
    CJ8FXPart::Reset();
    m_color = kWhite;
    m_scaleVelocity = m_record.scaleVelocity;
}

void CJ8FXVtxAniMeshPart::Play()
{
    m_color = kWhite;
    if (!m_template)
        return;
    m_instance.SetRenderSwitches(m_common.render);
    CJ8FXPart::Play();
}

bool CJ8FXVtxAniMeshPart::Tick()
{
    if (!m_template || !IsRunning())
        return false;

    // Unlike the other kinds', its lifetime includes the fade-in.
    AdvanceAge(m_common.lifetime);
    // The age has already advanced, so a part that ends in this tick does not update its instance.
    if (!FinishOrFollowOwner())
        return false;

    ShowCurrentFrame();
    // NextPlacement also moves the part and lets it grow, so it may run only once a tick. A false
    // result only keeps Render from drawing; the part goes on playing.
    m_prepared = m_template->UpdateInstance(NextPlacement(), m_instance);
    return true;
}

void CJ8FXVtxAniMeshPart::ShowCurrentFrame()
{
    // At least 1, as the remainder below needs a divisor other than 0.
    const int frameCount = std::max(m_template->GetFrameCount(), 1);
    // At 30 frames a second an age of 1.5 gives 45, which is frame 5 of a mesh with 20. A negative
    // product is held at frame 0.
    const int frame = std::max(ToInt(m_record.frameRate * m_age), 0) % frameCount;
    m_template->SetFrame(frame);

    // An entry of 0 holds the colour before it. The alpha is always the mesh's own.
    if (const Color color = CurrentColor(m_record.colors); color != 0)
        m_color = color;
    // One of the two runs in each tick, so a tint that another part left on the shared frame does
    // not show here.
    if (m_record.colors.IsEnabled())
        m_template->SetFrameRGB(frame, m_color);
    else
        m_template->ApplyFrameColour(frame);
}

Matrix44 CJ8FXVtxAniMeshPart::NextPlacement()
{
    // The scale comes first and so acts along the mesh's own axes, before the fixed rotation, the
    // spin and the geometry rotation turn it.
    const Vector3 scale = GrowScale(m_record.scale, m_scaleVelocity, m_record.scaleAcceleration);
    Matrix44 placement = Matrix44::Scaling(scale) * Matrix44::RotationXYZ(m_record.rotation) *
                         SpinRotation() * GeometryRotation();
    // Moves before the position is read, or the mesh would be shown one step behind.
    Move();
    placement.SetPos(m_position * OwnerRotation() + OwnerPosition());
    return placement;
}

void CJ8FXVtxAniMeshPart::Render()
{
    // Reading the flag also clears it, so a second Render without a successful Tick between them
    // draws nothing.
    if (std::exchange(m_prepared, false))
        m_instance.Render();
}

std::optional<Vector3> CJ8FXVtxAniMeshPart::GetPosition()
{
    if (m_state != FXPartState::Playing)
        return std::nullopt;
    return m_instance.GetCenter();
}

void CJ8FXVtxAniMeshPart::SetTexture(const ResourceRef<J8Texture>& texture)
{
    if (m_template)
        m_template->SetTexture(texture);
}
