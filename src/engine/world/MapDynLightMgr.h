#pragma once

#include "engine/core/BoundingBox.h"
#include "engine/core/J8Light.h"
#include "engine/core/J8LightRegistry.h"

#include <array>
#include <string_view>
#include <vector>

// The lamps and fires of a zone: the ".mlo" file. The few nearest to the player get a light of the device.
class CMapDynLightMgr
{
public:
    CMapDynLightMgr();
    CMapDynLightMgr(const CMapDynLightMgr&) = delete;
    CMapDynLightMgr& operator=(const CMapDynLightMgr&) = delete;
    ~CMapDynLightMgr();

    // A zone may do without the file: a failure is only logged, and leaves no lamps.
    bool Load(std::string_view fileName);
    bool Load(ByteReader& in);

    // The zone table's setting: lamps burn within 128, 256 or 512 tiles of the zone's corner.
    void SetLightMapSize(uint8_t setting);
    // The lights within the radius of this position are the ones that shine.
    void SetFocus(const Vector3& position, float radius);
    // Lights the nearest lamps within 40 tiles of the position.
    void Update(const Vector3& position);
    // Whether one of the lamps that burn reaches into the box.
    bool Lights(const BoundingBox& box) const;
    // Hands the lights to the device, for whatever is drawn next.
    void Render() const;

private:
    struct Lamp
    {
        Vector3 position;
        Vector3 color;
        float range;
    };

    static void SwitchOn(CJ8Light& light, const Lamp& lamp);
    void SwitchOff();

    std::vector<Lamp> m_lamps;  // by ascending x
    std::vector<const Lamp*> m_near;
    std::array<CJ8Light, gfx::kLightCount - CJ8LightRegistry::kFirstSharedLight> m_lights;
    int m_mapSize = 512;
    Vector3 m_focus{};
    float m_focusRadius = 0;
};

inline CMapDynLightMgr* g_pMapDynLightMgr = nullptr;
