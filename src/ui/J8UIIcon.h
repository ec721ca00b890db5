#pragma once

#include "ui/J8UIBase.h"

// An area that reports presses and hovering to its parent; the base of item and skill icons.
class CJ8UIIcon : public CJ8UIBase
{
public:
    CJ8UIIcon() : CJ8UIBase(UIType::Icon) {}

    void SetRegion(const Rect& region) override { SetRegionWithChildren(region); }
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
};
