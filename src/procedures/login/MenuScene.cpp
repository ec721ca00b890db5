/*
 * Builds a menu background from one Setting and then moves and draws it. The constructor places
 * the camera and the light and loads the picture and the effect, so a scene is ready once it is
 * made. Camera and effects have ticks of their own, which lets the owner run one without the
 * other.
 */
#include "procedures/login/MenuScene.h"

#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/fx/J8FXManager.h"
#include "procedures/GameProc.h"
#include "ui/UIDraw.h"
#include "world/GameEng.h"

namespace
{

constexpr Vector3 kUp{0, 1, 0.1f};
constexpr Vector3 kLightDirection{0.5f, -0.5f, 1};
constexpr ColorF kLightColor{1, 1, 1, 1};
constexpr ColorF kAmbientColor{0.5f, 0.5f, 0.5f, 1};
constexpr Color kMissingPictureColor = 0xFFFF0000;

}  // namespace

// The copy in m_setting holds string views and not strings. The text behind the weather name must
// outlive the scene, because TickEffects reads it on each call.
MenuScene::MenuScene(const Setting& setting) : m_setting(setting)
{
    CGameProc::s_pEng->ResetCameras();
    m_camera.SetVectors(setting.eye, setting.lookAt, kUp);
    m_light.Info().SetDirectional(0, kLightDirection, kLightColor);
    m_light.Info().ambient = kAmbientColor;

    m_effect->LoadFromFile(setting.effect);
    m_effect->SetPosition(setting.effectPosition);
    m_effect->SetRotation(Matrix44::RotationZ(setting.effectRoll));
    m_effect->Restart();

    m_picture.LoadFromFile(setting.picture);
    g_pD3DDevice->DisableLights();
    CGameProc::s_pEng->DisableFog();
}

void MenuScene::TickCamera()
{
    m_camera.Tick();
    m_camera.Apply();
}

void MenuScene::TickEffects()
{
    m_weather.Add(m_setting.weather);
    m_weather.Tick();
    m_effect->Tick();
}

void MenuScene::Render()
{
    const gfx::Texture* picture = m_picture.Get();
    // Drawn first, so that the effects appear over it. With a pictureBottom of 0.75, the upper
    // three quarters of the texture fill the whole screen.
    DrawUIQuad(picture, Rect::At({}, CJ8Eng::GetScreenSize()), {.bottom = m_setting.pictureBottom},
               picture ? kWhite : kMissingPictureColor);

    const gfx::StateScope scope(*g_pD3DDevice);
    g_pD3DDevice->SetFog(false);
    g_pD3DDevice->SetLighting(true);
    m_effect->Render();
    m_weather.Render();
    CGameProc::s_pFX->Render();
    CJ8AlphaPrimitiveMgr::Render();
}
