/*
 * Keeps the strips of one zone: loading reads them from a file, Tick advances each, and Render
 * draws them under one shared set of blend states. Both Load overloads empty the manager first, so
 * a failed load leaves no strips behind. Hiding the manager stops the drawing, not the ticking.
 */
#include "engine/world/WaterFallMgr.h"

#include "engine/core/Device.h"
#include "engine/world/OptionalFile.h"
#include "platform/gfx/Device.h"

CWaterFallMgr::CWaterFallMgr()
{
    g_pWaterFallMgr = this;
}

CWaterFallMgr::~CWaterFallMgr()
{
    // A newer manager may have taken the pointer over already, and must then keep it.
    if (g_pWaterFallMgr == this)
        g_pWaterFallMgr = nullptr;
}

void CWaterFallMgr::Release()
{
    m_strips.clear();
    CJ8FileObject::Release();
}

bool CWaterFallMgr::Load(std::string_view fileName)
{
    Release();
    return LoadOptionalFile(fileName, [this](LoadContext& file) { return Load(file); });
}

bool CWaterFallMgr::Load(LoadContext& file)
{
    Release();
    std::vector<CWaterFall> strips;
    for (size_t left = file.Count32(CWaterFall::kRecordSize); left > 0; --left)
        strips.emplace_back(file);
    if (file.Failed())
        return false;

    // Reached only after a sound read, so LoadTextures is never called for a record of a failed
    // one.
    m_strips = std::move(strips);
    for (CWaterFall& strip : m_strips)
    {
        strip.SetResourceSet(GetResourceSet());
        strip.LoadTextures();
    }
    return true;
}

void CWaterFallMgr::Tick()
{
    for (CWaterFall& strip : m_strips)
        strip.Tick();
}

void CWaterFallMgr::Render() const
{
    if (!m_visible || !g_pD3DDevice)
        return;

    gfx::Device& device = *g_pD3DDevice;
    const gfx::StateScope scope(device);
    device.SetWorld(Matrix44::Identity());
    device.SetBlend(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    device.SetAlphaTest(gfx::Compare::Greater, 0);
    device.SetLighting(false);
    device.SetDepthWrite(false);
    device.DisableStage(1);
    for (const CWaterFall& strip : m_strips)
        strip.Render(device);
}
