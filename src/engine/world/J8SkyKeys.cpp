// How the sky finds and applies its keys.

#include "engine/world/J8Sky.h"

#include "engine/world/J8GlobalEffectMgr.h"
#include "engine/world/SkyParts.h"

#include <algorithm>

namespace
{
using Kind = SkyKeyKind;

constexpr float kClearingSeconds = 3;
constexpr float kSizeUnitsPerScreen = 1000;
constexpr int kFullIntensity = 100;

bool SetsWeather(const SkyKey& key)
{
    // An intensity of 0 is left out because SetWeather ignores it; otherwise the replay could
    // settle on a key that does nothing.
    return key.kind >= Kind::Clear && key.kind <= Kind::Rain && key.intensity > 0;
}

// While it rains or snows, the sky stays as it looked when that began.
bool NeedsClearWeather(Kind kind)
{
    return kind == Kind::SkyColor || kind == Kind::FogColor ||
           (kind >= Kind::SunColor && kind <= Kind::CloudTypes);
}

// For a second before the key's time the difference wraps: the key is yesterday's, and long done.
float RemainingAt(const SkyKey& key, uint32_t second)
{
    // A key at 36000 that lasts 60 seconds has 40 left at second 36020.
    return std::max(key.duration - static_cast<float>(second - key.time), 0.0f);
}

bool IsStillFadingAt(const SkyKey& key, uint32_t second)
{
    const int64_t end = int64_t{key.time} + ToInt(key.duration);
    // An end past midnight is carried into the new day: a key at 86390 that lasts 30 seconds ends
    // at second 20.
    return (end > kSecondsPerDay ? end - kSecondsPerDay : end) > second;
}
}  // namespace

void CJ8Sky::ApplyDueKeys(uint32_t second)
{
    // The index also moves past keys that the weather holds back, so they are not made up for when
    // it clears. The comparison is strict, as in ReplayKeys, so both agree on which keys are past.
    for (; m_nextKey < m_keys.size() && m_keys[m_nextKey].time < second; ++m_nextKey)
    {
        const SkyKey& key = m_keys[m_nextKey];
        if (m_weather == Weather::Clear || !NeedsClearWeather(key.kind))
            ApplyKey(key, RemainingAt(key, second));
    }
}

void CJ8Sky::ReplayKeys()
{
    // After the day's last key, that one is left for the next tick.
    const auto isPast = [this](const SkyKey& key) { return key.time < m_clockBase; };
    // Needs at least one key, which SetTime checks, since the search ends one before the last.
    m_nextKey =
        static_cast<size_t>(std::partition_point(m_keys.begin(), m_keys.end() - 1, isPast) - m_keys.begin());

    for (int number = 0; number < static_cast<int>(Kind::Clear); ++number)
    {
        // A moon key adds one to the phase, so replaying it would push the moon on each time the
        // clock is set.
        if (const auto kind = static_cast<Kind>(number); kind != Kind::MoonPhase)
            ReplayLatestKey(kind);
    }
    // The three kinds of weather end each other. They fade by themselves, whatever the key's duration.
    if (const std::optional<size_t> latest = FindPrevKey(SetsWeather, m_nextKey))
        ApplyKey(m_keys[*latest], 0);
}

void CJ8Sky::ReplayLatestKey(Kind kind)
{
    const auto isOfKind = [kind](const SkyKey& key) { return key.kind == kind; };
    const std::optional<size_t> latest = FindPrevKey(isOfKind, m_nextKey);
    if (!latest)
        return;

    const SkyKey& key = m_keys[*latest];
    // A finished key is shown complete. For one still fading, the key before it is applied first,
    // because a fade starts from whatever value is current.
    if (!IsStillFadingAt(key, m_clockBase))
        ApplyKey(key, 0);
    else if (const std::optional<size_t> before = FindPrevKey(isOfKind, *latest))
    {
        ApplyKey(m_keys[*before], 0);
        ApplyKey(key, RemainingAt(key, m_clockBase));
    }
}

// Searches backwards from before the position, and on through the end of the day before.
std::optional<size_t> CJ8Sky::FindPrevKey(const std::function<bool(const SkyKey&)>& isSought,
                                          size_t position) const
{
    const size_t count = m_keys.size();
    for (size_t steps = 1; steps <= count; ++steps)
    {
        // With 5 keys and position 2 the order is 1, 0, 4, 3, 2, so the key at the position comes
        // last. Without keys the loop does not run, and nothing is divided by 0.
        const size_t index = (position + count - steps) % count;
        if (isSought(m_keys[index]))
            return index;
    }
    return {};
}

