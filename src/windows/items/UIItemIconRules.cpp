// What the item of an icon means to a character, and what it is worth.
#include "windows/items/UIItemIcon.h"

#include "data/TableMgr.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/ChatTags.h"
#include "windows/items/OwnItems.h"
#include "windows/items/tooltip/TooltipTexts.h"
#include "windows/shell/UICouponInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/ViewedCharacter.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"
#include "world/items/ItemStatSum.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kMessageSealed = 104;

// The finer grades share one colour here; a chat window works its own out anew.
Color LinkColorOfGrade(uint8_t grade)
{
    const bool fine = grade == item_grade::kFine || grade == item_grade::kSuperior;
    return GetGradeColour(fine ? item_grade::kRare : grade);
}
}  // namespace

bool CUIItemIcon::IsUsable() const
{
    if (!otherCharacter)
        return g_pMyPlayer && g_pMyPlayer->CanUseItem(m_pItemRow, item_slot::kNone);

    return m_pItemRow && g_ViewedCharacter && MeetsRequirements(g_ViewedCharacter->sheet, *m_pItemRow);
}

bool CUIItemIcon::CheckSpecialUse() const
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (!row || row->subKind == item_sub_kind::kNeverBlocked)
        return false;

    if (item.state == ItemState::Sealed)
        Refuse(kMessageSealed);
    else if (item.state != ItemState::Running || row->subKind == item_sub_kind::kFreeWhileRunning)
        return false;
    else if (IsOneOf(row->kind, item_kind::kCoupon, item_kind::kPremiumCoupon))
    {
        CUICouponInfo& info = *g_pUIHandler->GetUICouponInfo();
        info.ShowCoupon(item.itemId);
        info.SetVisible(!info.IsVisible());
    }
    else
        Refuse(item_message::kItemInUse);
    return true;
}

int CUIItemIcon::CountSocketItems() const
{
    int count = 0;
    if (m_pItemRow)
        ForEachSocketItem(item, *m_pItemRow, [&count](const ItemTableRow&) { ++count; });
    return count;
}

bool CUIItemIcon::IsSpecialEquipPos() const
{
    return equip_pos::IsStackable(GetEquipPos());
}

int32_t CUIItemIcon::GetPetStat(int kind, int index) const
{
    if (kind != item_kind::kPet || !IsOneOf(index, 0, 1))
        return 0;
    const PetTableRow* pet = PetTable::Find(item.itemId);
    if (!pet)
        return -1;

    int level = item.grade;
    if (item.slot == item_slot::kPet && g_OwnPet.levelGapExempt)
        level = std::max(level, GetPetLevel());

    const auto gauge = static_cast<size_t>(index);
    const Growth<uint16_t>& growth = pet->gauges[gauge];
    const double grown =
        std::trunc((level - pet->petBaseLevel) * double{growth.perLevel} + growth.base + 0.5);
    return ToInt(grown + g_OwnPet.equipBonus[gauge]);
}

uint64_t CUIItemIcon::GetItemValue() const
{
    if (!m_pItemRow)
        return 0;

    const ItemTableRow& row = *m_pItemRow;
    uint64_t value = row.baseValue;
    if (item_slot::kGear.Holds(row.equipPos) && item.grade != item_grade::kNoSockets && row.barterItemId == 0)
    {
        uint64_t count = 0;
        uint64_t sum = 0;
        ForEachSocketItem(item, row, [&](const ItemTableRow& setItem) {
            ++count;
            sum += setItem.baseValue;
        });
        value = std::max(value, sum / 8 * count * value);
    }
    return IsCountedInPieces(row) ? value * item.count : value;
}

int64_t CUIItemIcon::GetPriceSurcharge(int priceClass, int64_t price, bool selling)
{
    if (priceClass == kPriceClassFixed || price <= 0 || !g_pMyPlayer)
        return 0;

    return ToInt<int64_t>(PremiumPercent(selling) * static_cast<double>(price) * 0.01);
}

int CUIItemIcon::GetItemLevelTier() const
{
    const int level = m_pItemRow ? m_pItemRow->itemLevel : 0;
    return level <= 500 ? (level + 99) / 100 : 0;
}

void CUIItemIcon::ComputeStatBlock()
{
    m_statBlock = GetStatSum(item, *m_pItemRow);
}

std::string CUIItemIcon::GetChatLink() const
{
    if (!m_pItemRow)
        return {};

    // Other clients parse the colour as a signed number.
    const auto color =
        static_cast<int32_t>(chat_tags::GetLinkColor(item, *m_pItemRow, LinkColorOfGrade(item.grade)));
    return fmt::format("<item>{},{},{},{},{},{}</item>", item.itemId, color, item.grade,
                       fmt::join(item.options, ","), item.count, chat_tags::GetLinkText(item, *m_pItemRow));
}

bool CUIItemIcon::WriteChatLink() const
{
    if (m_pItemRow)
        g_pUIHandler->GetChatMgr()->AddItemLink(GetChatLink());
    return m_pItemRow != nullptr;
}
