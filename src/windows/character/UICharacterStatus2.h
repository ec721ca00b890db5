#pragma once

#include "base/TimePoint.h"
#include "data/BuffEntry.h"
#include "ui/J8UIBase.h"

#include <array>
#include <span>

class CJ8UIString;

// The icons of a character's status effects, each with its remaining time and a tooltip. An effect that has
// run out stays until the character loses it.
class CUICharacterStatus2 : public CJ8UIBase
{
public:
    static constexpr const char* kLayoutFile = "UI\\Unusual.uif";

    enum class Mode
    {
        Own = 0,  // of the local player, whom the strip follows by itself
        Party = 1,
        Target = 2,  // an NPC or a pet
    };

    // Before the layout is loaded, which arranges the places by the mode.
    void InitWithMode(CJ8UIBase* parent, Mode mode);

    // Leaves out those without a row, and protection where players fight. Returns how many it shows.
    int Show(std::span<const BuffEntry> buffs);
    // Between all the icons and two rows of them.
    void ToggleCompact();

    void Release() override;
    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr size_t kAreaCount = 70;

    struct StateIconCell
    {
        BuffEntry buff;
        UIPtr<CJ8UIBase> icon;
        UIPtr<CJ8UIString> label;
        int32_t remaining = 0;  // 0 until the server has told it
        TimePoint lastTick;
        float alpha = 255;
    };

    StateIconCell MakeCell(const BuffTableRow& row);
    size_t GetLimit() const;
    void ArrangeIcons();
    void Follow(StateIconCell& cell, const BuffEntry& buff) const;
    static void ShowTime(StateIconCell& cell);
    static void CountDown(StateIconCell& cell);
    static bool RequestCancelState(const BuffTableRow& row);
    void BuildTooltip(const StateIconCell& cell);
    void UpdateTooltipTime(const StateIconCell& cell) const;

    Mode m_mode = Mode::Own;
    bool m_compact = false;
    std::array<CJ8UIBase*, kAreaCount> m_areas{};
    std::vector<StateIconCell> m_cells;
    int m_timeLine = 0;  // of the tooltip
};
