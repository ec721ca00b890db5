#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIDicePlay : public CUIUnbuiltWindow
{
public:
    void SetInfoText(const std::string&) { UNBUILT(); }
};
