#pragma once

#include "net/PacketFields.h"
#include "net/commands/TradeCommands.h"
#include "windows/shell/UIUnbuiltWindow.h"

struct ItemInstance;

class CUIPersonShop : public CUIUnbuiltWindow
{
public:
    int GetOwnerId() const
    {
        UNBUILT();
        return -1;
    }
    bool IsVisitorView() const
    {
        UNBUILT();
        return false;
    }
    // False while the answer to an earlier visit is awaited.
    bool Visit(int keeperSid, const std::string& title)
    {
        if (std::exchange(m_bVisitPending, true))
            return false;
        m_strTitle = title;
        return Send(Request(Command::PersonShop, PersonShopSub::Visit).U16(static_cast<uint16_t>(keeperSid)));
    }
    void LeaveShop() { UNBUILT(); }
    void ShowAllCells() { UNBUILT(); }
    void SetCellsEnabled(bool) { UNBUILT(); }
    void SetOwnerId(int /*sid*/) { UNBUILT(); }
    void CloseIfEmpty() { UNBUILT(); }
    void SetCellPrice(const ItemInstance&) { UNBUILT(); }
    void UpdateCell(int /*cell*/) { UNBUILT(); }
    void RemoveCellItem(const ItemInstance&) { UNBUILT(); }
    void ResetCellTexts(int /*cell*/) { UNBUILT(); }

    // What the own stall offers, packed from the front.
    struct Offer
    {
        uint16_t bagSlot = 0;
        uint16_t cell = 0;
        int64_t price = 0;
    };
    std::vector<Offer> offers;
    std::string m_strTitle;
    bool m_bVisitPending = false;
    bool waitingForPrice = false;  // while the keypad is open for one of its cells
};
