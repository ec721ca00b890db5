#pragma once

#include "ui/J8UIBase.h"

class CJ8UIString;
struct ZoneTableRow;

// Two lines in the screen's corner: whether players fight in this zone, and whether this spot is safe.
class CUISafeZone : public CJ8UIBase
{
public:
    void SetZoneText(const ZoneTableRow* zone, bool unsafe);

    // Of the lower text, and of both.
    int GetWidth() const;
    int GetHeight() const;

    bool Load(LoadContext& file) override;
    // Clicks go through to the world.
    MouseResult MouseProc(MouseFlags, Point, Point) override { return kMouseIgnored; }
    void Tick() override;

private:
    CJ8UIString* m_spot = nullptr;
    CJ8UIString* m_zone = nullptr;
    std::pair<int32_t, bool> m_shownSpot;  // its text, and whether it is safe
};
