/*
 * Shows the scores of three guilds and a time. Each report first frees the lines of guilds it no
 * longer names, then writes the scores to the line a guild already has, or to a free one, so
 * guilds keep their places from one report to the next.
 */
#include "windows/maps/UITriWarScore.h"

#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/GuildCommands.h"
#include "ui/ChildBinder.h"
#include "world/MunpaDataMgr.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextTime = 296;
}  // namespace

bool CUITriWarScore::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUITriWarScore");
    for (size_t i = 0; i < kGuildCount; ++i)
        m_lines[i] = {.name = bind.Text(fmt::format("Name_{}", i)),
                      .score = bind.Text(fmt::format("Score_{}", i))};
    m_time = bind.Text("time");
    bind.Text("timename").Caption(GetUIString(kTextTime));
    return true;
}

void CUITriWarScore::SetScores(const Scores& scores)
{
    for (Line& line : m_lines)
    {
        if (std::ranges::count(scores, line.guildId, &Score::guildId) > 0)
            continue;
        line.guildId = 0;
        line.name->SetString("");
        line.score->SetString("");
    }

    for (const Score& score : scores)
    {
        auto line = std::ranges::find(m_lines, score.guildId, &Line::guildId);
        if (line == m_lines.end())
            line = std::ranges::find(m_lines, 0, &Line::guildId);
        if (line == m_lines.end())
            continue;
        const MunpaMark* guild = g_pMunpaDataMgr->FindMunpaMark(score.guildId);
        // A line that changes hands forgets that a request went out, so the new guild's mark is
        // asked for too. The request counts as made only if SendCommand returns true; otherwise
        // the next report tries again.
        if (std::exchange(line->guildId, score.guildId) != score.guildId)
            line->asked = false;
        // The answer is there by a later report.
        if (!guild && !line->asked)
            line->asked = SendCommand(Request(Command::Guild, GuildSub::Mark).I32(score.guildId));
        line->name->SetString(guild ? guild->strName : "");
        line->score->SetNumber(score.score);
    }
}

void CUITriWarScore::SetTime(uint32_t seconds)
{
    // For example, 125 seconds give "02 : 05".
    m_time->SetString(fmt::format("{:02} : {:02}", seconds / 60, seconds % 60));
}
