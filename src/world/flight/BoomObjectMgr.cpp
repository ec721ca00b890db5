/*
 * Owns the launched fireworks, updates and draws them, and frees each one in the Tick after it has
 * ended.
 */
#include "world/flight/BoomObjectMgr.h"

#include "base/Random.h"
#include "engine/core/CameraState.h"

namespace
{
constexpr int kKeyCount = 9999;
}

CBoomObjectMgr::CBoomObjectMgr()
{
    g_pBoomObjectMgr = this;
}

CBoomObjectMgr::~CBoomObjectMgr()
{
    g_pBoomObjectMgr = nullptr;
}

void CBoomObjectMgr::Add(std::unique_ptr<CBoomObject> object)
{
    // With every key from 0 to 9998 taken, the search below would never finish.
    if (m_objects.size() >= kKeyCount)
        return;

    int key = Random::Below(kKeyCount);
    while (m_objects.contains(key))
        key = Random::Below(kKeyCount);
    m_objects[key] = std::move(object);
}

void CBoomObjectMgr::Tick()
{
    // Ended ones must go before the updates: a further Update would in time play the burst again.
    std::erase_if(m_objects, [](const auto& entry) { return !entry.second->IsActive(); });
    for (const auto& [key, object] : m_objects)
        object->Update();
}

void CBoomObjectMgr::Render()
{
    for (const auto& [key, object] : m_objects)
    {
        if (g_CameraState.lookAt.Distance(object->GetPos()) <= g_CameraState.farDistance)
            object->RenderAlpha();
    }
}
