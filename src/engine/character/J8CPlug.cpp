/*
 * Adds a trail and effects to the base's rigid mesh. Loading and copying run the base first, and
 * releasing runs it last.
 */
#include "engine/character/J8CPlug.h"

#include "engine/character/J8FXPlugList.h"
#include "engine/core/Device.h"
#include "platform/gfx/Device.h"

void CJ8CPlug::Release()
{
    m_trail = {};
    ClearFXPlugList();
    CJ8CPlugBase::Release();
}

bool CJ8CPlug::Load(LoadContext& file)
{
    // The base reads the version, which decides below how the trail is read.
    if (!CJ8CPlugBase::Load(file))
        return false;

    m_trail.Load(file, m_version >= Version::TrailTexture, GetResourceSet());
    LoadFXPlugs(file);
    return !file.Failed();
}

void CJ8CPlug::CopyTo(CJ8CPlug& target) const
{
    CJ8CPlugBase::CopyTo(target);
    target.SetFileName(GetFileName());
    target.m_trail = m_trail;
    // The copy takes over the trail's settings but starts with it switched off.
    target.m_trail.SetOn(false);
    CopyFXPlugsTo(target);
}

void CJ8CPlug::Render(const Matrix44& mount, float opacity, bool skipEffects)
{
    if (!IsVisible() || !g_pD3DDevice)
        return;

    if (CJ8FXPlugList* effects = FindFXPlugList(); effects && !skipEffects)
    {
        // The effects follow the bare mount, without the plug's scale.
        effects->UpdateByMatrix(mount);
        effects->Render();
    }

    gfx::StateScope scope(*g_pD3DDevice);
    g_pD3DDevice->SetCull(gfx::Cull::None);
    RenderMesh(mount, opacity);
}
