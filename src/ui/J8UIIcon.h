#pragma once

#include "ui/J8UIBase.h"

// An area that reports presses and hovering to its parent; the base of item and skill icons.
class CJ8UIIcon : public CJ8UIBase
{
public:
    CJ8UIIcon() : CJ8UIBase(UIType::Icon) {}

    void CopyTo(CJ8UIBase& target) const override;
    void SetRegion(const Rect& region) override { SetRegionWithChildren(region); }
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

    // A mark by which a window tells kinds of icon apart.
    uint32_t GetCode() const { return m_code; }
    void SetCode(uint32_t code) { m_code = code; }

private:
    uint32_t m_code = 0;
};
