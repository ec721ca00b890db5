#pragma once

#include "base/Unbuilt.h"

// Runs the quests' scripts and keeps what they declare.
class CMsInfoMgr
{
public:
    CMsInfoMgr() { UNBUILT(); }
};

inline CMsInfoMgr* g_pMsInfoMgr = nullptr;
