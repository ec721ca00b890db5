#pragma once

#include "ui/Blink.h"
#include "ui/J8UIBase.h"

#include <array>

enum class AlarmKind
{
    Mail = 0,
    Messenger = 1,
    MixGame = 2,
    WarNotice = 3,
    Survey = 4,
    DungeonMission = 5,
    PlayStatistics = 6,
    Unused = 7,
    House = 8,
    Events = 9,
    MailList = 10,  // stands in for the mail icon while the box holds mail
};

// The icons around the mini-map. Most blink until they are clicked, and then leave the row.
class CUIAlramButton : public CJ8UIBase
{
public:
    // Of the row's first place from the corner of the mini-map's picture.
    Point GetOffset() const;

    void SetAlarm(AlarmKind kind, bool show);
    // A blink that runs already keeps its phase.
    void SetBlink(AlarmKind kind, bool on);
    bool HasAlarm(AlarmKind kind, bool remove = false);

    void ShowMailIcon();
    void OnMailArrived();
    void OnMailClicked();
    void OnAlarmClicked(AlarmKind kind);

    void Release() override;
    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr size_t kKindCount = 11;

    struct Alarm
    {
        CJ8UIBase* image = nullptr;  // null when the layout lacks it
        Blink blink{};
    };

    Alarm& At(AlarmKind kind) { return m_alarms.at(static_cast<size_t>(kind)); }
    void Raise(AlarmKind kind);
    void Clear(AlarmKind kind);
    void ShowMailOrList();
    void ShowIcon(AlarmKind kind, bool show);
    void PlaceAroundMap();
    static void ShowBlink(Alarm& alarm);
    // False when the alarm stays.
    static void OpenMixGame();

    std::array<Alarm, kKindCount> m_alarms;
    std::vector<AlarmKind> m_row;
};
