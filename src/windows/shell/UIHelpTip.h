#pragma once

#include "ui/J8UIBase.h"
#include "ui/WindowId.h"

// A page of hints for beginners.
class CUIHelpTip : public CJ8UIBase
{
public:
    CUIHelpTip() : CJ8UIBase(WindowId::HelpTip) {}

    bool Load(LoadContext& file) override;
};
