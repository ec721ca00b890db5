#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>

class ByteReader;

struct MunpaMark
{
    int32_t dwID = -1;
    uint32_t dwStamp = 0;  // the server counts the mark's versions
    int32_t dwParam = 0;
    uint8_t byFaction = 0;
    uint8_t byGrade = 0;
    std::string strName{};
    std::array<uint8_t, 768> byMark{};  // 16 by 16 pixels of blue, green and red; the bottom row first
    uint32_t changes = 0;               // in this run, by which plates see that there is something new
};

// The names and emblems of a server's guilds, kept between runs.
class CMunpaDataMgr
{
public:
    // Sets g_pMunpaDataMgr, and reads what the last run has left.
    CMunpaDataMgr();
    ~CMunpaDataMgr();
    CMunpaDataMgr(const CMunpaDataMgr&) = delete;
    CMunpaDataMgr& operator=(const CMunpaDataMgr&) = delete;

    // Starts without any marks on another server, and after a damaged file, which it deletes.
    void Load();
    // Deletes the file when there are too many marks, so that the next run starts afresh.
    void SaveToFile() const;

    // Null when the guild is not in the cache.
    const MunpaMark* FindMunpaMark(int32_t guildId) const
    {
        const auto found = m_marks.find(guildId);
        return found == m_marks.end() ? nullptr : &found->second;
    }
    // Whether the server has to be asked for the mark of a guild, which may be none.
    bool IsMarkStale(int32_t guildId, uint32_t stamp) const;

    // These two also show the members in view with what is new. Rename fails for a guild that is not in the
    // cache.
    void UpdateMunpaMark(const MunpaMark& mark);
    bool Rename(int32_t guildId, const std::string& name);

private:
    using Marks = std::map<int32_t, MunpaMark>;

    static Marks ReadMarks(ByteReader& in);

    Marks m_marks;
};

inline CMunpaDataMgr* g_pMunpaDataMgr = nullptr;
