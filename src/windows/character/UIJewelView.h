#pragma once

#include "ui/J8UIBase.h"

class CInitiateInventory;

// The jewels of an initiation's partner, with the layout of the player's own.
class CUIJewelView : public CJ8UIBase
{
public:
    static constexpr const char* kLayoutFile = "UI\\ui_jewel.uif";

    // The icons must outlive it.
    explicit CUIJewelView(const CInitiateInventory& items) : m_items(items) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;

private:
    void RefreshSlots();

    const CInitiateInventory& m_items;
    std::array<CJ8UIBase*, 5> m_areas{};
};
