#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"
#include "world/OwnPet.h"

#include <array>

class CJ8UIButton;

// The bar over the quick slots with which the player calls its pets, or gets on one, and gives them orders:
// one row of buttons for each of the two. An order is lit once the server has agreed to it.
class CUIPetStateButton : public CJ8UIBase
{
public:
    static constexpr int kGroupCount = 2;
    static constexpr int kOrderCount = 4;  // PetMode

    // Asks the server to call the pets or put them away, which is also how the player gets on one and off.
    void ToggleRide();
    // Asks it to have the group's pet take an order.
    void SelectAction(int index, int group);
    // Linked, both pets take each order.
    void ToggleLink();
    void SetLinked(bool linked);
    // The key that calls the pets.
    void SetCallTooltip(std::string_view key);

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr int kButtonCount = kGroupCount * kOrderCount;

    void OnOrder(int button);
    void ShowRows();
    void ShowOrders();

    CJ8UIButton* m_call = nullptr;
    CJ8UIButton* m_link = nullptr;
    std::array<CJ8UIButton*, kButtonCount> m_orders{};
    std::array<CJ8UIBase*, kButtonCount> m_backgrounds{};

    PetBarMode m_shownMode = PetBarMode::Hidden;
    decltype(OwnPet::orders) m_shownOrders{};
    bool m_linked = false;
    Pending m_callRequest{1.5f};
};
