/*
 * Keeps a list of followed quests, each a title with a CUIRequest below it, and saves their ids to
 * a file. AddQuest and RemoveQuest change the list and arrange it anew, while RefreshAll brings it
 * up to date after quests have changed. Ids that this character cannot follow are held apart in
 * m_ofOthers and written back with the rest, so that saving does not lose them. The quests must be
 * known to g_pMsInfoMgr before LoadFile runs, or their ids all end up there.
 */
#include "windows/quest/UIQuestHelper.h"

#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "base/CodeSet.h"
#include "data/Texts.h"
#include "platform/Files.h"
#include "settings/Account.h"
#include "ui/ChildBinder.h"
#include "windows/quest/UIRequest.h"
#include "world/quests/MsInfoMgr.h"

namespace
{
constexpr std::string_view kFileName = "questHelper.ini";
constexpr uint32_t kMostQuestsInFile = 1000;

constexpr int32_t kTextTitle = 514;
constexpr Color kTitleColor = 0xFFBFB303;
constexpr int kTitleGap = 4;
constexpr int kQuestGap = 6;

// Also one that has just been accepted, and is of no kind yet.
bool CanBeFollowed(const MsInfo* quest)
{
    return quest && !IsOneOf(quest->kind, QuestKind::Finished, QuestKind::Offered);
}
}  // namespace

bool CUIQuestHelper::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind = ChildBinder(*this, "CUIQuestHelper").Optional();
    m_titlePattern = bind.Text("string_0").Caption(GetUIString(kTextTitle));
    m_bar = bind.Control("Bar");
    m_ground = bind.Control("Ground");
    bind.Button("Cancel").OnClick([this] { SetVisible(false); });
    bind.Button("OnOff").OnClick([this] { ShowEntries(IsFolded()); });
    return true;
}

void CUIQuestHelper::SetVisible(bool visible)
{
    // A request to show an empty list hides the window, so callers need not check for entries.
    CJ8UIBase::SetVisible(visible && !m_entries.empty());
}

bool CUIQuestHelper::IsTracked(int32_t questId) const
{
    return std::ranges::find(m_entries, questId, &Entry::questId) != m_entries.end();
}

void CUIQuestHelper::AddQuest(int32_t questId, bool save)
{
    const MsInfo* quest = g_pMsInfoMgr->Find(questId);
    if (CanBeFollowed(quest) && !IsTracked(questId))
    {
        CreateEntry(questId, quest->title);
        // The id may have come from the file as another character's. Left in both lists, it would
        // be saved twice.
        m_ofOthers.erase(questId);
        Arrange();
    }
    // The file is written even if the quest was not added.
    if (save)
        SaveFile();
}

void CUIQuestHelper::CreateEntry(int32_t questId, const std::string& title)
{
    // This is read before the new entry joins the list. IsFolded looks at the first entry's title,
    // which for the first quest would be the new label itself.
    const bool folded = IsFolded();
    auto& requests = CreateChild<CUIRequest>();
    requests.LoadFromFile(CUIRequest::kLayoutFile);
    requests.SetSize(GetWidth(), requests.GetHeight());
    requests.questId = questId;
    requests.Refresh();

    auto& label = CreateCopyAs<CJ8UIString>(*m_titlePattern);
    label.SetSize(m_bar->GetWidth(), label.GetHeight());
    // The copy brings the pattern's alignment with it, so the right and centre bits are cleared
    // before left is set.
    label.SetStyle((label.GetStyle() & ~(text_style::kRight | text_style::kCentre)) | text_style::kLeft);
    label.SetColor(kTitleColor);
    label.SetString(title);
    m_entries.push_back({questId, &label, &requests});
    ShowEntries(!folded);
}

