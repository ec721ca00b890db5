/*
 * Plays one effect that hangs on a joint, a shape or a matrix. The three update methods take the
 * same path: they ask IsRunning, set the effect's position, test whether it is in view, and then
 * turn and tick it. IsRunning has to come first because it also rules out a null m_bundle, which
 * the private steps after it use unchecked. Render relies on the visibility found by the last
 * update. A plug whose effect could not be loaded stays usable and does nothing.
 */
#include "engine/character/J8FXPlug.h"

#include "base/Log.h"
#include "engine/character/J8Chr.h"
#include "engine/character/J8Shape.h"
#include "engine/character/J8ShapePart.h"
#include "engine/core/CameraState.h"
#include "engine/fx/J8FXBundle.h"
#include "engine/fx/J8FXPart.h"

namespace
{
constexpr size_t kMaxBundleNameLength = 259;
constexpr float kEffectRadius = 5;

constexpr uint16_t kNoJoint = 0xFFFF;
constexpr uint8_t kFollowJointRotation = 0x1;
constexpr uint8_t kKeepFollowing = 0x2;
constexpr uint8_t kUseOwnerRotation = 0x4;

constexpr int8_t kVersionWithQuaternion = 1;
constexpr int8_t kVersionWithId = 2;

// Every constructed plug uses up a number, even one that CopyFrom then gives its source's serial.
int g_nextSerial = 0;

// Records below version 1 hold a vector, which is skipped, and a matrix in place of the
// quaternion. Either way the whole field has to be consumed, or what follows would be read from
// the wrong place.
Quaternion ReadRotation(LoadContext& file, int8_t version)
{
    if (version >= kVersionWithQuaternion)
        return file.Finite<Quaternion>();
    file.Skip(sizeof(Vector3));
    return Quaternion::FromMatrix(file.Finite<Matrix44>());
}

template <class Visitor>
void ForEachPart(CJ8FXBundle* bundle, Visitor visit)
{
    for (size_t index = 0; bundle && index < CJ8FXBundle::kMaxParts; ++index)
    {
        if (CJ8FXPart* part = bundle->GetPart(index))
            visit(*part);
    }
}

Matrix44 WithoutTranslation(Matrix44 matrix)
{
    matrix.SetPos({});
    return matrix;
}
}  // namespace

CJ8FXPlug::CJ8FXPlug() : m_serial(g_nextSerial++)
{
    AddType(ObjectType::FXPlug);
}

CJ8FXPlug::~CJ8FXPlug() = default;

void CJ8FXPlug::Release()
{
    // NOLINTNEXTLINE(bugprone-parent-virtual-call): the placement stays, ready for the next effect
    CJ8FileObject::Release();
    m_bundle.reset();
    // Of the options just the joint goes back to none; the id and the flags stay.
    m_options.jointIndex = kNone;
}

bool CJ8FXPlug::Load(LoadContext& file)
{
    // NOLINTNEXTLINE(bugprone-parent-virtual-call): the record has a name, but no transform
    CJ8FileObject::Load(file);
    const std::string bundleName = file.ReadName(kMaxBundleNameLength);

    const uint16_t joint = file.U16();
    const uint8_t flags = file.U8();
    const int8_t version = file.I8();
    // The field is unsigned, so 0xFFFF stands for no joint and becomes -1.
    m_options.jointIndex = joint == kNoJoint ? kNone : joint;
    m_options.followJointRotation = flags & kFollowJointRotation;
    m_options.keepFollowing = flags & kKeepFollowing;
    m_options.useOwnerRotation = flags & kUseOwnerRotation;

    m_position = file.Finite<Vector3>();
    m_rotation = ReadRotation(file, version);
    // A record of an older version leaves the id as it was.
    if (version >= kVersionWithId)
        m_options.id = file.I32();
    // Comes before the effect is loaded, but the fields above have been overwritten by then.
    if (file.Failed())
        return false;

    if (m_bundle)
        WriteLog("must null");
    // An effect that cannot be loaded does not make the record fail: the plug is then empty and
    // Load still gives true, so a list goes on with its next plug.
    LoadBundle(bundleName, file.Option());
    return true;
}

void CJ8FXPlug::LoadBundle(std::string_view fileName, uint32_t option)
{
    // The old effect is gone before the new one is tried, so a wrong name leaves the plug empty
    // and not with its former effect.
    m_bundle = std::make_unique<CJ8FXBundle>();
    m_bundle->SetResourceSet(GetResourceSet());
    if (fileName.empty() || !m_bundle->LoadFromFile(fileName, option))
        m_bundle.reset();
}

// Unlike Load, this takes the plug's offset from the position in the effect itself. If loading
// fails, the offset stays as it was.
void CJ8FXPlug::SetBundle(std::string_view fileName)
{
    LoadBundle(fileName, 0);
    if (!m_bundle)
        return;
    m_position = m_bundle->GetPosition();
    m_bundle->Reset();
    Start();
}

