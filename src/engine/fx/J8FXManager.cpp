/*
 * Runs the effects of the table. TriggerFX finds the row, copies the prototype of its file into a
 * new bundle and starts it under the next handle. Tick removes the bundles that have gone idle and
 * advances the others, and Render draws those in sight. The list stays sorted because handles only
 * rise and are appended, and GetFX needs that order for its search.
 */
#include "engine/fx/J8FXManager.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "engine/core/CameraState.h"
#include "engine/sound/J8SoundMgr.h"

#include <algorithm>

namespace
{
constexpr float kCullingRadius = 5;
// Far more than a crowd has. A server can start effects that never end and that nobody stops.
constexpr size_t kMostEffects = 4096;

// On the loading screen's bar.
constexpr int kSingleReportPercent = 85;
constexpr int kFirstPercent = 90;
// The bar goes from 90 to 95, as the row index stays below the count: row 100 of 200 shows 90 + 6
// * 100 / 200 = 93.
constexpr int kPercentSpan = 6;
constexpr float kReportInterval = 0.5f;

// A file that does not load is reported once. An effect without parts, which ends at once, takes its place.
ResourceRef<CJ8FXBundle> PrototypeOf(const FXTableRow& row)
{
    if (ResourceRef<CJ8FXBundle> prototype = g_FXResManager.Get(row.file, ResourceSet::Kept))
        return prototype;
    return g_FXResManager.Add(row.file, std::make_unique<CJ8FXBundle>(), ResourceSet::Kept);
}

bool IsInSight(const Vector3& position)
{
    // The distance counts from the point looked at, not from the eye.
    return !g_CameraState.IsOutOfView(position, kCullingRadius) &&
           position.Distance(g_CameraState.lookAt) <= g_CameraState.characterSight;
}
}  // namespace

CJ8FXManager::CJ8FXManager()
{
    g_pFXManager = this;
    m_table.OpenFromFolder();
}

CJ8FXManager::~CJ8FXManager()
{
    // The prototypes hold textures, which must go before the device does.
    g_FXResManager.ReleaseAll();
    g_pFXManager = nullptr;
}

void CJ8FXManager::Release()
{
    // m_lastHandle stays, so old handles cannot match effects started later.
    m_running.clear();
}

CJ8FXBundle* CJ8FXManager::TriggerFX(int32_t number, const Vector3& position, const Vector3* direction)
{
    const FXTableRow* row = m_table.Find(number);
    // Handles stop at the maximum, since one more step would overflow and break the rising order.
    if (!row || m_lastHandle == INT32_MAX)
    {
        if (number != 0)
            WriteLog("FX number is invalid. ");
        return nullptr;
    }

    if (m_running.size() >= kMostEffects)
        return nullptr;

    m_running.push_back({++m_lastHandle, std::make_unique<CJ8FXBundle>()});
    // Refers to the bundle itself, which stays in place when the vector grows.
    CJ8FXBundle& bundle = *m_running.back().bundle;
    bundle.CopyFrom(*PrototypeOf(*row));
    bundle.Start(m_lastHandle, position, direction);
    // Logged by the start that takes the last place, not by each one refused after it.
    if (m_running.size() == kMostEffects)
        WriteLog("{} effects are running; no more start until one ends", kMostEffects);

    if (row->soundId != 0 && g_pSoundMgr)
        g_pSoundMgr->PlaySoundByID(row->soundId, &position);
    return &bundle;
}

bool CJ8FXManager::StopFX(int32_t handle, bool immediate)
{
    CJ8FXBundle* bundle = GetFX(handle);
    return bundle && bundle->Stop(immediate);
}

CJ8FXBundle* CJ8FXManager::GetFX(int32_t handle) const
{
    const auto found = std::ranges::lower_bound(m_running, handle, {}, &Running::handle);
    // The search stops at the first handle that is not smaller: among 3, 7 and 9, a search for 5
    // lands on 7, so the match must be checked.
    return found != m_running.end() && found->handle == handle ? found->bundle.get() : nullptr;
}

void CJ8FXManager::Tick()
{
    // Done before the ticks, so a bundle that goes idle below stays in the list until the next
    // Tick.
    std::erase_if(m_running, [](const Running& effect) { return effect.bundle->IsIdle(); });
    for (const auto& [handle, bundle] : m_running)
        bundle->Tick();
}

void CJ8FXManager::Render()
{
    // Effects out of sight are not drawn but still tick.
    for (const auto& [handle, bundle] : m_running)
        if (IsInSight(bundle->GetPosition()))
            bundle->Render();
}

void CJ8FXManager::PreloadAll(bool singleReport, const std::function<void(int percent)>& showProgress)
{
    TimePoint lastReport = GetElapsedTime();
    for (int i = 0; i < m_table.Count(); ++i)
    {
        // The result is dropped, as the resource manager keeps the prototype.
        PrototypeOf(*m_table.GetRowByIndex(i));
        if (!singleReport && GetElapsedTime() - lastReport > kReportInterval)
        {
            showProgress(kFirstPercent + kPercentSpan * i / m_table.Count());
            lastReport = GetElapsedTime();
        }
    }
    if (singleReport)
        showProgress(kSingleReportPercent);
}
