#pragma once

#include "windows/items/ItemPlacingWnd.h"

#include <array>

class CJ8UIString;

// Fills a bottle of the bag with what potions and the like restore. The player puts up to ten stacks in.
class CUIBottle : public ItemPlacingWnd
{
public:
    CUIBottle() : ItemPlacingWnd(kCellCount) {}

    // What has been put in for the same bottle stays.
    void SetBottle(const ItemInstance& bottle);
    // The picked-up item has gone back to the bag.
    void DropOnBag();
    void OnFillDone();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr int kCellCount = 10;

    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;
    std::optional<int> CellAt(const CJ8UIBase& control);
    void MoveIcon(int first, int second);

    int64_t Stored() const;
    int64_t Capacity() const;
    int64_t Added() const;
    void ShowAmounts();
    void AskFill();
    void RequestFill();

    PlacedItem m_bottle;  // not shown; it only holds the bottle back
    int64_t m_sent = 0;   // how much the server was last asked to fill in

    std::array<CJ8UIBase*, kCellCount> m_areas{};
    CJ8UIString* m_storedText = nullptr;
    CJ8UIString* m_addedText = nullptr;
    CJ8UIString* m_totalText = nullptr;
};
