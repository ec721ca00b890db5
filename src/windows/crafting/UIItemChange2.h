#pragma once

#include "windows/crafting/ItemChangeWnd.h"

#include <optional>

// Works on an item of the player's choice with a change item, which decides what it takes. A charm of change
// is used up only with the change, and asks first.
class CUIItemChange2 : public ItemChangeWnd
{
public:
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

    // Beside the bag, for a change item of that row.
    void Open(const ItemTableRow& row);
    // The change item, if it is a charm.
    void SetCharm(const ItemInstance& charm) { m_charm.Follow(*this, charm); }

private:
    enum class Verdict
    {
        Refused,
        Accepted,
        AcceptedByAppraisal,
    };

    void SetItem(const ItemTableRow& row);
    bool CanAccept(const ItemInstance& item, const ItemTableRow& row) override;
    Verdict Judge(const ItemInstance& item, const ItemTableRow& row) const;
    void OnOK() override;
    void UseCharm();

    std::optional<uint8_t> m_subKind;  // of the change item
    bool m_isCharm = false;
    PlacedItem m_charm;
    bool m_namesTarget = false;  // in a charm's request
};
