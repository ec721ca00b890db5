#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct BuffEntry;

class CUICharacterStatus2 : public CUIUnbuiltWindow
{
public:
    bool AddState(const BuffEntry&)
    {
        UNBUILT();
        return false;
    }
    void Relayout() { UNBUILT(); }
    void RemoveState(const BuffEntry&) { UNBUILT(); }
    void ToggleLayout() { UNBUILT(); }
    void SetStateTimeById(int32_t /*buffId*/, int32_t /*seconds*/) { UNBUILT(); }
};
