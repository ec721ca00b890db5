#pragma once

#include "base/Unbuilt.h"

// Owns the messenger's talk windows.
class CMSNTalkMgr
{
public:
    void CloseVisibleTalks() { UNBUILT(); }
    void DeleteClosedTalks() { UNBUILT(); }
    void RemoveAll() { UNBUILT(); }
    void OnWorldClick() { UNBUILT(); }
};
