#pragma once

#include "world/items/DropedItem.h"

#include <array>
#include <map>

// Owns what lies on the ground around the local player. An unknown ground id is ignored everywhere.
class CDropedItemMgr
{
public:
    CDropedItemMgr();
    CDropedItemMgr(const CDropedItemMgr&) = delete;
    CDropedItemMgr& operator=(const CDropedItemMgr&) = delete;
    ~CDropedItemMgr();

    // An item that has the id already stays, and the new one is deleted.
    void Add(std::unique_ptr<CDropedItem> item);
    void Remove(uint16_t groundId) { m_items.erase(groundId); }
    void SetOwner(uint16_t groundId, int ownerSid);
    CDropedItem* Find(uint16_t groundId) const;
    // The local player has entered this 32-unit cell: deletes what lies beyond the cells around it. False,
    // with nothing deleted, for a cell outside the terrain.
    bool Cull(int cellX, int cellZ);

    void TickAll();
    void RenderAll();
    // After whatever else is in the world, which would paint them over.
    void RenderLabels();

    void SetLabelsShown(bool on);
    // Of the items under the pixel, the one nearest to the eye. It also decides which labels are lit.
    CDropedItem* PickNearest(int x, int y);

    // Asks for one item near the position or, `byPet`, near the pet. Each tries twice a second at most. An
    // item that stays where it is, as the bag is full, makes way for the others.
    void AutoPickUp(const Vector3& position, bool byPet);
    static void RequestPickUp(ItemInstance item);
    // Flies a light from the item to whoever picked it up. The server removes the item.
    void ShowPickUp(uint16_t groundId) const;

private:
    // Of what has rested by that time.
    CDropedItem* FindLoot(const Vector3& centre, float reach, int64_t restedBy) const;

    std::map<uint16_t, std::unique_ptr<CDropedItem>> m_items;
    bool m_labelsShown = false;
    std::array<int64_t, 2> m_lastTries;  // in milliseconds, the player's and its pet's
};

inline CDropedItemMgr* g_pDropedItemMgr = nullptr;
