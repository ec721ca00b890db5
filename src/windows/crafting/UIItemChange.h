#pragma once

#include "windows/crafting/ItemChangeWnd.h"

// Exchanges an item for another one. The item stays free in the bag meanwhile.
class CUIItemChange : public ItemChangeWnd
{
public:
    bool Load(LoadContext& file) override;

private:
    bool CanAccept(const ItemInstance& item, const ItemTableRow& row) override;
    void OnOK() override;
};
