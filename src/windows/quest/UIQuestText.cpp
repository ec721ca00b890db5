/*
 * Lays out an NPC's speech as wrapped lines above the reply buttons, with a scroll bar when they
 * do not fit. SetQuest only takes the text and clears the old replies and reward; the lines are
 * made when LayoutForReplies sets the bottom of the text. SetReward comes after that, since it may
 * raise the bottom once more to make room. Both go through SetTextBottom, which builds the rows,
 * wraps the text, fits the scroll bar and returns to the first line.
 */
#include "windows/quest/UIQuestText.h"

#include "base/CodePage.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "ui/TextWrap.h"
#include "ui/Wheel.h"
#include "windows/items/ItemCell.h"
#include "windows/items/UIItemIcon.h"
#include "windows/quest/NpcTalk.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"

#include <fmt/format.h>

namespace
{
constexpr int kLineGap = 2;
constexpr std::string_view kLineBreaks = "|\n";

constexpr int32_t kTextAgain = 183;
constexpr int32_t kTextReward = 336;
constexpr int32_t kTableTextExperience = 312;

// The height of a line, by the tallest characters.
int LineHeight()
{
    // The conversion is done once, but the font is measured at each call.
    static const std::string sample = cp949::FromUtf8("가");
    Size size;
    return DFont::Shared().GetTextExtent(sample, sample.size(), size) ? size.height + kLineGap : 0;
}
}  // namespace

CUIQuestText::CUIQuestText() : CJ8UIBase(Escape::Closes) {}
CUIQuestText::~CUIQuestText() = default;

bool CUIQuestText::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIQuestText");
    m_title = bind.Text("uitext_0");
    m_area = bind.Text("uitext_1").Caption("");
    // The value is read from m_values at the click, so new replies need no new handlers.
    m_buttons = bind.Buttons<kReplyCount>("button_%d").Hide().OnClick([this](int reply) {
        npc_talk::SendAnswer(m_values[reply]);
    });
    bind.Button("btnsystem_0").Caption(GetUIString(kTextAgain)).OnClick([] {
        SendTalk(g_pMyPlayer->m_interaction.talkPartnerSid);
    });
    bind.Button("btnsystem_1").OnClick([this] { SetVisible(false); });
    bind.Button("btnsystem_2").Caption(GetUIString(kTextClose)).OnClick([this] { SetVisible(false); });

    m_background = bind.Control("ImageBack");
    m_scrollFrame = bind.Controls<3>("scrbg_%d");
    m_scrollBar = bind.ScrollBar("scrollbar").On(UIMessage::Scrolled, [this] {
        ScrollTo(m_scrollBar->GetCurrentPos());
    });

    m_money = {bind.Image("Image_0"), bind.Text("String_0")};
    m_experience = {bind.Image("Image_1"), bind.Text("String_1")};
    m_rewardTitle = {bind.Image("Image_2"), bind.Text("String_2").Caption(GetUIString(kTextReward))};
    for (RewardLine* line : {&m_money, &m_experience, &m_rewardTitle})
        line->SetVisible(false);
    m_areas = bind.Controls<kRewardItems>("Area_%d").Hide();
    return true;
}

// ---- What is said

void CUIQuestText::SetQuest(int32_t npcId, int32_t scriptId)
{
    // Looked up before anything is touched, so a failed lookup leaves the old page whole.
    const std::optional<npc_talk::Speech> speech = npc_talk::FindSpeech(npcId, scriptId);
    if (!speech)
        return;

    m_title->SetString(speech->speaker);
    m_text = speech->text;
    // This also resets AwaitsReply, which goes by the first button.
    for (CJ8UIButton* button : m_buttons)
        button->SetVisible(false);
    for (UIPtr<CUIItemIcon>& icon : m_icons)
        icon = nullptr;
    for (RewardLine* line : {&m_money, &m_experience, &m_rewardTitle})
        line->SetVisible(false);
}

bool CUIQuestText::AddReply(int32_t menuId, int32_t value, int index)
{
    const std::string* reply = npc_talk::FindAnswer(menuId);
    // Places 0 to 12 have a button; a reply beyond them is refused like an unknown one.
    if (!reply || index >= static_cast<int>(kReplyCount))
        return false;
    m_buttons[index]->SetText(*reply);
    m_buttons[index]->SetUsable(true);
    m_buttons[index]->SetVisible(true);
    m_values[index] = value;
    return true;
}

void CUIQuestText::LayoutForReplies(int received)
{
    // The replies are stacked upwards, so the last place in use bounds the text. Three replies
    // give button 2, none still leaves room for button 0, and 20 count as 13.
    const int highest = std::clamp(received, 1, static_cast<int>(kReplyCount)) - 1;
    SetTextBottom(m_buttons[highest]->GetPos().y);
}

bool CUIQuestText::AwaitsReply() const
{
    return m_buttons[0]->IsVisible();
}

void CUIQuestText::SetTextBottom(int bottom)
{
    Rect region = m_area->GetRegion();
    region.bottom = bottom;
    m_area->SetRegion(region);
    // FitScrollBar compares the number of lines with the number of rows, so both have to be made
    // before it. The new rows stay empty until ScrollTo fills them.
    CreateLines();
    m_lines = WrapText(m_area->GetFont(), m_text, region.Width(), kLineBreaks);
    FitScrollBar();
    ScrollTo(0);
}

