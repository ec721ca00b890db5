#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIString;

// The three fury skills, on offer while the local player's fury is full.
class CUIFuryNew : public CJ8UIBase
{
public:
    void UseSlot(int slot);
    void SetHotkeyText(int slot, std::string_view text);

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr int kSlotCount = 3;

    struct Slot
    {
        CJ8UIString* label = nullptr;
        CJ8UIBase* onImage = nullptr;
        CJ8UIBase* offImage = nullptr;
        int32_t skillId = 0;  // 0 while it is empty
    };

    static bool IsSlot(int slot) { return slot >= 0 && slot < kSlotCount; }
    void FollowBook();
    static void ShowTooltip(const Slot& slot);

    std::array<Slot, kSlotCount> m_slots;
};
