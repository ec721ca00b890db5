#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestInfo : public CUIUnbuiltWindow
{
public:
    void SetImage(int32_t /*imageId*/) { UNBUILT(); }
};
