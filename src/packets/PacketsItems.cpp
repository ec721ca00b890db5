// Items and money in shops, windows and quick slots, and on the ground.

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "net/commands/ItemCommands.h"
#include "net/commands/NpcServiceCommands.h"
#include "net/commands/TradeCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/ReplyEffects.h"
#include "packets/WireRecords.h"
#include "ui/Attention.h"
#include "windows/crafting/UIItemChange.h"
#include "windows/crafting/UIItemChange2.h"
#include "windows/crafting/UIOtherItemView.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/GroupCooldowns.h"
#include "windows/items/OwnItems.h"
#include "windows/items/QuickStrip.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/quest/UIItemServerMove.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/AutoHunt.h"
#include "world/ExitCountdown.h"
#include "world/SecondInventory.h"
#include "world/flight/ShotEffects.h"
#include "world/items/DropedItemMgr.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"

namespace
{
// Comes after the player's sid in the packet and decides what follows: Skill brings a skill id and
// seconds, Global only seconds. Other values are ignored.
enum class QuickSlotDelaySub : uint8_t
{
    Skill = 17,
    Global = 18,
};

constexpr int32_t kMessageItemChanged = 30078;
constexpr int32_t kMessageSecondItemChanged = 32078;
constexpr int32_t kMessageDeliveryNotice = 50058;

constexpr int32_t kItemsWithDeliveryNotice[] = {100'080'176, 100'080'177};
// RecvChangedItem reads a result and an item only behind this leading byte; with another value it
// leaves the rest of the packet unread.
constexpr uint8_t kChangeResult = 2;
constexpr uint8_t kRecount = 1;

// False for a short packet.
bool RecvChangedItem(ByteReader& in, int32_t successMessage)
{
    // The && keeps the result from being read unless the first byte matches. A refusal or another
    // first byte still gives true as long as the reads succeeded, so the callers hide their window
    // then too; only a short packet keeps it open.
    if (in.U8() == kChangeResult && ReadResult(in))
    {
        const ItemInstance item = ReadItem(in);
        if (in.Failed())
            return false;
        g_pMyPlayer->UpdateInvenItem(item);
        g_pMsgMgr->ShowWarning(successMessage);
    }
    return !in.Failed();
}

// ---- Shops

void RecvShopDeal(ByteReader& in, bool bought)
{
    // A purchase carries a whole item record, a sale just the id and the slot. Braced initializers
    // run from left to right, so the id is read before the slot, as the packet has them.
    const ItemInstance item = bought ? ReadItem(in) : ItemInstance{.itemId = in.I32(), .slot = in.U16()};
    const int64_t money = in.I64();
    const uint32_t autoHuntSeconds = in.U32();
    // Bag, money and hunting time change together or not at all: no field is applied before all
    // have been read.
    if (in.Failed())
        return;

    if (bought)
        g_pUIHandler->AddInvenItem(item);
    else
        g_pUIHandler->RemoveInvenItem(item);
    // The packet brings the new total, not the difference, so it replaces the old amount.
    g_pMyPlayer->m_llMoney = money;
    g_AutoHunt.secondsLeft = autoHuntSeconds;
}

void RecvCashAmounts(ByteReader& in, CashShopSub sub)
{
    // Serves both Balance and Stock; passing sub along is what tells the window which pair of
    // amounts it is getting.
    const int32_t first = in.I32();
    const int32_t second = in.I32();
    if (!in.Failed())
        g_pUIHandler->OnZazaCashCommand(sub, false, first, second);
}

void RecvCashItem(ByteReader& in, CashShopSub sub)
{
    // Both purchase kinds share this layout, so the two amounts are read and must be present even
    // for BuyOnPage, which doesn't pass them on.
    const ItemInstance item = ReadItem(in);
    const int32_t first = in.I32();
    const int32_t second = in.I32();
    if (in.Failed())
        return;

    g_pMyPlayer->AddInvenItem(item);
    if (sub == CashShopSub::BuyOnPage)
        return g_pUIHandler->OnZazaCashCommand(sub, false);

    // The new amounts go out under Balance first, then the purchase itself is reported under its
    // own sub.
    g_pUIHandler->OnZazaCashCommand(CashShopSub::Balance, false, first, second);
    g_pUIHandler->OnZazaCashCommand(sub, false);
    {
        const PlayerActs answer;  // to what the player has just done, so that Enter is for it alone
        g_pMsgMgr->ShowWarning(kMessagePurchased);
        if (std::ranges::count(kItemsWithDeliveryNotice, item.itemId) > 0)
            g_pMsgMgr->ShowWarning(kMessageDeliveryNotice);
    }
    // Has to come after AddInvenItem, so that a revival item bought while dead can be the one that
    // is used.
    if (g_pMyPlayer->IsDyingOrDead())
        UseFirstItemOfKind(item_kind::kRevival);
}

// ---- The ground

struct GroundItem
{
    ItemInstance item;
    int32_t ownerSid = kNoSid;
};

// Nothing for an unknown kind, after which there is no telling where the next record begins.
std::optional<GroundItem> ReadGroundItem(ByteReader& in, ItemForm form)
{
    GroundItem ground;
    ItemInstance& item = ground.item;
    item.ReadDropped(in, form);
    // Returns before the owner and the coordinates are looked at and doesn't fail the reader, so
    // callers must test for an empty result as well as for Failed().
    if (item.dropKind != DropKind::Item && item.dropKind != DropKind::Money)
        return std::nullopt;

    ground.ownerSid = in.I32();
    // An absurd position is turned into a reader failure, so the callers' usual Failed() check
    // throws the record out too.
    if (!IsSensibleCoordinate(item.posX) || !IsSensibleCoordinate(item.posY) ||
        !IsSensibleCoordinate(item.posZ))
        in.Fail();
    return ground;
}

void Lay(const GroundItem& ground, bool present)
{
    // Setup comes before Add, because the move hands ownership to the manager and leaves this
    // pointer empty.
    auto item = std::make_unique<CDropedItem>();
    item->Setup(ground.item, present, ground.ownerSid);
    g_pDropedItemMgr->Add(std::move(item));
}

void RecvPresentItems(ByteReader& in)
{
    std::vector<GroundItem> items;
    // An unknown kind ends the loop without failing the reader, so the piles before it are still
    // laid: with three records and an unknown second one, the first appears and the third is never
    // read.
    for (int left = in.U16(); left > 0; --left)
    {
        const std::optional<GroundItem> ground = ReadGroundItem(in, ItemForm::Short);
        if (!ground)
            break;
        items.push_back(*ground);
        // Only a pile that is seen falling shows its amount.
        items.back().item.price = 0;
    }
    // One short record or absurd coordinate drops the whole list, including piles that were read
    // well.
    if (in.Failed())
        return;
    for (const GroundItem& ground : items)
        Lay(ground, true);
}

void RecvDrop(ByteReader& in)
{
    std::optional<GroundItem> ground = ReadGroundItem(in, ItemForm::Long);
    if (in.Failed() || !ground)
        return;

    ItemInstance& item = ground->item;
    // Only the height is replaced by that of the ground below; X and Z stay as sent. It must
    // happen before Lay, which passes the item on to Setup.
    item.posY = OnGround({item.posX, item.posY, item.posZ}).y;
    PlayOwnItemSound(item.itemId);
    Lay(*ground, false);
}

void RecvGroundOwner(ByteReader& in)
{
    const uint16_t groundId = in.U16();
    const int32_t ownerSid = in.I32();
    if (!in.Failed())
        g_pDropedItemMgr->SetOwner(groundId, ownerSid);
}

void RemoveGroundItems(ByteReader& in, int count)
{
    // The caller gives the count, since the two packets differ: GroundSub::Gone names a single
    // pile, GroundItemsGone puts a 16-bit count before its ids.
    for (const uint16_t groundId : in.Array<uint16_t>(count))
        g_pDropedItemMgr->Remove(groundId);
}

void RecvItemChange(ByteReader& in)
{
    if (RecvChangedItem(in, kMessageItemChanged))
        g_pUIHandler->HideExisting<CUIItemChange>();
}

void RecvItemChange2(ByteReader& in)
{
    if (RecvChangedItem(in, kMessageSecondItemChanged))
        g_pUIHandler->HideExisting<CUIItemChange2>();
}

void RecvOtherItems(ByteReader& in)
{
    const auto sub = in.Read<OtherItemsSub>();
    const bool accepted = ReadResult(in);
    // The order matters: Arrives() is called just for a View reply, and before the result is
    // considered, so that a refused reply is also reported as arrived.
    if (sub != OtherItemsSub::View || !g_pUIHandler->GetUIOtherItemView()->awaited.Arrives() || !accepted)
        return;

    // The count goes through CheckCount with the size of a long-form record before the vector is
    // sized by it.
    std::vector<ItemInstance> items(in.CheckCount(in.U8(), ItemInstance::kLongFormSize));
    for (ItemInstance& item : items)
        item.Read(in);
    if (in.Failed())
        return;

    g_pUIHandler->GetUIOtherItemView()->ShowItems(items);
}

void RecvMoney(ByteReader& in)
{
    in.Skip(1);
    const int64_t money = in.I64();
    const int64_t storedMoney = in.I64();
    if (in.Failed())
        return;

    // Carried and stored money come in one packet and are replaced as a pair, so the two totals
    // never mix old and new.
    g_pMyPlayer->m_llMoney = money;
    g_SecondInventory.money = storedMoney;
}

void RecvNpcShop(ByteReader& in)
{
    const auto sub = in.Read<NpcShopSub>();
    const uint16_t result = in.U16();
    if (in.Failed() || (sub != NpcShopSub::Buy && sub != NpcShopSub::Sell))
        return;

    // The matching wait ends before the result is judged, so a refused deal doesn't leave it
    // pending. Buying and selling wait separately, and other subs touch neither.
    const bool bought = sub == NpcShopSub::Buy;
    (bought ? g_PendingItems.buy : g_PendingItems.sell).End();
    if (AcceptResult(result))
        RecvShopDeal(in, bought);
}

void RecvCashShop(ByteReader& in)
{
    const auto sub = in.Read<CashShopSub>();
    const bool failed = !ReadResult(in);
    if (in.Failed())
        return;

    // Open, Close, Balance and BuyOnPage report a failure to the shop window; Buy and Stock end
    // quietly here. The amounts or the item are read only on success.
    switch (sub)
    {
    case CashShopSub::Open:
    case CashShopSub::Close: return g_pUIHandler->OnZazaCashCommand(sub, failed);
    case CashShopSub::Balance:
        return failed ? g_pUIHandler->OnZazaCashCommand(sub, true) : RecvCashAmounts(in, sub);
    case CashShopSub::BuyOnPage:
        return failed ? g_pUIHandler->OnZazaCashCommand(sub, true) : RecvCashItem(in, sub);
    case CashShopSub::Buy:
        if (!failed)
            RecvCashItem(in, sub);
        return;
    case CashShopSub::Stock:
        if (!failed)
            RecvCashAmounts(in, sub);
        return;
    }
}

void RecvBagSlot(ByteReader& in)
{
    if (in.Read<SortSub>() != SortSub::Slot)
        return;

    const ItemInstance item = ReadItem(in);
    // A sort arrives as one packet per slot. With three slots, the first two only store their item
    // and return; the third has this flag set and brings the windows up to date.
    const bool last = in.Bool8();
    const bool recount = in.U8() == kRecount;
    in.Skip(2);
    if (in.Failed())
        return;

    // A sort may be answered when nobody waits for it any longer.
    if (!last && g_PendingItems.refill.HasRunOut())
        g_PendingItems.refill.Restart();
    ApplyListedItem(item);
    if (!last)
        return;

    CUIChrInventory_New* bag = g_pUIHandler->GetInventory();
    // Without a recount the refill wait stays as it is and the quick slots aren't told, though the
    // bag is still redrawn below.
    if (recount)
    {
        g_PendingItems.refill.End();
        g_pUIHandler->GetUIQuickSlot()->OnBagSorted();
    }
    bag->RefreshSlots();
    bag->RestoreTimedItems();
    g_pUIHandler->GetUIAuto2()->RefreshSlots();
    SyncGroupCooldowns();
}

void RecvInven2Slot(ByteReader& in)
{
    if (in.Read<SortSub>() != SortSub::Slot)
        return;

    const ItemInstance item = ReadItem(in);
    const bool last = in.Bool8();
    if (in.Failed())
        return;

    // Each slot is stored at once, but the window hears of the sort only with the last one.
    ApplyListedItem(item);
    if (last)
        g_pUIHandler->GetUIChrInventory2()->OnSorted();
}

void RecvServersToMoveTo(ByteReader& in)
{
    constexpr uint8_t kServerCount = 5;
    const uint8_t current = in.U8();
    std::vector<uint8_t> offered;
    // The flag is read before the comparison, so the current server's byte is consumed as well;
    // otherwise later flags would shift by one. With current 1 and flags 1, 1, 0, 0, 1 the list is
    // 0 and 4.
    for (uint8_t server = 0; server < kServerCount; ++server)
        if (in.Bool8() && server != current)
            offered.push_back(server);
    if (in.Failed())
        return;

    g_pUIHandler->GetUIItemServerMove()->SetVisible(true);
    g_pUIHandler->GetUIItemServerMove()->SetServerList(offered);
}

void RecvServerMove(ByteReader& in)
{
    const auto sub = in.Read<ServerMoveSub>();
    if (sub == ServerMoveSub::Servers)
        RecvServersToMoveTo(in);
    else if (sub == ServerMoveSub::Requirements)
    {
        CUIItemServerMove::Requirements requirements{};
        // The array's own size decides how many bytes are read, so changing it changes the
        // expected packet layout.
        for (uint8_t& met : requirements)
            met = in.U8();
        if (!in.Failed())
            g_pUIHandler->GetUIItemServerMove()->SetRequirements(requirements);
    }
}

void RecvQuickSlotDelay(ByteReader& in)
{
    // Delays for other players are dropped here, before the kind is even read.
    if (!IsMyPlayerSid(in.U16()))
        return;

    const auto sub = in.Read<QuickSlotDelaySub>();
    if (sub == QuickSlotDelaySub::Skill)
    {
        const int32_t skillId = in.I32();
        const uint32_t seconds = in.U32();
        if (!in.Failed())
            g_pUIHandler->GetUIQuickSlot()->StartSkillDelay(skillId, static_cast<float>(seconds));
    }
    else if (sub == QuickSlotDelaySub::Global)
    {
        const uint32_t seconds = in.U32();
        if (!in.Failed())
            g_pUIHandler->GetUIQuickSlot()->StartGlobalDelay(seconds);
    }
}

void RecvQuickSlots(ByteReader& in)
{
    const auto sub = in.Read<QuickSlotSub>();
    if (in.Failed())
        return;

    // A Save reply only raises the flag for the exit countdown. A Load reply leaves the rest of
    // the packet to the quick slot window, which reads it from this same reader.
    if (sub == QuickSlotSub::Save)
        g_ExitCountdown.quickSlotsSaved = true;
    else if (sub == QuickSlotSub::Load)
        g_pUIHandler->GetUIQuickSlot()->LoadFromServer(in);
}

void RecvGroundItems(ByteReader& in)
{
    // Each kind has its own layout and its own reader; a value not listed falls through and
    // changes nothing.
    switch (in.Read<GroundSub>())
    {
    case GroundSub::Present: return RecvPresentItems(in);
    case GroundSub::Drop: return RecvDrop(in);
    case GroundSub::Owner: return RecvGroundOwner(in);
    case GroundSub::Gone: return RemoveGroundItems(in, 1);
    }
}

void RecvGroundItemsGone(ByteReader& in)
{
    // The count is read as an argument, before the call begins, so the reader already stands at
    // the first id.
    RemoveGroundItems(in, in.U16());
}
}  // namespace

// The handlers above are local to this file and are reached through this table alone, so a new one
// needs a row here. The rows are static and outlive the call.
PacketRows ItemPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::QuickSlotDelay, RecvQuickSlotDelay},
        {Command::NpcShop, RecvNpcShop},
        {Command::ItemChange, RecvItemChange},
        {Command::ItemChange2, RecvItemChange2},
        {Command::OtherItems, RecvOtherItems},
        {Command::Money, RecvMoney},
        {Command::CashShop, RecvCashShop},
        {Command::GroundItems, RecvGroundItems},
        {Command::BagSlot, RecvBagSlot},
        {Command::GroundItemsGone, RecvGroundItemsGone},
        {Command::Inven2Slot, RecvInven2Slot},
        {Command::ServerMove, RecvServerMove},
        {Command::QuickSlots, RecvQuickSlots},
    };
    return kRows;
}