void CUIQuestHelper::RemoveQuest(int32_t questId, bool save)
{
    const auto entry = std::ranges::find(m_entries, questId, &Entry::questId);
    if (entry != m_entries.end())
    {
        // The entry holds plain pointers to two child windows. They are deleted while it can still
        // be read, then it is erased.
        DeleteChild(entry->title);
        DeleteChild(entry->requests);
        m_entries.erase(entry);
    }
    if (m_entries.empty())
        SetVisible(false);
    Arrange();
    if (save)
        SaveFile();
}

// The book has no tick by which the player could be rid of a quest that is over. One may also end because
// another follows it.
void CUIQuestHelper::RefreshAll()
{
    // The loop runs over a copy, because RemoveQuest erases from m_entries.
    for (const Entry& entry : std::vector(m_entries))
    {
        const MsInfo* quest = g_pMsInfoMgr->Find(entry.questId);
        if (!CanBeFollowed(quest))
        {
            // RemoveQuest saves at once, so the id must be in m_ofOthers before that to stay in
            // the file. A quest removed by a direct call to RemoveQuest is not put there and
            // leaves the file.
            m_ofOthers.insert(entry.questId);
            RemoveQuest(entry.questId, true);
            continue;
        }
        entry.title->SetString(quest->title);
        entry.requests->Refresh();
    }
    Arrange();
}

void CUIQuestHelper::Arrange()
{
    const int x = m_bar->GetPos().x;
    // With the bar ending at 100, the first title stands at 104. If it is 20 high, its requests
    // start at 128, and if those are 50 high, the next title stands at 184.
    int y = m_bar->GetRegion().bottom + kTitleGap;
    for (const Entry& entry : m_entries)
    {
        entry.title->SetPos(x, y);
        entry.requests->SetPos(x, entry.title->GetRegion().bottom + kTitleGap);
        y = entry.requests->GetRegion().bottom + kQuestGap;
    }
    m_ground->SetSize(m_ground->GetWidth(), y - m_ground->GetPos().y);
}

bool CUIQuestHelper::IsFolded() const
{
    // ShowEntries shows or hides all titles together, so the first one speaks for the rest. An
    // empty list does not count as folded.
    return !m_entries.empty() && !m_entries.front().title->IsVisible();
}

void CUIQuestHelper::ShowEntries(bool show)
{
    m_ground->SetVisible(show);
    for (const Entry& entry : m_entries)
    {
        entry.title->SetVisible(show);
        entry.requests->SetVisible(show);
    }
}

void CUIQuestHelper::Tick()
{
    for (const Entry& entry : m_entries)
    {
        const MsInfo* quest = g_pMsInfoMgr->Find(entry.questId);
        // Only a time limit makes the text change without a change of the quest. The others wait
        // for RefreshAll.
        if (quest && quest->HasTimeLimit())
            entry.requests->Refresh();
    }
    CJ8UIBase::Tick();
}

// ---- The file: a count, and as many ids. It is the account's, whose other characters may be at quests that
// this one has ended or never begun.

void CUIQuestHelper::SaveFile() const
{
    ByteWriter file;
    // The count must cover both lists, since LoadFile reads that many ids. Two followed quests and
    // one of others give a count of 3.
    file.U32(static_cast<uint32_t>(m_entries.size() + m_ofOthers.size()));
    for (const Entry& entry : m_entries)
        file.I32(entry.questId);
    for (const int32_t questId : m_ofOthers)
        file.I32(questId);
    platform::SaveFile(UserFilePath(kFileName), file.Data());
}

void CUIQuestHelper::LoadFile()
{
    const auto file = platform::ReadFile(UserFilePath(kFileName));
    if (!file)
        return;
    ByteReader in(*file);
    m_ofOthers.clear();
    // A count above 1000 is cut to 1000. A file shorter than its count ends the loop at the first
    // failed read.
    for (uint32_t left = std::min(in.U32(), kMostQuestsInFile); left > 0; --left)
    {
        const int32_t questId = in.I32();
        if (in.Failed())
            break;
        // Saving here would overwrite the file with only the ids read so far.
        AddQuest(questId, false);
        if (!IsTracked(questId))
            m_ofOthers.insert(questId);
    }
    SetVisible(true);
}
