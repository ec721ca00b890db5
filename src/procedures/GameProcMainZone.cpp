// Loading a zone into the objects that Init has made.

#include "procedures/GameProcMain.h"

#include "base/Log.h"
#include "engine/core/J8Mng.h"
#include "engine/fx/J8FXManager.h"
#include "engine/world/BgmMgr.h"
#include "engine/world/J8GrassMng.h"
#include "engine/world/J8PickDecal.h"
#include "engine/world/J8River2.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Sky.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/MapDynLightMgr.h"
#include "engine/world/WaterFallMgr.h"
#include "platform/Files.h"
#include "procedures/ModelCharactor.h"
#include "settings/OptionMgr.h"
#include "ui/UILoadingDlg.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIServerInfo.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"
#include "world/movement/PathGrid.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr std::string_view kDefaultSky = "World\\Env\\nuran_zone.j8sky";
constexpr int kUnitsPerViewBlock = 16;

std::string WithoutExtension(const std::string& path)
{
    const size_t dot = path.find_last_of(".\\/");
    return dot != path.npos && path[dot] == '.' ? path.substr(0, dot) : path;
}

std::string StemOf(const std::string& path)
{
    return WithoutExtension(path.substr(path.find_last_of("\\/") + 1));
}

// The first entry has more to do afterwards than a change of zone.
void ShowProgress(int onFirstEntry, int otherwise)
{
    ShowLoadingProgress(g_bAwaitArrival ? onFirstEntry : otherwise);
    CGameProc::SendKeepAlive();
}
}  // namespace

void CGameProcMain::LoadZone(const ZoneTableRow* zone)
{
    if (!zone)
    {
        WriteLog("존데이터가 널입니다.");
        WriteLog("존 데이터가 널입니다..");
        return;
    }
    WriteLog("LoadZone Start {}", zone->id);

    const std::string base = WithoutExtension(zone->terrainFile);
    m_pPond->LoadFromFile(base + ".pod");
    ReloadTerrain(*zone);
    ShowProgress(40, 40);
    m_pShapes->LoadFromFile(zone->objectFile);
    ShowProgress(70, 80);

    if (!m_pGrassMng->LoadFromFile(base + ".grs"))
        m_pGrassMng->Release();
    m_pMapDynLightMgr->Load(base + ".mlo");
    m_pMapDynLightMgr->SetLightMapSize(zone->mapLight);
    m_pBgmMgr->Load(base + ".bgi");
    m_pWaterFallMgr->Load(base + ".flw");
    m_pPathGrid->GetTileMap().LoadFromFile(base + ".cel");
    m_pPathGrid->OnMapLoaded();
    s_pModelCharactor->PreloadZoneNpcModels(zone->id);
    ShowProgress(80, 90);

    if (m_bLoading)
        s_pFX->PreloadAll(g_bAwaitArrival, ShowLoadingProgress);
    LoadSky(StemOf(zone->terrainFile));

    m_pDecalMgr = std::make_unique<CJ8PickDecal>();
    m_pDecalMgr->Init();
    m_pDecalMgr->LoadCursor("fx\\cursor01.fxb");
    m_pDecalMgr->LoadSkillDecal("fx\\mcursor00.fxb");

    m_bZoneViewRange = zone->viewOverride != 0;
    ApplyViewRange(zone);
    m_pShapes->SetViewRange(
        static_cast<float>(m_bZoneViewRange ? zone->shapeDistance : g_pOptionMgr->ShapeDistance()));
    m_pGrassMng->SetRadius(m_bZoneViewRange ? zone->grassDistance : g_pOptionMgr->GrassDistance());

    m_pMyPlayer->SuspendOrResumeProtection();
    CleanUpResources();
    m_pMyPlayer->m_duel.End();
    m_pMyPlayer->ApplyZoneMoveRule();
    m_pUIHandler->SetMapWorldSize();
    m_pUIHandler->GetUIServerInfo()->SetVisible(zone->showServerInfo == 1);
}

void CGameProcMain::ReloadTerrain(const ZoneTableRow& zone)
{
    m_pxTerrain.reset();
    m_pxTerrain = std::make_unique<CJ8Terrain>();
    m_bLowTexture = !g_pOptionMgr->fineTextures;
    if (m_bLowTexture)
        LoadTerrain(zone.terrainFile);
    else
        LoadTerrainFull(zone.terrainFile);
    m_pxTerrain->SetTileMap(&m_pPathGrid->GetTileMap());
    m_pPond->SetTerrain(m_pxTerrain.get());
}

void CGameProcMain::LoadTerrainFull(const std::string& fileName)
{
    m_pxTerrain->LoadTerrainFile(fileName);
}

void CGameProcMain::LoadTerrain(const std::string& fileName)
{
    m_pxTerrain->LoadTerrainFileSimple(fileName);
    m_pxTerrain->LoadDetailTextures("World\\DTex\\" + StemOf(fileName) + ".dxt");
}

void CGameProcMain::LoadSky(std::string_view stem)
{
    const std::string own = fmt::format("World\\Env\\{}.j8sky", stem);
    ShowProgress(87, 97);
    if (!m_pSky->LoadFromFile(platform::FileExists(own) ? own : kDefaultSky))
        m_pSky->SetDefaultKeys();
    ShowProgress(89, 99);
    m_pSky->SetDateTime(2002, 8, 28, 13, 30, 0);
    // The server tells the time only after the arrival. At night a day would flash up until then.
    if (m_skyClock)
        SetSkyClock(m_skyClock->hour, m_skyClock->minute, m_skyClock->second);
}

void CGameProcMain::ApplyViewRange(const ZoneTableRow* zone)
{
    const int sight = m_bZoneViewRange && zone ? zone->sightDistance : g_pOptionMgr->SightDistance();
    m_pxTerrain->SetViewRadius(sight / kUnitsPerViewBlock);
    m_pxTerrain->SetSightDistance(static_cast<float>(sight));

    CJ8Camera& camera = s_pEng->GetCamera();
    camera.EnableFog(true);
    const int fogStart = sight / 2;
    camera.SetFogRange(static_cast<float>(fogStart), static_cast<float>(sight));
    camera.SetFarDistance(static_cast<float>(sight));
}

void CGameProcMain::SetSkyClock(int hour, int minute, int second)
{
    m_skyClock = {hour, minute, second};
    if (!m_pSky)
        return;

    if (IsCurrentZoneOfType(ZoneType::Home))
        m_pSky->SetDateTime(2003, 6, 17, 12, 0, 0);
    else
        m_pSky->SetDateTime(2003, 6, 17, hour, minute, second);
}
