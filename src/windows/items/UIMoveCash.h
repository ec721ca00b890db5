#pragma once

#include "windows/items/ChoiceListWnd.h"
#include "windows/items/PlacedItem.h"

// Lists the places that an item can take the player to.
class CUIMoveCash : public ChoiceListWnd
{
public:
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

    // The item that is used for it.
    void SetItem(const ItemInstance& item) { m_item.Follow(*this, item); }

private:
    void FillRow(CJ8UIString& text, std::optional<int> item) override;
    void GoTo(int item) override;

    std::vector<int32_t> m_places;  // their zones
    PlacedItem m_item;
};
