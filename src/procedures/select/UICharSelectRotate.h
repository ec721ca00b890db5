#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;

// Two buttons that turn the character for as long as they are held.
class CUICharSelectRotate : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    std::array<CJ8UIButton*, 2> m_pTurnButtons{};  // right, left
};
