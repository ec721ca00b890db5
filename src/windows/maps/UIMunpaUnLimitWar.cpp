/*
 * Lists what guilds fight for, who holds it and a time. SetRows remembers the npc id of each row
 * it fills, and SetGuildName later finds the row by that id to change its holder.
 */
#include "windows/maps/UIMunpaUnLimitWar.h"

#include "base/CodePage.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"

namespace
{
constexpr int32_t kTextTime = 296;
constexpr size_t kLongestGuild = 8;  // bytes
}  // namespace

bool CUIMunpaUnLimitWar::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMunpaUnLimitWar");
    m_guilds = bind.Texts<kRowCount>("sz_munpa_%d");
    m_npcs = bind.Texts<kRowCount>("sz_%d");
    bind.Text("sz_time_0").Caption(GetUIString(kTextTime));
    m_time = bind.Text("sz_time_1");
    return true;
}

void CUIMunpaUnLimitWar::SetRows(std::span<const UnlimitedWarRow> rows)
{
    // Rows beyond kRowCount are ignored, and with fewer the remaining ones keep what they had.
    for (size_t i = 0; i < std::min(rows.size(), kRowCount); ++i)
    {
        m_npcIds[i] = rows[i].npcId;
        const NpcTableRow* npc = NpcTable::Find(rows[i].npcId);
        m_npcs[i]->SetString(npc ? npc->name : "");
        ShowGuild(i, rows[i].guild);
    }
}

void CUIMunpaUnLimitWar::SetGuildName(int32_t npcId, const std::string& guild)
{
    const auto row = std::ranges::find(m_npcIds, npcId);
    // Rows not yet filled have the id 0, so a search for 0 would hit one of them.
    if (npcId != 0 && row != m_npcIds.end())
        ShowGuild(static_cast<size_t>(row - m_npcIds.begin()), guild);
}

void CUIMunpaUnLimitWar::SetTime(int32_t time)
{
    m_time->SetNumber(time);
}

// The tooltip has the whole name.
void CUIMunpaUnLimitWar::ShowGuild(size_t row, const std::string& guild)
{
    const std::string cut(cp949::Cut(guild, kLongestGuild));
    // A name of eight letters or fewer stays whole, while "DragonLords" becomes "DragonLo..".
    m_guilds.at(row)->SetString(guild.empty() ? "X" : cut == guild ? guild : cut + "..");
    m_guilds.at(row)->SetTooltipText(guild);
}
