#pragma once

#include "ui/J8UIBase.h"
#include "ui/LastAnswer.h"

#include <array>
#include <span>

class ChildBinder;
class CJ8UIString;
class CUIItemIcon;
struct ItemInstance;

// What another player wears, on two pages: the equipment, and the costume with the pet's equipment.
class CUIOtherItemView : public CJ8UIBase
{
public:
    CUIOtherItemView();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

    void SetOwnerName(std::string_view name);
    // In place of whatever was shown before.
    void ShowItems(std::span<const ItemInstance> items);

    LastAnswer awaited;

private:
    static constexpr size_t kPlaceCount = 19;

    void AddItem(const ItemInstance& item);
    void ApplyPage(int page);

    CJ8UIString* m_title = nullptr;
    CJ8UIBase* m_close = nullptr;
    std::array<CJ8UIBase*, 3> m_gearImages{};
    std::array<CJ8UIBase*, 2> m_costumeImages{};
    std::array<CJ8UIBase*, 2> m_pageSwitches{};
    std::array<CJ8UIBase*, kPlaceCount> m_places{};
    std::array<UIPtr<CUIItemIcon>, kPlaceCount> m_icons;
    int m_page = 0;
};
