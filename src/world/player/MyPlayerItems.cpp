// The local player's item slots: the records of what it owns, and what follows from them for its body.

#include "base/Log.h"
#include "data/TableMgr.h"
#include "net/PacketFields.h"
#include "net/commands/PetCommands.h"
#include "world/OwnPet.h"
#include "world/PetFigures.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/items/CharacterSheet.h"
#include "world/items/ItemHooks.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemStatSum.h"
#include "world/player/MyPlayer.h"

#include <numeric>

namespace
{
using namespace item_slot;
using Change = ItemHooks::Change;

// An object of the carried kind is shown on the body when it arrives in this slot.
constexpr int kCarrySlot = kFirstTab.first;

// Null for an empty or unknown slot.
template <class Items>
auto ItemIn(Items& items, int slot) -> decltype(items.data())
{
    // An itemId of 0 marks an empty slot. Slots below zero or past the end give null too, so the
    // callers can pass a number they have not checked.
    const bool holdsItem =
        slot >= 0 && slot < std::ssize(items) && items[static_cast<size_t>(slot)].itemId != 0;
    return holdsItem ? &items[static_cast<size_t>(slot)] : nullptr;
}

bool IsCarriedObject(const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    return row && row->kind == item_kind::kCarried;
}

// A pet takes along what the server has told of it. What it tells while the slot is empty is the next one's.
void ForgetFiguresOf(const ItemInstance& leaving)
{
    if (leaving.slot == kPet)
        g_PetFigures = {};
}

// It has died, or has left its slot. The next one can be called.
void LoseMount(CMyPlayer& me)
{
    if (!me.IsRiding())
        return;
    g_OwnPet.isOut = false;
    me.StartDismount();
}

void TellChanged(int slot, Change change)
{
    if (g_ItemHooks.changed)
        g_ItemHooks.changed(slot, change);
}

void TellStorageChanged(int slot)
{
    if (g_ItemHooks.storageChanged)
        g_ItemHooks.storageChanged(slot);
}

// What a meal has given it is told of the pet's item alone. Its death comes with the blow that kills it.
void FeedPetsBody(const ItemInstance& before, const ItemInstance& now)
{
    CPet* body = g_pPetMgr ? g_pPetMgr->FindBySlot(0) : nullptr;
    // The body must be of the same kind as the item; otherwise the figures belong to another pet.
    if (!body || body->GetTID() != now.itemId || OwnPet::HealthOf(now) == 0)
        return;
    // A figure is passed on when the item's own has changed, so an update about something else
    // does not overwrite what the body has. It is capped at the body's limit: 500 for a body with
    // at most 450 gives 450.
    if (OwnPet::HealthOf(now) != OwnPet::HealthOf(before))
        body->SetHP(std::min(OwnPet::HealthOf(now), body->GetMaxHP()));
    if (OwnPet::ManaOf(now) != OwnPet::ManaOf(before))
        body->SetMP(std::min(OwnPet::ManaOf(now), body->GetMaxMP()));
}
}  // namespace

// ---- Looking up

const ItemInstance* CMyPlayer::GetInvenItem(int slot) const
{
    return ItemIn(m_invenItems, slot);
}

const ItemInstance* CMyPlayer::GetStorageItem(int slot) const
{
    return ItemIn(m_storageItems, slot);
}

// Returns a copy, and for an empty slot the blank record rather than null, so that its itemId can
// be compared without a test.
ItemInstance CMyPlayer::GetPetItem() const
{
    return m_invenItems[kPet];
}

bool CMyPlayer::IsPetItemIdle() const
{
    return OwnPet::HealthOf(m_invenItems[kPet]) == 0;
}

bool CMyPlayer::CanUseItem(const ItemTableRow* row, int slot) const
{
    if (!row)
        return false;

    const int position = slot == kNone ? row->equipPos : slot;
    // The second weapon slot is matched against kWeapon, the position that a one-handed weapon's
    // row carries for either hand.
    if (row->equipPos != (position == kSecondWeapon ? kWeapon : position))
        return false;

    return CharacterSheet::OfMyPlayer().Meets(*row);
}

// ---- Adding, changing and deleting

