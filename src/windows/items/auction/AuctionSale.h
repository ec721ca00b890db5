#pragma once

#include "windows/items/PlacedItem.h"

class ChildBinder;
class CJ8UIButton;
class CJ8UIString;

// The panel on which the player puts an item of the bag and its price.
class AuctionSale
{
public:
    void Bind(const ChildBinder& panel);
    void SetVisible(bool visible);

    // The price stays if the last item was one of the same.
    void Put(const ItemInstance& item);
    void SetPrice(int64_t price);
    void ChoosePeriod(int code);
    void Clear();
    // The item is on sale now. The price waits for another of the same.
    void OnRegistered();

    // Null when nothing is on the panel.
    const CUIItemIcon* Icon() const { return m_placedItem.Icon(); }
    bool Is(const CJ8UIBase* control) const;
    int64_t GetPrice() const { return m_salePrice; }
    uint8_t GetPeriod() const { return m_period; }

private:
    static constexpr int64_t kNone = -1;

    void ShowPrice();

    CJ8UIBase* m_panel = nullptr;
    CJ8UIBase* m_place = nullptr;
    CJ8UIBase* m_tallFrame = nullptr;
    CJ8UIBase* m_frame = nullptr;
    CJ8UIString* m_priceText = nullptr;
    CJ8UIString* m_feeText = nullptr;
    std::array<CJ8UIButton*, 3> m_periods{};

    PlacedItem m_placedItem;
    std::pair<int32_t, uint16_t> m_priced;  // what the price is for: an item and a count
    int64_t m_salePrice = kNone;
    uint8_t m_period = 0;
};
