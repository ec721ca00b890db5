/*
 * Runs a survey with two sides in one window: the question with its choices, and the results with
 * their shares. Texts come from records the server sent or else from the text table, and go
 * through FillTexts into the lines of m_choices, of which m_choiceCount are in use. SetMode then
 * shows the controls of one side and hides those of the other, so the texts have to be filled in
 * before it. While m_awaitsVote is set, closing the window turns on the alarm button; a vote, the
 * results or the end of the survey clear it.
 */
#include "windows/quest/UISurvey.h"

#include "base/CodePage.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/SurveyCommands.h"
#include "settings/Account.h"
#include "ui/ChildBinder.h"
#include "windows/items/ItemCell.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextVote = 689;
constexpr int32_t kTextQuestionTitle = 690;
constexpr int32_t kTextResultTitle = 692;
constexpr int32_t kTextReward = 693;
constexpr int32_t kTextOpinion = 698;
constexpr int32_t kMessageChooseFirst = 53030;
constexpr int32_t kMessageNoRoomForReward = 53031;

constexpr int kOpinionLength = 100;
}  // namespace

CUISurvey::CUISurvey() : CJ8UIBase(Escape::Closes) {}

CUISurvey::~CUISurvey() = default;

void CUISurvey::Release()
{
    // The reward icon is owned through m_reward and goes before the window itself.
    m_reward.reset();
    CJ8UIBase::Release();
}

bool CUISurvey::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUISurvey");
    m_title = bind.Text("strtitle");
    m_question = bind.Text("strsubtitle");
    // A copy of its own lets the title of the results change without touching the text of the
    // question.
    m_resultTitle = &CreateCopyAs<CJ8UIString>(*m_question);
    m_opinion = bind.Edit("editOpinion").On(UIMessage::EditEscape, [this] { m_opinion->KillFocus(); });
    m_opinion->SetMaxLength(kOpinionLength);
    m_rewardCell = bind.Control("Icon_area");
    m_questionParts = {m_question,
                       m_opinion,
                       m_rewardCell,
                       bind.Text("strOpinion").Caption(GetUIString(kTextOpinion)),
                       bind.Text("strrewardQ").Caption(GetUIString(kTextReward)),
                       bind.Button("btnvote").Caption(GetUIString(kTextVote)).OnClick([this] { Vote(); }),
                       bind.Control("topback")};
    m_resultParts = {m_resultTitle, bind.Control("imgpage")};
    bind.Button("btnexit").OnClick([this] { SetVisible(false); });

    // The controls are numbered from 1 and the callback counts from 0. One is added because a
    // selection of 0 stands for no choice.
    const auto buttons =
        bind.Buttons<kChoiceCount>("btnselect%d", 1).OnClick([this](int choice) { Select(choice + 1); });
    const auto texts = bind.Texts<kChoiceCount>("strselect%d", 1);
    const auto resultTexts = bind.Texts<kChoiceCount>("str2_%d", 1);
    const auto percents = bind.Texts<kChoiceCount>("strvalue%d", 1);
    const auto bars = bind.GetAll<J8UIProgress, kChoiceCount>("prg%d", 1);
    for (size_t i = 0; i < kChoiceCount; ++i)
        m_choices[i] = {buttons[i], texts[i], resultTexts[i], percents[i], bars[i]};
    return true;
}

void CUISurvey::SetVisible(bool visible)
{
    // Asked before the base class changes the state, so that only a window that was really open
    // raises the alarm. It reminds the player of a vote not yet given.
    if (IsVisible() && !visible && m_awaitsVote)
        SetAlarm(true);
    CJ8UIBase::SetVisible(visible);
}

void CUISurvey::SetAlarm(bool on)
{
    g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::Survey, on);
}

// ---- The texts

void CUISurvey::AddRecord(const SurveyRecord& record)
{
    // Kept in order of arrival, which FindRecord relies on to find the newest.
    m_records.push_back(record);
    if (!record.forResults)
        return;

    SetAlarm(true);
    m_awaitsVote = true;
    if (!record.IsQuestion())
        return AddChoice(record.text, Mode::Question);
    m_surveyId = record.id;
    // The choices that follow take the next free line each, so a question has to arrive before its
    // choices.
    m_choiceCount = 0;
    SetQuestion(record.text, record.rewardItemId);
}

// The newest of a text. One for the other side will do where there is none for this.
const SurveyRecord* CUISurvey::FindRecord(uint32_t id, Mode mode) const
{
    // The first record with the id is taken whatever its side, and after that only one for the
    // wanted side replaces it. Of one for the question, one for the results and another for the
    // question, Mode::Results ends on the second. The result points into m_records, so it is not
    // to be kept across AddRecord.
    const SurveyRecord* found = nullptr;
    for (const SurveyRecord& record : m_records)
        if (record.id == id && (!found || record.forResults == (mode == Mode::Results)))
            found = &record;
    return found;
}

void CUISurvey::FillTexts(uint32_t surveyId, Mode mode)
{
    m_surveyId = surveyId;
    m_choiceCount = 0;
    // Generic because the two sources return different row types. The source is chosen once, by
    // the question, so its choices are never mixed from both.
    const auto fill = [&](const auto& find) {
        if (const auto* question = find(surveyId))
        {
            // The results of another one may still be open.
            if (mode == Mode::Question)
                SetQuestion(question->text, question->rewardItemId);
            else
                m_resultTitle->SetString(question->text);
        }
        // The choices have the ids right after the survey's: survey 500 has 501, 502 and so on. A
        // missing one is passed over and leaves no empty line.
        for (uint32_t i = 1; i <= kChoiceCount; ++i)
            if (const auto* choice = find(surveyId + i))
                AddChoice(choice->text, mode);
    };
    if (FindRecord(surveyId, mode))
        fill([&](uint32_t id) { return FindRecord(id, mode); });
    else
        fill([](uint32_t id) { return g_pTableMgr->surveyTexts.Find(static_cast<int32_t>(id)); });
}

