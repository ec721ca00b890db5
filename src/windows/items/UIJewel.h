#pragma once

#include "windows/items/UIItemWndBase.h"

#include <array>

// The five jewels that the player wears.
class CUIJewel : public CJ8UIBase
{
public:
    CUIJewel() : CJ8UIBase(Escape::Closes) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

    void RefreshSlots();

private:
    // The slot that the control is the place or the icon of.
    std::optional<int> FindSlot(const CJ8UIBase* control) const;
    void DropPickedItem(int slot);
    bool SendBackToBag(const CUIItemIcon& jewel);

    std::array<CJ8UIBase*, 5> m_areas{};
};
