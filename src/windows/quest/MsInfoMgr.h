#pragma once

#include "base/Unbuilt.h"
#include "windows/quest/MsInfo.h"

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
};

inline CMsInfoMgr* g_pMsInfoMgr = nullptr;
