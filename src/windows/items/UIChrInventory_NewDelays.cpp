// The cool-downs of the bag's items.
#include "windows/items/UIChrInventory_New.h"

#include "base/Clock.h"
#include "data/rows/ItemRows.h"
#include "windows/items/OwnItems.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"

namespace
{
// Null unless the slot holds a running cool-down item with a count above 0. Saving and restoring
// both select through this, so they agree on which icons take part.
CUIItemIcon* CoolingDownAt(int slot)
{
    CUIItemIcon* icon = OwnIconAt(slot);
    const bool coolsDown = icon && icon->GetItemKind() == item_kind::kCooldown &&
                           icon->item.state == ItemState::Running && icon->item.count > 0;
    return coolsDown ? icon : nullptr;
}
}  // namespace

void CUIChrInventory_New::StartSharedDelay(float seconds)
{
    for (const int slot : item_slot::kBag)
        if (CUIItemIcon* icon = OwnIconAt(slot);
            icon && KindOf(icon->GetItemKind()).Is(item_trait::kSharesDelay))
            icon->delay.Start(seconds, 0, true, CDelayTimer::kDefaultFlashLength);
}

void CUIChrInventory_New::SaveTimedItems()
{
    // Entries that found no icon after an earlier sort must not be matched now.
    m_savedDelays.clear();
    m_savedPeriods.Save(item_slot::kBag);
    for (const int slot : item_slot::kBag)
        if (const CUIItemIcon* icon = CoolingDownAt(slot))
            m_savedDelays.push_back({icon->item.itemId,
                                     icon->delay.GetState().duration - icon->delay.GetRemaining(),
                                     GetElapsedTime()});
}

void CUIChrInventory_New::RestoreTimedItems()
{
    m_savedPeriods.Restore(item_slot::kBag);
    for (const int slot : item_slot::kBag)
    {
        CUIItemIcon* icon = CoolingDownAt(slot);
        if (!icon)
            continue;
        // Found by item id, because a sort may change the slot.
        const auto saved = std::ranges::find(m_savedDelays, icon->item.itemId, &SavedDelay::itemId);
        if (saved == m_savedDelays.end())
            continue;

        // The duration is multiplied by 60 to match the timer. For a duration of 10 that is 600;
        // with 200 elapsed when saved and 2 more since, 398 remain. A timer that ran out meanwhile
        // gets 0, not a negative rest.
        const float total = static_cast<float>(icon->GetRow()->duration) * 60;
        const float elapsed = saved->elapsed + (GetElapsedTime() - saved->savedAt);
        icon->delay.Start(total, std::max(total - elapsed, 0.0f), false, CDelayTimer::kDefaultFlashLength);
        // Each entry serves one icon, so two items with the same id get their own times, in the
        // order saved.
        m_savedDelays.erase(saved);
    }
}
