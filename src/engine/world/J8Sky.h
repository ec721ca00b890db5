#pragma once

#include "engine/core/J8FileObject.h"
#include "engine/world/SkyKey.h"
#include "engine/world/SkyLighting.h"

#include <functional>
#include <memory>
#include <span>

struct SkyParts;
struct SkyTextureNames;

// The sky of a zone and the clock of its day (".j8sky"). The day runs in real time, and timed keys
// change colours, lights and weather as it goes. A sky that was never loaded is black and draws nothing.
class CJ8Sky : public CJ8FileObject
{
public:
    enum class Weather
    {
        Clear = 1,
        Rain,
        Snow,
    };

    // Months have the days 0 to 30, and years the months 0 to 12.
    struct Date
    {
        int year = 0;
        int month = 0;
        int day = 0;

        bool operator==(const Date&) const = default;
    };

    CJ8Sky();
    // Also stops the weather.
    ~CJ8Sky() override;

    void Release() override;
    // Both set the clock to 10:00. A failed load leaves the sky empty.
    bool Load(LoadContext& file) override;
    void SetDefaultKeys();

    // Sets the clock, and the sky to what its keys give at that second of the day.
    void SetTime(uint32_t seconds);
    void SetDateTime(int16_t year, int16_t month, int16_t day, int16_t hour, int16_t minute, int16_t second);

    void Tick();
    // First in the frame, around g_CameraState. Leaves the device's states as they were.
    void Render();

    // The colour of the fog, with which the frame is cleared.
    Color GetBackColor() const;
    float GetSunAngle() const;
    Color GetLightDiffuse(size_t light) const { return GetLightColors(light).diffuse; }
    Color GetLightAmbient(size_t light) const { return GetLightColors(light).ambient; }
    Color GetLightSpecular(size_t light) const { return GetLightColors(light).specular; }
    // All that the scene's lights need, for the camera's update.
    SkyLighting GetLighting() const;

    Weather GetWeather() const { return m_weather; }
    const Date& GetDate() const { return m_date; }
    std::span<const SkyKey> GetKeys() const { return m_keys; }
    // Null while the sky is empty.
    const SkyParts* GetParts() const { return m_parts.get(); }

private:
    void Create(const SkyTextureNames& textures, std::vector<SkyKey> keys);
    SkyLighting::Colors GetLightColors(size_t light) const;

    uint32_t ReadClock() const;
    void StartNextDay();
    void ShowMoonOfDate();
    void PlaceSunAndMoon(uint32_t second);

    void ApplyDueKeys(uint32_t second);
    void ReplayKeys();
    void ReplayLatestKey(SkyKeyKind kind);
    std::optional<size_t> FindPrevKey(const std::function<bool(const SkyKey&)>& isSought,
                                      size_t position) const;
    void ApplyKey(const SkyKey& key, float remaining);
    void SetWeather(Weather weather, int percent);

    std::unique_ptr<SkyParts> m_parts;
    std::vector<SkyKey> m_keys;  // by time, then kind
    size_t m_nextKey = 0;        // the first that has not been applied today

    uint32_t m_clockStamp;     // the millisecond count at which...
    uint32_t m_clockBase = 0;  // ...it was this second of the day
    Date m_date;

    Weather m_weather = Weather::Clear;
    std::optional<Vector3> m_fixedLightDirection;
    float m_thirdLightRange = 0;
};
