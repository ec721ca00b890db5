/*
 * Lists the quests of one tab at the left and shows the chosen one with its texts, requests and
 * rewards at the right. SetTab rebuilds the rows from the quest records; Select colours a row,
 * fills the details and marks the quest's NPC on the maps. A row keeps the quest's id and not its
 * record, which is looked up again when it is needed. OnQuestsChanged goes the same way and then
 * restores the selection and both scroll positions.
 */
#include "windows/quest/UIQuestWindow.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/NpcServiceCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "ui/Tabs.h"
#include "windows/maps/ZoneMapWnd.h"
#include "windows/quest/UIQuestHelper.h"
#include "windows/quest/UIRequest.h"
#include "windows/quest/UIReward.h"
#include "windows/shell/UIHandler.h"
#include "world/quests/MsInfoMgr.h"

namespace
{
constexpr int32_t kMessageGiveUp = 53064;

constexpr int32_t kTextTitle = 73;
// These are also the names of the groups: SetTab lists the quests whose group equals the tab's
// text.
constexpr std::array<int32_t, 3> kTabTexts{73, 75, 76};
constexpr std::array<int32_t, 3> kHeadingTexts{506, 507, 757};
constexpr int32_t kTextGiveUp = 999;

constexpr int kScrollStep = 20;
constexpr int kRowGap = 5;
constexpr int kLabelGap = 2;
constexpr int kHeadingGap = 4;
constexpr int kSectionGap = 15;
constexpr int kLineGap = 6;

constexpr Color kSelectedColor = 0xFFFFFF00;

// The running quests stand above the offered ones, and these above the finished.
struct Look
{
    // Besides the order, rank 0 decides that a row gets a check box.
    int rank;
    Color color;
};

Look LookOf(QuestKind kind)
{
    switch (kind)
    {
    case QuestKind::Failed: return {0, 0xFFFF0000};
    case QuestKind::Offered: return {1, 0xFFFFFFFF};
    case QuestKind::Finished: return {2, 0xFF818181};
    // QuestKind::None would end up here as well, but QuestsOfGroup leaves it out beforehand.
    default: return {0, 0xFF00FF00};
    }
}

// The running ones as they were loaded, and the others by their ids.
std::vector<const MsInfo*> QuestsOfGroup(std::string_view group)
{
    std::vector<const MsInfo*> quests;
    // Goes from the last record to the first. The index is lowered inside the condition, so the
    // unsigned value stops at 0 and an empty book gives no quests.
    for (size_t i = g_pMsInfoMgr->Count(); i-- > 0;)
    {
        const MsInfo* quest = g_pMsInfoMgr->GetAt(i);
        if (quest->group == group && quest->kind != QuestKind::None)
            quests.push_back(quest);
    }
    std::ranges::stable_sort(quests, {}, [](const MsInfo* quest) {
        const int rank = LookOf(quest->kind).rank;
        // Rank 0 shares one key, and the stable sort keeps those quests in the order collected
        // above. Offered quest 12 has the key (1, 12) and comes before offered quest 30 and before
        // any finished one.
        return std::pair(rank, rank == 0 ? 0 : static_cast<uint32_t>(quest->id));
    });
    return quests;
}

bool CanGiveUp(const MsInfo* quest)
{
    // Null stands for no selection or for a record that is gone, and both mean no.
    return quest && quest->kind != QuestKind::Finished;
}

void MarkOnMaps(const MsInfo* quest)
{
    const QuestListRow* row = quest ? g_pTableMgr->questNpcs.Find(quest->id) : nullptr;
    // Stays so for no quest, for one without a row and for a finished one; the maps are told in
    // each case.
    int32_t npcId = ZoneMapWnd::kNoNpc;
    if (row && quest->kind == QuestKind::Offered)
        npcId = row->offeredNpcId;
    else if (row && quest->IsRunning())
        npcId = row->runningNpcId;
    for (ZoneMapWnd* map : g_pUIHandler->ZoneMaps())
        map->BlinkMark(npcId);
}
}  // namespace

CUIQuestWindow::CUIQuestWindow() : CJ8UIBase(Escape::Closes) {}

