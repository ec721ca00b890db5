/*
 * Keeps a list of killers and draws the first three of them into rows bound from the layout.
 * SetEntry, RemoveEntry and ClearEntries change only the list, so the rows stay as they were until
 * Refresh is called. A click leads from a row to the id of its entry, then through a yes/no
 * question to a request to the server. The list may change while the question is open, which is
 * why its answer works with the id and not with a row or a pointer. A pending m_locating turns
 * further locate clicks away until EndLocating.
 */
#include "windows/quest/UIKillerSearch.h"

#include "base/Math.h"
#include "data/ClassCode.h"
#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/CombatCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/Money.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextDelete = 108;
constexpr int32_t kTextLocate = 792;
constexpr int32_t kTextSecretChannel = 920;
constexpr int32_t kTextTitle = 1017;
constexpr int32_t kTableTextChannel = 310;
constexpr int32_t kMessageAskLocate = 53092;
constexpr int32_t kMessageAskDelete = 53093;

constexpr int kEqualLevels = 10;

// The base of the player's class tier, plus half of it for each count: at tier 1 with a count of 3
// it is 500'000 + 500'000 * 3 / 2 = 1'250'000. A tier outside 0 to 2 makes at() throw.
int64_t FeeFor(const KillerEntry& entry)
{
    constexpr std::array<int64_t, 3> kFeeOfTier = {100'000, 500'000, 1'000'000};
    const int64_t base = kFeeOfTier.at(static_cast<size_t>(GetClassTier(g_pMyPlayer->m_iClass)));
    return base + base * entry.dwCount / 2;
}

std::string FormatPlace(const KillerEntry& entry)
{
    // Both must be 0 to count as not located; a killer standing on one axis still gets a place.
    if (entry.fPosX == 0 && entry.fPosZ == 0)
        return {};
    return fmt::format("({},{})", ToInt(entry.fPosX), ToInt(entry.fPosZ));
}

std::string FormatChannel(const KillerEntry& entry, const ZoneTableRow* zone)
{
    if (!zone)
        return {};
    if (zone->channelHidden)
        return GetUIString(kTextSecretChannel);
    // Channels are stored from 0 and shown from 1. Widening before the addition keeps the highest
    // 32-bit channel from wrapping to 0.
    return fmt::format("{}{}", uint64_t{entry.dwChannel} + 1, GetTableString(kTableTextChannel));
}
}  // namespace

CUIKillerSearch::CUIKillerSearch() : CJ8UIBase(Escape::Closes) {}

bool CUIKillerSearch::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIKillerSearch");
    m_stronger = bind.Control("Red").Hide();
    m_equal = bind.Control("Green").Hide();
    m_weaker = bind.Control("Gray").Hide();
    bind.Text("text_title").Caption(GetUIString(kTextTitle));
    bind.Button("button_close").OnClick([this] { SetVisible(false); });
    for (size_t i = 0; i < kRowCount; ++i)
    {
        const auto id = [i](std::string_view name) { return fmt::format("{}{}", name, i); };
        m_rows[i] = {.mark = bind.Control(id("mark")),
                     .name = bind.Text(id("name")),
                     .zone = bind.Text(id("zone")),
                     .place = bind.Text(id("coord")),
                     .time = bind.Text(id("time")),
                     .server = bind.Text(id("server")),
                     .locate = bind.Button(id("button")).Caption(GetUIString(kTextLocate)).OnClick([this, i] {
                         // The handler holds the row's index, so a click means whichever entry has
                         // moved into that row by then, or none.
                         if (i < m_entries.size())
                             Locate(m_entries[i].dwID);
                     }),
                     .remove = bind.Button(id("delete")).Caption(GetUIString(kTextDelete)).OnClick([this, i] {
                         AskRemove(i);
                     })};
        for (CJ8UIString* text : {m_rows[i].name, m_rows[i].server, m_rows[i].zone})
            text->SetTextAsTooltip(true);
    }
    Refresh();
    return true;
}

// ---- The entries

