#pragma once

#include "engine/core/J8Camera.h"
#include "engine/core/J8Light.h"
#include "engine/fx/FXRef.h"
#include "engine/world/J8GrassMng.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Sky.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/MapDynLightMgr.h"
#include "engine/world/WaterFallMgr.h"
#include "ui/J8UIImage.h"

class CPlayer;

enum class SelectMode
{
    Select = 0,
    Create = 1,
};

// What stands around the character at character select: backdrop, scenery, lights, camera and music.
class SelectStage
{
public:
    enum class Zoom
    {
        Near,
        Far,
    };

    SelectStage();

    void SetMode(SelectMode mode);
    // Puts the character on its mark for that mode, facing the audience.
    static void Place(CPlayer& character, SelectMode mode);

    void ResetCamera();
    // Ignored while one is under way.
    void StartZoom(Zoom zoom);

    void TickCamera();
    void TickLights();
    void TickScenery();
    void TickZoom();
    // From clearing the screen up to the windows. The character may be null.
    void Render(CPlayer* character);

private:
    SelectMode m_mode = SelectMode::Select;
    std::optional<Zoom> m_zoom;
    CJ8Camera m_camera;
    CJ8Light m_keyLight;
    CJ8Light m_spotLight;
    FXRef m_createFX;

    CJ8ShapeMgr m_shapes;
    CJ8Sky m_sky;
    CJ8Terrain m_terrain;
    CWaterFallMgr m_water;
    CMapDynLightMgr m_lamps;
    CJ8GrassMng m_grass;

    UIPtr<CJ8UIImage> m_pUISelectBack;
    UIPtr<CJ8UIImage> m_pUICreateBack;
};
