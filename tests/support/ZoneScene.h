#pragma once

#include "engine/world/BgmMgr.h"
#include "engine/world/J8GlobalEffectMgr.h"
#include "engine/world/J8GrassMng.h"
#include "engine/world/J8River2.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Sky.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "engine/world/MapDynLightMgr.h"
#include "engine/world/ProjectShadow.h"
#include "engine/world/WaterFallMgr.h"

class CGameEng;
class CJ8Chr;

// A zone of the sample without the game around it, at the default view distances.
struct ZoneScene
{
    ZoneScene(CGameEng& gameEngine, const std::string& name);

    // With the camera following a person who stands at this place.
    void Tick(float x, float z, CJ8Chr* person = nullptr);
    void Render(CJ8Chr* person = nullptr);

    CGameEng& engine;
    CJ8TileMap tiles;
    CJ8Terrain terrain;
    CJ8River2 river;
    CJ8ShapeMgr shapes;
    CJ8GrassMng grass;
    CMapDynLightMgr lamps;
    CBgmMgr music;
    CWaterFallMgr streams;
    CProjectShadow shadow;
    CJ8GlobalEffectMgr weather;
    CJ8Sky sky;
};