void CUISurvey::SetQuestion(const std::string& text, int32_t rewardItemId)
{
    m_question->SetString(text);
    // Dropped before the lookup, so that a survey without a known reward item does not keep the
    // icon of the one before.
    m_reward.reset();
    if (!ItemTable::Find(rewardItemId))
        return;
    m_reward = ShowItemIn(*m_rewardCell, {.itemId = rewardItemId, .count = 1});
    // The question can be filled in while the results are on show, and then the icon has to stay
    // hidden like its cell.
    m_reward->SetVisible(m_rewardCell->IsVisible());
}

// More than there are lines for are left out.
void CUISurvey::AddChoice(const std::string& text, Mode mode)
{
    if (m_choiceCount == kChoiceCount)
        return;
    const Choice& choice = m_choices.at(m_choiceCount++);
    (mode == Mode::Question ? choice.text : choice.resultText)->SetString(text);
}

// ---- Its two sides

void CUISurvey::ShowQuestion(uint32_t surveyId)
{
    // An open question side is switched over at once. In any other state the window is left alone
    // and only the alarm tells of the new survey.
    FillTexts(surveyId, Mode::Question);
    m_awaitsVote = true;
    // The answers of the survey before it are not answers to this one.
    if (IsVisible() && m_question->IsVisible())
        SetMode(Mode::Question);
    else
        SetAlarm(true);
}

void CUISurvey::ShowResults(const Results& results)
{
    EndVote();
    FillTexts(results.surveyId, Mode::Results);
    // Stored before SetMode, which works out the shares from m_results.
    m_results = results;
    SetMode(Mode::Results);
    SetAlarm(false);
}

void CUISurvey::End(uint32_t surveyId)
{
    // Has to come before the window is hidden, as SetVisible would otherwise raise the alarm for a
    // vote that is no longer possible.
    EndVote();
    m_surveyId = surveyId;
    SetVisible(false);
    SetAlarm(false);
}

// Who has not voted by now cannot do so any more.
void CUISurvey::EndVote()
{
    m_awaitsVote = false;
    m_vote.End();
}

void CUISurvey::SetMode(Mode mode)
{
    const bool asks = mode == Mode::Question;
    // A selection made on the earlier side or survey does not carry over.
    Select(0);
    m_title->SetString(GetUIString(asks ? kTextQuestionTitle : kTextResultTitle));
    for (CJ8UIBase* part : m_questionParts)
        part->SetVisible(asks);
    for (CJ8UIBase* part : m_resultParts)
        part->SetVisible(!asks);
    // The icon is not among m_questionParts because SetQuestion replaces it, and there may be
    // none.
    if (m_reward)
        m_reward->SetVisible(asks);

    for (size_t i = 0; i < kChoiceCount; ++i)
    {
        const Choice& choice = m_choices[i];
        // Lines past m_choiceCount may still hold the texts of a longer survey, so they are hidden
        // on both sides.
        const bool used = i < m_choiceCount;
        for (CJ8UIBase* part : std::initializer_list<CJ8UIBase*>{choice.button, choice.text})
            part->SetVisible(used && asks);
        for (CJ8UIBase* part :
             std::initializer_list<CJ8UIBase*>{choice.resultText, choice.percent, choice.bar})
            part->SetVisible(used && !asks);
    }
    if (!asks)
        ShowShares();
    SetVisible(true);
}

void CUISurvey::ShowShares()
{
    for (size_t i = 0; i < m_choiceCount; ++i)
    {
        // Widened to 64 bits before the multiplication, which could overflow 32. The share is
        // rounded down, so three choices with one vote each show 33% and add up to 99. Without
        // votes each share is 0.
        const uint64_t share =
            m_results.total == 0 ? 0 : uint64_t{m_results.votes[i]} * 100 / m_results.total;
        m_choices[i].bar->SetRange(0, 100);
        m_choices[i].bar->SetValues(static_cast<int64_t>(share));
        m_choices[i].percent->SetString(fmt::format("{}%", share));
    }
}

// ---- The vote

void CUISurvey::Select(int choice)
{
    m_selected = choice;
    // Every button is set again, so at most one is down, and 0 matches none of them.
    for (int number = 1; const Choice& line : m_choices)
        line.button->SetState(number++ == choice ? UIState::Down : UIState::Normal);
}

void CUISurvey::Vote()
{
    // An empty bag slot is required whether or not this survey shows a reward.
    if (m_selected == 0)
        Refuse(kMessageChooseFirst);
    else if (CountEmptyBagSlots() < 1)
        Refuse(kMessageNoRoomForReward);
    else if (m_vote.SendCommand(Request(Command::SurveyState, SurveySub::Vote)
                                    .Text8(cp949::ToUpper(g_strAccount))
                                    .Text8(cp949::ToUpper(g_pMyPlayer->GetName()))
                                    .U32(g_pMyPlayer->GetTID())
                                    .U32(m_surveyId)
                                    .U8(m_selected)
                                    .Text8(m_opinion->GetString())))
    {
        // Reached only if the command was accepted for sending; otherwise the opinion and the
        // reminder stay for another try.
        m_awaitsVote = false;
        m_opinion->SetString("");
    }
}
