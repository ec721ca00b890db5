/*
 * Lists the rewards of a quest as icons with a text beside them. Refresh clears the old rows,
 * makes one row for each reward and then places them from the top down, with y as the next free
 * position. Rewards to choose from go into a frame of three pieces whose middle grows with them,
 * and the others follow under a heading of their own. The visibility of that heading doubles as
 * the sign that it has been placed.
 */
#include "windows/quest/UIReward.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/items/UIItemIcon.h"
#include "world/quests/MsInfoMgr.h"

namespace
{
constexpr int kIconLeft = 2;
constexpr int kGap = 4;
constexpr int kRowGap = 3;

constexpr int32_t kTextReward = 336;
constexpr int32_t kTextChooseOne = 758;
}  // namespace

bool CUIReward::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    SetID("UIReward");
    const ChildBinder bind = ChildBinder(*this, "CUIReward").Optional();
    m_frameBottom = bind.Control("Bot").Hide();
    m_frameMiddle = bind.Control("Mid").Hide();
    m_frameTop = bind.Control("Top").Hide();
    m_choiceHeading = bind.Text("selectreward").Hide();
    m_heading = bind.Text("reward").Hide();
    m_moneyPattern = bind.Image("gold").Hide();
    m_experiencePattern = bind.Image("exp").Hide();
    m_textPattern = bind.Text("explain").Hide();
    return true;
}

void CUIReward::CreateHeadings(const CJ8UIString& pattern)
{
    // The pointer is taken by reference, so the member leads to the new copy once the old heading
    // is deleted. The copy starts hidden, because Refresh takes a visible heading for one already
    // placed.
    const auto create = [&](CJ8UIString*& heading, int32_t textId) {
        DeleteChild(heading);
        heading = &CreateCopyAs<CJ8UIString>(pattern);
        heading->SetString(GetUIString(textId));
        heading->SetVisible(false);
    };
    create(m_heading, kTextReward);
    create(m_choiceHeading, kTextChooseOne);
}

void CUIReward::Clear()
{
    for (const Row& row : m_rows)
    {
        DeleteChild(row.text);
        DeleteChild(row.icon);
    }
    m_rows.clear();
    for (CJ8UIBase* control : {m_frameTop, m_frameMiddle, m_frameBottom})
        control->SetVisible(false);
    // Needed for more than looks: if it stayed visible, Refresh would not place it again.
    m_heading->SetVisible(false);
    m_choiceHeading->SetVisible(false);
}

void CUIReward::AddRow(const QuestReward& reward)
{
    Row row;
    // Money and experience show their amount as the text. An item shows its name there, and its
    // count belongs to the icon.
    std::string text = std::to_string(reward.amount);
    if (reward.kind == QuestReward::Kind::Item)
    {
        UIPtr<CUIItemIcon> icon = CUIItemIcon::Create(
            {.itemId = reward.itemId, .count = static_cast<uint16_t>(reward.amount)}, this);
        const ItemTableRow* item = icon->GetRow();
        text = item ? item->name : "";
        // Items of these period types show the default count from the table on the icon, not the
        // amount of the reward.
        if (item && item->periodType >= 1 && item->periodType <= 3)
            icon->SetCount(item->defaultCount);
        // The control takes over the icon here, and the row keeps a plain pointer that Clear uses
        // to delete it.
        row.icon = &Adopt(std::move(icon));
        row.icon->SetVisible(true);
    }
    else
        row.icon =
            &CreateCopy(reward.kind == QuestReward::Kind::Money ? *m_moneyPattern : *m_experiencePattern);
    row.text = &CreateCopyAs<CJ8UIString>(*m_textPattern);
    row.text->SetString(text);
    m_rows.push_back(row);
}

int CUIReward::PlaceHeading(CJ8UIString& heading, int y)
{
    heading.SetPos(GetPos().x, y);
    heading.SetVisible(true);
    return y + heading.GetHeight() + kGap;
}

int CUIReward::PlaceRow(const Row& row, int y)
{
    row.icon->SetPos(GetPos().x + kIconLeft, y);
    // The text is centred on the icon: beside one 32 high at y 100, a text 12 high lies at 110.
    // The icon alone decides the height of the row.
    row.text->SetPos(row.icon->GetRegion().right + kGap,
                     y + (row.icon->GetHeight() - row.text->GetHeight()) / 2);
    return y + row.icon->GetHeight();
}

void CUIReward::Refresh()
{
    Clear();
    const MsInfo* quest = g_pMsInfoMgr->Find(questId);
    if (!quest)
        return;

    const std::vector<QuestReward>& rewards = quest->rewards;
    // Exactly one row is added per reward, even for an unknown item, so m_rows and rewards share
    // their indexes below.
    for (const QuestReward& reward : rewards)
        AddRow(reward);

    const int x = GetPos().x;
    int y = GetPos().y;
    // There is a choice when the first two rewards share a group. Groups 1, 1, 2 put two in the
    // frame and the third below. The choice has to stand at the front of the list, since a member
    // further down would stretch the frame over the rows between.
    const bool hasChoice = rewards.size() > 1 && rewards[0].group == rewards[1].group;
    if (hasChoice)
    {
        y = PlaceHeading(*m_choiceHeading, y);
        m_frameTop->SetPos(x, y);
        y += m_frameTop->GetHeight();
        m_frameMiddle->SetRegion(Rect::At({x, y}, {m_frameMiddle->GetWidth(), 0}));
        for (CJ8UIBase* piece : {m_frameTop, m_frameMiddle, m_frameBottom})
            piece->SetVisible(true);
    }

    for (size_t i = 0; i < rewards.size(); ++i)
    {
        if (hasChoice && rewards[i].group == rewards[0].group)
        {
            y = PlaceRow(m_rows[i], y);
            // The middle piece starts with a height of 0 and is stretched to the end of each new
            // row: two rows of 32 make it 32 and then 64. The bottom piece moves down with it.
            m_frameMiddle->SetSize(m_frameMiddle->GetWidth(), y - m_frameMiddle->GetPos().y);
            m_frameBottom->SetPos(x, y);
            continue;
        }
        // True only for the first reward outside the choice, as PlaceHeading makes the heading
        // visible.
        if (!m_heading->IsVisible())
            y = PlaceHeading(*m_heading, y);
        y = PlaceRow(m_rows[i], y) + kRowGap;
    }
    if (hasChoice)
        y += m_frameBottom->GetHeight();
    SetSize(GetWidth(), y - GetPos().y);
}
