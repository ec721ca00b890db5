/*
 * Prepares what the sections of an item's tooltip share and fixes the order in which they are
 * written. The constructor settles the place, the wearer's sheet, the appraisal and the name
 * colour once, and the section methods then read these members. They append to one writer, so the
 * order of the calls is the order on screen. Ordinary items and pets part early and meet again for
 * the description, while items that teach a technique take a shorter path.
 */
#include "windows/items/tooltip/ItemTooltip.h"

#include "data/TableMgr.h"
#include "data/TimeUnits.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"

using namespace tooltip_colour;

namespace
{
// Sub-kinds of a scroll.
constexpr CodeSet kLastingScrolls{1, 2};
constexpr uint8_t kFuryScroll = 3;
}  // namespace

// Members are initialised in the order of their declaration, and `FindPlace()` reads `m_icon`, so
// `m_icon` has to stay declared ahead of `m_place`.
ItemTooltip::ItemTooltip(TooltipWriter& out, const CUIItemIcon& icon, const ItemTableRow& row,
                         Setting setting)
    : m_out(out), m_icon(icon), m_item(icon.item), m_row(row), m_setting(setting), m_place(FindPlace()),
      m_character(SheetOf(icon.otherCharacter))
{
    int32_t appraisalKey = 0;
    m_judgeState = GetItemJudgeState(m_item, &appraisalKey);
    // In the other states `m_appraisal` stays null, which the stat sections test before they add a
    // bonus.
    if (m_judgeState == JudgeState::Appraised)
        m_appraisal = g_pTableMgr->itemJudgements.Find(appraisalKey);
    m_suffixColour = NameColour();
}

ItemPlace ItemTooltip::FindPlace() const
{
    const ItemPlace place = g_pUIHandler ? PlaceOf(m_icon) : ItemPlace::Elsewhere;
    // The place can be `ShopGoods` only when the handler exists, since without one it is
    // `Elsewhere`; the comparison therefore has to come before the handler is used.
    const bool isBuyBack = place == ItemPlace::ShopGoods && g_pUIHandler->GetUIItemShop()->IsOnBuyBackTab();
    return isBuyBack ? ItemPlace::ShopBuyBack : place;
}

const ItemInstance* ItemTooltip::WearersItemIn(int slot) const
{
    if (m_icon.otherCharacter && g_ViewedCharacter)
        return g_ViewedCharacter->ItemIn(slot);
    return g_pMyPlayer ? g_pMyPlayer->GetInvenItem(slot) : nullptr;
}

bool ItemTooltip::HasOptions() const
{
    return m_row.kind != item_kind::kTeleportBook && m_item.state != ItemState::QuickLocked;
}

void ItemTooltip::BuildItemTooltip()
{
    if (m_row.kind == item_kind::kPet)
        BuildPetItemTooltip();
    else
        AddOrdinarySections();
    AddDescriptionLines();
    AddPreviewHintLine();
    m_out.CentreSuffixedLines();
}

void ItemTooltip::AddOrdinarySections()
{
    AddTitleLines();
    // A charm's chance lines stand in for requirements and stats. They also print `ratePercent`,
    // which is why `AddRateAndTimeLines()` leaves that value out for this kind.
    if (m_row.kind == item_kind::kChanceCharm)
        AddChanceLines();
    else
    {
        AddRequirementLines();
        AddBaseStatLines();
        AddStatLinesA();
        AddStatLinesB();
        AddAppraisalLines();
    }
    AddRateAndTimeLines();
    if (!KindOf(m_row.kind).Is(item_trait::kHidesItemLevel))
        AddItemLevelLine();
    if (m_row.extraOptionSlots > 0)
        AddExtraOptionLines();
    AddInverseRateLine();
    AddAppearanceHintLine();
    AddSetItemLines();
}

void ItemTooltip::BuildUkungItemTooltip()
{
    m_out.Blank();
    if (m_item.state == ItemState::Sealed)
        AddStateNote(tooltip_text::kSealed, kRed);
    const bool shopping = g_pUIHandler && g_pUIHandler->IsAnyVisible<CUIItemShop>();
    if (!shopping && (UkungTable::Find(m_item.itemId) || ShinkungTable::Find(m_item.itemId)))
        m_out.Line(GetTableString(tooltip_text::kNotice), kYellow);
    m_out.Line(m_row.name);
    m_out.Pair(GetTableString(tooltip_text::kType), GetItemKindText(m_row.kind));

    const std::string& priceLabel = GetTableString(tooltip_text::kPrice);
    // The first place that matches gives the price line, and outside a bag or shop an empty line
    // fills its position. When `AddShopPrice()` gives false the whole tooltip ends there, without
    // duration or requirements.
    if (m_place == ItemPlace::PersonShop)
        m_out.Pair(priceLabel, m_item.price);
    else if (m_place == ItemPlace::Bag)
        m_out.Pair(priceLabel, m_row.baseValue);
    else if (!IsInShop())
        m_out.Line("");
    else if (!AddShopPrice(priceLabel))
        return;

    if (m_row.kind == item_kind::kUkungScroll && !kLastingScrolls.Holds(m_row.subKind))
    {
        if (m_row.subKind == kFuryScroll)
            m_out.Line(GetTableString(tooltip_text::kFuryNote), kGreen);
        m_out.Line(kGreen, "{} : {}{}", GetTableString(tooltip_text::kDuration), m_row.kindValue,
                   GetTableString(time_unit::kSeconds));
    }
    AddRequirementLines();
}
