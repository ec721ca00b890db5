#pragma once

#include "base/Unbuilt.h"
#include "ui/J8UIBase.h"

// The base of a window that is called but not built yet. It has no layout and never shows.
class CUIUnbuiltWindow : public CJ8UIBase
{
public:
    bool LoadFromFile(std::string_view, uint32_t = 0) override
    {
        CJ8UIBase::SetVisible(false);
        return false;
    }

    void SetVisible(bool visible) override
    {
        if (visible)
            UNBUILT();
    }
};
