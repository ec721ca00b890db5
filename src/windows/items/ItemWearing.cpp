// Using what is for wearing.
#include "windows/items/ItemUse.h"

#include "data/TimeUnits.h"
#include "data/rows/ItemRows.h"
#include "net/commands/ItemCommands.h"
#include "ui/Question.h"
#include "windows/crafting/UIItemChange2.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/ItemMoves.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemRules.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
// The slot that a right press puts the item into, when that can be done now.
std::optional<int> PrepareEquipSlot(const CUIItemIcon& icon, const ItemTableRow& row)
{
    using namespace item_slot;
    const int position = row.equipPos;
    // The branches go from the narrowest set of positions to the general rule, and the first that
    // holds the position decides. An empty result means that nothing is to be put on.
    if (position == item_slot::kPet)
        return RequireFittingPet(icon.item, row) ? std::optional(position) : std::nullopt;
    // The row names only a weapon position, and GetWearingSlot turns it into the slot to use.
    // While an action is pending there is no slot at all.
    if (kWeapons.Holds(position))
        return g_pMyPlayer->HasPendingAction() ? std::nullopt : std::optional(GetWearingSlot(position));
    if (kGear.Holds(position))
        return position;

    // What is left must be a gear position, free of special obstacles and fitting the pet. The
    // page is revealed only after these checks, so a refused item does not switch it.
    if (!equip_pos::IsGear(position) || icon.CheckSpecialUse() || !RequireFittingPet(icon.item, row))
        return std::nullopt;
    if (kCostume.Holds(position) || kPetEquipment.Holds(position))
        RevealEquipPos(position);
    return position;
}

bool RequireWearable(const ItemInstance& item, int slot)
{
    // An item that is not appraised is refused before the player's own fitness for the slot is
    // asked about. Both cases give the same message.
    const bool isWearable = GetItemJudgeState(item) != JudgeState::Unappraised &&
                            g_pMyPlayer->CanUseItem(ItemTable::Find(item.itemId), slot);
    return isWearable || Refuse(item_message::kCannotWear);
}

// An occupied target needs a swap that names both items, an empty one a plain move. The sound
// plays as the request is made, without waiting for an answer.
void PutOn(const ItemInstance& item, int target)
{
    if (!RequireWearable(item, target))
        return;

    PlayOwnItemSound(item.itemId);
    if (const CUIItemIcon* worn = OwnIconAt(target))
        RequestSwap(ItemSwap::Of(ItemSwap::Kind::Equip, item, worn->item));
    else
        RequestMove(item.Towards(target));
}

// Starts a limited period, and puts the item on if it is something to wear.
void StartPeriod(const ItemInstance& item, int position)
{
    // This runs when the player has answered, perhaps much later, so the item is checked again
    // against the slot.
    if (!RequireWearable(item, position))
        return;

    using namespace item_slot;
    const bool hasOwnPage = kCostume.Holds(position) || kPetEquipment.Holds(position);
    // A position outside costume, pet equipment, equipment and charms has nothing to be put on.
    // The period alone is started, and `position` is not used.
    if (!hasOwnPage && !kEquipment.Holds(position) && !kCharms.Holds(position))
    {
        SendItemRequest(ItemSub::StartPeriod, item);
        return;
    }

    const CUIItemIcon* worn = OwnIconAt(position);
    // Costume and pet equipment are revealed in any case, ordinary equipment only when its place
    // is empty, and charms not at all.
    if (hasOwnPage || (!worn && kEquipment.Holds(position)))
        RevealEquipPos(position);
    // Starting the period and putting the item on travel in one request. If something is worn
    // already, the swap goes out only when RequireOpenPlaces allows it.
    if (!worn)
        SendItemRequest(ItemSub::EquipTimed, item.Towards(position));
    else if (const auto swap = ItemSwap::Of(ItemSwap::Kind::Equip, item, worn->item); RequireOpenPlaces(swap))
        SendItemRequest(ItemSub::SwapTimed, swap);
    PlayOwnItemSound(item.itemId);
}
}  // namespace

// A change charm is only laid into its window and nothing is requested here. A set charm goes
// through UseItem with all its checks. The rest is put on if PrepareEquipSlot yields a slot.
void Wear(const CUIItemIcon& icon, const ItemTableRow& row)
{
    if (row.kind == item_kind::kChangeCharm)
    {
        g_pUIHandler->GetUIItemChange2()->Open(row);
        g_pUIHandler->GetUIItemChange2()->SetCharm(icon.item);
    }
    else if (row.kind == item_kind::kSetCharm)
        UseItem(icon.item);
    else if (const std::optional<int> target = PrepareEquipSlot(icon, row))
        PutOn(icon.item, *target);
}

void AskPeriodStart(const Asker& asker, const ItemInstance& item, const ItemTableRow& row, int position)
{
    // A row without a duration asks nothing. The lambda copies `position` and receives the item
    // anew, because the answer comes after this call has returned and its references may be gone.
    if (row.duration > 0 && CheckLevelRange(row) && RequireFittingPet(item, row))
        AskYesNo(asker, item_message::kAskStartPeriod, FormatPeriod(row.duration),
                 IfStillThere(item, [position](const ItemInstance& own) { StartPeriod(own, position); }));
}

bool MayWearAtOnce(const ItemInstance& item, int slot)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    // Slots that are not worn, such as those of the bag, need no check, and an unknown item is not
    // held up here.
    if (!row || !item_slot::IsWorn(slot))
        return true;
    if (GetItemJudgeState(item) == JudgeState::Unappraised)
        return Refuse(item_message::kCannotWear);
    // The question is only for an unstarted period on an item the player can use in this slot.
    // Everything else passes.
    if (!IsPeriodUnstarted(item, *row) || !g_pMyPlayer->CanUseItem(row, slot))
        return true;

    if (RequireFittingForm(*row))
        AskPeriodStart(ItemAsker(), item, *row, slot);
    // The drag ends here even when the question has been put. After a yes, StartPeriod sends the
    // request for `slot` itself.
    return false;
}
