/*
 * Loads the parts of one zone and drives them without the game's main loop. The constructor loads
 * and links the parts and sets up lights, fog and camera. Tick moves the camera and the parts that
 * follow it to one place, and Render draws the result. Tick should come before the first Render,
 * as it places the camera and streams in the surroundings.
 */
#include "tests/support/ZoneScene.h"

#include "engine/character/J8Chr.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "world/GameEng.h"

namespace
{
constexpr float kSight = 256;
}

ZoneScene::ZoneScene(CGameEng& gameEngine, const std::string& name) : engine(gameEngine)
{
    const std::string stem = "World\\" + name + "\\" + name;
    river.LoadFromFile(stem + ".pod");
    terrain.LoadTerrainFile(stem + ".ter");
    river.SetTerrain(&terrain);
    shapes.LoadFromFile(stem + ".obj");
    grass.LoadFromFile(stem + ".grs");
    lamps.Load(stem + ".mlo");
    music.Load(stem + ".bgi");
    streams.Load(stem + ".flw");
    tiles.LoadFromFile(stem + ".cel");
    terrain.SetTileMap(&tiles);
    sky.LoadFromFile("World\\Env\\nuran_zone.j8sky");

    terrain.SetViewRadius(ToInt(kSight / 16));
    terrain.SetSightDistance(kSight);
    shapes.SetViewRange(100);
    grass.SetRadius(12);

    engine.DeleteLights();
    engine.CreateDefaultLights();
    engine.SetDefaultRenderStates();
    engine.GetCamera().EnableFog(true);
    // Fog starts at 128 and is full at 256, where the far plane cuts, so things do not vanish in
    // plain view.
    engine.GetCamera().SetFogRange(kSight / 2, kSight);
    engine.GetCamera().SetFarDistance(kSight);
}

void ZoneScene::Tick(float x, float z, CJ8Chr* person)
{
    const Vector3 place = {x, terrain.GetHeight(x, z), z};
    const SkyLighting lighting = sky.GetLighting();
    engine.GetCamera().SetBackColor(sky.GetBackColor());
    engine.UpdateCamera(&lighting, place, {}, 1.8f);

    terrain.Tick(place);
    shapes.UpdateStreaming(&place);
    // The grass window is centred on the terrain's focus vertex, so the terrain must have been
    // ticked with the new place first.
    grass.UpdateWindow(terrain.GetFocusVertex());
    sky.Tick();
    streams.Tick();
    lamps.SetFocus(place, 50);
    lamps.Update(place);
    // In the game the ground is lit by the lamps that the frame before left on the device.
    lamps.Render();
    music.Update(place);
    music.Tick();
    weather.Tick();
    if (person)
    {
        person->PosSet(place);
        // The matrix is rebuilt after the move, so that the tick works with the new place.
        person->ReCalcMatrix();
        person->Tick();
    }
}

void ZoneScene::Render(CJ8Chr* person)
{
    engine.Clear(sky.GetBackColor());
    sky.Render();
    terrain.Render();
    river.Render(true);
    grass.Render();
    lamps.Render();
    weather.Render();
    shapes.Render();
    if (person)
        person->Render();
    streams.Render();
    // Comes last, so that the collected transparent primitives blend with what is already drawn.
    CJ8AlphaPrimitiveMgr::Render();
}
