// The files of a zone. The first byte chooses the format; whatever loads is queried, ticked and drawn.

#include "base/Clock.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Camera.h"
#include "engine/world/BgmMgr.h"
#include "engine/world/J8GlobalEffectMgr.h"
#include "engine/world/J8GrassMng.h"
#include "engine/world/J8River2.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Sky.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TerrainPVS.h"
#include "engine/world/J8TileMap.h"
#include "engine/world/MapDynLightMgr.h"
#include "engine/world/WaterFallMgr.h"
#include "tests/engine/character/ShapeFiles.h"
#include "tests/support/TestEngine.h"

#include <cstdlib>
#include <mutex>

namespace
{
// The camera looks from here at kFocus, which also serves the loaded objects as the place to be
// queried and updated at.
constexpr Vector3 kEye{8, 20, -10};
constexpr Vector3 kFocus{8, 0, 8};

// The mode is a template argument so that each one makes a plain function for kFormats.
template <CJ8Terrain::Mode kMode>
void FuzzTerrain(LoadContext& file)
{
    CJ8Terrain terrain;
    terrain.Load(file, kMode);
    terrain.GetHeight(kFocus.x, kFocus.z);
    terrain.GetHeightAlternating(kFocus.x, kFocus.z);
    terrain.Pick(500, 400);
    terrain.Tick(kFocus);
    terrain.Render();
}

void FuzzVisibilitySet(LoadContext& file)
{
    CJ8TerrainPVS set;
    set.Load(file);
    for (const int n : {0, 1, 3})
        set.IsVisible({n, n}, set.GetHeightLevel(static_cast<float>(n)), {n, n});
}

void FuzzTileMap(LoadContext& file)
{
    CJ8TileMap map;
    // The last tile on both axes shows whether Load has made as many tiles as GetSize says.
    if (map.Load(file))
        map.GetTile(map.GetSize() - 1, map.GetSize() - 1)->flags = 0;
}

void FuzzRiver(LoadContext& file)
{
    // The map is made by hand with water along its diagonal, and stands before the terrain that
    // points to it so that it outlives it.
    CJ8TileMap map;
    map.Create(4);
    for (int n = 0; n < map.GetSize(); ++n)
        map.GetTile(n, n)->value = tile_value::kWater;
    CJ8Terrain terrain;
    terrain.SetTileMap(&map);

    CJ8River2 river;
    river.Load(file);
    river.SetTerrain(&terrain);
    river.Render();
}

void FuzzGroundCover(LoadContext& file)
{
    CJ8GrassMng grass;
    grass.Load(file);
    grass.UpdateWindow({1, 1});
    grass.UpdatePatchWindow({}, {0, 0, 1, 1});
    grass.Render();
    CJ8AlphaPrimitiveMgr::Render();
}

void FuzzMapLights(LoadContext& file)
{
    CMapDynLightMgr lights;
    lights.Load(file);
    lights.SetFocus(kFocus, 50);
    lights.Update(kFocus);
    lights.Render();
}

void FuzzSky(LoadContext& file)
{
    DrivenClock clock;
    CJ8GlobalEffectMgr weather;
    CJ8Sky sky;
    sky.Load(file);
    // One second and then twice over eleven hours, 80001 seconds in all, so that the same sky is
    // drawn at times far apart.
    for (const float seconds : {1.0f, 40000.0f, 40000.0f})
    {
        clock.AdvanceFrame(seconds);
        sky.Tick();
        weather.Tick();
        sky.Render();
        weather.Render();
    }
}

void FuzzFlowingWater(LoadContext& file)
{
    CWaterFallMgr water;
    water.Load(file);
    water.Tick();
    water.Render();
}

void FuzzAreaTable(LoadContext& file)
{
    CBgmMgr areas;
    areas.Load(file);
    areas.Update(kFocus);
    areas.Tick();
    areas.SilenceAreas();
}

void FuzzZoneObjects(LoadContext& file)
{
    static const TempInstallation installation;
    static std::once_flag filled;
    // Written once for the whole run: the static installation above must exist first, and it keeps
    // the files for later inputs.
    std::call_once(filled, shape_files::SaveShapeFiles);

    CJ8ShapeMgr zone;
    zone.Load(file);
    zone.SetViewBlockDistance(50);
    zone.ActivateNear(kFocus, 100, true);
    zone.UpdateStreaming(&kFocus);
    zone.Render();
    zone.UpdateVisible(nullptr);
    zone.Render();
    CJ8AlphaPrimitiveMgr::Render();

    // A copy, since the picks below take the point by its address and may write to it.
    Vector3 point = kEye;
    zone.GetHeight({1, 0, 1}, 0);
    zone.CheckCollision(point, {1, 1, 1});
    zone.Pick(70, 512, 384, kFocus, &point);
    zone.PickVisiblePart(512, 384, false, &point);
    // The caches are not the zone's own, so they are emptied here lest one input's characters
    // reach the next.
    ReleaseCharacterCaches();
}

// The seeds begin with a place in this table, so a new format goes at its end.
constexpr void (*kFormats[])(LoadContext&) = {
    FuzzTerrain<CJ8Terrain::Mode::Full>,
    FuzzTerrain<CJ8Terrain::Mode::Simple>,
    FuzzVisibilitySet,
    FuzzTileMap,
    FuzzRiver,
    FuzzGroundCover,
    FuzzMapLights,
    FuzzSky,
    FuzzFlowingWater,
    FuzzAreaTable,
    FuzzZoneObjects,
};
}  // namespace

// The engine is made once, even by an empty input, and the camera anew for each other one. With
// eleven formats, a first byte of 13 gives 13 % 11 = 2, the visibility set.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static TestEngine engine;
    if (size == 0)
        return 0;

    CJ8Camera camera;
    camera.SetVectors(kEye, kFocus, {0, 1, 0});
    camera.Apply();
    // A fixed step, set again for each input since the global outlasts one.
    g_fFrameTime = 0.1f;

    LoadContext file({data + 1, size - 1});
    kFormats[data[0] % std::size(kFormats)](file);

    // What loaded never names a vertex that it lacks.
    if (engine.Device().Stats().refusedDraws > 0)
        std::abort();
    return 0;
}
