#pragma once

#include "base/Unbuilt.h"
#include "windows/quest/MsInfo.h"

#include <cstdint>

// Runs the quests' scripts and keeps what they declare.
class CMsInfoMgr
{
public:
    CMsInfoMgr() { UNBUILT(); }
    MsInfo* Load(int /*questId*/, const QuestValues* = nullptr)
    {
        UNBUILT();
        return nullptr;
    }
    MsInfo* Find(int /*questId*/) const
    {
        UNBUILT();
        return nullptr;
    }
    void Remove(int /*questId*/) { UNBUILT(); }
    void SetQuestState(int /*npcSid*/, int32_t /*questId*/, uint8_t /*mark*/) { UNBUILT(); }
    uint8_t GetQuestMark(int /*npcSid*/) const
    {
        UNBUILT();
        return 0;
    }
};

inline CMsInfoMgr* g_pMsInfoMgr = nullptr;
