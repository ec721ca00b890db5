#pragma once

#include "ui/Pending.h"
#include "windows/items/ItemPlacingWnd.h"

class ChildBinder;
class CJ8UIString;
enum class Command : uint8_t;
struct ItemTableRow;

// Takes one item of the bag, which the server changes into another. The reply closes the window.
class ItemChangeWnd : public ItemPlacingWnd
{
protected:
    static constexpr size_t kTextCount = 4;

    ItemChangeWnd() : ItemPlacingWnd(1) {}

    void BindControls(const ChildBinder& bind, PlacedItem::Hold hold);
    virtual bool CanAccept(const ItemInstance& item, const ItemTableRow& row) = 0;
    // Only with an item in the window.
    virtual void OnOK() = 0;

    const ItemInstance* Target() const { return ItemIn(0); }
    // In which case an item may be changed although it is locked.
    static bool IsExempt(const ItemTableRow& row);
    void SendChange(Command command);

    std::array<CJ8UIString*, kTextCount> m_texts{};

private:
    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;
    // A dragged item is small everywhere.
    bool HasSmallCellAt(Point) const override { return true; }
    CJ8UIBase* AreaAt(Point point) const override { return FindAreaAt(std::array{m_area}, point); }

    CJ8UIBase* m_area = nullptr;
    Pending m_request;
    PlacedItem::Hold m_hold = PlacedItem::Hold::Whole;
};
