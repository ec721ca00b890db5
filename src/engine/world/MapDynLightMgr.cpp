/*
 * Keeps a zone's lamps and lends the nearest ones a place in a small, fixed set of lights. Load
 * sorts the lamps by x, and Update relies on that order to find those in reach. Lights looks only
 * at the lights that Update switched on, so its answer is as old as the last Update.
 */
#include "engine/world/MapDynLightMgr.h"

#include "engine/core/MeshReader.h"
#include "engine/world/OptionalFile.h"
#include "engine/world/Tile.h"

namespace
{
constexpr float kReach = 40 * kTileSize;
// At the end of its range a lamp gives 1 / (1 + this) of its light.
constexpr float kFading = 12;
}  // namespace

CMapDynLightMgr::CMapDynLightMgr()
{
    g_pMapDynLightMgr = this;
}

CMapDynLightMgr::~CMapDynLightMgr()
{
    if (g_pMapDynLightMgr == this)
        g_pMapDynLightMgr = nullptr;
}

bool CMapDynLightMgr::Load(std::string_view fileName)
{
    m_lamps.clear();
    SwitchOff();
    return LoadOptionalFile(fileName, [this](ByteReader& in) { return Load(in); });
}

bool CMapDynLightMgr::Load(ByteReader& in)
{
    std::vector<Lamp> lamps = ReadFiniteArray<Lamp>(in, in.I32());
    // A range of zero must not get through, because SwitchOn divides by its square.
    if (in.Failed() ||
        std::any_of(lamps.begin(), lamps.end(), [](const Lamp& lamp) { return lamp.range <= 0; }))
        return false;

    std::sort(lamps.begin(), lamps.end(),
              [](const Lamp& a, const Lamp& b) { return a.position.x < b.position.x; });
    m_lamps = std::move(lamps);
    return true;
}

void CMapDynLightMgr::SetLightMapSize(uint8_t setting)
{
    m_mapSize = setting == 0 ? 128 : setting == 1 ? 256 : 512;
}

void CMapDynLightMgr::SetFocus(const Vector3& position, float radius)
{
    m_focus = position;
    m_focusRadius = radius;
}

void CMapDynLightMgr::Update(const Vector3& position)
{
    SwitchOff();
    // Distances that are not numbers would break the ordering that std::sort needs.
    if (!position.IsFinite())
        return;

    const float mapEnd = static_cast<float>(m_mapSize) * kTileSize;
    const Vector3 low = (position - Vector3{kReach, 0, kReach}).Max({});
    const Vector3 high = (position + Vector3{kReach, 0, kReach}).Min({mapEnd, 0, mapEnd});
    // These point into m_lamps, so they are gathered anew each time and are stale after a Load.
    m_near.clear();
    // A binary search for the first lamp in reach; the loop after it can stop at the first one
    // beyond.
    auto lamp = std::partition_point(m_lamps.begin(), m_lamps.end(),
                                     [&](const Lamp& candidate) { return candidate.position.x < low.x; });
    for (; lamp != m_lamps.end() && lamp->position.x < high.x; ++lamp)
    {
        if (lamp->position.z >= low.z && lamp->position.z < high.z)
            m_near.push_back(&*lamp);
    }

    std::sort(m_near.begin(), m_near.end(), [&](const Lamp* a, const Lamp* b) {
        return a->position.Distance(position) < b->position.Distance(position);
    });
    for (size_t i = 0; i < std::min(m_near.size(), m_lights.size()); ++i)
        SwitchOn(m_lights[i], *m_near[i]);
}

bool CMapDynLightMgr::Lights(const BoundingBox& box) const
{
    return std::ranges::any_of(m_lights, [&box](const CJ8Light& light) {
        const Vector3& lamp = light.GetPos();
        // Clamping the lamp's position to the box gives the box's nearest point. A lamp at x 14
        // beside a box that ends at 10 is 4 away; one inside is at distance 0.
        return light.Info().on && lamp.Max(box.min).Min(box.max).Distance(lamp) < light.Info().range;
    });
}

void CMapDynLightMgr::Render() const
{
    CJ8LightRegistry::ApplyNear(m_focus, m_focusRadius);
}

void CMapDynLightMgr::SwitchOn(CJ8Light& light, const Lamp& lamp)
{
    LightInfo& info = light.Info();
    info.type = gfx::LightType::Point;
    info.diffuse = {lamp.color.x, lamp.color.y, lamp.color.z, 1};
    info.range = lamp.range;
    info.attenuation0 = 1;
    // This term grows with the square of the distance: 3 at half the range, 12 at its end.
    info.attenuation2 = kFading / (lamp.range * lamp.range);
    info.on = true;
    light.PosSet(lamp.position);
}

void CMapDynLightMgr::SwitchOff()
{
    for (CJ8Light& light : m_lights)
        light.Info().on = false;
}
