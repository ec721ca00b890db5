/*
 * Keeps guild names and emblems in a map and in a table file of fixed layout. The constructor
 * publishes the manager and loads the file; Load checks the header and the exact size before
 * ReadMarks takes the records. SaveToFile writes the same layout and then notes the server's name
 * in the settings, which Load compares before it trusts the file. UpdateMunpaMark and Rename
 * change the map and pass the news to guild members in view.
 */
#include "world/MunpaDataMgr.h"

#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "base/CodePage.h"
#include "base/Log.h"
#include "platform/Files.h"
#include "settings/Account.h"
#include "settings/IniFile.h"
#include "settings/OptionMgr.h"
#include "world/ServerList.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Player.h"

namespace
{
constexpr std::string_view kFile = "Data\\tb_NewMunpaData.tbl";
constexpr std::string_view kServerKey = "GUILDSERVER";  // whose guilds they are
constexpr size_t kMostMarks = 500;
constexpr int32_t kNameSize = 20;

// The kinds of a mark's columns: whole numbers of several sizes, a text of kNameSize bytes, and an emblem.
constexpr std::array<int32_t, 7> kColumns{5, 6, 5, 2, 2, 7, 11};
// Nine numbers of four bytes, 36 in all: the count of columns, the seven kinds and the count of
// marks.
constexpr size_t kHeaderSize = sizeof(int32_t) * (1 + kColumns.size() + 1);
// 12 + 2 + 4 + 20 + 768 = 806 bytes, where the lone 4 is the length before the name. It has to
// agree with ReadMarks and SaveToFile.
constexpr size_t kMarkSize = 3 * 4 + 2 + 4 + kNameSize + sizeof(MunpaMark::byMark);

// A count of columns, their kinds, and a count of marks.
bool ReadHeader(ByteReader& in)
{
    if (in.I32() != std::ssize(kColumns))
        return false;
    const bool sameColumns = in.Read<std::array<int32_t, kColumns.size()>>() == kColumns;
    const int32_t count = in.I32();
    // The sign is tested before the cast, which would turn a negative count into a huge one. Two
    // marks need exactly 1612 bytes after the header.
    return sameColumns && count >= 0 && in.Remaining() == static_cast<size_t>(count) * kMarkSize;
}

void ShowToMembers(int32_t guildId)
{
    if (!g_pLifeEntityMgr)
        return;
    for (const auto& [sid, character] : g_pLifeEntityMgr->All())
        if (CPlayer* player = character->AsPlayer(); player && player->m_iMunpaId == guildId)
            player->SetMunpa(guildId, true);
}

void Discard(std::string_view reason)
{
    WriteLog("{}: {}", reason, kFile);
    platform::RemoveFile(kFile);
}
}  // namespace

CMunpaDataMgr::CMunpaDataMgr()
{
    g_pMunpaDataMgr = this;
    Load();
}

CMunpaDataMgr::~CMunpaDataMgr()
{
    g_pMunpaDataMgr = nullptr;
}

void CMunpaDataMgr::Load()
{
    // Cleared first, so that each early return leaves the cache empty.
    m_marks.clear();
    // On another server the same numbers belong to other guilds.
    if (CIniFile(kSharedSettingsFile).FindString(kGameSection, kServerKey).value_or("") != g_strServerName)
        return;

    const std::optional<Bytes> file = platform::ReadFile(kFile);
    if (!file || file->size() < kHeaderSize)
        return Discard("munpadata file header size");

    ByteReader in(*file);
    if (!ReadHeader(in))
        return Discard("munpadata file size");
    // Read into a local map, so that nothing of a damaged file reaches m_marks.
    Marks marks = ReadMarks(in);
    if (in.Failed())
        return Discard("munpadata file size");
    m_marks = std::move(marks);
}

// Of two marks of one guild, the first counts.
CMunpaDataMgr::Marks CMunpaDataMgr::ReadMarks(ByteReader& in)
{
    Marks marks;
    while (!in.AtEnd())
    {
        MunpaMark mark;
        mark.dwID = in.I32();
        mark.dwStamp = in.U32();
        mark.dwParam = in.I32();
        mark.byFaction = in.U8();
        mark.byGrade = in.U8();
        // The length in the file must be the fixed 20; any other fails the reader, and Load then
        // discards everything.
        if (in.I32() != kNameSize)
            in.Fail();
        mark.strName = in.FixedText(kNameSize);
        mark.byMark = in.Read<decltype(mark.byMark)>();
        marks.emplace(mark.dwID, std::move(mark));
    }
    return marks;
}

void CMunpaDataMgr::SaveToFile() const
{
    // 500 marks are still saved, 501 delete the file. The marks in memory stay.
    if (m_marks.size() > kMostMarks)
    {
        WriteLog(" {} SaveToFile 문파 삭제", kFile);
        platform::RemoveFile(kFile);
        return;
    }

    ByteWriter out;
    out.I32(static_cast<int32_t>(kColumns.size())).Array(kColumns).I32(static_cast<int32_t>(m_marks.size()));
    for (const auto& [id, mark] : m_marks)
    {
        // Too long a name is only logged here; below it is cut to 20 bytes, so the record keeps
        // its size.
        if (mark.strName.size() > kNameSize)
            WriteLog("문파이름이 20자가 넘어요");
        out.I32(id).U32(mark.dwStamp).I32(mark.dwParam).U8(mark.byFaction).U8(mark.byGrade).I32(kNameSize);
        out.FixedText(cp949::Cut(mark.strName, kNameSize), kNameSize).Array(mark.byMark);
    }
    // Only after a successful save, or an old file could be taken for one of the present server.
    if (platform::SaveFile(kFile, out.Data()))
        CIniFile(kSharedSettingsFile).SetString(kGameSection, kServerKey, g_strServerName);
}

bool CMunpaDataMgr::IsMarkStale(int32_t guildId, uint32_t stamp) const
{
    const MunpaMark* mark = FindMunpaMark(guildId);
    // Any other stamp counts as stale, a lower one too. kNoGuild never does.
    return guildId != kNoGuild && (!mark || mark->dwStamp != stamp);
}

void CMunpaDataMgr::UpdateMunpaMark(const MunpaMark& mark)
{
    MunpaMark& known = m_marks[mark.dwID];
    // The assignment overwrites the whole record, counter included, so the count is carried across
    // it: 4 becomes 5 whatever the new mark holds, and a new guild starts at 1.
    const uint32_t changes = known.changes + 1;
    known = mark;
    known.changes = changes;
    ShowToMembers(mark.dwID);
}

bool CMunpaDataMgr::Rename(int32_t guildId, const std::string& name)
{
    const auto found = m_marks.find(guildId);
    if (found == m_marks.end())
        return false;
    // The stamp stays as it was, so a new name alone does not make the mark stale.
    found->second.strName = name;
    ++found->second.changes;
    ShowToMembers(guildId);
    return true;
}
