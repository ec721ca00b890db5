/*
 * Runs a zone's sky: it loads timed keys, keeps the clock of the day and draws the sky's parts
 * around the camera. Load and SetDefaultKeys both end in Create, which builds the parts, sorts the
 * keys and sets the clock, and that replays the keys for the new time. From then on Tick reads the
 * clock, applies the keys that have come due, places sun and moon and advances the fades. The
 * parts exist only between Create and Release, so the methods that use them check for that first.
 */
#include "engine/world/J8Sky.h"

#include "base/Log.h"
#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "engine/world/J8GlobalEffectMgr.h"
#include "engine/world/SkyParts.h"
#include "platform/gfx/Device.h"

#include <algorithm>

namespace
{
constexpr uint32_t kFirstVersion = 0x00010000;
constexpr uint32_t kVersionWithIntensity = 0x00020000;
// Eight fields of four bytes make 32, which leaves 4 as the least that a name takes up.
constexpr size_t kSmallestKeySize = 36;

constexpr uint32_t kTimeAfterLoading = 10 * 3600;
constexpr uint32_t kMillisecondsPerSecond = 1000;
constexpr int kLastDay = 30;
constexpr int kLastMonth = 12;

SkyKey ReadKey(LoadContext& file, uint32_t version)
{
    SkyKey key;
    key.name = file.ReadName(ByteReader::kNoLimit);
    key.kind = static_cast<SkyKeyKind>(file.I32());
    key.time = file.U32();
    key.color = file.U32();
    key.ambient = file.U32();
    key.specular = file.U32();
    key.parameter1 = file.I32();
    key.parameter2 = file.I32();
    key.duration = file.FiniteF32();
    // The intensity byte exists only in the newer version; older keys keep the default of SkyKey.
    if (version == kVersionWithIntensity)
        key.intensity = file.U8();
    return key;
}

SkyTextureNames ReadTextureNames(LoadContext& file)
{
    SkyTextureNames names;
    for (std::string& name : names.sun)
        name = file.ReadName();
    for (std::string& name : names.clouds)
        name = file.ReadName();
    names.moon = file.ReadName();
    return names;
}
}  // namespace

CJ8Sky::CJ8Sky() : m_clockStamp(Clock::Ticks()) {}

CJ8Sky::~CJ8Sky()
{
    // The effect manager is global and may be gone before the sky is.
    if (g_pGlobalEffectMgr)
        g_pGlobalEffectMgr->StopAll(0);
}

void CJ8Sky::Release()
{
    CJ8FileObject::Release();
    m_parts.reset();
    m_keys.clear();
    m_nextKey = 0;
    m_weather = Weather::Clear;
    m_fixedLightDirection.reset();
}

bool CJ8Sky::Load(LoadContext& file)
{
    Release();
    const uint32_t version = file.U32();
    if (version != kFirstVersion && version != kVersionWithIntensity)
        return false;

    const SkyTextureNames textures = ReadTextureNames(file);
    // A negative count is read as no keys. The smallest key size lets the count be checked against
    // the file before memory is reserved for it.
    std::vector<SkyKey> keys(file.CheckCount(std::max(file.I32(), 0), kSmallestKeySize));
    for (SkyKey& key : keys)
        key = ReadKey(file, version);

    // The light direction is an optional tail, so a file that ends here is still valid.
    std::optional<Vector3> direction;
    if (!file.AtEnd() && file.Bool8())
        direction = file.Finite<Vector3>();
    if (file.Failed())
        return false;

    // Members change only after the whole file has been read without failure.
    m_fixedLightDirection = direction;
    Create(textures, std::move(keys));
    return true;
}

void CJ8Sky::SetDefaultKeys()
{
    const SkyTextureNames textures{
        .sun = {"WORLD\\ENV\\sundisk.bmp", "WORLD\\ENV\\sunglow.bmp", "WORLD\\ENV\\sunflare.bmp"},
        .clouds = {"WORLD\\ENV\\wisps.tga", "WORLD\\ENV\\puffs.tga", "WORLD\\ENV\\tatters.tga",
                   "WORLD\\streaks.tga", "WORLD\\ENV\\dense.tga", "WORLD\\ENV\\overcast.tga"},
        .moon = "WORLD\\ENV\\phases.tga",
    };
    Release();
    Create(textures, DefaultSkyKeys());
}

void CJ8Sky::Create(const SkyTextureNames& textures, std::vector<SkyKey> keys)
{
    m_parts = std::make_unique<SkyParts>();
    m_parts->stars.Init();
    m_parts->sun.Init(textures.sun, GetResourceSet());
    m_parts->clouds.Init(textures.clouds, GetResourceSet());
    m_parts->moon.Init(textures.moon, GetResourceSet());

    m_keys = std::move(keys);
    // ApplyDueKeys and ReplayKeys rely on this order. Being stable, the sort keeps keys of equal
    // time and kind in file order, so the later one is applied last.
    std::stable_sort(m_keys.begin(), m_keys.end(), [](const SkyKey& a, const SkyKey& b) {
        return std::pair(a.time, a.kind) < std::pair(b.time, b.kind);
    });
    SetTime(kTimeAfterLoading);
}

