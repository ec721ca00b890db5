#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CHouseEntity;

class CUIHouse : public CUIUnbuiltWindow
{
public:
    void ShowHouse(const CHouseEntity*) { UNBUILT(); }
    void RememberHouse(int32_t /*houseId*/) { UNBUILT(); }
    void ShowOwnHouse() { UNBUILT(); }
};
