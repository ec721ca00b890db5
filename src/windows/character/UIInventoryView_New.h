#pragma once

#include "ui/J8UIBase.h"
#include "windows/items/ItemGrid.h"

class CInitiateInventory;

// The bag of an initiation's partner, with the layout of the player's own. It shows the first tab.
class CUIInventoryView_New : public CJ8UIBase
{
public:
    static constexpr const char* kLayoutFile = "UI\\ui_inventory_expantion.uif";

    // The icons must outlive it.
    explicit CUIInventoryView_New(const CInitiateInventory& items);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;

private:
    void RefreshSlots();

    const CInitiateInventory& m_items;
    ItemGrid m_grid;
};
