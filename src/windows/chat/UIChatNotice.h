#pragma once

#include "base/Color.h"
#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

#include <array>
#include <deque>

class CJ8UIString;
struct ZoneTableRow;

struct ChatNoticeLine
{
    std::string text;
    Color colour = kWhite;
};

// Short-lived texts over the game view: notices, warnings and the rules of the zone just entered.
// It also sends a tip to the chat once a minute.
class CUIChatNotice : public CJ8UIBase
{
public:
    // Each kind has an area of its own.
    enum Kind
    {
        eSysMsg,
        eNoticeMsg,
        eImportanceMsg,
        eNoticeItemMsg,
    };

    CUIChatNotice();

    bool Load(LoadContext& file) override;
    void OnScreenResized() override;
    void Tick() override;
    void Render() override;

    // Once after each load: places the areas for the screen and makes their rows.
    void Layout();

    void AddLine(Kind kind, std::string_view text, Color colour);
    void AddRedNotice(std::string_view text);
    void ShowZoneNotice(const ZoneTableRow& zone);
    void ShowPKNotice();

    // As wrapped, the oldest first.
    const std::deque<ChatNoticeLine>& GetLines(Kind kind) const { return m_areas[kind].lines; }

private:
    // Stays opaque for a while and then loses some alpha in each tick.
    struct Fade
    {
        static constexpr int kOpaque = 255;

        // False in the tick in which it ends.
        bool Step();

        float holdSeconds = 0;
        float alphaLoss = 60;  // a second, once it has been held
        int leastAlpha = 16;
        std::optional<TimePoint> start{};
        int alpha = kOpaque;
    };

    struct Area
    {
        Fade fade{};
        CJ8UIString* control = nullptr;
        std::vector<CJ8UIString*> rows{};
        std::deque<ChatNoticeLine> lines{};
    };

    bool CreateRows(Kind kind);
    static void Refresh(Area& area);
    static void TickArea(Area& area);
    void TickZoneTexts();
    void TickTip();

    std::array<Area, 4> m_areas;
    CJ8UIString* m_zoneText = nullptr;
    CJ8UIString* m_zoneType = nullptr;
    CJ8UIString* m_pkNotice = nullptr;
    Fade m_zoneFade{.holdSeconds = 5, .alphaLoss = 300};
    TimePoint m_pkNoticeEnd;

    int64_t m_lastTipTime;  // in milliseconds
    int m_nextTip = 0;      // its place in the table
};
