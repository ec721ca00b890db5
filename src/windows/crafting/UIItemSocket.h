#pragma once

#include "ui/Pending.h"
#include "windows/items/ItemPlacingWnd.h"

// Adds an option to the piece of gear with which the window was opened. Only the rune is put into it; the
// gear is merely shown, and stays free in the bag.
class CUIItemSocket : public ItemPlacingWnd
{
public:
    CUIItemSocket();

    // The caller shows the window.
    void SetBaseItem(CUIItemIcon* icon);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;

protected:
    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;
    // A dragged item is small everywhere.
    bool HasSmallCellAt(Point) const override { return true; }

private:
    static constexpr int kRune = 0;

    void RemoveAddOption();
    void Ask();

    CJ8UIBase* m_gearArea = nullptr;
    CJ8UIBase* m_runeArea = nullptr;
    PlacedItem m_gear;
    Pending m_request;
};