const KillerEntry* CUIKillerSearch::FindEntry(uint32_t id) const
{
    // The pointer leads into the vector: use it at once, since SetEntry and RemoveEntry may move
    // what it points to.
    const auto entry = std::ranges::find(m_entries, id, &KillerEntry::dwID);
    return entry == m_entries.end() ? nullptr : &*entry;
}

void CUIKillerSearch::SetEntry(const KillerEntry& entry)
{
    // A known killer is overwritten where it stands, so an update does not move its row; only a
    // new id goes to the front and pushes the others down.
    const auto known = std::ranges::find(m_entries, entry.dwID, &KillerEntry::dwID);
    if (known != m_entries.end())
        *known = entry;
    else
        m_entries.insert(m_entries.begin(), entry);
}

void CUIKillerSearch::RemoveEntry(uint32_t id)
{
    std::erase_if(m_entries, [id](const KillerEntry& entry) { return entry.dwID == id; });
}

// ---- The rows

void CUIKillerSearch::Refresh()
{
    for (size_t i = 0; i < kRowCount; ++i)
        FillRow(m_rows[i], i < m_entries.size() ? &m_entries[i] : nullptr);
}

void CUIKillerSearch::FillRow(const Row& row, const KillerEntry* entry)
{
    // ShowMark adds a copy under the mark at each filling, so the one from the last filling has to
    // go first.
    row.mark->DeleteChildren();
    row.locate->SetUsable(entry);
    row.remove->SetUsable(entry);
    if (!entry)
    {
        for (CJ8UIString* text : {row.name, row.zone, row.place, row.time, row.server})
            text->SetString("");
        return;
    }

    const ZoneTableRow* zone = entry->byZone != 0 ? ZoneTable::Find(entry->byZone) : nullptr;
    row.name->SetString(entry->strName);
    row.time->SetString(
        fmt::format("{:02}-{:02} {:02}:{:02}", entry->byMonth, entry->byDay, entry->byHour, entry->byMinute));
    row.place->SetString(FormatPlace(*entry));
    row.server->SetString(FormatChannel(*entry, zone));
    row.zone->SetString(zone ? zone->name : "");
    // Level 0 stands for a killer not yet located, who would otherwise be marked as weaker or
    // equal.
    if (entry->dwLevel != 0)
        ShowMark(row, *entry);
}

void CUIKillerSearch::ShowMark(const Row& row, const KillerEntry& entry)
{
    // Signed 64-bit, as the unsigned level would wrap below the player's. For a player of level
    // 50, levels 40 to 60 are equal, 61 is stronger and 39 weaker.
    const int64_t lead = int64_t{entry.dwLevel} - g_pMyPlayer->GetLevel();
    const CJ8UIBase* pattern = lead > kEqualLevels ? m_stronger : lead < -kEqualLevels ? m_weaker : m_equal;
    row.mark->CreateCopy(*pattern).SetRegion(row.mark->GetRegion());
}

void CUIKillerSearch::Locate(uint32_t id)
{
    const KillerEntry* entry = FindEntry(id);
    if (!entry || m_locating)
        return;

    const int64_t fee = FeeFor(*entry);
    if (g_pMyPlayer->m_llMoney < fee)
        Refuse(kMessageNoMoney);
    else
        AskYesNo(*this, kMessageAskLocate, FormatMoney(fee, MoneyWords::NoCurrency), [=, this] {
            // The captured fee is the one the player agreed to. If the count rose from 1 to 2
            // meanwhile, tier 0 costs 200'000 instead of 150'000, and Locate starts over with a
            // new check of the money and a new question.
            const KillerEntry* agreed = FindEntry(id);
            if (agreed && FeeFor(*agreed) != fee)
                Locate(id);  // an answer that came late has raised it
            else
                m_locating.SendCommand(Request(Command::KillerSearch, KillerSearchSub::Locate).U32(id));
        });
}

void CUIKillerSearch::AskRemove(size_t row) const
{
    // The id is taken now, because the rows may shift before the answer. The entry itself stays
    // listed until RemoveEntry is called.
    if (row < m_entries.size())
        AskYesNo(*this, kMessageAskDelete, {}, [id = m_entries[row].dwID] {
            SendCommand(Request(Command::KillerSearch, KillerSearchSub::Remove).U32(id));
        });
}
