#pragma once

#include "ui/J8UIBase.h"

// Shows that the player is in the state of teleporting. A click ends that state.
class CUIPremiumItemState : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static void CancelTeleport();

    CJ8UIBase* m_teleport = nullptr;
};
