/*
 * Sets and draws the scene behind character select and creation. The constructor loads both
 * backdrops hidden and sets up the spot light; SetMode then picks music, effect, lights and
 * backdrop for one of the two modes, so it has to run before either backdrop shows. The Tick
 * methods work on the shared m_camera: scenery and lights are updated around its eye, and TickZoom
 * moves it towards the distance StartZoom asked for. Render draws the result back to front,
 * starting with the backdrops.
 */
#include "procedures/select/SelectStage.h"

#include "base/Clock.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8LightRegistry.h"
#include "engine/fx/J8FXManager.h"
#include "procedures/BackgroundMusic.h"
#include "procedures/GameProc.h"
#include "settings/OptionMgr.h"
#include "ui/UIScreen.h"
#include "world/GameEng.h"
#include "world/characters/Player.h"

namespace
{

constexpr Vector3 kLookAt{233.9f, 14.2f, 213.6f};
constexpr Vector3 kEye{234.6f, 14.3f, 209.9f};
constexpr float kZoomSpeed = 25;
constexpr float kNearDistance = 1;
constexpr float kFarDistance = 3;
constexpr float kViewBlockDistance = 5.7751f;

constexpr Vector3 kSelectMark{233.3f, 13.2f, 216.5f};
constexpr Vector3 kCreateMark{233.2f, 12.5f, 216.5f};
constexpr float kYaw = 150;  // radians

constexpr Vector3 kKeyDirection{0.5f, -0.5f, 1};
constexpr ColorF kFullLight{1, 1, 1, 1};
constexpr ColorF kHalfLight{0.5f, 0.5f, 0.5f, 0.5f};
constexpr Vector3 kSpotPosition{226, 15.7f, 217};
constexpr Vector3 kSpotTarget{233, 11.7f, 215};
constexpr float kLightReach = 10000;

constexpr int32_t kEffectCreation = 1160;

// Leaves the on flag alone, as SetMode switches the light with the mode. The direction is target
// minus position, here (7, -4, -2), so moving either point turns the beam.
void SetUpSpot(CJ8Light& spot)
{
    spot.PosSet(kSpotPosition);
    LightInfo& light = spot.Info();
    light.type = gfx::LightType::Spot;
    light.diffuse = {5, 5, 5, 2};
    light.direction = kSpotTarget - kSpotPosition;
    light.range = 100;
    light.falloff = 1;
    light.attenuation1 = 0.5f;
    light.theta = ToRadians(30);
    light.phi = ToRadians(40);
}

UIPtr<CJ8UIImage> LoadBackdrop(std::string_view fileName)
{
    auto backdrop = MakeUI<CJ8UIImage>();
    backdrop->LoadFromFile(fileName);
    backdrop->SetVisible(false);
    backdrop->SetRegion(Rect::At({}, g_UIScreen.size));
    return backdrop;
}

}  // namespace

SelectStage::SelectStage()
    : m_pUISelectBack(LoadBackdrop("UI\\ui_chrselect.uif")),
      m_pUICreateBack(LoadBackdrop("UI\\ui_chrcreate.uif"))
{
    SetUpSpot(m_spotLight);
    CGameProc::s_pEng->ResetCameras();
    CGameProc::s_pEng->DisableFog();
    g_pD3DDevice->DisableLights();
}

// Can be called again at each change of mode; every setting that depends on the mode is assigned
// for both cases, so nothing of the previous mode has to be undone first.
void SelectStage::SetMode(SelectMode mode)
{
    m_mode = mode;
    const bool creating = mode == SelectMode::Create;
    PlayBackgroundMusic(creating ? "Snd\\Zaza St2.mp3" : "Snd\\Zaza St1.mp3");

    // Stopped in either mode, so that going back to Select leaves no creation effect running.
    m_createFX.Stop();
    if (creating)
        m_createFX = CGameProc::s_pFX->TriggerFX(kEffectCreation, kCreateMark);

    m_spotLight.Info().on = creating;
    m_keyLight.Info().SetDirectional(0, kKeyDirection, creating ? kHalfLight : kFullLight);
    m_pUISelectBack->SetVisible(!creating);
    m_pUICreateBack->SetVisible(creating);
    ResetCamera();
}

// Goes by the mode passed in, not by m_mode, so the caller has to pass the one the stage was set
// to. The creation mark lies 0.7 lower than the selection mark.
void SelectStage::Place(CPlayer& character, SelectMode mode)
{
    character.SetPosition(mode == SelectMode::Create ? kCreateMark : kSelectMark);
    character.SetYaw(kYaw, true);
}

void SelectStage::ResetCamera()
{
    m_camera.SetVectors(kEye, kLookAt, {0, 1, 0});
}

void SelectStage::StartZoom(Zoom zoom)
{
    // The first request holds until TickZoom clears it; a later one, even for the other direction,
    // is dropped.
    if (!m_zoom)
        m_zoom = zoom;
}

void SelectStage::TickCamera()
{
    m_camera.Tick();
    m_camera.Apply();
}

void SelectStage::TickLights()
{
    m_keyLight.Apply();
    CJ8LightRegistry::ApplyNear(m_camera.GetEye(), kLightReach);
}

void SelectStage::TickScenery()
{
    m_camera.SetBackColor(m_sky.GetBackColor());
    m_camera.SetCharacterSight(static_cast<float>(g_pOptionMgr->CharacterSightDistance()));
    // The terrain goes before the grass, whose window is placed around the terrain's focus vertex.
    m_terrain.Tick(m_camera.GetEye());
    m_shapes.SetViewBlockDistance(kViewBlockDistance);
    m_shapes.UpdateStreaming(&m_camera.GetEye());
    m_grass.UpdateWindow(m_terrain.GetFocusVertex());
    m_water.Tick();
    m_sky.Tick();
}

void SelectStage::TickZoom()
{
    if (!m_zoom)
        return;

    // Scaled by the frame time to keep the speed the same at any frame rate: a frame of 0.02
    // seconds moves 0.5.
    const float step = kZoomSpeed * g_fFrameTime;
    const bool arrived =
        m_zoom == Zoom::Far ? m_camera.Zoom(step, kFarDistance) : m_camera.Zoom(-step, kNearDistance);
    // In Select mode a request lasts for a single step; in Create mode it runs until the camera
    // reports that it has arrived.
    if (arrived || m_mode == SelectMode::Select)
        m_zoom.reset();
}

void SelectStage::Render(CPlayer* character)
{
    CGameProc::s_pEng->Clear(m_sky.GetBackColor());
    m_pUISelectBack->Render();
    m_pUICreateBack->Render();
    m_sky.Render();
    CGameProc::s_pEng->EnableFirstLight();
    {
        const gfx::StateScope scope(*g_pD3DDevice);
        g_pD3DDevice->SetWireframe(false);
        m_terrain.Render();
    }

    // Drawn after the backdrops, sky and terrain, and before the shapes, grass, water and effects.
    if (character)
        character->Render();
    m_lamps.Render();
    m_shapes.Render();
    m_grass.Render();
    m_water.Render();
    CGameProc::s_pFX->Render();
    CJ8AlphaPrimitiveMgr::Render();
}
