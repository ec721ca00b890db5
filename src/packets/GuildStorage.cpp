/*
 * Applies the server's replies about the guild storehouse to the player's items, the shared
 * g_GuildStorehouse and the storehouse window. RecvGuildStorage looks the sub-command up in
 * kReplies, reads the result first and calls the handler only on success. Handlers that read
 * fields check the reader before they change anything, so a packet that is cut short leaves the
 * state as it was. The contents come as a whole list, single moves and sums of money as smaller
 * replies.
 */
#include "packets/GuildStorage.h"

#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/GuildCommands.h"
#include "packets/WireRecords.h"
#include "platform/Desktop.h"
#include "windows/items/UIMunpaInventory.h"
#include "windows/shell/OpenWithBag.h"
#include "windows/shell/UIHandler.h"
#include "world/GuildStorehouse.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

namespace
{
// Two numbers that nothing is known about.
constexpr size_t kUnusedSize = 2 * sizeof(int32_t);

CUIMunpaInventory& Window()
{
    return *g_pUIHandler->GetUIMunpaInventory();
}

void WarnOfExcess()
{
    constexpr int32_t kTableTextCaption = 3;
    constexpr int32_t kTableTextTooManyItems = 264;
    platform::ShowSystemMessage(GetTableString(kTableTextCaption), GetTableString(kTableTextTooManyItems));
}

void RecvOpened(ByteReader& in)
{
    constexpr size_t kTooltipSize = 20;
    in.Skip(kUnusedSize);
    std::vector<ItemInstance> items(in.CheckCount(in.U16(), ItemInstance::kLongFormSize));
    for (ItemInstance& item : items)
        item = ReadItem(in);
    const std::string tooltip = in.FixedText(kTooltipSize);
    if (in.Failed() || !Window().TakesContents())
        return;

    // The warning does not stop the update. The loop below goes by slot, so an item whose slot
    // lies outside kStorage, or a second one for the same slot, is passed over.
    if (items.size() > item_slot::kStorage.Count())
        WarnOfExcess();
    for (const int slot : item_slot::kStorage)
    {
        const auto sent = std::ranges::find(items, slot, &ItemInstance::slot);
        const ItemInstance* known = g_pMyPlayer->GetStorageItem(slot);
        // What has stayed in its place may be on the pointer.
        if (known && sent != items.end() && *known == *sent)
            continue;
        g_pMyPlayer->DeleteStorageItem(slot);
        if (sent != items.end())
            g_pMyPlayer->AddStorageItem(*sent);
    }
    g_GuildStorehouse.tooltip = tooltip;
    g_GuildStorehouse.isOpen = true;
    // News from another member leaves the windows where the player has put them.
    if (!Window().IsVisible())
        OpenWithBag(Window());
}

// A reply that comes twice, or too late, finds no item to move or its place taken, and does nothing.
void MoveItem(uint8_t kind, uint16_t first, uint16_t second)
{
    CMyPlayer& me = *g_pMyPlayer;
    // A copy is needed because the item is deleted from its old place before it is added to the
    // new one.
    const auto copyOf = [](const ItemInstance* item) { return item ? std::optional(*item) : std::nullopt; };
    const auto atSlot = [](ItemInstance item, uint16_t slot) {
        item.slot = slot;
        return item;
    };

    // Between bag and storehouse, first is the bag slot and second the storage slot, whichever way
    // the item goes. Only for kWithin are both storage slots, from first to second.
    switch (kind)
    {
    case storage_move::kFromBag:
        if (const auto item = copyOf(me.GetInvenItem(first));
            item && item_slot::kStorage.Holds(second) && !me.GetStorageItem(second))
        {
            me.DeleteInvenItem(first);
            me.AddStorageItem(atSlot(*item, second));
        }
        break;
    case storage_move::kToBag:
        if (const auto item = copyOf(me.GetStorageItem(second));
            item && first < item_slot::kCount && !me.GetInvenItem(first))
        {
            me.DeleteStorageItem(second);
            me.AddInvenItem(atSlot(*item, first));
        }
        break;
    case storage_move::kWithin:
        if (const auto item = copyOf(me.GetStorageItem(first));
            item && first != second && item_slot::kStorage.Holds(second))
        {
            // TakeAnswer stands first in the condition below, so it is called even if the target
            // is free. An occupied target is exchanged only if it accepts the pair: with 3 and 7,
            // the item of 3 goes to 7 and that of 7 to 3.
            const auto other = copyOf(me.GetStorageItem(second));
            // An exchange leaves an item in both places.
            if (!g_GuildStorehouse.askedSwaps.TakeAnswer(first, second) && other)
                break;
            me.DeleteStorageItem(first);
            me.AddStorageItem(atSlot(*item, second));
            if (other)
                me.AddStorageItem(atSlot(*other, first));
        }
        break;
    default: break;
    }
}

void RecvMoved(ByteReader& in)
{
    in.Skip(kUnusedSize);
    const uint8_t kind = in.U8();
    const uint16_t first = in.U16();
    const uint16_t second = in.U16();
    if (!in.Failed())
        MoveItem(kind, first, second);
}

void RecvMoney(ByteReader& in)
{
    in.Skip(kUnusedSize);
    if (const int64_t stored = in.I64(); !in.Failed())
        g_GuildStorehouse.money = stored;
}

void RecvMoneyMoved(ByteReader& in)
{
    // Both are new totals and not the amount moved, so they replace the old figures. This reply
    // has no unused numbers in front.
    const int64_t own = in.I64();
    const int64_t stored = in.I64();
    if (in.Failed())
        return;
    g_pMyPlayer->m_llMoney = own;
    g_GuildStorehouse.money = stored;
}

void RecvRented(ByteReader&)
{
    constexpr int32_t kMessageRented = 8088;
    g_pMsgMgr->ShowMessage(kMessageRented);
}

void RecvClosed(ByteReader&)
{
    g_GuildStorehouse.isOpen = false;
}

// What follows a success.
struct Reply
{
    GuildSub sub;
    void (*receive)(ByteReader& in);
};
constexpr Reply kReplies[] = {
    {GuildSub::OpenStorage, RecvOpened}, {GuildSub::MoveStorageItem, RecvMoved},
    {GuildSub::StoredMoney, RecvMoney},  {GuildSub::StorageMoney, RecvMoneyMoved},
    {GuildSub::RentStorage, RecvRented}, {GuildSub::CloseStorage, RecvClosed},
};
}  // namespace

bool RecvGuildStorage(GuildSub sub, ByteReader& in)
{
    // This one stands outside kReplies because the contents are asked for again whatever the
    // result says, as long as it could be read.
    if (sub == GuildSub::StorageOutOfDate)
    {
        ReadResult(in);
        if (!in.Failed())
            Window().RequestContents();
        return true;
    }

    const auto* const reply = std::ranges::find(kReplies, sub, &Reply::sub);
    if (reply == std::end(kReplies))
        return false;
    // A refusal counts as handled too: the handler is left out, but the answer is still true.
    if (ReadResult(in))
        reply->receive(in);
    return true;
}
