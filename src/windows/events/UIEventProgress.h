#pragma once

#include "ui/J8UIBase.h"
#include "ui/ScrolledPane.h"
#include "windows/events/UIEventBox.h"

// The events that run, which the player opens by an icon at the mini-map.
class CUIEventProgress : public CJ8UIBase
{
public:
    CUIEventProgress();

    // Refreshes the box of that kind, or adds one. There may be many standing events.
    void AddEvent(CUIEventBox::Kind kind, float rate, uint32_t value);
    // The icon blinks while there is something new.
    void UpdateAlarm() const;

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    void Relayout();

    ScrolledPane m_list;
    std::vector<CUIEventBox*> m_boxes;  // as they are shown
};
