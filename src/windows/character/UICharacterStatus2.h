#pragma once

#include "base/TimePoint.h"
#include "data/BuffEntry.h"
#include "ui/J8UIBase.h"

#include <array>
#include <span>

class ByteReader;
class CJ8UIString;

// The icons of a character's status effects, each with its remaining time and a tooltip. An effect that has
// run out stays until the server or the strip's owner removes it.
class CUICharacterStatus2 : public CJ8UIBase
{
public:
    static constexpr const char* kLayoutFile = "UI\\Unusual.uif";

    enum class Mode
    {
        Own = 0,
        Party = 1,
        Target = 2,  // an NPC or a pet
    };

    // Before the layout is loaded, which arranges the places by the mode.
    void InitWithMode(CJ8UIBase* parent, Mode mode);

    // False without a row, and for a protection in a zone where players fight.
    bool AddState(const BuffEntry& buff);
    // Applies one record of the server to the local player.
    void UpdateState(ByteReader& in);
    // Also takes it from the local player. False when it is not shown.
    bool RemoveState(int32_t buffId);
    // Leaves the local player's states alone.
    void ClearStates();
    // Whether it shows just these, but for those that AddState refuses.
    bool HasSameStates(std::span<const BuffEntry> buffs) const;
    void SetStateTimeById(int32_t buffId, int32_t seconds);
    // Nothing for a state that is not shown, or whose time the server has not told.
    std::optional<int32_t> SecondsLeft(int32_t buffId) const;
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
        std::optional<TimePoint> start{};  // none until the server has told the time
        int32_t duration = 0;
        int32_t remaining = 0;
        TimePoint lastTick;
        float alpha = 255;
    };

    StateIconCell MakeCell(const BuffEntry& buff);
    StateIconCell* FindState(int32_t buffId);
    size_t GetLimit() const;
    void ArrangeIcons();
    static void SetStateCount(StateIconCell& cell, uint8_t count);
    static void SetStateTime(StateIconCell& cell, int32_t seconds);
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
