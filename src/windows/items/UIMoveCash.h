#pragma once

#include "windows/items/ChoiceListWnd.h"

// Lists the places that an item can take the player to.
class CUIMoveCash : public ChoiceListWnd
{
public:
    CUIMoveCash() : ChoiceListWnd(WindowId::MoveCash) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

    // The item that is used for it.
    void SetItem(int32_t itemId, int slot);

private:
    void FillRow(CJ8UIString& text, std::optional<int> item) override;
    void GoTo(int item) override;

    std::vector<int32_t> m_places;  // their zones
    int32_t m_itemId = 0;
    int m_itemSlot = 0;
};