bool CUIQuestWindow::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    SetID("UIQuestWindow");
    const ChildBinder bind = ChildBinder(*this, "CUIQuestWindow").Optional();
    bind.Text("title").Caption(GetUIString(kTextTitle));
    bind.Button("close").OnClick([this] { Close(); });
    bind.Button("btn_Cancel").Caption(GetUIString(kTextGiveUp)).OnClick([this] { GiveUp(); });
    m_tabs = bind.Buttons<3>("btn_%d").OnClick([this](int tab) { SetTab(tab); });
    for (size_t tab = 0; tab < m_tabs.size(); ++tab)
        m_tabs[tab]->SetText(GetUIString(kTabTexts[tab]));

    // The label and the button of the layout are only patterns, which AddRow copies for each
    // quest.
    m_rowPattern = bind.Text("Group").Hide();
    m_checkPattern = bind.Button("Btn_Check").Hide();
    m_finishedMark = bind.Control("ClearMark").Hide();
    m_headings = {bind.Text("QuestString").Hide(), bind.Text("ScenarioString").Hide(),
                  bind.Text("RequestString").Hide()};
    for (size_t i = 0; i < m_headings.size(); ++i)
        m_headings[i]->SetString(GetUIString(kHeadingTexts[i]));
    m_title = bind.Text("Quest").Hide();
    m_scenario = bind.Text("Scenario").Hide();

    CJ8UIBase& details = *bind.Control("Area_Right");
    m_requests = &CreateChild<CUIRequest>();
    m_requests->LoadFromFile(CUIRequest::kLayoutFile);
    m_rewards = &CreateChild<CUIReward>();
    m_rewards->LoadFromFile(CUIReward::kLayoutFile);
    m_rewards->CreateHeadings(*m_headings[1]);
    for (CJ8UIBase* part : {static_cast<CJ8UIBase*>(m_requests), static_cast<CJ8UIBase*>(m_rewards)})
        part->SetSize(details.GetWidth(), part->GetHeight());

    m_list.Attach(*this, *bind.Control("Area_List"), *bind.ScrollBar("leftScroll"), kScrollStep);
    m_details.Attach(*this, details, *bind.ScrollBar("rightScroll"), kScrollStep);
    // Has to come last, since it uses the patterns, both scrolling areas and the two parts of the
    // details.
    SetTab(0);
    return true;
}

// ---- The list

void CUIQuestWindow::SetTab(int tab)
{
    m_tab = tab;
    SelectTab(m_tabs, tab);
    // The selection goes while the old rows still exist, because Select gives the old label its
    // colour back. After the clearing, m_selected would point past the rows.
    Select(kNone);
    m_rows.clear();
    m_list.Clear();

    const int rowHeight = m_rowPattern->GetHeight() + kRowGap;
    int y = m_list.Content().GetPos().y;
    for (const MsInfo* quest : QuestsOfGroup(GetUIString(kTabTexts.at(tab))))
    {
        AddRow(*quest, y);
        y += rowHeight;
    }
    m_list.SetContentHeight(static_cast<int>(m_rows.size()) * rowHeight);
}

void CUIQuestWindow::AddRow(const MsInfo& quest, int y)
{
    CJ8UIBase& content = m_list.Content();
    const int left = content.GetPos().x;
    auto& label = content.CreateCopyAs<CJ8UIString>(*m_rowPattern);
    label.SetPos(left + m_checkPattern->GetWidth() + kLabelGap, y);
    label.SetString(quest.title);
    label.SetColor(LookOf(quest.kind).color);
    label.SetClickable(true);
    // The index stays right for as long as the label lives, since rows are only appended until
    // SetTab clears them all.
    const int row = static_cast<int>(m_rows.size());
    Listen(label, UIMessage::TextLeftPress, [this, row] { Select(row); });
    // The label's own colour is kept so that Select can restore it.
    m_rows.push_back({quest.id, &label, label.GetColor()});

    if (LookOf(quest.kind).rank != 0)
        return;
    auto& check = content.CreateCopyAs<CJ8UIButton>(*m_checkPattern);
    check.SetPos(left, y - 1);
    // The other way round than usual: one that is up is ticked.
    check.SetCheckStates(UIState::Down, UIState::Normal);
    check.SetChecked(g_pUIHandler->GetUIQuestHelper()->IsTracked(quest.id));
    // The id is copied because the handler outlives this call and the reference to the quest with
    // it.
    Listen(check, UIMessage::Click, [this, id = quest.id, &check] { Follow(id, check); });
}

void CUIQuestWindow::Follow(int32_t questId, const CJ8UIButton& check)
{
    CUIQuestHelper& helper = *g_pUIHandler->GetUIQuestHelper();
    if (!check.IsChecked())
        return helper.RemoveQuest(questId, true);
    helper.AddQuest(questId, true);
    helper.SetVisible(true);
}

