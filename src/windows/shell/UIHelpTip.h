#pragma once

#include "ui/J8UIBase.h"

// A page of hints for beginners.
class CUIHelpTip : public CJ8UIBase
{
public:
    CUIHelpTip() : CJ8UIBase(Escape::Closes) {}

    bool Load(LoadContext& file) override;
};