void CMyPlayer::AddInvenItem(const ItemInstance& item)
{
    const int slot = item.slot;
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    // An occupied slot is left as it is: replacing a record is the work of UpdateInvenItem.
    if (!row || slot >= kCount || GetInvenItem(slot))
        return;

    m_invenItems[item.slot] = item;
    // A costume is put on at the slot it covers, and GetCoveredSlot finds that slot.
    if (kEquipment.Holds(slot) || kCostume.Holds(slot))
        m_outfit.SetEquipPart(item, GetCoveredSlot(slot), GetOptionCount(item, *row), false);
    FollowPetSlot(slot);
    TellChanged(slot, Change::Record);
}

// Returns by how much the count has changed. Going from 5 to 8 gives 3, and from 8 to 5 gives -3.
// A new item that is not counted in pieces gives 1, since its count means something else.
int CMyPlayer::UpdateInvenItem(ItemInstance item)
{
    ItemInstance* own = ItemIn(m_invenItems, item.slot);
    if (!own)
    {
        AddInvenItem(item);
        const ItemInstance* added = GetInvenItem(item.slot);
        if (added && item.slot == kCarrySlot && item.count > 0 && IsCarriedObject(*added))
            ShowCarriedObject(true);
        return added && !IsCountedInPieces(*ItemTable::Find(item.itemId)) ? 1 : item.count;
    }

    // The difference must be taken now, because Overwrite replaces or clears the old count.
    const int change = item.count - own->count;
    // When the same item is reported as started, the time already known for it is kept instead of
    // the one in the record.
    if (own->remainTime > 0 && own->itemId == item.itemId && item.state == ItemState::Started)
        item.remainTime = own->remainTime;
    // The pet's body needs the figures from before and after, so this too has to run ahead of
    // Overwrite.
    if (item.slot == kPet && item.itemId == own->itemId)
        FeedPetsBody(*own, item);
    Overwrite(*own, item);

    if (item.slot == kPet)
    {
        // The pet's record stays in its slot when it dies, so death is read from its health and
        // ends the ride.
        const bool isPetDead = item.itemId > 0 && OwnPet::HealthOf(item) == 0;
        if (isPetDead)
            LoseMount(*this);
    }
    else if (kCostume.Holds(item.slot) && GetInvenItem(item.slot))
    {
        // The costume is taken off and put on again from the new record. If Overwrite has emptied
        // the slot, Lose has already undressed it.
        TakeOff(item.slot);
        m_outfit.SetEquipPart(item, GetCoveredSlot(item.slot), 0, false);
    }
    FollowPetSlot(item.slot);
    TellChanged(item.slot, Change::Record);
    return change;
}

// Three cases: the same item is updated in place, an unknown or used-up one is lost, and a
// different one takes the slot over. A pet with a count of 0 falls under the first or the last,
// never under the second, as long as its row is known.
void CMyPlayer::Overwrite(ItemInstance& own, const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    const bool isSameItem = item.itemId == own.itemId;

    // A pet stays when its count runs out.
    if (row && isSameItem && (item.count > 0 || row->equipPos == kPet))
    {
        const int upgrades = GetOptionCount(item, *row);
        // The comparison needs the old record, so it stands before the assignment. The body is
        // dressed again just when the appearance or the upgrades differ, and not for a mere change
        // of count.
        const bool looksNew = item.appearanceId != own.appearanceId || upgrades != GetOptionCount(own, *row);
        own = item;
        if (looksNew && kGear.Holds(item.slot))
            m_outfit.SetEquipPart(item, item.slot, upgrades, false);
    }
    else if (!row || (item.count == 0 && row->equipPos != kPet))
        Lose(own);
    else
    {
        ForgetFiguresOf(own);
        own = item;
        if (kEquipment.Holds(item.slot))
        {
            // The old part is reset before the new one is set, as a different item now fills the
            // slot.
            m_outfit.ResetEquipPart(item.slot);
            m_outfit.SetEquipPart(item, item.slot, GetOptionCount(item, *row), false);
        }
    }
}

