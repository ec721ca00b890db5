/*
 * Keeps the cool-downs of bag items of one sub-kind in step. GroupOf gathers a group afresh from
 * the icons in the usable bag slots, so nothing is stored between calls and its pointers serve
 * only the call at hand. Both public functions change the members' delays first and then let the
 * quick slots follow the bag.
 */
#include "windows/items/GroupCooldowns.h"

#include "base/Clock.h"
#include "data/rows/ItemRows.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/items/ItemKinds.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <vector>

namespace
{
constexpr float kSecondsPerMinute = 60;

struct CooldownGroup
{
    std::vector<CUIItemIcon*> members;
    const CUIItemIcon* running = nullptr;  // the last member that is in use
};

CooldownGroup GroupOf(const CUIItemIcon* icon)
{
    CooldownGroup group;
    // A null icon or one of another kind gives an empty group, for which ApplyGroupCooldown
    // returns false.
    if (!icon || icon->GetItemKind() != item_kind::kCooldown)
        return group;

    for (const int slot : UsableBagSlots())
    {
        CUIItemIcon* member = OwnIconAt(slot);
        if (!member || member->GetItemSubKind() != icon->GetItemSubKind())
            continue;
        group.members.push_back(member);
        if (member->item.state == ItemState::Running)
            group.running = member;
    }
    return group;
}
}  // namespace

bool ApplyGroupCooldown(const ItemInstance& item, GroupCooldown step)
{
    CUIItemIcon* icon = OwnIconAt(item.slot);
    const CooldownGroup group = GroupOf(icon);
    if (step == GroupCooldown::Join)
    {
        // Joining changes this one icon and leaves the other members alone.
        if (group.running)
            icon->delay.SetState(group.running->delay.GetState());
        return group.running != nullptr;
    }

    // A null `icon` means an empty group, so the loop body may dereference it. Duration and count
    // are both in minutes: a duration of 30 and a count of 12 are passed on as 1800 and 720
    // seconds.
    for (CUIItemIcon* member : group.members)
    {
        if (step == GroupCooldown::Reset)
            member->delay.Reset();
        else
            member->delay.StartRemaining(static_cast<float>(icon->GetRow()->duration) * kSecondsPerMinute,
                                         GetElapsedTime(), item.count * kSecondsPerMinute);
    }
    g_pUIHandler->GetUIQuickSlot()->FollowBag();
    return !group.members.empty();
}

void SyncGroupCooldowns()
{
    for (const int slot : UsableBagSlots())
    {
        // A group of three is gathered and set three times, once from each member's slot.
        const CooldownGroup group = GroupOf(OwnIconAt(slot));
        for (CUIItemIcon* member : group.members)
        {
            if (group.running)
                member->delay.SetState(group.running->delay.GetState());
            else
                member->delay.Reset();
        }
    }
    g_pUIHandler->GetUIQuickSlot()->FollowBag();
}
