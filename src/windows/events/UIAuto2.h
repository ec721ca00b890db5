#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteReader;
class CLifeEntity;

class CUIAuto2 : public CUIUnbuiltWindow
{
public:
    void RefreshSlots() { UNBUILT(); }
    bool SendStartStop(bool /*on*/)
    {
        UNBUILT();
        return false;
    }
    void SetLootingSlots(ByteReader&) { UNBUILT(); }
    // The item search has found it.
    void SetSearchedItem(int32_t /*itemId*/, const std::string& /*name*/) { UNBUILT(); }
    void CheckTarget(CLifeEntity* /*attacker*/) { UNBUILT(); }
};
