#pragma once

#include "base/Geometry.h"

#include <array>
#include <optional>
#include <span>

class ChildBinder;
class CJ8UIBase;
class CUIItemIcon;

// The places of a character window for what is worn: one area for each slot. It owns no icons.
class EquipAreas
{
public:
    static constexpr size_t kCount = 23;

    // By area.
    static std::span<const int, kCount> Slots();
    // Null for a slot without an area.
    CJ8UIBase* AreaOf(int slot) const;

    void Bind(const ChildBinder& bind);
    std::optional<int> SlotAt(Point point) const;
    // Puts an icon over the area of its slot, unless it is null.
    void Place(CUIItemIcon* icon, int slot) const;
    // Puts a frame, two pixels wider on each side, around an area.
    void Frame(CJ8UIBase& frame, int slot) const;

private:
    std::array<CJ8UIBase*, kCount> m_areas{};
};
