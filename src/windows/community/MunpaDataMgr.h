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
    // False when the guild is not in the cache.
    bool Rename(int32_t /*guildId*/, const std::string&)
    {
        UNBUILT();
        return false;
    }
};

inline CMunpaDataMgr* g_pMunpaDataMgr = nullptr;
