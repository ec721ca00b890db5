#pragma once

#include "world/items/ItemInstance.h"

#include <functional>
#include <span>
#include <vector>

class CUIItemIcon;
class PlacedItem;

// A request is what the player agreed to. A question, an effect or a countdown lies between the two, and
// meanwhile the item may be lost, changed, or exchanged for another like it. Then nothing is asked of the
// server, and the player is told that the work is broken off. More of a thing is no other thing.
//
//     AskYesNo(*this, kMessageSell, name, IfStillThere(icon.item, Sell));
//     AskYesNo(*this, kMessageMix, {}, IfStillThere(m_cells, [this] { SendRequest(); }));

// An item of the player's in its slot. Null when that holds another, or when a window has taken it meanwhile.
const ItemInstance* FindAgain(const ItemInstance& asked);
// What a yes does with it. It gets no more pieces than there were.
std::function<void()> IfStillThere(const ItemInstance& asked,
                                   std::function<void(const ItemInstance&)> action);
// The same for all that lies in a window's cells.
std::function<void()> IfStillThere(std::span<const PlacedItem> cells, std::function<void()> action);

// Whether an icon still shows what has been given a price, which is for so many pieces.
bool RequireSameGoods(const ItemInstance& agreed, const CUIItemIcon* now);

// What lay in a window's cells, which must outlive this.
class AgreedItems
{
public:
    AgreedItems() = default;
    explicit AgreedItems(std::span<const PlacedItem> cells);

    bool RequireUnchanged() const;

private:
    std::span<const PlacedItem> m_cells;
    std::vector<ItemInstance> m_items;
};
