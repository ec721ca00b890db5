/*
 * Keeps plain pointers to the living lights, which add and remove themselves, and owns none of
 * them. ApplyNear filters that list, sorts what is left by distance and deals it out to the
 * device's shared places.
 */
#include "engine/core/J8LightRegistry.h"

#include "engine/core/Device.h"
#include "engine/core/J8Light.h"
#include "platform/gfx/Device.h"

#include <algorithm>
#include <vector>

namespace
{
// Points into a light's own values, so it is good only during the call that collected it.
struct Candidate
{
    float distance;
    const LightInfo* light;
};

std::vector<const CJ8Light*>& AllLights()
{
    // Never destroyed: a static object may still hold lights when the program exits.
    static auto& lights = *new std::vector<const CJ8Light*>;
    return lights;
}
}  // namespace

void CJ8LightRegistry::ApplyNear(const Vector3& point, float radius)
{
    if (!g_pD3DDevice)
        return;

    // Kept from call to call, so that a frame allocates nothing.
    static std::vector<Candidate> candidates;
    candidates.clear();
    for (const CJ8Light* light : AllLights())
    {
        const LightInfo& info = light->Info();
        const float distance = info.position.Distance(point);
        if (info.on && info.index == LightInfo::kNoIndex && distance <= radius)
            candidates.push_back({distance, &info});
    }
    std::sort(candidates.begin(), candidates.end(),
              [](const Candidate& a, const Candidate& b) { return a.distance < b.distance; });

    // With two candidates, places 3 and 4 get a light and any from 5 up are switched off. Each
    // shared place is visited, so that nothing stays lit from an earlier call.
    for (size_t index = kFirstSharedLight; index < gfx::kLightCount; ++index)
    {
        const size_t rank = index - kFirstSharedLight;
        if (rank < candidates.size())
            g_pD3DDevice->SetLight(index, *candidates[rank].light);
        g_pD3DDevice->EnableLight(index, rank < candidates.size());
    }
}

void CJ8LightRegistry::Register(const CJ8Light& light)
{
    AllLights().push_back(&light);
}

void CJ8LightRegistry::Unregister(const CJ8Light& light)
{
    // Compares addresses, so exactly this light goes.
    std::erase(AllLights(), &light);
}
