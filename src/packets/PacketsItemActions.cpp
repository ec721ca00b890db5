// The answers to what the local player has asked to do with its items.

#include "base/Clock.h"
#include "base/Log.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "net/commands/ItemCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/ReplyEffects.h"
#include "packets/WireRecords.h"
#include "ui/Question.h"
#include "windows/character/UIBottle.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/crafting/UISynthesisDataView.h"
#include "windows/events/UIDicePlay.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/GroupCooldowns.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/QuickStrip.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIJewel.h"
#include "windows/shell/InfoButton.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/AutoHunt.h"
#include "world/OwnPet.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/items/AskedSwaps.h"
#include "world/items/DropedItemMgr.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayStats.h"
#include "world/player/Relations.h"

namespace
{
constexpr int32_t kMessageUsableIn = 30026;
constexpr int32_t kMessageUseRefused = 30027;
constexpr int32_t kMessageGotExperience = 41000;
constexpr int32_t kMessageFirstValueRose = 41019;
constexpr int32_t kMessageFirstValueFell = 41020;
constexpr int32_t kMessageSecondValueRose = 41021;
constexpr int32_t kMessageSecondValueFell = 41022;
constexpr int32_t kMessageAskStartItem = 52012;
constexpr int32_t kMessagePeriodStarted = 52013;
constexpr int32_t kMessagePeriodNotStarted = 52014;

constexpr int32_t kSoundReward = 11;
constexpr int32_t kSoundGreatReward = 15;
constexpr int32_t kSoundFineFind = 17;
constexpr int32_t kSoundCoins = 9016;

constexpr Color kPaleYellow = 0xFFFFFFA0;
// TakeReward counts the options that are not zero and plays the greater sound from this number on.
constexpr int kOptionsOfGreatReward = 5;
constexpr float kSharedDelaySeconds = 1.2f;
// Subtracted from a character's position, so that an effect starts 0.9 below it.
constexpr Vector3 kEffectDrop{0, 0.9f, 0};

CUIChrInventory_New& Bag()
{
    return *g_pUIHandler->GetInventory();
}

// ---- Gaining and losing

Color ColourOfGrade(uint8_t grade)
{
    switch (grade)
    {
    case item_grade::kFine: return 0xFFFFFF00;
    case item_grade::kSuperior: return 0xFF32FF00;
    case item_grade::kRare:
    case item_grade::kPrecious: return kPaleYellow;
    case item_grade::kHeroic: return 0xFFFF8000;
    case item_grade::kLegendary: return 0xFF405FED;
    default: return kGainColour;
    }
}

// Puts a picked up item into the bag and announces it with a sound, a message and the statistics.
void RecvPickedUpItem(ByteReader& in)
{
    const ItemInstance item = ReadItem(in);
    const uint16_t groundId = in.U16();
    if (in.Failed())
        return;

    // The return value is what was gained, which the statistics need; item.count is not used for
    // that.
    const int gained = g_pMyPlayer->UpdateInvenItem(item);
    g_pUIHandler->GetUISynthesisDataView()->AddObtainedItem(item);
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    // An item without a table row is still in the bag by now. It only goes without its name, its
    // sound and its place in the statistics.
    if (!row)
        return;

    // The item's own sound is for plain finds. Sockets or the precious trait earn the finer one.
    if (item.grade == item_grade::kNoSockets && !KindOf(row->kind).Is(item_trait::kPrecious))
        PlayOwnItemSound(item.itemId);
    else
        PlayOwnSound(kSoundFineFind);
    g_pMsgMgr->ShowMessage(kMessageGotItem, row->name, ColourOfGrade(item.grade));
    g_pPlayStats->AddItem(item.itemId, gained);
    g_pDropedItemMgr->ShowPickUp(groundId);
}

// The packet holds the new total, so the gain has to be worked out before the old amount is
// overwritten.
void RecvPickedUpMoney(ByteReader& in)
{
    const int64_t money = in.I64();
    // A negative total is treated like a broken packet and changes nothing.
    if (money < 0)
        in.Fail();
    if (in.Failed())
        return;

    // From 1000 to 1250 the gain is 250. A negative amount held before counts as zero.
    const int64_t gain = money - std::max<int64_t>(g_pMyPlayer->m_llMoney, 0);
    g_pMyPlayer->m_llMoney = money;
    g_pPlayStats->AddMoney(gain);
    PlayOwnSound(kSoundCoins);
    ShowMoneyGain(gain);
}

void RecvPickUp(ByteReader& in)
{
    const auto kind = in.Read<DropKind>();
    if (kind == DropKind::Item)
        RecvPickedUpItem(in);
    else if (kind == DropKind::Money)
        RecvPickedUpMoney(in);
}

// Removes an item from the bag, and with it whatever it had brought about: the part worn on the
// body, or the second pet.
void ThrowAway(int32_t itemId, uint16_t slot)
{
    if (item_slot::kEquipment.Holds(slot))
        g_pMyPlayer->m_outfit.ResetEquipPart(slot);
    g_pMyPlayer->DeleteInvenItem(slot);

    const ItemTableRow* row = ItemTable::Find(itemId);
    // Deletes the pets from index 1 on, so the first one stays. With a single pet there is nothing
    // to delete.
    if (row && row->kind == item_kind::kSecondPet && g_pPetMgr->CountOwnPets() > 1)
        g_pPetMgr->DeleteOwnPetsFrom(1);
}

// An item sends its id and its slot, money sends only the amount that is left. Other kinds read
// nothing more and change nothing.
void RecvThrownAway(ByteReader& in)
{
    const auto kind = in.Read<DropKind>();
    const uint32_t value = kind == DropKind::Item || kind == DropKind::Money ? in.U32() : 0;
    const uint16_t slot = kind == DropKind::Item ? in.U16() : 0;
    if (in.Failed())
        return;

    if (kind == DropKind::Item)
        ThrowAway(static_cast<int32_t>(value), slot);
    else if (kind == DropKind::Money)
        g_pMyPlayer->m_llMoney = value;
}

// Puts a reward into the bag and announces it; shared by RecvReward and RecvBoxContent. An item id
// of zero means that there was no item.
void TakeReward(const ItemInstance& item)
{
    if (item.itemId == 0)
        return;
    g_pMyPlayer->UpdateInvenItem(item);

    const ItemTableRow* row = ItemTable::Find(item.itemId);
    g_pMsgMgr->ShowMessage(kMessageGotItem, row ? row->name : "!!", kGainColour);
    // Counts the options that are set: with seven places of which two are zero, five remain, and
    // the greater sound is played.
    const auto options = std::ssize(item.options) - std::ranges::count(item.options, 0);
    PlayOwnSound(options >= kOptionsOfGreatReward ? kSoundGreatReward : kSoundReward);
}

// Takes a reward that may hold an item, experience, money and two changed values. It reads them
// all first, so a short packet gives nothing.
void RecvReward(ByteReader& in)
{
    const ItemInstance item = ReadItem(in);
    const uint32_t experience = in.U32();
    const int64_t gain = in.I64();
    const int64_t money = in.I64();
    const int32_t firstChange = in.I32();
    const int32_t secondChange = in.I32();
    if (in.Failed())
        return;

    TakeReward(item);
    if (experience > 0)
        g_pMsgMgr->ShowMessage(kMessageGotExperience, FormatNumber(experience), kGainColour);
    if (gain > 0)
        ShowMoneyGain(gain);
    ShowChange(firstChange, kMessageFirstValueRose, kMessageFirstValueFell);
    ShowChange(secondChange, kMessageSecondValueRose, kMessageSecondValueFell);
    // The packet states both the gain and the new total. The gain is only shown; the total is what
    // gets stored.
    g_pMyPlayer->m_llMoney = money;
}

void RecvBoxContent(ByteReader& in)
{
    if (const ItemInstance item = ReadItem(in); !in.Failed())
        TakeReward(item);
}

// ---- Moving

void RevealEquipment(int slot)
{
    using namespace item_slot;
    const bool worn =
        kEquipment.Holds(slot) || kCostume.Holds(slot) || kCharms.Holds(slot) || kPetEquipment.Holds(slot);
    // The character window is opened only for slots that are worn, and left alone if it is visible
    // already.
    if (worn && !g_pUIHandler->IsAnyVisible<CUICharacterInfo>())
        g_pUIHandler->SetInfo(InfoButton::Character, true);
}

// Opens the window in which an item is about to land.
void RevealSlot(int slot)
{
    if (item_slot::kJewels.Holds(slot))
    {
        CUIJewel* jewels = g_pUIHandler->GetUIJewel();
        // The jewel window is docked to the bag only when it is about to open, so one that is
        // already open stays where it is.
        if (!jewels->IsVisible() && Bag().IsVisible())
            Bag().Dock(*jewels, ui_side::kTop);
        jewels->SetVisible(true);
    }
    RevealEquipment(slot);
}

// Zero leaves the time of the item as it is. Call this before the item moves, while it still lies
// in the given slot.
void KeepRemainingTime(int slot, int32_t time)
{
    if (time != 0)
        g_pMyPlayer->SetInvenItemTime(slot, time);
}

// Carries out a move that the server has granted. The window of the target slot is opened before
// the item gets there.
void RecvMoved(ByteReader& in)
{
    in.Skip(4);  // the item's id
    const uint16_t from = in.U16();
    const uint16_t to = in.U16();
    if (in.Failed())
        return;

    RevealSlot(to);
    g_pMyPlayer->MoveInvenItem(from, to);
}

void RecvMovedWithTime(ByteReader& in)
{
    const uint16_t from = in.U16();
    const int32_t time = in.I32();
    in.Skip(4);  // the item's id
    const uint16_t to = in.U16();
    if (in.Failed())
        return;

    // The time goes to the old slot first, because after the move the item is no longer there.
    KeepRemainingTime(from, time);
    g_pMyPlayer->MoveInvenItem(from, to);
}

// The braces fix the order of reading: the kind, then item a, then item b, each as id, from and
// to.
ItemSwap ReadSwap(ByteReader& in)
{
    return {in.Read<ItemSwap::Kind>(), {in.I32(), in.U16(), in.U16()}, {in.I32(), in.U16(), in.U16()}};
}

// Tells whether a swap is a repeat to be dropped: nobody asked for it here, and both items have
// the same id. TakeAnswer stands first so that it is called for every swap; after the && it would
// be skipped when the ids differ.
bool IsSaidAgain(const ItemSwap& swap)
{
    return !g_AskedSwaps.TakeAnswer(swap.a.from, swap.b.from) && swap.a.itemId == swap.b.itemId;
}

// Carries out a swap unless it is a repeat. An unasked swap of two different items still goes
// through.
void RecvSwapped(ByteReader& in)
{
    const ItemSwap swap = ReadSwap(in);
    if (in.Failed() || IsSaidAgain(swap))
        return;

    RevealSlot(swap.b.from);
    g_pMyPlayer->SwapInvenItems(swap);
}

void RecvSwappedWithTime(ByteReader& in)
{
    const int32_t time = in.I32();
    const ItemSwap swap = ReadSwap(in);
    if (in.Failed() || IsSaidAgain(swap))
        return;

    // Like in a timed move, the time is set before the swap, while item a is still in its old
    // slot.
    KeepRemainingTime(swap.a.from, time);
    g_pMyPlayer->SwapInvenItems(swap);
    RevealEquipment(swap.b.from);
}

// Fills in only the id, the slot and the count; the other fields keep their defaults. Use the
// result to change a count, not as a complete item.
ItemInstance ReadStack(ByteReader& in, int32_t itemId)
{
    ItemInstance stack{.itemId = itemId};
    stack.slot = in.U16();
    stack.count = in.U16();
    return stack;
}

// Sets both stacks to the counts after the merge. The packet names the item once, since only
// stacks of the same item merge.
void RecvMerged(ByteReader& in)
{
    const int32_t itemId = in.I32();
    const ItemInstance source = ReadStack(in, itemId);
    const ItemInstance target = ReadStack(in, itemId);
    if (in.Failed())
        return;

    // A source that was used up is deleted, so no empty stack stays in the bag.
    if (source.count == 0)
        g_pMyPlayer->DeleteInvenItem(source.slot);
    else
        g_pMyPlayer->SetInvenItemCount(source);
    g_pMyPlayer->SetInvenItemCount(target);
}

// The packet holds both halves as full items. The source only gets its new count, while the other
// part is added as an item of its own.
void RecvSplit(ByteReader& in)
{
    const ItemInstance source = ReadItem(in);
    const ItemInstance part = ReadItem(in);
    if (in.Failed())
        return;

    g_pMyPlayer->SetInvenItemCount(source);
    g_pMyPlayer->AddInvenItem(part);
}

void RecvLeftQuickStrip(ByteReader& in)
{
    const int32_t itemId = in.I32();
    const uint16_t slot = in.U16();
    if (in.Failed())
        return;

    OnQuickItemLock(itemId, slot, true);
    g_pMsgMgr->ShowWarning(item_message::kMovedToBag);
}

// ---- Using

void OnUseRefused(ByteReader& in, uint16_t result)
{
    // Any refusal ends the travel that using the item may have begun.
    g_pMyPlayer->m_travel.End();
    // Only this result is followed by a further value, so nothing more is read for the others.
    if (result != kMessageUsableIn)
        return;

    const uint16_t value = in.U16();
    const MessageTableRow* message = MessageTable::Find(kMessageUsableIn);
    // The warning joins the text of one message and the value into the argument of another, for
    // example "text 12 ".
    if (!in.Failed() && message)
        g_pMsgMgr->ShowWarning(kMessageUseRefused, fmt::format("{} {} ", message->text, value));
}

// Starts the same delay of 1.2 seconds in the quick slots and in the bag. While the auto hunt
// runs, it also notes the time of this use.
void StartSharedDelay()
{
    if (g_AutoHunt.running)
        g_AutoHunt.lastItemUse = GetElapsedTime();
    g_pUIHandler->GetUIQuickSlot()->StartSharedDelay(kSharedDelaySeconds);
    Bag().StartSharedDelay(kSharedDelaySeconds);
}

// Handles an item that was used or reset. The count is set first, then follow the item's window,
// skill, effect and cooldown. FindSuccess passes sharesDelay as false for a reset.
void RecvUsed(ByteReader& in, bool sharesDelay)
{
    // The id is read as an argument, thus before ReadStack takes the slot and the count, which is
    // their order on the wire.
    const ItemInstance stack = ReadStack(in, in.I32());
    if (in.Failed())
        return;

    if (UkungTable::Find(stack.itemId) || ShinkungTable::Find(stack.itemId))
        g_pUIHandler->SetInfo(InfoButton::Singong, true);
    const ItemTableRow* row = ItemTable::Find(stack.itemId);
    if (!row)
        return;

    // An item without a table row has already returned, so its count is not changed here.
    g_pMyPlayer->SetInvenItemCount(stack);
    OpenWindowOfItem(*row, stack.slot);
    if (row->kind == item_kind::kSkillItem)
        g_pMyPlayer->StartSkillFromItem(row->skillId);
    g_pFXManager->TriggerFX(row->useEffect, g_pMyPlayer->GetPosition() - kEffectDrop);
    ApplyGroupCooldown(stack, GroupCooldown::Start);
    // Both must agree: the reply has to be one for a use, and the kind of item has to share the
    // delay.
    if (sharesDelay && KindOf(row->kind).Is(item_trait::kSharesDelay))
        StartSharedDelay();
    if (row->kind == item_kind::kRevival)
        g_pPlayStats->AddUse();
}

// Updates how long an item may still be used. Nothing happens if the slot is empty or the item has
// no table row.
void RecvRemainingTime(ByteReader& in)
{
    const uint16_t slot = in.U16();
    const int32_t time = in.I32();
    const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
    const ItemTableRow* row = item ? ItemTable::Find(item->itemId) : nullptr;
    if (in.Failed() || !row)
        return;

    // Zero means that the time is up. The player is warned, but the time stored with the item is
    // not touched.
    if (time != 0)
        g_pMyPlayer->SetInvenItemTime(slot, time);
    else
        g_pMsgMgr->ShowWarning(item_message::kExpired, row->name);

    // The pet is exempt from the level gap for as long as the charm has time left, so the flag
    // falls when zero arrives.
    if (row->kind == item_kind::kPetLevelCharm)
        g_OwnPet.levelGapExempt = time != 0;
}

// Asks whether the period of an item should start, and sends the request on a yes. The message of
// success appears only if the request was really sent.
void RecvStartQuestion(ByteReader& in)
{
    const ItemInstance* item = g_pMyPlayer->GetInvenItem(in.U16());
    if (in.Failed() || !item)
        return;

    const auto start = [](const ItemInstance& own) {
        if (SendItemRequest(ItemSub::StartPeriod, own))
            g_pMsgMgr->ShowWarning(kMessagePeriodStarted);
    };
    // The answer comes later, when the bag may have changed. That is why the request is wrapped in
    // IfStillThere and does not hold on to the pointer.
    AskYesNo(Asker::Player, kMessageAskStartItem, {}, IfStillThere(*item, start),
             [] { g_pMsgMgr->ShowWarning(kMessagePeriodNotStarted); });
}

// Plays an effect at a character's place; one that is not in view is ignored.
void RecvItemEffect(ByteReader& in)
{
    const CLifeEntity* character = g_pLifeEntityMgr->Find(in.U16());
    const int32_t effect = in.I32();
    if (!in.Failed() && character)
        g_pFXManager->TriggerFX(effect, character->GetPosition() - kEffectDrop);
}

void RecvItemNotice(ByteReader& in)
{
    const ItemTableRow* row = ItemTable::Find(in.I32());
    const uint16_t count = in.U16();
    if (!in.Failed() && row)
        g_pMsgMgr->ShowMessage(kMessageReceived, fmt::format("{} {}", row->name, count), kPaleYellow);
}

// Switches the local player's sight of the hidden, or its aim at them. Only 0 and 1 are valid
// values: for kind 5 a greater one is logged, for kind 11 it is passed over, and neither changes a
// flag.
void RecvDetection(ByteReader& in)
{
    constexpr uint8_t kSeeing = 5;
    constexpr uint8_t kAiming = 11;
    const uint8_t value = in.U8();
    const uint8_t kind = in.U8();
    if (in.Failed())
        return;

    if (kind == kSeeing && value > 1)
        WriteLog("이상한 값이 들어왔다.");
    else if (kind == kSeeing)
        g_pMyPlayer->m_bSeesHidden = value != 0;
    else if (kind == kAiming && value <= 1)
        g_pMyPlayer->m_bAimsAtHidden = value != 0;
    // Runs after any complete packet, even if no flag was changed.
    RefreshHidden();
}

// ---- Looks

void OnOwnWeaponSwitched(int weaponSlot)
{
    CMyPlayer& me = *g_pMyPlayer;
    // Any slot other than the first weapon's is taken as the second weapon's.
    const bool first = weaponSlot == item_slot::kWeapon;
    const ItemInstance* weapon = me.GetInvenItem(first ? item_slot::kWeapon : item_slot::kSecondWeapon);
    const ItemTableRow* weaponRow = weapon ? ItemTable::Find(weapon->itemId) : nullptr;
    // An empty slot, or a weapon without a table row, gives kind 0.
    me.SetWeaponKind(weaponRow ? weaponRow->kind : 0);
    if (me.IsBusy())
        me.ReportMove();
}

// Dresses a character anew after a change of weapon. The active slot is set and the old equipment
// refreshed before the worn items are applied one by one.
void RecvEquipment(ByteReader& in)
{
    const uint16_t sid = in.U16();
    const uint8_t weaponSlot = in.U8();
    const std::vector<WornItem> items = ReadWornItems(in);
    CLifeEntity* character = g_pLifeEntityMgr->Find(sid);
    if (in.Failed() || !character)
        return;

    character->SetActiveWeaponSlot(weaponSlot);
    g_pLifeEntityMgr->RefreshEquipment(sid);
    for (const WornItem& worn : items)
        g_pLifeEntityMgr->ApplyEquipment(sid, worn.item, worn.item.slot, worn.upgrades, false);
    // Without a weapon in the active slot, the bare hands of the character's class take its place.
    if (!HasWeapon(items, weaponSlot))
        g_pLifeEntityMgr->ApplyEquipment(sid, CPlayerOutfit::BareHands(character->m_iClass, weaponSlot),
                                         weaponSlot, 0, false);
    if (character->IsMyPlayer())
        OnOwnWeaponSwitched(weaponSlot);
}

// Switches parts of the local player's look on or off. The flag for the hat or the mask is set
// before the part is loaded again.
void RecvLook(ByteReader& in)
{
    enum class Look : uint8_t
    {
        Costumes = 1,
        Head = 2,
        Face = 3,
    };
    const auto look = in.Read<Look>();
    const uint8_t value = in.U8();
    if (in.Failed())
        return;

    CMyPlayer& me = *g_pMyPlayer;
    switch (look)
    {
    case Look::Costumes: me.SetWeaponPartsStyle(value); break;
    case Look::Head:
        me.m_bShowsHat = value != 0;
        me.m_outfit.LoadEquipPart(item_slot::kHead);
        break;
    case Look::Face:
        me.m_bShowsMask = value != 0;
        me.m_outfit.LoadEquipPart(item_slot::kFace);
        break;
    }
}

// ---- The family

// Whatever the answer is, the request has had one.
void StopWaitingFor(ItemSub sub)
{
    // Several requests share one wait, so an answer to any of them ends it: a split ends the wait
    // of a merge, and a timed move that of a plain one.
    PendingItemRequests& pending = g_PendingItems;
    switch (sub)
    {
    case ItemSub::PickUp: g_pMyPlayer->m_interaction.pickUp.End(); break;
    case ItemSub::Move:
    case ItemSub::EquipTimed: pending.move.End(); break;
    case ItemSub::Swap:
    case ItemSub::SwapTimed: pending.swap.End(); break;
    case ItemSub::Merge:
    case ItemSub::Split: pending.merge.End(); break;
    case ItemSub::Use:
    case ItemSub::Reset:
    case ItemSub::Dice:
    case ItemSub::FillBottle:
    case ItemSub::Gamble: pending.use.End(); break;
    case ItemSub::Return: g_pMyPlayer->EndTravel(); break;
    default: break;
    }
}

using Reply = void (*)(ByteReader&);

// The replies whose result field means nothing.
Reply FindNotice(ItemSub sub)
{
    // Null tells RecvItemAction that this is no notice and that the result has to be checked.
    switch (sub)
    {
    case ItemSub::Look: return RecvLook;
    case ItemSub::RemainingTime: return RecvRemainingTime;
    case ItemSub::AskStart: return RecvStartQuestion;
    case ItemSub::Effect: return RecvItemEffect;
    default: return nullptr;
    }
}

// Finds the handler for an accepted request. Null means that the sub command is unknown here, and
// RecvItemAction then ignores the packet, so a new sub command needs a case even if it has nothing
// to do.
Reply FindSuccess(ItemSub sub)
{
    switch (sub)
    {
    case ItemSub::PickUp: return RecvPickUp;
    case ItemSub::ThrowAway: return RecvThrownAway;
    case ItemSub::Move: return RecvMoved;
    case ItemSub::Use: return [](ByteReader& in) { RecvUsed(in, true); };
    case ItemSub::Reset: return [](ByteReader& in) { RecvUsed(in, false); };
    case ItemSub::SwitchWeapon: return RecvEquipment;
    case ItemSub::Merge: return RecvMerged;
    case ItemSub::Swap: return RecvSwapped;
    case ItemSub::Gamble: return RecvReward;
    case ItemSub::Split: return RecvSplit;
    case ItemSub::Detection: return RecvDetection;
    case ItemSub::Dice: return [](ByteReader&) { g_pUIHandler->GetUIDicePlay()->Begin(); };
    case ItemSub::StartPeriod:
    case ItemSub::SavePlace:
    case ItemSub::Destroy: return [](ByteReader&) {};  // the item itself changes by another packet
    case ItemSub::EquipTimed: return RecvMovedWithTime;
    case ItemSub::SwapTimed: return RecvSwappedWithTime;
    case ItemSub::Return: return [](ByteReader&) { ShowWarp(g_pMyPlayer->GetPosition()); };
    case ItemSub::Notice: return RecvItemNotice;
    case ItemSub::FillBottle: return [](ByteReader&) { g_pUIHandler->GetUIBottle()->OnFillDone(); };
    case ItemSub::QuickStripToBag: return RecvLeftQuickStrip;
    case ItemSub::OpenRandomBox: return RecvBoxContent;
    default: return nullptr;
    }
}

// Sorts the answers in three steps: notices run at once, unknown sub commands are dropped, and the
// rest end their wait before the result decides what happens.
void RecvItemAction(ByteReader& in)
{
    const auto sub = in.Read<ItemSub>();
    const uint16_t result = in.U16();
    if (in.Failed())
        return;
    // Notices go first, because AcceptResult would judge a result field that has no meaning for
    // them.
    if (const Reply notice = FindNotice(sub))
        return notice(in);

    const Reply success = FindSuccess(sub);
    if (!success)
        return;

    // Stands before the check of the result. If it came only after a success, a refused request
    // would keep its wait open.
    StopWaitingFor(sub);
    if (AcceptResult(result))
        success(in);
    else if (sub == ItemSub::Use || sub == ItemSub::Reset)
        OnUseRefused(in, result);
}
}  // namespace

PacketRows ItemActionPackets()
{
    // Byte 3 follows one byte of sub command and two of result. RecvEquipment and RecvItemEffect
    // both read a character's sid there.
    static constexpr PacketRow kRows[] = {
        {Command::ItemAction, RecvItemAction, SubjectAt<3, ItemSub::SwitchWeapon, ItemSub::Effect>},
    };
    return kRows;
}
