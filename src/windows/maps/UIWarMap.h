#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

#include <array>
#include <optional>
#include <span>

// A small map of what both factions fight for in the zone, and who holds it.
class CUIWarMap : public CJ8UIBase
{
public:
    enum class Holder : uint8_t
    {
        None = 0,
        Side1 = 1,
        Side2 = 2,
    };

    // What a side holds, as NPC ids.
    void MarkHeldBy(Holder side, std::span<const int32_t> npcIds);
    // Whatever has not been marked since the last call belongs to nobody.
    void ClearUnreported();
    void OnWarEvent(int32_t npcId, Holder side);

    void Release() override;
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags, Point, Point) override { return kMouseIgnored; }
    void Tick() override;

private:
    struct Mark
    {
        int32_t npcId = 0;
        Point place;  // in the area; showing the window may move it
        CJ8UIBase* icon = nullptr;
        Holder holder = Holder::None;
        bool reported = false;
    };

    void BuildMarks();
    void SetHolder(Mark& mark, Holder holder);

    CJ8UIBase* m_area = nullptr;
    std::vector<Mark> m_marks;
    // When each side took a special place, which it must hold for a while.
    std::array<std::optional<TimePoint>, 2> m_takenAt;
};