void CMyPlayer::SetInvenItemCount(const ItemInstance& item)
{
    const int slot = item.slot;
    ItemInstance* own = ItemIn(m_invenItems, slot);
    if (!own || !ItemTable::Find(item.itemId))
        return;

    own->count = item.count;
    // A count of 0 empties the slot here whatever the item is, a pet included.
    if (own->count == 0)
        Lose(*own);
    FollowPetSlot(slot);
    TellChanged(slot, Change::Count);
}

void CMyPlayer::SetInvenItemTime(int slot, int32_t remaining)
{
    if (ItemInstance* own = ItemIn(m_invenItems, slot))
    {
        own->remainTime = remaining;
        TellChanged(slot, Change::State);
    }
}

void CMyPlayer::SetInvenItemState(int slot, ItemState state)
{
    if (ItemInstance* own = ItemIn(m_invenItems, slot))
    {
        own->state = state;
        TellChanged(slot, Change::State);
    }
}

void CMyPlayer::DeleteInvenItem(int slot)
{
    ItemInstance* own = ItemIn(m_invenItems, slot);
    if (!own)
        return;

    Lose(*own);
    FollowPetSlot(slot);
    TellChanged(slot, Change::Record);
}

// Wherever in the bag the carried object has been moved to, it weighs the player down until it is gone.
void CMyPlayer::Lose(ItemInstance& own)
{
    // Both facts are read before Clear wipes the record they come from.
    const bool wasCarried = IsCarriedObject(own);
    const int slot = own.slot;
    ForgetFiguresOf(own);
    own.Clear();
    // The body is dressed from what the slots hold.
    TakeOff(slot);
    // The whole inventory is searched after the slot has been cleared, so the lost item does not
    // count itself.
    if (wasCarried && std::ranges::none_of(m_invenItems, IsCarriedObject))
        ShowCarriedObject(false);
}

// Changes the body, not the slots. A costume uncovers the equipment beneath it, which is loaded
// again; equipment and charms are simply reset.
void CMyPlayer::TakeOff(int slot)
{
    if (kCostume.Holds(slot))
    {
        m_outfit.RemoveEquipRecord(slot);
        m_outfit.LoadEquipPart(GetCoveredSlot(slot));
    }
    else if (kEquipment.Holds(slot) || kCharms.Holds(slot))
        m_outfit.ResetEquipPart(slot);

    // An emptied weapon slot gets the bare hands of the player's class, so that the hand is not
    // left without a part.
    if (kWeapons.Holds(slot))
        m_outfit.SetEquipPart(CPlayerOutfit::BareHands(m_iClass, slot), slot, 0, false);
}

// ---- Moving

void CMyPlayer::MoveInvenItem(int from, int to)
{
    if (!GetInvenItem(from))
        return;
    // The goal has to be empty, since an exchange with an occupied slot goes through
    // SwapInvenItems and its check of both items.
    if (to >= kCount || GetInvenItem(to))
        return WriteLog("CMyPlayer: cannot move the item of slot {} to slot {}", from, to);
    ExchangeSlots(from, to);
}

// An answer that comes twice must not swap them back.
void CMyPlayer::SwapInvenItems(const ItemSwap& swap)
{
    const auto isThere = [this](const ItemSwap::Side& side) {
        const ItemInstance* item = GetInvenItem(side.from);
        return item && item->itemId == side.itemId;
    };
    // Take item 100 in slot 3 and item 200 in slot 8. The first answer exchanges them; a second
    // finds 200 in slot 3 where it expects 100, and does nothing.
    if (isThere(swap.a) && isThere(swap.b))
        ExchangeSlots(swap.a.from, swap.b.from);
}

void CMyPlayer::ExchangeSlots(int from, int to)
{
    // This comes before the swap, while the records still carry the slots they are leaving.
    for (const int slot : {from, to})
        ForgetFiguresOf(m_invenItems[static_cast<size_t>(slot)]);
    std::swap(m_invenItems[static_cast<size_t>(from)], m_invenItems[static_cast<size_t>(to)]);
    // After the swap the records still name their old slots, so each item present is given its new
    // one. Later calls such as Lose find the slot through this field.
    for (const int slot : {from, to})
        if (ItemInstance* item = ItemIn(m_invenItems, slot))
            item->slot = static_cast<uint16_t>(slot);

    // Either end may be the pet's slot or one of its equipment, so both are followed once the
    // records are in place.
    FollowPetSlot(from);
    FollowPetSlot(to);
    if (g_ItemHooks.moved)
        g_ItemHooks.moved(from, to);
}

