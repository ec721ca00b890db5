// What the item of an icon means to a character, and what it is worth.
#include "windows/items/UIItemIcon.h"

#include "data/TableMgr.h"
#include "input/LocalInput.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/ChatTags.h"
#include "windows/items/OwnItems.h"
#include "windows/items/tooltip/TooltipTexts.h"
#include "windows/shell/UICouponInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/ViewedCharacter.h"
#include "world/items/ItemKinds.h"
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

    return m_pItemRow && g_ViewedCharacter && g_ViewedCharacter->sheet.Meets(*m_pItemRow);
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
        // The second press of a double click would undo what the first has done.
        if (!g_pLocalInput->IsSecondPress())
            info.SetVisible(!info.IsVisible());
    }
    else
        Refuse(item_message::kItemInUse);
    return true;
}

bool CUIItemIcon::IsSpecialEquipPos() const
{
    return equip_pos::IsStackable(GetEquipPos());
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