void CJ8FXPlug::CopyFrom(const CJ8FXPlug& source, bool includeEndless)
{
    source.CopyTo(*this);
    SetName(source.GetName());
    m_options = source.m_options;
    m_serial = source.m_serial;
    m_placed = source.m_placed;
    m_visible = source.m_visible;

    // Built aside and moved in last, so the source's effect is still there while it is read, even
    // if the source is this very plug. A source without an effect empties the plug.
    std::unique_ptr<CJ8FXBundle> bundle;
    if (source.m_bundle)
    {
        bundle = std::make_unique<CJ8FXBundle>();
        bundle->SetResourceSet(GetResourceSet());
        bundle->CopyFrom(*source.m_bundle, includeEndless);
    }
    m_bundle = std::move(bundle);
}

void CJ8FXPlug::Start()
{
    if (m_bundle)
        m_bundle->Restart();
    // Makes the next update take the position anew, which matters for an effect that does not keep
    // following.
    m_placed = false;
}

void CJ8FXPlug::Stop(bool immediately)
{
    if (m_bundle)
        m_bundle->Stop(immediately);
}

void CJ8FXPlug::PlayAllParts()
{
    ForEachPart(m_bundle.get(), [](CJ8FXPart& part) { part.Play(); });
}

void CJ8FXPlug::ResumeEndlessParts()
{
    ForEachPart(m_bundle.get(), [](CJ8FXPart& part) {
        if (part.IsEndless())
            part.SetState(FXPartState::Ending);
    });
}

void CJ8FXPlug::UpdateByCharacter(const CJ8Chr& owner)
{
    // Without a matrix for its joint the effect is neither moved nor ticked.
    const Matrix44* joint = owner.GetJointMatrix(m_options.jointIndex);
    if (!IsRunning() || !joint)
        return;

    // The joint's matrix is relative to the character, and the owner's brings it into the world.
    // Each option that is off drops the rotation from its own factor alone: with just
    // useOwnerRotation the effect sits on the joint and turns with the character, but not with the
    // bending of the joint.
    const Matrix44 onJoint = m_options.followJointRotation ? *joint : Matrix44::Translation(joint->GetPos());
    const Matrix44 inWorld = m_options.useOwnerRotation
                                 ? owner.GetMatrix()
                                 : Matrix44::Compose(owner.GetScale(), {}, owner.GetPos());
    const Matrix44 matrix = onJoint * inWorld;
    Place(matrix);
    if (!UpdateVisibility())
        return;

    const bool turns = m_options.followJointRotation || m_options.useOwnerRotation;
    if (!turns)
        m_bundle->SetAttachment(Matrix44::Identity());
    TurnAndTick(turns ? matrix : Matrix44::Identity());
}

void CJ8FXPlug::UpdateByMatrix(const Matrix44& owner)
{
    if (!IsRunning())
        return;
    Place(owner);
    if (!UpdateVisibility())
        return;

    // Normalised, or a scaled owner would make it grow from frame to frame.
    if (m_options.useOwnerRotation)
        m_bundle->SetDirection(m_bundle->GetDirection().TransformNormal(owner).Normalized());
    TurnAndTick(m_options.useOwnerRotation ? owner : Matrix44::Identity());
}

void CJ8FXPlug::UpdateByShape(const CJ8Shape& owner)
{
    const CJ8Transform* carrier = &owner;
    // Without an index the effect hangs on the shape as a whole, otherwise on that part.
    if (m_options.jointIndex != kNone)
        carrier = owner.GetPart(m_options.jointIndex);
    if (!IsRunning() || !carrier)
        return;

    // Does not go through Place, so the position is taken at every update whatever keepFollowing
    // says. The rotation, too, follows the carrier regardless of the options.
    m_bundle->SetPosition(m_position * carrier->GetMatrix());
    if (UpdateVisibility())
        TurnAndTick(carrier->GetMatrix());
}

void CJ8FXPlug::Render()
{
    if (m_visible && m_bundle)
        m_bundle->Render();
}

// An effect that has been told to stop still needs its ticks to fade out.
bool CJ8FXPlug::IsRunning() const
{
    return m_bundle && !m_bundle->IsIdle();
}

void CJ8FXPlug::Place(const Matrix44& owner)
{
    if (m_placed)
        return;
    m_bundle->SetPosition(m_position * owner);
    // An effect that keeps following never counts as placed, and so gets a new position at each
    // update.
    m_placed = !m_options.keepFollowing;
}

bool CJ8FXPlug::UpdateVisibility()
{
    // Tests the effect's own position, so it must come after that has been set. An effect out of
    // view gets no ticks and therefore pauses until it is seen again.
    m_visible = !g_CameraState.IsOutOfView(m_bundle->GetPosition(), kEffectRadius);
    return m_visible;
}

void CJ8FXPlug::TurnAndTick(const Matrix44& owner)
{
    // The plug's rotation applies first, then the owner's. The owner's translation is removed
    // because the position already contains it.
    m_bundle->SetRotation(Matrix44::Rotation(m_rotation) * WithoutTranslation(owner));
    m_bundle->Tick();
}