void CUIQuestText::CreateLines()
{
    // The list is emptied before its rows are deleted, so it holds no pointer to a deleted child.
    for (CJ8UIString* row : std::exchange(m_rows, {}))
        DeleteChild(row);

    const int height = LineHeight();
    const Rect& area = m_area->GetRegion();
    // A height of 0 means that the font could not be measured, and without the check y would never
    // move on. Only whole lines get a row: an area 100 high with lines of 18 gets five.
    for (int y = area.top; height > 0 && y + height <= area.bottom; y += height)
    {
        CJ8UIString& row = CreateChild<CJ8UIString>();
        row.SetRegion({area.left, y, area.right, y + height});
        row.SetStyle(m_area->GetStyle());
        row.SetFont(m_area->GetFont());
        row.SetColor(m_area->GetColor());
        m_rows.push_back(&row);
    }
}

void CUIQuestText::FitScrollBar()
{
    // Counted in signed numbers, since a short text gives less than zero: 3 lines in 5 rows make
    // -2. With 12 lines in 5 rows the bar runs from 0 to 7, and at 7 the last line is in the last
    // row.
    const int hidden = static_cast<int>(m_lines.size()) - static_cast<int>(m_rows.size());
    m_scrollBar->SetPageStep(static_cast<int>(m_rows.size()));
    m_scrollBar->SetRange(0, std::max(0, hidden));
    m_scrollBar->SetCurrentPos(0);
    m_scrollBar->SetVisible(hidden > 0);
    for (CJ8UIBase* piece : m_scrollFrame)
        piece->SetVisible(hidden > 0);

    // The frame's second piece is its end, and the first is stretched down to that.
    const auto setBottom = [](CJ8UIBase& control, int bottom) {
        control.SetSize(control.GetWidth(), bottom - control.GetPos().y);
    };
    const int bottom = m_area->GetRegion().bottom;
    // The end piece moves first, because the first piece is then sized to reach its new top.
    m_scrollFrame[1]->SetPos(m_scrollFrame[1]->GetPos().x, bottom - m_scrollFrame[1]->GetHeight());
    setBottom(*m_scrollFrame[0], m_scrollFrame[1]->GetPos().y);
    setBottom(*m_scrollBar, bottom);
}

void CUIQuestText::ScrollTo(int first)
{
    for (size_t line = first; CJ8UIString * row : m_rows)
    {
        // Rows past the last line are blanked, as happens when the text is shorter than its area.
        row->SetString(line < m_lines.size() ? m_lines[line] : "");
        ++line;
    }
}

// ---- The reward

void CUIQuestText::RewardLine::SetVisible(bool visible)
{
    image->SetVisible(visible);
    text->SetVisible(visible);
}

void CUIQuestText::RewardLine::MoveTo(int y)
{
    image->SetPos(image->GetPos().x, y);
    text->SetPos(text->GetPos().x, y);
}

// At least two replies have their room.
int CUIQuestText::GetRepliesTop() const
{
    // A smaller y is higher up, so the search can only raise the starting value.
    int top = m_buttons[1]->GetPos().y;
    for (const CJ8UIButton* button : m_buttons)
        if (button->IsVisible())
            top = std::min(top, button->GetPos().y);
    return top;
}

void CUIQuestText::SetReward(int64_t money, uint32_t experience)
{
    // The title and one line of items are always counted, and the amounts only when there are any.
    int height = m_rewardTitle.text->GetHeight() + m_areas[0]->GetHeight();
    if (money > 0)
        height += m_money.text->GetHeight();
    if (experience > 0)
        height += m_experience.text->GetHeight();
    const int lowest = GetRepliesTop() - height;
    // The text only gives way and never grows here. With the replies at 400 and a reward 80 high,
    // a text that ends at 380 is cut to 320, while one that ends at 300 keeps its size.
    if (m_area->GetRegion().bottom > lowest)
        SetTextBottom(lowest);

    // The reward hangs from the text's end, so a short text leaves the free space below the
    // reward.
    int y = m_area->GetRegion().bottom;
    m_rewardTitle.MoveTo(y);
    m_rewardTitle.SetVisible(true);
    const auto showNext = [&](RewardLine& line, const std::string& amount) {
        y += line.image->GetHeight();
        line.MoveTo(y);
        line.text->SetString(amount);
        line.SetVisible(true);
    };
    if (money > 0)
        showNext(m_money, FormatMoney(money));
    if (experience > 0)
        showNext(m_experience, fmt::format("{} {}", experience, GetTableString(kTableTextExperience)));
    // Here y is still the top of the last line shown, or of the title when there are no amounts,
    // and the items go one area's height below that.
    for (CJ8UIBase* area : m_areas)
        area->SetPos(area->GetPos().x, y + area->GetHeight());
}

void CUIQuestText::AddRewardItem(int index, int32_t itemId, int count)
{
    UIPtr<CUIItemIcon>& icon = m_icons.at(index);
    // The old icon goes first, so an id without a row leaves the place empty.
    icon = nullptr;
    if (ItemTable::Find(itemId))
        icon = ShowItemIn(*m_areas[index], {.itemId = itemId, .count = static_cast<uint16_t>(count)});
}

// ---- The window

void CUIQuestText::SetVisible(bool visible)
{
    if (visible)
        HideWindows(while_open::kGivesWay);
    CJ8UIBase::SetVisible(visible);
}

MouseResult CUIQuestText::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // The wheel works anywhere over the background, not just over the text. The step is asked for
    // only when there is something to scroll.
    if (TakesMouse() && m_scrollBar->IsVisible() && m_background->IsIn(point))
    {
        if (const int step = TakeWheelStep(); step != 0 && m_scrollBar->MoveBySteps(step))
            ScrollTo(m_scrollBar->GetCurrentPos());
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIQuestText::Tick()
{
    if (!IsVisible())
        return;
    const std::optional<float> distance = npc_talk::Distance();
    // Having no distance at all counts as being out of reach, so the window closes in that case
    // too.
    if (!distance || distance > npc_talk::kReach)
        return SetVisible(false);
    CJ8UIBase::Tick();
}
