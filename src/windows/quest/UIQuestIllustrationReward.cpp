// The reward that stands along the bottom of the speech window: up to four items in two rows, and below them
// the money and the experience.

#include "data/TableMgr.h"
#include "ui/ChildBinder.h"
#include "ui/UIScreen.h"
#include "windows/items/ItemCell.h"
#include "windows/items/UIItemIcon.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/shell/Money.h"

namespace
{
// Pixels kept free between the plates and the lower edge of the screen.
constexpr int kAmountBottom = 10;
constexpr Point kAmountImage{10, 3};  // on its plate, lowered by a third of its height too
constexpr int kAmountTextTop = 5;
constexpr int kGap = 5;
constexpr Point kIconInSlot{5, 4};
constexpr int kNameTop = 5;

// Which of the slot's looks goes with the item; the first is for plain ones.
size_t LookOf(const ItemTableRow& row)
{
    // The first grade of the range, kFine, gives 1 and the next one 2. A grade outside the range
    // gives 0, so the result can index the looks directly.
    const uint8_t grade = row.nameGrade;
    return grade >= item_grade::kFine && grade <= item_grade::kHeroic ? grade - item_grade::kFine + 1 : 0;
}
}  // namespace

// ---- An amount

void CUIQuestIllustration::Amount::Bind(const ChildBinder& bind, std::string_view imageIds,
                                        std::string_view textId)
{
    images = bind.Images<2>(imageIds);
    text = bind.Text(textId);
    // IsShown reads the text's visibility, so an amount has to start out hidden to count as
    // absent.
    Hide();
}

void CUIQuestIllustration::Amount::Show(const std::string& amount)
{
    text->SetString(amount);
    text->SetVisible(true);
    for (CJ8UIImage* image : images)
        image->SetVisible(true);
}

void CUIQuestIllustration::Amount::Hide()
{
    text->SetVisible(false);
    for (CJ8UIImage* image : images)
        image->SetVisible(false);
}

bool CUIQuestIllustration::Amount::IsShown() const
{
    // The text answers for the pictures as well, since Show and Hide switch them together.
    return text->IsVisible();
}

void CUIQuestIllustration::Amount::SetPos(int x, int y)
{
    images[0]->SetPos(x, y);
    // A picture 24 high stands 24 / 3 + 3 = 11 below the top of its plate.
    images[1]->SetPos(x + kAmountImage.x, y + images[1]->GetHeight() / 3 + kAmountImage.y);
    text->SetPos(x + images[1]->GetWidth(), y + kAmountTextTop);
}

// ---- An item

void CUIQuestIllustration::RewardItem::Clear()
{
    // An empty icon is what marks the slot as free: ArrangeRewards asks for the icon and not for
    // the name or the looks.
    icon = nullptr;
    name->SetVisible(false);
    for (CJ8UIImage* look : looks)
        look->SetVisible(false);
}

void CUIQuestIllustration::RewardItem::SetPos(int x, int y)
{
    // All the looks move, shown or not, so the first one can later tell where the slot is.
    for (CJ8UIImage* look : looks)
        look->SetPos(x, y);
    area->SetPos(x + kIconInSlot.x, y + kIconInSlot.y);
    // The name starts one and a half areas from the slot's left edge, which is 48 for an area 32
    // wide.
    name->SetPos(x + area->GetWidth() * 3 / 2, y + kNameTop);
    // The icon is placed separately from its area and has to be moved after it.
    if (icon)
        icon->SetPos(area->GetPos());
}

// ---- The reward

void CUIQuestIllustration::BindRewards(const ChildBinder& bind)
{
    m_money.Bind(bind, "Img_Money_%d", "String_0");
    m_experience.Bind(bind, "Img_Exp_%d", "String_1");
    m_rewardTitle = bind.Control("Img_Resoult").Hide();
    for (int i = 0; RewardItem & item : m_items)
    {
        item.area = bind.Area(ChildBinder::NumberedID("Area_%d", i)).Hide();
        item.name = bind.Text(ChildBinder::NumberedID("Re_Name_%d", i));
        // The slot's number is filled in here, and the second placeholder is left for the look:
        // slot 2 asks for "Img_ReBG_2_%d".
        item.looks = bind.Images<kRewardLooks>(ChildBinder::NumberedID("Img_ReBG_%d_", i) + "%d");
        // Clear uses the name and the looks, so both have to be bound by now.
        item.Clear();
        ++i;
    }
}

