#pragma once

#include "base/Unbuilt.h"
#include "windows/maps/UIMap.h"

// The large map of the zone. So far it has only its marks: no layout, and it never shows.
class CUIMapMax : public CUIMap
{
public:
    void PlaceMarks();
    // Only spreads them.
    void ArrangeMarks() override { SpreadMarks(); }

    void SetMyPos(const Vector3&, float /*direction*/) { UNBUILT(); }
    void SetWorldSize(float /*width*/, float /*depth*/) { UNBUILT(); }
    bool LoadFromFile(std::string_view, uint32_t = 0) override { return false; }
    void SetVisible(bool visible) override;

private:
    void RefreshMarks() override;
};
