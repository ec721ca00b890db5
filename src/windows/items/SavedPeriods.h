#pragma once

#include "world/player/MyPlayer.h"

#include <map>

// How much is left of what has been lent to the player, over a sort, whose answer does not tell it.
class SavedPeriods
{
public:
    template <class Slots>
    void Save(const Slots& slots)
    {
        m_left.clear();
        for (const int slot : slots)
            if (const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot); item && item->remainTime > 0)
                m_left.emplace(item->itemId, item->remainTime);
    }

    template <class Slots>
    void Restore(const Slots& slots)
    {
        for (const int slot : slots)
        {
            const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
            if (!item || item->state != ItemState::Started || item->remainTime != 0)
                continue;
            if (const auto left = m_left.extract(item->itemId))
                g_pMyPlayer->SetInvenItemTime(slot, left.mapped());
        }
    }

private:
    std::multimap<int32_t, int32_t> m_left;  // by the item's id
};