void CUIQuestWindow::Select(int row)
{
    // Restored before the new colour is set, so choosing the same row again leaves it highlighted.
    if (m_selected != kNone)
        m_rows[m_selected].label->SetColor(m_rows[m_selected].color);
    m_selected = row;
    if (row != kNone)
        m_rows[row].label->SetColor(kSelectedColor);
    ShowQuest(SelectedQuest());
    MarkOnMaps(nullptr);
    if (row != kNone)
        MarkOnMaps(SelectedQuest());
}

const MsInfo* CUIQuestWindow::SelectedQuest() const
{
    // Also null when a row is selected but its record is gone, so callers have to check.
    return m_selected != kNone ? g_pMsInfoMgr->Find(m_rows[m_selected].questId) : nullptr;
}

// ---- The chosen quest

void CUIQuestWindow::ShowQuest(const MsInfo* quest)
{
    m_finishedMark->SetVisible(quest && quest->kind == QuestKind::Finished);
    m_details.Clear();
    if (!quest)
        return;

    const int top = m_details.Content().GetPos().y;
    int y = top;
    // The same controls serve each quest in turn and are moved under the content here. A heading
    // 20 high placed at 100 puts the next control at 124.
    const auto place = [&](CJ8UIBase& control, int gap) {
        control.SetParent(&m_details.Content());
        control.SetPos(m_details.Content().GetPos().x, y);
        control.SetVisible(true);
        y += control.GetHeight() + gap;
    };
    const auto write = [&](CJ8UIString& control, const std::string& text) {
        control.SetString(text);
        // The height follows from the new text and has to be set before place adds it to y: three
        // lines of 14 make 3 * (14 + 6) = 60.
        control.SetSize(control.GetWidth(), control.GetLineCount() * (control.GetLineHeight() + kLineGap));
        place(control, kSectionGap);
    };
    place(*m_headings[0], kHeadingGap);
    write(*m_title, quest->title);
    place(*m_headings[1], kHeadingGap);
    write(*m_scenario, quest->scenario);
    place(*m_headings[2], kHeadingGap);

    // Their rows are laid out from where they stand.
    const auto placePart = [&](auto& part) {
        part.questId = quest->id;
        place(part, 0);
        part.Refresh();
        // Refresh may change the part's height, so y is taken from its bottom afterwards and not
        // from what place added.
        y = part.GetRegion().bottom + kSectionGap;
    };
    placePart(*m_requests);
    placePart(*m_rewards);
    // The gap after the last part does not count: with a top of 100 and y at 515 the content is
    // 400 high.
    m_details.SetContentHeight(y - kSectionGap - top);
}

// A quest of any tab may end one that is listed here. The book may be read while the player fights.
void CUIQuestWindow::OnQuestsChanged()
{
    // Saved with both positions before SetTab, which drops the selection and rebuilds the list.
    const int32_t selected = m_selected != kNone ? m_rows[m_selected].questId : 0;
    const int listPosition = m_list.GetPosition();
    const int detailsPosition = m_details.GetPosition();
    SetTab(m_tab);
    m_list.ScrollTo(listPosition);
    const auto row = std::ranges::find(m_rows, selected, &Row::questId);
    // The quest has left this tab or nothing was selected; SetTab has already emptied the details.
    if (row == m_rows.end())
        return;
    // Select fills the details anew, so their position can be restored only after it.
    Select(static_cast<int>(row - m_rows.begin()));
    m_details.ScrollTo(detailsPosition);
}

void CUIQuestWindow::GiveUp()
{
    const MsInfo* quest = SelectedQuest();
    if (!CanGiveUp(quest))
        return;
    // It may be finished before the answer.
    AskYesNo(*this, kMessageGiveUp, quest->title, [id = quest->id] {
        // Only the id was kept while the question was open, so the record is looked up and tested
        // again before the command is sent.
        if (CanGiveUp(g_pMsInfoMgr->Find(id)))
            SendCommand(Request(Command::NpcService, NpcServiceSub::Quest).I32(id));
    });
}

// ---- The window

void CUIQuestWindow::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    m_finishedMark->SetVisible(false);
}

MouseResult CUIQuestWindow::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // The details are offered the wheel only when the list has not taken it.
    if (TakesMouse() && !m_list.TakeWheel(point))
        m_details.TakeWheel(point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIQuestWindow::Tick()
{
    if (!IsVisible())
        return;
    // A time limit runs on without any change to the quest, so its requests are refreshed at each
    // tick.
    if (const MsInfo* quest = SelectedQuest(); quest && quest->HasTimeLimit())
        m_requests->Refresh();
    CJ8UIBase::Tick();
}