void CUIQuestIllustration::ClearRewards()
{
    m_money.Hide();
    m_experience.Hide();
    m_rewardTitle->SetVisible(false);
    for (RewardItem& item : m_items)
        item.Clear();
}

void CUIQuestIllustration::SetRewardMoney(int64_t money, uint32_t experience)
{
    // A zero leaves its plate as it is, so an amount from an earlier reward goes only through
    // ClearRewards.
    if (money > 0)
        m_money.Show(FormatMoney(money));
    if (experience != 0)
        m_experience.Show(FormatNumber(experience));
}

void CUIQuestIllustration::SetRewardItem(int slot, int32_t itemId, int count)
{
    RewardItem& item = m_items.at(slot);
    // Emptied before the lookup, so an id without a row leaves a free slot and not the item before
    // it.
    item.Clear();
    const ItemTableRow* row = ItemTable::Find(itemId);
    if (!row)
        return;
    item.icon = ShowItemIn(*item.area, {.itemId = itemId, .count = static_cast<uint16_t>(count)});
    item.name->SetString(row->name);
    item.name->SetVisible(true);
    item.looks[LookOf(*row)]->SetVisible(true);
}

// Works from what is shown at the moment of the call, so it comes after the money and the items
// are set.
void CUIQuestIllustration::ArrangeRewards()
{
    const auto [width, height] = g_UIScreen.size;
    const int centre = width / 2;

    const Size plate = m_money.images[0]->GetRegion().GetSize();
    const int amountTop = height - plate.height - kAmountBottom;
    const bool both = m_money.IsShown() && m_experience.IsShown();
    // On a screen 1024 wide with plates of 200, two amounts start at 307 and 512, and a single one
    // at 412.
    m_money.SetPos(both ? centre - kGap - plate.width : centre - plate.width / 2, amountTop);
    m_experience.SetPos(both ? centre : centre - m_experience.images[0]->GetWidth() / 2, amountTop);

    const Size slot = m_items[0].looks[0]->GetRegion().GetSize();
    // The items move up by one slot for the amounts and by one more for a second row. With slots
    // 40 high on a screen of 768, the top is 708 with neither and 628 with both.
    int rowsBelow = m_money.IsShown() || m_experience.IsShown() ? 1 : 0;
    rowsBelow += m_items[2].icon || m_items[3].icon ? 1 : 0;
    const int top = height - slot.height * 3 / 2 - slot.height * rowsBelow;
    // Without a pair in the first row both columns fall together in the middle, so a lone item is
    // centred whichever of the two slots it has.
    const bool pair = m_items[0].icon && m_items[1].icon;
    const int left = pair ? centre - kGap - slot.width : centre - slot.width / 2;
    const int right = pair ? centre : left;
    m_items[0].SetPos(left, top);
    m_items[1].SetPos(right, top);
    m_items[2].SetPos(left, top + slot.height);
    m_items[3].SetPos(right, top + slot.height);

    // The title stands on the topmost thing at the left: an item of the first row if there is one,
    // otherwise the money, otherwise the experience.
    const CJ8UIBase* first = nullptr;
    if (m_items[0].icon || m_items[1].icon)
        first = m_items[m_items[0].icon ? 0 : 1].looks[0];
    else if (m_money.IsShown() || m_experience.IsShown())
        first = (m_money.IsShown() ? m_money : m_experience).images[0];
    m_rewardTitle->SetVisible(first != nullptr);
    if (first)
        m_rewardTitle->SetPos(first->GetPos().x, first->GetPos().y - m_rewardTitle->GetHeight());
}
