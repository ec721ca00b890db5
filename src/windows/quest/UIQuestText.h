#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestText : public CUIUnbuiltWindow
{
public:
    // Ids of the NPC table and of the script table.
    void SetQuest(int32_t /*npcId*/, int32_t /*scriptId*/) { UNBUILT(); }
    // False for a reply that is not offered.
    bool AddReply(int32_t /*menuId*/, int32_t /*value*/, int /*index*/)
    {
        UNBUILT();
        return false;
    }
    void LayoutForReplies(int /*received*/) { UNBUILT(); }
    void SetReward(int64_t /*money*/, int32_t /*experience*/) { UNBUILT(); }
    void AddRewardItem(int /*index*/, int32_t /*itemId*/, int /*count*/) { UNBUILT(); }

    uint32_t chosenReply = 0;
};