void CJ8Sky::SetTime(uint32_t seconds)
{
    // Stamp and base belong together and must be set before the replay, which reads the base. The
    // modulo turns 86405 seconds into 5.
    m_clockStamp = Clock::Ticks();
    m_clockBase = seconds % kSecondsPerDay;
    PlaceSunAndMoon(m_clockBase);
    if (!m_keys.empty())
        ReplayKeys();
}

void CJ8Sky::SetDateTime(int16_t year, int16_t month, int16_t day, int16_t hour, int16_t minute,
                         int16_t second)
{
    m_date = {year, month, day};
    ShowMoonOfDate();
    SetTime(static_cast<uint32_t>(hour * 3600 + minute * 60 + second));
}

uint32_t CJ8Sky::ReadClock() const
{
    // The difference stays right when the millisecond count wraps around.
    const uint32_t passed = Clock::Ticks() - m_clockStamp;
    if (static_cast<int32_t>(passed) < 0)
        WriteLog("음수이다.");
    return m_clockBase + passed / kMillisecondsPerSecond;
}

void CJ8Sky::StartNextDay()
{
    m_nextKey = 0;
    // Moves the stamp to the midnight just passed instead of to now, so no fraction of a second is
    // lost. From a base of 36000 it advances by 50,400,000 ms.
    m_clockStamp += (kSecondsPerDay - m_clockBase) * kMillisecondsPerSecond;
    m_clockBase = 0;

    ++m_date.day;
    ShowMoonOfDate();
    if (m_date.day <= kLastDay)
        return;

    // Day 31 becomes day 0 of the next month, and month 13 becomes month 0 of the next year.
    m_date.day = 0;
    if (++m_date.month > kLastMonth)
        m_date = {m_date.year + 1, 0, 0};
}

void CJ8Sky::ShowMoonOfDate()
{
    constexpr int kPhasesPerMonth = 30;
    if (m_parts)
        m_parts->moon.SetPhase(m_date.day + m_date.month * kPhasesPerMonth);
}

// At midnight the moon is straight above and the sun straight below.
void CJ8Sky::PlaceSunAndMoon(uint32_t second)
{
    if (!m_parts)
        return;

    // At 10:00, 36000 of 86400 seconds make 150 degrees, which puts the sun at 420, the same as
    // 60, and the moon opposite at 240.
    const float degrees = static_cast<float>(second) / kSecondsPerDay * 360;
    m_parts->moon.SetAngle(ToRadians(degrees + 90));
    m_parts->sun.SetAngle(ToRadians(degrees + 270));
}

void CJ8Sky::Tick()
{
    if (!m_parts)
        return;

    uint32_t second = ReadClock();
    // Strictly greater, because a key is applied only once the clock is past its time: second
    // 86401 is the first to reach a key at 24:00. A sky without keys does not turn the day over,
    // and its seconds just run on.
    if (!m_keys.empty() && second > kSecondsPerDay)
    {
        // Has to come before StartNextDay, which sets m_nextKey back to 0 and would drop the rest
        // of the old day's keys.
        ApplyDueKeys(second);  // one may lie at 24:00
        StartNextDay();
        second -= kSecondsPerDay;
    }
    ApplyDueKeys(second);
    PlaceSunAndMoon(second);

    m_parts->dome.Tick();
    m_parts->sun.Tick();
    m_parts->clouds.Tick();
    m_parts->stars.Tick();
    for (SkyParts::Light& light : m_parts->lights)
    {
        light.diffuse.Tick();
        light.ambient.Tick();
        light.specular.Tick();
    }
}

void CJ8Sky::Render()
{
    if (!m_parts || !g_pD3DDevice)
        return;

    gfx::Device& device = *g_pD3DDevice;
    const gfx::StateScope scope(device);
    Matrix44 view = g_CameraState.view;
    // Without its translation the view only rotates, so the sky stays centred on the camera
    // wherever that moves.
    view.SetPos({0, 0, 0});
    device.SetWorld(Matrix44::Identity());
    device.SetView(view);
    device.SetProjection(g_CameraState.projection);
    device.SetBlend(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    // With the depth test off, the order of the calls below decides what covers what.
    device.SetDepthTest(false);
    device.SetFog(false);
    device.SetLighting(false);

    m_parts->dome.Render(device);
    m_parts->stars.Render(device);
    m_parts->moon.Render(device);
    m_parts->sun.Render(device);
    m_parts->clouds.Render(device);
}

Color CJ8Sky::GetBackColor() const
{
    return m_parts ? m_parts->dome.FogColor().Get() : 0;
}

float CJ8Sky::GetSunAngle() const
{
    return m_parts ? m_parts->sun.GetAngle() : 0;
}

SkyLighting::Colors CJ8Sky::GetLightColors(size_t light) const
{
    // An empty sky or an unknown light gives default colours instead of reading past the lights.
    if (!m_parts || light >= SkyLighting::kLightCount)
        return {};

    const SkyParts::Light& faders = m_parts->lights[light];
    return {faders.diffuse.Get(), faders.ambient.Get(), faders.specular.Get()};
}

SkyLighting CJ8Sky::GetLighting() const
{
    return {
        .lights = {GetLightColors(0), GetLightColors(1), GetLightColors(2)},
        .sunAngle = GetSunAngle(),
        .fixedDirection = m_fixedLightDirection,
        .thirdLightRange = m_thirdLightRange,
    };
}