// ---- The guild storage

void CMyPlayer::AddStorageItem(const ItemInstance& item)
{
    if (!kStorage.Holds(item.slot) || !ItemTable::Find(item.itemId))
        return;

    // An item already in that place is overwritten, unlike in AddInvenItem.
    m_storageItems[item.slot] = item;
    TellStorageChanged(item.slot);
}

void CMyPlayer::DeleteStorageItem(int slot)
{
    if (ItemInstance* item = ItemIn(m_storageItems, slot))
    {
        item->Clear();
        TellStorageChanged(slot);
    }
}

// ---- The pet's equipment

// What the pet wears counts and shows at once, and nobody rides a pet that has left its slot.
void CMyPlayer::FollowPetSlot(int slot)
{
    // The methods that change a record call this for whatever slot they touched, and other slots
    // end here.
    if (slot != kPet && !kPetEquipment.Holds(slot))
        return;
    RecalcPetEquipBonus();
    // A mount whose TID differs from the item in the pet slot no longer belongs there; an emptied
    // slot, with itemId 0, counts as different too. Otherwise a change of equipment dresses the
    // mount anew.
    if (GetMount() && GetMount()->GetTID() != GetPetItem().itemId)
        LoseMount(*this);
    else if (slot != kPet)
        DressMount();
}

void CMyPlayer::RecalcPetEquipBonus()
{
    // The sum is built from zero every time rather than adjusted, so it does not matter which item
    // came or went.
    g_OwnPet.equipBonus = {};
    const ItemInstance* pet = GetInvenItem(kPet);
    for (const int slot : kPetEquipment)
    {
        const ItemInstance* gear = GetInvenItem(slot);
        // Without a pet no row is looked up, and the bonus stays at zero.
        const ItemTableRow* row = pet && gear ? ItemTable::Find(gear->itemId) : nullptr;
        // Equipment above the pet's grade is worn but does not count: at grade 30 a requirement of
        // 31 is passed over, and one of 30 counts.
        if (!row || row->levelReq > pet->grade)
            continue;

        const ItemStatBlock stats = GetStatSum(*gear, *row);
        // The sum starts at opt62 and adds the row's average stats: 5 with averages of 3 and 4
        // gives 12.
        const uint32_t defence =
            std::accumulate(row->avgStat.begin(), row->avgStat.end(), uint32_t{stats.opt62});
        // The order here must match that of equipBonus, as the two are added by index, and there
        // must be at least as many entries.
        const uint32_t bonuses[] = {stats.opt51, stats.opt53, stats.opt56, stats.opt57, defence, stats.opt63};
        for (size_t i = 0; i < g_OwnPet.equipBonus.size(); ++i)
            g_OwnPet.equipBonus[i] =
                static_cast<int32_t>(static_cast<uint32_t>(g_OwnPet.equipBonus[i]) + bonuses[i]);
    }
}

// Just asks the server; the pet's state and the ride are not changed here. A mount that is already
// fading out is not asked for twice.
void CMyPlayer::PutMountAway()
{
    if (!IsRiding() || (GetMount() && GetMount()->IsFadingOut()))
        return;
    Send(Request(Command::PetButtons, PetSub::PutAway));
    BreakOffMove();
    // The move was broken off above, so an automatic walk has to start again from here.
    m_autoMove.SetOffAgain();
}

void CMyPlayer::DressMount()
{
    if (!GetMount())
        return;

    // Everything is taken off first, so that a piece whose slot is now empty disappears from the
    // mount.
    GetMount()->ResetCostumeParts();
    for (const int slot : kPetEquipment)
    {
        const ItemInstance* item = GetInvenItem(slot);
        if (const ItemTableRow* row = item ? ItemTable::Find(item->itemId) : nullptr)
            GetMount()->SetCostumePart(*item, slot, GetOptionCount(*item, *row));
    }
}
