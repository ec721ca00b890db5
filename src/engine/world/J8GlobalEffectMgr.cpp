/*
 * Keeps one rain and one snow effect and repeats each over nine cells around the camera. Starting
 * either fades the other out, so both can be alive while they change over. Tick has to run before
 * Render each frame: it places the cell centers that Render draws at and drops effects that have
 * finished.
 */
#include "engine/world/J8GlobalEffectMgr.h"

#include "base/Random.h"
#include "engine/core/CameraState.h"
#include "engine/world/J8GERain.h"
#include "engine/world/J8GESnow.h"

namespace
{
constexpr float kCellSize = 20;
constexpr float kFullDensity = 0.1f;
constexpr float kFadeInSeconds = 10;
constexpr float kGiveWaySeconds = 3;

// Up to three units a second, either way along x.
float RandomWind()
{
    // A draw of 0 gives 3 and a draw of 99 gives -2.94.
    return static_cast<float>(50 - Random::Below(100)) / 50 * 3;
}

template <class Effect>
void Start(std::unique_ptr<Effect>& effect, float strength, float particleSize, const Vector3& velocity)
{
    const float density = strength * kFullDensity;
    // An effect that is still fading out is used again, not replaced. IsFallingAt is false for it
    // even at the same density, so it goes on to Create.
    if (!effect)
        effect = std::make_unique<Effect>();
    // The sky applies its keys again whenever the server tells the time.
    if (effect->IsFallingAt(density))
        return;
    effect->Create({.density = density,
                    .width = kCellSize,
                    .height = kCellSize,
                    .particleSize = particleSize,
                    .velocity = velocity,
                    .fadeInSeconds = kFadeInSeconds});
}

void FadeOut(CJ8GlobalEffect* effect, float seconds)
{
    if (effect)
        effect->SetFade(seconds, false);
}

template <class Effect>
void TickUntilFinished(std::unique_ptr<Effect>& effect)
{
    if (!effect)
        return;

    effect->Tick();
    // Only an effect told to fade out can finish, so falling rain or snow is never deleted here.
    if (effect->IsFinished())
        effect.reset();
}
}  // namespace

CJ8GlobalEffectMgr::CJ8GlobalEffectMgr()
{
    g_pGlobalEffectMgr = this;
}

CJ8GlobalEffectMgr::~CJ8GlobalEffectMgr()
{
    if (g_pGlobalEffectMgr == this)
        g_pGlobalEffectMgr = nullptr;
}

void CJ8GlobalEffectMgr::Release()
{
    m_rain.reset();
    m_snow.reset();
    CJ8Object::Release();
}

void CJ8GlobalEffectMgr::StartRain(int percent)
{
    FadeOut(m_snow.get(), kGiveWaySeconds);
    // 50 percent gives a strength of 0.5, a length of 0.7 and a fall speed of 14.
    const float strength = static_cast<float>(percent) / 100;
    const float length = 0.4f + 0.6f * strength;
    const float fallSpeed = 10 + 8 * strength;
    Start(m_rain, strength, length, {RandomWind(), -fallSpeed, 0});
}

void CJ8GlobalEffectMgr::StartSnow(int percent)
{
    FadeOut(m_rain.get(), kGiveWaySeconds);
    const float strength = static_cast<float>(percent) / 100;
    const float width = 0.1f + 0.1f * strength;
    const float fallSpeed = 2 + 2 * strength;
    // At full strength the drift of 3 outweighs almost any wind against it, at half strength it is
    // 1.5.
    const float drift = 3 * strength;
    Start(m_snow, strength, width, {RandomWind() + drift, -fallSpeed, 0});
}

void CJ8GlobalEffectMgr::StopAll(float fadeSeconds)
{
    FadeOut(m_snow.get(), fadeSeconds);
    FadeOut(m_rain.get(), fadeSeconds);
}

void CJ8GlobalEffectMgr::Tick()
{
    FollowCamera();
    TickUntilFinished(m_rain);
    TickUntilFinished(m_snow);
}

void CJ8GlobalEffectMgr::FollowCamera()
{
    // With the eye at x = 50 the cell is 2, and the centers lie at 30, 50 and 70.
    const float cellX = std::trunc(g_CameraState.eye.x / kCellSize);
    const float cellZ = std::trunc(g_CameraState.eye.z / kCellSize);
    auto center = m_cellCenters.begin();
    for (const float column : {-0.5f, 0.5f, 1.5f})
    {
        for (const float row : {-0.5f, 0.5f, 1.5f})
            *center++ = Vector3{cellX + column, 0, cellZ + row} * kCellSize;
    }
}

void CJ8GlobalEffectMgr::Render()
{
    for (const Vector3& center : m_cellCenters)
    {
        if (m_rain)
            m_rain->Render(center);
        if (m_snow)
            m_snow->Render(center);
    }
}