void CJ8Sky::ApplyKey(const SkyKey& key, float remaining)
{
    // A key that is applied late starts part of the way through its fade.
    const auto fade = [&](auto& fader, auto target) {
        // The fader gets the full duration and is then moved forward: with 40 of 60 seconds
        // remaining it starts at a third.
        fader.SetTarget(target, key.duration);
        if (key.duration > 0)
            fader.SetProgress(1 - remaining / key.duration);
    };
    const auto fadeStars = [&](CJ8SkyStars& stars) {
        // Stars take the remaining time instead, so the count is first set to where the fade would
        // be. From 100 to 200 with a quarter left that is 175.
        const float left = key.duration > 0 ? remaining / key.duration : 0;
        const auto target = static_cast<float>(key.parameter1);
        stars.SetCount(ToInt(Lerp(target, static_cast<float>(stars.GetCount()), left)), 0);
        stars.SetCount(key.parameter1, remaining);
    };
    const auto fadeSun = [&](CJ8SkySun::LayerIndex index) {
        CJ8SkySun::Layer& layer = m_parts->sun.GetLayer(index);
        fade(layer.color, key.color);
        // A parameter of 250 becomes a size of 0.25.
        fade(layer.size, static_cast<float>(key.parameter1) / kSizeUnitsPerScreen);
    };
    const auto fadeLight = [&](SkyParts::Light& light) {
        fade(light.diffuse, key.color);
        fade(light.ambient, key.ambient);
        fade(light.specular, key.specular);
    };

    // Kinds come from the file unchecked; one that matches no case has no effect.
    switch (key.kind)
    {
    case Kind::SkyColor: return fade(m_parts->dome.SkyColor(), key.color);
    case Kind::FogColor: return fade(m_parts->dome.FogColor(), key.color);
    case Kind::StarCount: return fadeStars(m_parts->stars);
    case Kind::MoonPhase: return m_parts->moon.SetPhase(m_parts->moon.GetPhase() + 1);
    case Kind::SunColor: return fadeSun(CJ8SkySun::kDisk);
    case Kind::GlowColor: return fadeSun(CJ8SkySun::kGlow);
    case Kind::FlareColor: return fadeSun(CJ8SkySun::kFlare);
    case Kind::Cloud1Color: return fade(m_parts->clouds.FirstColor(), key.color);
    case Kind::Cloud2Color: return fade(m_parts->clouds.SecondColor(), key.color);
    // The change of types gets the remaining time, so a late key cross-fades faster and one with
    // nothing left switches at once.
    case Kind::CloudTypes: return m_parts->clouds.ChangeTypes(key.parameter1, key.parameter2, remaining);
    case Kind::Light0: return fadeLight(m_parts->lights[0]);
    case Kind::Light1: return fadeLight(m_parts->lights[1]);
    case Kind::Light2:
        // The range takes effect at once while the colours fade. Read as unsigned, a negative
        // parameter becomes a very large range.
        m_thirdLightRange = static_cast<float>(static_cast<uint32_t>(key.parameter1));
        return fadeLight(m_parts->lights[2]);
    case Kind::Clear: return SetWeather(Weather::Clear, key.intensity);
    case Kind::Snow: return SetWeather(Weather::Snow, key.intensity);
    case Kind::Rain: return SetWeather(Weather::Rain, key.intensity);
    }
}

void CJ8Sky::SetWeather(Weather weather, int percent)
{
    if (percent == 0)
        return;

    // Set even without an effect manager, because ApplyDueKeys holds keys back by this value.
    m_weather = weather;
    if (!g_pGlobalEffectMgr)
        return;

    // Stored intensities are bytes and can reach 255, so they are capped at 100.
    percent = std::min(percent, kFullIntensity);
    switch (weather)
    {
    case Weather::Clear: return g_pGlobalEffectMgr->StopAll(kClearingSeconds);
    case Weather::Rain: return g_pGlobalEffectMgr->StartRain(percent);
    case Weather::Snow: return g_pGlobalEffectMgr->StartSnow(percent);
    }
}
