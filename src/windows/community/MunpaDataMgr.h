#pragma once

#include "base/Unbuilt.h"

// Guild names and emblems, kept between runs.
class CMunpaDataMgr
{
public:
    bool IsMarkStale(int /*guildId*/, uint32_t /*stamp*/) const
    {
        UNBUILT();
        return false;
    }
    void SaveToFile() { UNBUILT(); }
};
