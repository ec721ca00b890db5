#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestIllustration : public CUIUnbuiltWindow
{
public:
    // Ids of the NPC table and of the script table.
    void SetDialogue(int32_t /*npcId*/, int32_t /*scriptId*/, bool /*keepButtons*/) { UNBUILT(); }
    // False for an answer that is not offered.
    bool SetButton(int32_t /*menuId*/, int32_t /*value*/, int /*index*/)
    {
        UNBUILT();
        return false;
    }
    void EndButtons(int /*received*/) { UNBUILT(); }
    void SetRewardMoney(int64_t /*money*/, int32_t /*experience*/) { UNBUILT(); }
    void SetRewardItem(int /*slot*/, int32_t /*itemId*/, int /*count*/) { UNBUILT(); }
    void ArrangeRewards() { UNBUILT(); }
    void PlayCloseSound() { UNBUILT(); }

    // Of this dialogue; kNoSound when there is none. Hiding the window ends both.
    int effectSound = -1;
    int voiceSound = -1;
    // In the sound table: what is played when the window closes; 0 for nothing.
    int32_t closeSoundId = 0;

    uint32_t chosenReply = 0;
};
