#pragma once

#include "base/TimePoint.h"
#include "windows/items/ItemPlacingWnd.h"

class CJ8UIButton;
class CJ8UIImage;
class CJ8UIString;
struct ItemMixRow;

// Mixes three items into one by the recipe with which the window was opened. The items are let go when the
// request goes out, and then nothing more can be done here but to look at the result.
class CUIItemMix : public ItemPlacingWnd
{
public:
    CUIItemMix();

    // Does nothing while another such window is open.
    void Open(int32_t mixId);
    void ShowResult(const ItemInstance& result);
    // The player may try again.
    void OnRefused();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

protected:
    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    CJ8UIBase* AreaAt(Point point) const override { return FindAreaAt(m_areas, point); }
    bool Put(const CUIItemIcon& icon, int cell) override;
    bool IsBusy() const override { return m_step != kIdle; }

private:
    static constexpr int kIngredientCount = 3;
    static constexpr int kResult = 3;
    static constexpr size_t kCellCount = 4;

    // Each of the four pictures fades in alone, and then all of them together.
    static constexpr int kLastStep = 4;
    static constexpr int kSent = 5;
    static constexpr int kIdle = 6;

    const ItemMixRow* GetRecipe() const;
    bool IsStillNeeded(int32_t itemId) const;
    bool IsUpgradedAlike(const ItemInstance& item) const;
    bool HasAll() const;
    void PutIn(const ItemInstance& item, int cell, PlacedItem::Hold hold);
    void OnOK();
    void TickEffect();
    void StopEffect();
    void SendRequest();
    void Clear();

    std::array<CJ8UIBase*, kCellCount> m_areas{};
    std::array<CJ8UIImage*, kCellCount> m_images{};
    CJ8UIButton* m_ok = nullptr;
    CJ8UIString* m_line = nullptr;

    int32_t m_mixId = 0;
    int m_step = kIdle;
    TimePoint m_stepStart;
    AgreedItems m_agreed;
};
