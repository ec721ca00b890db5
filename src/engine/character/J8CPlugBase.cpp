/*
 * Loads, copies and draws a rigid mesh that hangs on a mount. The version in the file decides
 * which fields are read, so the order of reads in Load is the file's layout and must not change.
 * Where the mesh stands is not kept here: the caller passes the mount's matrix for each draw.
 */
#include "engine/character/J8CPlugBase.h"

#include "engine/core/Device.h"
#include "engine/core/J8Texture.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr int kLastType = 10;
constexpr size_t kOldPlacementSize = sizeof(Vector3) + sizeof(Matrix44);
constexpr uint8_t kOpaqueAlphaReference = 95;
constexpr uint8_t kTranslucentAlphaReference = 15;
}  // namespace

void CJ8CPlugBase::Release()
{
    m_mesh.Release();
    m_type = kWeaponType;
    m_surface = {};
    CJ8FileObject::Release();
}

bool CJ8CPlugBase::Load(LoadContext& file)
{
    CJ8FileObject::Load(file);
    const int type = file.U16();
    // Types above 10 are taken as weapons, so 11 becomes 0.
    m_type = type > kLastType ? kWeaponType : type;
    // Only the low four bits count: 0x12 is version 2.
    m_version = static_cast<Version>(file.U16() & 0xF);

    // Files before version 2 have a number here too. It must be read to keep the place in the
    // file, but is then discarded together with the old placement that follows.
    m_jointIndex = file.I32();
    if (m_version < Version::JointIndex)
    {
        m_jointIndex = -1;
        file.Skip(kOldPlacementSize);
    }
    m_mountIndex = m_jointIndex;
    file.Skip(sizeof(Vector3));  // three numbers that nothing uses
    m_surface.material.Read(file, m_version >= Version::SecondTexture);

    // Must come before Create, so that the mesh is looked up in this plug's resource set.
    m_mesh.SetResourceSet(GetResourceSet());
    // Without a name no mesh is created, and RenderMesh leaves early when there are no vertices.
    if (const std::string meshName = ReadGeometryName(file, "plug", GetFileName()); !meshName.empty())
        m_mesh.Create(meshName, file.Option());
    m_surface.texture = CJ8Mng<J8Texture>::Of(GetResourceSet()).GetOrLoad(file.ReadName(), file.Option());
    if (m_version >= Version::SecondTexture)
        SetTexture(file.ReadName());
    return !file.Failed();
}

void CJ8CPlugBase::CopyTo(CJ8CPlugBase& target) const
{
    target.m_type = m_type;
    target.m_version = m_version;
    // The copy starts on the mount where the plug belongs, even if the source hangs on another one
    // now.
    target.m_jointIndex = target.m_mountIndex = m_jointIndex;
    target.m_surface.material = m_surface.material;
    m_surface.CopyTexturesTo(target.m_surface, GetResourceSet(), target.GetResourceSet());

    target.m_mesh.SetResourceSet(target.GetResourceSet());
    if (const CJ8PMesh* mesh = m_mesh.GetMesh())
        target.m_mesh.Create(mesh->GetFileName());
}

J8Texture* CJ8CPlugBase::SetTexture(std::string_view fileName)
{
    return m_surface.SetSecondTexture(fileName, GetResourceSet(), 0);
}

Matrix44 CJ8CPlugBase::GetWorldMatrix(const Matrix44& mount) const
{
    // The scale is applied before the mount, along the mesh's own axes. A zero scale would
    // otherwise shrink the mesh to a point.
    return m_scale == Vector3{} ? mount : Matrix44::Scaling(m_scale) * mount;
}

void CJ8CPlugBase::RenderMesh(const Matrix44& mount, float opacity)
{
    if (!m_visible || m_mesh.Vertices().empty() || !g_pD3DDevice)
        return;

    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    m_surface.Apply(device, opacity, true);
    if (m_surface.material.flags & render_flag::kTwoSided)
        device.SetCull(gfx::Cull::None);
    // The lower limit for a translucent plug keeps pixels with alpha from 15 to 94, which an
    // opaque one drops.
    device.SetAlphaTest(gfx::Compare::GreaterEqual,
                        opacity == 1 ? kOpaqueAlphaReference : kTranslucentAlphaReference);
    device.SetWorld(GetWorldMatrix(mount));
    m_mesh.Draw();
}
