// Loading a zone into the objects that CreateZone has made.

#include "procedures/GameProcMain.h"

#include "engine/core/J8Mng.h"
#include "engine/fx/J8FXManager.h"
#include "net/EntryWait.h"
#include "platform/Files.h"
#include "procedures/GameProcMainObjects.h"
#include "procedures/ModelCharactor.h"
#include "settings/OptionMgr.h"
#include "ui/UILoadingDlg.h"
#include "windows/shell/UIServerInfo.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"

namespace
{
constexpr std::string_view kDefaultSky = "World\\Env\\nuran_zone.j8sky";
constexpr int kUnitsPerViewBlock = 16;

// Looks for the last dot or separator, whichever comes later, so a dot in a folder's name is not
// taken for an extension: "a.b\\map" stays whole, while "a.b\\map.x" becomes "a.b\\map".
std::string WithoutExtension(const std::string& path)
{
    const size_t dot = path.find_last_of(".\\/");
    return dot != path.npos && path[dot] == '.' ? path.substr(0, dot) : path;
}

std::string StemOf(const std::string& path)
{
    // Without a separator the search gives npos, and npos + 1 wraps to 0, so the whole path is
    // kept.
    return WithoutExtension(path.substr(path.find_last_of("\\/") + 1));
}

// The first entry has more to do afterwards than a change of zone.
void ShowProgress(int onFirstEntry, int otherwise)
{
    ShowLoadingProgress(g_EntryWait.changesZone ? otherwise : onFirstEntry);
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

    // The companion files lie beside the terrain file and differ from it in the extension alone.
    const std::string base = WithoutExtension(zone->terrainFile);
    m_zone->river->LoadFromFile(base + ".pod");
    // Needs the river and the path grid to exist, since it hands the terrain to one and the
    // other's tile map to the terrain.
    ReloadTerrain(*zone);
    ShowProgress(40, 40);
    m_zone->shapes->LoadFromFile(zone->objectFile);
    ShowProgress(70, 80);

    if (!m_zone->grass->LoadFromFile(base + ".grs"))
        m_zone->grass->Release();
    m_zone->lamps->Load(base + ".mlo");
    m_zone->lamps->SetLightMapSize(zone->mapLight);
    m_zone->music->Load(base + ".bgi");
    m_zone->waterFalls->Load(base + ".flw");
    // The terrain already has the address of this tile map, so the map is filled in place.
    // OnMapLoaded must follow the loading.
    m_zone->pathGrid->GetTileMap().LoadFromFile(base + ".cel");
    m_zone->pathGrid->OnMapLoaded();
    s_pModelCharactor->PreloadZoneNpcModels(zone->id);
    ShowProgress(80, 90);

    if (m_bLoading)
        s_pFX->PreloadAll(true, ShowLoadingProgress);
    LoadSky(StemOf(zone->terrainFile));

    m_zone->decals->Init();
    m_zone->decals->LoadCursor("fx\\cursor01.fxb");
    m_zone->decals->LoadSkillDecal("fx\\mcursor00.fxb");

    // Must be set before ApplyViewRange, which reads it to choose between the zone's distances and
    // the player's own.
    m_bZoneViewRange = zone->viewOverride != 0;
    ApplyViewRange(zone);
    m_zone->shapes->SetViewRange(
        static_cast<float>(m_bZoneViewRange ? zone->shapeDistance : g_pOptionMgr->ShapeDistance()));
    m_zone->grass->SetRadius(m_bZoneViewRange ? zone->grassDistance : g_pOptionMgr->GrassDistance());

    m_session->player->SuspendOrResumeProtection();
    CleanUpResources();
    m_session->player->m_duel.End();
    m_session->player->ApplyZoneMoveRule();
    m_session->windows->SetMapWorldSize();
    m_session->windows->GetUIServerInfo()->SetVisible(zone->showServerInfo == 1);
}

void CGameProcMain::ReloadTerrain(const ZoneTableRow& zone)
{
    // Renew destroys the old terrain and makes an empty one at a new address. Whatever links to it
    // has to be set again, which is why the tile map and the river are joined to it at the end.
    m_zone->terrain.Renew();
    m_bLowTexture = !g_pOptionMgr->fineTextures;
    if (m_bLowTexture)
        LoadTerrain(zone.terrainFile);
    else
        LoadTerrainFull(zone.terrainFile);
    m_zone->terrain->SetTileMap(&m_zone->pathGrid->GetTileMap());
    m_zone->river->SetTerrain(&*m_zone->terrain);
}

void CGameProcMain::LoadTerrainFull(const std::string& fileName)
{
    m_zone->terrain->LoadTerrainFile(fileName);
}

void CGameProcMain::LoadTerrain(const std::string& fileName)
{
    m_zone->terrain->LoadTerrainFileSimple(fileName);
    m_zone->terrain->LoadDetailTextures("World\\DTex\\" + StemOf(fileName) + ".dxt");
}

void CGameProcMain::LoadSky(std::string_view stem)
{
    const std::string own = fmt::format("World\\Env\\{}.j8sky", stem);
    ShowProgress(87, 97);
    // Two steps back: a zone without a sky file of its own gets the default one, and if the chosen
    // file does not load, the sky falls back on its built-in keys.
    if (!m_zone->sky->LoadFromFile(platform::FileExists(own) ? own : kDefaultSky))
        m_zone->sky->SetDefaultKeys();
    ShowProgress(89, 99);
    m_zone->sky->SetDateTime(2002, 8, 28, 13, 30, 0);
    // The server tells the time only after the arrival. At night a day would flash up until then.
    if (m_skyClock)
        SetSkyClock(m_skyClock->hour, m_skyClock->minute, m_skyClock->second);
}

void CGameProcMain::ApplyViewRange(const ZoneTableRow* zone)
{
    // A null zone is allowed and means the player's own setting, as does a zone without an
    // override.
    const int sight = m_bZoneViewRange && zone ? zone->sightDistance : g_pOptionMgr->SightDistance();
    // Whole blocks only: a sight of 500 gives a radius of 31, and the remaining 4 units are
    // dropped.
    m_zone->terrain->SetViewRadius(sight / kUnitsPerViewBlock);
    m_zone->terrain->SetSightDistance(static_cast<float>(sight));

    CJ8Camera& camera = s_pEng->GetCamera();
    camera.EnableFog(true);
    // Fog starts halfway and is complete at the far plane, which hides the edge where the world is
    // cut off. A sight of 512 gives fog from 256 to 512.
    const int fogStart = sight / 2;
    camera.SetFogRange(static_cast<float>(fogStart), static_cast<float>(sight));
    camera.SetFarDistance(static_cast<float>(sight));
}

void CGameProcMain::SetSkyClock(int hour, int minute, int second)
{
    // Kept before the check for a zone, so that a time told while there is none is not lost:
    // LoadSky applies it to the next sky.
    m_skyClock = {hour, minute, second};
    if (!m_zone)
        return;

    // At home it is noon whatever the server says, though the real time stays in m_skyClock for
    // the next zone.
    if (IsCurrentZoneOfType(ZoneType::Home))
        m_zone->sky->SetDateTime(2003, 6, 17, 12, 0, 0);
    else
        m_zone->sky->SetDateTime(2003, 6, 17, hour, minute, second);
}
