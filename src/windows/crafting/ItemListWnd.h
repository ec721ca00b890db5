#pragma once

#include "net/PacketFields.h"
#include "windows/items/ItemGrid.h"
#include "windows/items/PlacedItem.h"
#include "windows/items/UIItemWndBase.h"

class ChildBinder;

// Lists items of the bag that a villager shall take. They stay free in the bag meanwhile.
class ItemListWnd : public CUIItemWndBase
{
public:
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    void Tick() override;

    bool Lists(int slot) const;

protected:
    static constexpr int kColumns = 5;

    // What is taken from the list has the mode as long as it is on the pointer.
    ItemListWnd(int rows, PickMode mode)
        : m_cells(static_cast<size_t>(kColumns * rows)),
          m_grid({.columns = kColumns, .rows = rows, .cellSize = 32}, 0), m_mode(mode)
    {}

    void BindControls(const ChildBinder& bind, int32_t title);

    // False after saying why not.
    virtual bool MayList(uint8_t kind) const = 0;
    virtual void OnOK() = 0;

    bool IsEmpty() const { return CountListed() == 0; }
    // The number of items, and the slot and count of each in the order in which they were put in.
    ByteWriter& PutList(ByteWriter& request) const;

    std::vector<PlacedItem> m_cells;

private:
    int CountListed() const;
    void PickFrom(int cell);
    void DropAt(int cell);

    ItemGrid m_grid;
    CJ8UIBase* m_area = nullptr;
    std::vector<int> m_order;  // of the cells; some may be empty again
    PickMode m_mode;
};
