#pragma once

#include "base/Unbuilt.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>

struct MunpaMark
{
    int32_t dwID = -1;
    uint32_t dwStamp = 0;  // the server counts the mark's versions
    int32_t dwParam = 0;
    uint8_t byFaction = 0;
    uint8_t byGrade = 0;
    std::string strName{};
    std::array<uint8_t, 768> byMark{};  // 16 by 16 pixels of blue, green and red; the bottom row first
};

// Guild names and emblems, kept between runs.
class CMunpaDataMgr
{
public:
    // Null when the guild is not in the cache.
    const MunpaMark* FindMunpaMark(int32_t guildId) const
    {
        const auto found = m_marks.find(guildId);
        return found == m_marks.end() ? nullptr : &found->second;
    }
    void UpdateMunpaMark(const MunpaMark& mark) { m_marks[mark.dwID] = mark; }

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

private:
    std::map<int32_t, MunpaMark> m_marks;
};

inline CMunpaDataMgr* g_pMunpaDataMgr = nullptr;
