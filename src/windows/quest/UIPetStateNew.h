#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPetStateNew : public CUIUnbuiltWindow
{
public:
    int GetGauge() const
    {
        UNBUILT();
        return 0;
    }
    int GetGaugeMaximum() const
    {
        UNBUILT();
        return 100;
    }
    void UpdateFromPetRow() { UNBUILT(); }

    // What the NPC wants for a service to the pet. The server hears a no as well.
    void AskConfirmMoney(int32_t id, int64_t amount);
    void AskConfirmCount(int32_t id, uint32_t count);
};
