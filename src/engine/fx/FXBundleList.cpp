/*
 * Keeps effects alive by name: Add marks an entry as wanted, and the next Tick drops those without
 * a mark, moves the rest to one common place, advances them and clears the marks.
 */
#include "engine/fx/FXBundleList.h"

#include "engine/core/CameraState.h"

namespace
{
Vector3 InFrontOfCamera()
{
    constexpr float kDistance = 10;
    return g_CameraState.eye + (g_CameraState.lookAt - g_CameraState.eye).Normalized() * kDistance;
}
}  // namespace

void CFXBundleList::Release()
{
    m_entries.clear();
    CJ8Object::Release();
}

bool CFXBundleList::Add(std::string_view fileName)
{
    const std::string name = NormalizeFileName(fileName);
    for (CFXListBundle& entry : m_entries)
    {
        if (entry.bundle->GetFileName() == name)
        {
            entry.kept = true;
            return false;
        }
    }

    auto bundle = std::make_unique<CJ8FXBundle>();
    const bool loaded = bundle->LoadFromFile(name);
    bundle->Restart();
    m_entries.push_back({.bundle = std::move(bundle), .damaged = !loaded});
    return true;
}

void CFXBundleList::Tick(const Vector3* position)
{
    // A finished effect goes even if it was named, so the next Add starts it afresh. A damaged one
    // has no parts and turns idle at once, so it needs the exception to stay.
    std::erase_if(m_entries, [](const CFXListBundle& entry) {
        return !entry.kept || (entry.bundle->IsIdle() && !entry.damaged);
    });

    const Vector3 place = position ? *position : InFrontOfCamera();
    for (CFXListBundle& entry : m_entries)
    {
        entry.bundle->SetPosition(place);
        entry.bundle->Tick();
        entry.kept = false;
    }
}

void CFXBundleList::Render()
{
    for (const CFXListBundle& entry : m_entries)
        entry.bundle->Render();
}
