/*
 * Sets the device's base render states and keeps the scene's three lights. CreateDefaultLights
 * builds them together, and UpdateLights recolours, aims and applies them for each frame.
 * UpdateCamera places the camera first, because the fill light takes its direction from the view.
 * While no lights exist, updating or switching them on does nothing.
 */
#include "world/GameEng.h"

#include "platform/gfx/Device.h"

namespace
{

// Each value is a position in m_lights and in the sky's lights as well as the light's device
// index, so the order must agree in all three.
enum SceneLight
{
    kSun,
    kFill,
    kLamp,
    kSceneLightCount,
};

constexpr ColorF kDefaultSun{0.8f, 0.8f, 0.8f, 1.0f};
constexpr ColorF kDefaultFill{0.2f, 0.2f, 0.2f, 1.0f};
constexpr Vector3 kDefaultSunDirection{0.5f, -1.0f, 0.5f};
constexpr float kDefaultLampRange = 8.0f;

// At night the moon stands opposite the sun and takes over, so the light always comes from above.
Vector3 SunlightDirection(float sunAngle)
{
    const Vector3 toSun{std::cos(sunAngle), std::sin(sunAngle), 0.0f};
    // At an angle of 90 degrees toSun is (0, 1, 0) and gets negated; at 270 it is (0, -1, 0),
    // which already points down.
    return toSun.y > 0 ? -toSun : toSun;
}

// The lamp is down to a quarter of its strength at the end of its range.
void SetLampRange(LightInfo& lamp, float range)
{
    lamp.range = range;
    lamp.attenuation0 = 1.0f;
    // With a range of 8 this is 3/64, so at distance 8 the divisor is 1 + 64 * 3/64 = 4. A range
    // of 0 must not divide.
    lamp.attenuation2 = range > 0 ? 3.0f / (range * range) : 0.0f;
}

}  // namespace

void CGameEng::SetDefaultRenderStates()
{
    if (!g_pD3DDevice)
        return;

    gfx::Device& device = *g_pD3DDevice;
    device.SetWorld(Matrix44::Identity());
    device.SetDepthTest(true);
    device.SetDepthWrite(true);
    device.SetLighting(true);
    device.SetBlending(false);
    device.SetAlphaTest(false);
    device.SetCull(gfx::Cull::CounterClockwise);
}

void CGameEng::CreateDefaultLights()
{
    DeleteLights();
    for (int index = 0; index < kSceneLightCount; ++index)
        m_lights.push_back(std::make_unique<CJ8Light>());

    m_lights[kSun]->Info().SetDirectional(kSun, kDefaultSunDirection, kDefaultSun);
    m_lights[kFill]->Info().SetDirectional(kFill, m_camera.GetDirection(), kDefaultFill);

    LightInfo& lamp = m_lights[kLamp]->Info();
    lamp.type = gfx::LightType::Point;
    lamp.index = kLamp;
    lamp.on = true;
    lamp.diffuse = kDefaultFill;
    SetLampRange(lamp, kDefaultLampRange);
}

CJ8Light* CGameEng::GetLight(size_t index) const
{
    return index < m_lights.size() ? m_lights[index].get() : nullptr;
}

void CGameEng::EnableFirstLight()
{
    if (CJ8Light* sun = GetLight(kSun))
        sun->Info().on = true;
}

void CGameEng::SetThirdLightOn()
{
    if (CJ8Light* lamp = GetLight(kLamp))
        lamp->Info().on = true;
}

void CGameEng::UpdateLights(const SkyLighting* sky, const Vector3& playerHead)
{
    if (m_lights.empty())
        return;

    if (sky)
    {
        // Indexing needs no check here, since m_lights is either empty or holds all three.
        for (size_t index = 0; index < kSceneLightCount; ++index)
        {
            LightInfo& light = m_lights[index]->Info();
            light.diffuse = ColorF::From(sky->lights[index].diffuse);
            light.ambient = ColorF::From(sky->lights[index].ambient);
            light.specular = ColorF::From(sky->lights[index].specular);
        }
        m_lights[kSun]->Info().direction = sky->fixedDirection.value_or(SunlightDirection(sky->sunAngle));
        SetLampRange(m_lights[kLamp]->Info(), sky->thirdLightRange);
    }

    m_lights[kFill]->Info().direction = m_camera.GetDirection();
    m_lights[kLamp]->PosSet(playerHead + Vector3{0, 1, 0});
    for (const auto& light : m_lights)
        light->Apply();
}
