// What the local player may wear or use, and the cool-downs that its items share.

#include "base/Clock.h"
#include "data/ClassCode.h"
#include "data/rows/ItemRows.h"
#include "windows/items/CharacterSheet.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"

namespace
{
using namespace item_slot;

constexpr uint8_t kNotForLine4 = 1;
constexpr uint8_t kOnlyForLine4 = 2;
constexpr float kSecondsPerMinute = 60;

// Items of one sub-kind that share a cool-down; running stays null when none of them is in use.
struct CooldownGroup
{
    std::vector<CUIItemIcon*> members;
    const CUIItemIcon* running = nullptr;  // the last member that is in use
};

// Empty for an item that is not of the cool-down kind. Otherwise it gathers the items in usable
// slots with the same sub-kind, which includes the icon itself if it lies in one of them.
CooldownGroup GroupOf(const CMyPlayer& player, const CUIItemIcon& icon)
{
    CooldownGroup group;
    if (icon.GetItemKind() != item_kind::kCooldown)
        return group;

    for (const int slot : g_pUIHandler->GetInventory()->UsableSlots())
    {
        CUIItemIcon* member = player.GetInvenItem(slot);
        if (!member || member->GetItemSubKind() != icon.GetItemSubKind())
            continue;
        group.members.push_back(member);
        if (member->item.state == ItemState::Running)
            group.running = member;
    }
    return group;
}
}  // namespace

bool CMyPlayer::CanUseItem(const ItemTableRow* row, int slot) const
{
    if (!row || row->classLineRule == (IsClassLine4(m_iClass) ? kNotForLine4 : kOnlyForLine4))
        return false;

    // With kNone the item is tested for the position its own row names.
    const int position = slot == kNone ? row->equipPos : slot;
    // The second weapon slot takes items whose row says kWeapon.
    if (row->equipPos != (position == kSecondWeapon ? kWeapon : position))
        return false;

    const CharacterSheet sheet = CharacterSheet::Of(false);
    // Timed charms and talismans need to qualify but are let off the stats.
    return sheet.Qualifies(*row) &&
           (IsOneOf(row->kind, item_kind::kTimedCharm, item_kind::kTimedTalisman) || sheet.HasStatsFor(*row));
}

bool CMyPlayer::CanPutItem(int slot) const
{
    const CUIItemIcon* source = CUIItemWndBase::s_pPickSource;
    const ItemTableRow* row = source ? source->GetRow() : nullptr;
    // Jewel slots are settled before the test for an empty slot, so one that is taken can still
    // accept a jewel.
    if (kJewels.Holds(slot))
        return CanUseItem(row, slot);
    if (GetInvenItem(slot))
        return false;
    // Slots that are not worn take whatever is picked, without a look at class or stats.
    if (!source || !(kEquipment.Holds(slot) || kCharms.Holds(slot)))
        return true;
    if (!row)
        return false;

    const PickMode mode = CUIItemWndBase::s_iPickMode;
    const bool isAffordable = m_llMoney >= static_cast<uint32_t>(row->barterCount);
    // Money counts just for goods from a shop. A weapon is tested at its own position, whichever
    // worn slot it is held over.
    return (mode == PickMode::Bag || (mode == PickMode::ShopGoods && isAffordable)) &&
           CanUseItem(row, kWeapons.Holds(row->equipPos) ? row->equipPos : slot);
}

bool CMyPlayer::CanDropToStorage(int slot) const
{
    return kStorage.Holds(slot) && !GetStorageItem(slot) && CUIItemWndBase::IsItemPicked() &&
           IsOneOf(CUIItemWndBase::s_iPickMode, PickMode::Bag, PickMode::Storage);
}

// Join copies the running member's delay to this icon and reports whether there was one. The other
// steps reset or start the whole group, and report whether the item has a group at all.
bool CMyPlayer::ApplyGroupCooldown(const ItemInstance& item, GroupCooldown step)
{
    CUIItemIcon* icon = GetInvenItem(item.slot);
    const CooldownGroup group = icon ? GroupOf(*this, *icon) : CooldownGroup{};
    if (step == GroupCooldown::Join)
    {
        // A running member implies that icon is not null, since a missing icon gives an empty
        // group.
        if (group.running)
            icon->delay.SetState(group.running->delay.GetState());
        return group.running != nullptr;
    }

    for (CUIItemIcon* member : group.members)
    {
        if (step == GroupCooldown::Reset)
            member->delay.Reset();
        else
            member->delay.StartRemaining(static_cast<float>(icon->GetRow()->duration) * kSecondsPerMinute,
                                         GetElapsedTime(), item.count * kSecondsPerMinute);
    }
    return !group.members.empty();
}

void CMyPlayer::SyncGroupCooldowns()
{
    for (const int slot : g_pUIHandler->GetInventory()->UsableSlots())
    {
        const CUIItemIcon* icon = GetInvenItem(slot);
        const CooldownGroup group = icon ? GroupOf(*this, *icon) : CooldownGroup{};
        // A group comes up once for every member in the bag; the repeats set the same state again.
        for (CUIItemIcon* member : group.members)
        {
            if (group.running)
                member->delay.SetState(group.running->delay.GetState());
            else
                member->delay.Reset();
        }
    }
}
