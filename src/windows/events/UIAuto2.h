#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CLifeEntity;
struct ItemInstance;

class ByteReader;

class CUIAuto2 : public CUIUnbuiltWindow
{
public:
    void RefreshSlots() { UNBUILT(); }
    bool IsLootTarget(const ItemInstance&) const
    {
        UNBUILT();
        return false;
    }

    int petItemsLeft = 0;  // 0: to be counted again; -1: there are none
    bool SendStartStop(bool /*on*/)
    {
        UNBUILT();
        return false;
    }
    std::optional<int> GetHuntingRange() const
    {
        UNBUILT();
        return std::nullopt;
    }
    void SetLootingSlots(ByteReader&) { UNBUILT(); }
    void CheckTarget(CLifeEntity* /*attacker*/) { UNBUILT(); }

    float lastItemUseTime = 0;
    std::optional<bool> RevivesByItem() const
    {
        UNBUILT();
        return std::nullopt;
    }
};
