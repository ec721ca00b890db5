#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIString;

// The three fury skills, on offer while the local player's fury is full.
class CUIFuryNew : public CJ8UIBase
{
public:
    static constexpr int kFullFury = 200;

    // A skill whose row names a slot goes there instead.
    void SetSlot(int slot, int32_t skillId, bool on);
    void UseSlot(int slot);
    // A fury skill starts the countdown of the own state window, and hides this one.
    void OnSkillUsed(int32_t skillId);
    void SetHotkeyText(int slot, std::string_view text);

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    static constexpr int kSlotCount = 3;

    struct Slot
    {
        CJ8UIString* label = nullptr;
        CJ8UIBase* onImage = nullptr;
        CJ8UIBase* offImage = nullptr;
        bool filled = false;
        int32_t skillId = 0;
    };

    static bool IsSlot(int slot) { return slot >= 0 && slot < kSlotCount; }
    void ShowSlots();
    static void ShowTooltip(const Slot& slot);

    std::array<Slot, kSlotCount> m_slots;
};
