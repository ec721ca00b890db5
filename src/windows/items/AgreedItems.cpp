/*
 * Compares what the player agreed to with what he holds when the action is due, and drops the
 * action with a message if they differ. Both forms of IfStillThere wrap an action: one finds a
 * single item again with FindAgain, the other keeps an AgreedItems of the cells.
 */
#include "windows/items/AgreedItems.h"

#include "data/CommonMessages.h"
#include "windows/items/OwnItems.h"
#include "windows/items/PlacedItem.h"
#include "windows/items/UIItemIcon.h"
#include "world/items/ItemRules.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

const ItemInstance* FindAgain(const ItemInstance& asked)
{
    const ItemInstance* own = g_pMyPlayer->GetInvenItem(asked.slot);
    const bool isSame = (own && IsSameItem(asked, *own)) || Refuse(kMessageBrokenOff);
    return isSame && RequireFree(*own) ? own : nullptr;
}

std::function<void()> IfStillThere(const ItemInstance& asked, std::function<void(const ItemInstance&)> action)
{
    return [asked, action = std::move(action)] {
        const ItemInstance* own = FindAgain(asked);
        if (!own)
            return;
        ItemInstance item = asked;
        // With 5 agreed, a stack now at 3 gives 3, and one at 8 still gives 5.
        item.count = std::min(item.count, own->count);
        action(item);
    };
}

std::function<void()> IfStillThere(std::span<const PlacedItem> cells, std::function<void()> action)
{
    // The contents are copied now, when the function is made, and compared when it runs.
    return [agreed = AgreedItems(cells), action = std::move(action)] {
        if (agreed.RequireUnchanged())
            action();
    };
}

bool RequireSameGoods(const ItemInstance& agreed, const CUIItemIcon* now)
{
    return (now && IsSameItem(agreed, now->item) && agreed.count == now->item.count) ||
           Refuse(kMessageBrokenOff);
}

AgreedItems::AgreedItems(std::span<const PlacedItem> cells) : m_cells(cells), m_items(ItemsIn(cells)) {}

bool AgreedItems::RequireUnchanged() const
{
    return std::ranges::equal(m_items, ItemsIn(m_cells), IsSameItem) || Refuse(kMessageBrokenOff);
}
