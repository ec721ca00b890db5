// The replies of the windows in which items are made or changed.

#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "net/commands/CraftingCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/ReplyEffects.h"
#include "packets/WireRecords.h"
#include "windows/crafting/UIItemChangeDress.h"
#include "windows/crafting/UIItemCube.h"
#include "windows/crafting/UIItemFood.h"
#include "windows/crafting/UIItemHandover.h"
#include "windows/crafting/UIItemMaking.h"
#include "windows/crafting/UIItemMakingInv.h"
#include "windows/crafting/UIItemMix.h"
#include "windows/crafting/UIItemPetUpgrade.h"
#include "windows/crafting/UIItemProduction.h"
#include "windows/crafting/UIItemSocket.h"
#include "windows/crafting/UIItemUpgrade.h"
#include "windows/crafting/UIItemUpgradeInv.h"
#include "windows/crafting/UIItemUpgradeSocket.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

namespace
{
// Both upgrade replies pass this to Refuse as the silent result, so a refusal with this code ends
// the work without a message.
constexpr uint16_t kNoUpgrade = 11;
constexpr uint16_t kMelted = 4200;
constexpr uint16_t kMeltingFailed = 4203;
constexpr uint16_t kStonesTakenOut = 4300;
constexpr uint16_t kTakingOutFailed = 4301;
constexpr int32_t kMessageGotMoneyByMelting = 4202;
constexpr int32_t kMessageOptionsTakenBack = 53104;

constexpr int32_t kSoundFineFind = 17;
constexpr int32_t kSoundDone = 19;
constexpr int32_t kSoundFailed = 44;

// The items stay as they are. Of one sort of refusal the player is not told.
void Refuse(CraftingWnd& window, uint16_t result, uint16_t silentResult)
{
    // AcceptResult is called here only for what it tells the player; its answer is not needed, as
    // the refusal is already settled.
    if (result != silentResult)
        AcceptResult(result);
    // The work ends for silent refusals too, or the window would go on waiting for a reply that
    // has already come.
    window.EndWork();
}

// The result code doubles as the message number, while the sound follows the flag read from the
// packet. The two are passed separately because a caller may not derive one from the other.
void TellOutcome(uint16_t result, bool succeeded)
{
    g_pMsgMgr->ShowWarning(result);
    PlayOwnSound(succeeded ? kSoundDone : kSoundFailed);
}

// ---- Upgrades

void RecvUpgrade(ByteReader& in, uint16_t result)
{
    constexpr uint16_t kSucceeded = 4001;
    constexpr uint16_t kFailed = 4002;
    constexpr uint16_t kWeakened = 4007;
    constexpr uint16_t kUnchanged = 4020;

    CUIItemUpgrade& window = *g_pUIHandler->GetUIItemUpgrade();
    const bool isOutcome = IsOneOf(result, kSucceeded, kFailed);
    if (!isOutcome && !IsOneOf(result, kWeakened, kUnchanged))
        return Refuse(window, result, kNoUpgrade);

    // The byte must be read first. With the operands swapped, results 4007 and 4020 would skip it
    // and the item behind it would be read one byte off. For those two the item survives whatever
    // the byte says: 4007 with 0 still gives true, 4002 with 0 gives false.
    const bool survived = in.Bool8() || !isOutcome;
    // The flag decides the layout: a surviving item comes in full, a lost one only as its id.
    const ItemInstance item = survived ? ReadItem(in) : ItemInstance{.itemId = in.I32()};
    // Nothing has been told or stored up to here, so a packet that is cut short only ends the
    // work.
    if (in.Failed())
        return window.EndWork();

    // Weakened and unchanged items get the message without either of the two sounds.
    if (isOutcome)
        TellOutcome(result, survived);
    else
        g_pMsgMgr->ShowWarning(result);
    // A lost item is not written to the bag here; the window learns of the loss through the true
    // passed below.
    if (survived)
        g_pMyPlayer->UpdateInvenItem(item);
    window.OnUpgradeResult(!survived);
}

// Works like RecvUpgrade, but has no list of known results: any result with data behind it counts
// as an outcome, and the flag alone decides between a whole pet and a bare id.
void RecvPetUpgrade(ByteReader& in, uint16_t result)
{
    CUIItemPetUpgrade& window = *g_pUIHandler->GetUIItemPetUpgrade();
    // A refusal has nothing behind it.
    if (result == kNoUpgrade || in.AtEnd())
        return Refuse(window, result, kNoUpgrade);

    const bool succeeded = in.Bool8();
    const ItemInstance pet = succeeded ? ReadItem(in) : ItemInstance{.itemId = in.I32()};
    if (in.Failed())
        return window.EndWork();

    TellOutcome(result, succeeded);
    if (succeeded)
        g_pMyPlayer->UpdateInvenItem(pet);
    window.OnUpgradeResult();
}

// ---- Taking items apart

struct Yield
{
    // A fixed array, so cells that the packet does not fill stay default items and the window
    // always gets the same number of cells.
    TakeApartWnd::Results items{};
    // When set, the bonus lies in the last cell of the array, not behind the last ordinary item.
    bool hasBonus = false;  // the last of them
};

// Fails the reader when there are more than the window has cells for.
Yield ReadYield(ByteReader& in)
{
    Yield yield;
    const size_t count = in.U8();
    // The comparison is >= because the last cell is kept for the bonus. With five cells, for
    // example, four ordinary items would pass and five would fail the reader. Callers must check
    // in.Failed() before they use the yield.
    if (count >= yield.items.size())
        in.Fail();
    // The failure test keeps a count that was just rejected from writing past the array, and stops
    // at the first item that cannot be read.
    for (size_t i = 0; i < count && !in.Failed(); ++i)
        yield.items[i] = ReadItem(in);
    yield.hasBonus = in.U8() == 1;
    // With two ordinary items and a bonus, cells 0 and 1 and the last one are filled, and those
    // between stay empty.
    if (yield.hasBonus)
        yield.items.back() = ReadItem(in);
    return yield;
}

// Money and items follow only after a success, with the money first. A failed melting reads
// nothing more, yet still reaches OnMeltingDone, with an empty yield.
void RecvMelting(ByteReader& in, uint16_t result)
{
    CUIItemMakingInv& window = *g_pUIHandler->GetUIItemMakingInv();
    if (!IsOneOf(result, kMelted, kMeltingFailed))
        return Refuse(window, result, kMessageBrokenOff);

    const bool succeeded = in.U8() == 1;
    const int64_t money = succeeded ? in.I64() : 0;
    const Yield yield = succeeded ? ReadYield(in) : Yield{};
    // One check covers the flag, the money and the yield, including a yield with too many items.
    // It has to stand before the outcome is told.
    if (in.Failed())
        return window.EndWork();

    TellOutcome(result, succeeded);
    window.OnMeltingDone(yield.items);
    // A melting may bring items alone, and then no message about money is shown.
    if (money > 0)
        g_pMsgMgr->ShowWarning(kMessageGotMoneyByMelting, FormatMoney(money) + " ");
}

void RecvStonesTakenOut(ByteReader& in, uint16_t result)
{
    CUIItemUpgradeInv& window = *g_pUIHandler->GetUIItemUpgradeInv();
    if (!IsOneOf(result, kStonesTakenOut, kTakingOutFailed))
        return Refuse(window, result, kMessageBrokenOff);

    const bool succeeded = in.U8() == 1;
    // Unlike in melting, the gear is sent after a failure too, so it must be read before the yield
    // and is updated in the bag for both outcomes.
    const ItemInstance gear = ReadItem(in);
    const Yield yield = succeeded ? ReadYield(in) : Yield{};
    if (in.Failed())
        return window.EndWork();

    TellOutcome(result, succeeded);
    // This is played in addition to the sound from TellOutcome, and only a success can have a
    // bonus, since the yield is empty otherwise.
    if (yield.hasBonus)
        PlayOwnSound(kSoundFineFind);
    g_pMyPlayer->UpdateInvenItem(gear);
    window.OnResult(yield.items);
}

// ---- Sockets and options

void RecvOptionAdded(ByteReader&, uint16_t result)
{
    AcceptResult(result);
    // The window closes for refusals as well; AcceptResult has dealt with the message by then.
    g_pUIHandler->GetUIItemSocket()->SetVisible(false);
}

// Serves both the opening of a socket and the change of options, whose replies have the same
// layout. Each way out that brings no new gear calls ShowItems, so that the window shows its items
// again.
void RecvSocketWork(ByteReader& in, uint16_t result)
{
    CUIItemUpgradeSocket& window = *g_pUIHandler->GetUIItemUpgradeSocket();
    if (!AcceptResult(result))
        return window.ShowItems();

    const ItemInstance gear = ReadItem(in);
    if (in.Failed())
        return window.ShowItems();
    PlayOwnSound(kSoundDone);
    g_pMyPlayer->UpdateInvenItem(gear);
    window.OnResult();
}

void RecvOptionsTakenBack(ByteReader&, uint16_t result)
{
    // The answer is kept because the window has to show its items in either case, while the
    // closing message is for an accepted request only.
    const bool accepted = AcceptResult(result);
    g_pUIHandler->GetUIItemUpgradeSocket()->ShowItems();
    if (accepted)
        g_pMsgMgr->ShowWarning(kMessageOptionsTakenBack);
}

// ---- Production

enum class ProductionPhase : uint8_t
{
    // The numbers are those in the packet. Any other byte can be held by the enum too, and then
    // matches none of the branches below.
    Begin = 0,
    Finish = 1,
    FinishFailed = 3,
};

void RecvProduction(ByteReader& in, uint16_t result)
{
    // Existing may give null, and the reply is then still reported through AcceptResult. Every use
    // of the window below has to allow for that.
    auto* const window = g_pUIHandler->Existing<CUIItemProduction>();
    if (!AcceptResult(result))
        return window ? window->OnRefused() : void();

    const auto phase = in.Read<ProductionPhase>();
    const bool isDone = phase == ProductionPhase::Finish;
    // Only a finished round carries four bytes to pass over and then the outcome. For the other
    // phases nothing is read, and outcome stays an unused 0.
    if (isDone)
        in.Skip(4);
    const uint8_t outcome = isDone ? in.U8() : uint8_t{0};
    if (in.Failed() || !window)
        return;
    if (phase == ProductionPhase::Begin)
        window->OnWorkAllowed();
    else if (isDone)
    {
        window->OnRoundDone();
        window->PlayResultEffect(outcome);
    }
}

// The phase is read even from a refusal, because it separates a dish that failed from a request
// that was turned down. Nothing is told when the window does not exist.
void RecvCooking(ByteReader& in, uint16_t result)
{
    constexpr int32_t kMessageCooked = 4114;

    const auto phase = in.Read<ProductionPhase>();
    const bool isAccepted = IsSuccess(result);
    const bool isDone = isAccepted && phase == ProductionPhase::Finish;
    // The id follows only when a round was finished with success; otherwise 0 goes into the lookup
    // below.
    const int32_t itemId = isDone ? in.I32() : 0;
    auto* const window = g_pUIHandler->Existing<CUIItemFood>();
    if (in.Failed() || !window)
        return;

    // A dish that fails does not end the cooking.
    const bool goesOn = isDone || (!isAccepted && phase == ProductionPhase::FinishFailed);
    if (const ItemTableRow* dish = ItemTable::Find(itemId))
        g_pMsgMgr->ShowMessage(kMessageCooked, dish->name + " ");
    if (!isAccepted)
        g_pMsgMgr->ShowWarning(result);
    // Examples: a refusal in phase 3 shows its warning and goes on with OnRoundDone, a refusal in
    // phase 0 ends in OnRefused, and an accepted phase 0 starts the work.
    if (goesOn)
        window->OnRoundDone();
    else if (!isAccepted)
        window->OnRefused();
    else if (phase == ProductionPhase::Begin)
        window->OnWorkAllowed();
}

void RecvLookChange(CUIItemChangeDress::Mode mode, uint16_t result)
{
    g_pUIHandler->GetUIItemChangeDress()->OnReply(mode, IsSuccess(result));
}

void RecvHandover(ByteReader& in, uint16_t result)
{
    constexpr int32_t kMessageHandedOver = 50070;
    constexpr int32_t kMessageHandoverFailed = 50071;

    CUIItemHandover& window = *g_pUIHandler->GetUIItemHandover();
    const bool accepted = AcceptResult(result);
    // The byte is read only after an accepted result. Through the short circuit a refusal leaves
    // the reader alone.
    const bool succeeded = accepted && in.U8() == 1;
    window.EndWork();
    // An accepted reply whose byte is missing ends the work but claims neither success nor
    // failure.
    if (!accepted)
        window.SetVisible(false);
    else if (!in.Failed())
        g_pMsgMgr->ShowMessage(succeeded ? kMessageHandedOver : kMessageHandoverFailed);
}

// ---- Making

void RecvMaking(ByteReader& in, uint16_t result, int mode)
{
    constexpr uint16_t kMade = 4104;
    constexpr uint16_t kMakingFailed = 4105;

    CUIItemMaking& window = *g_pUIHandler->GetUIItemMaking();
    // Set before the result is looked at, so that the window is in the right mode for refusals
    // too. RecvItemCraft passes 0 to 3, one for each way of making.
    window.SetMode(mode);
    if (!IsOneOf(result, kMade, kMakingFailed))
        return Refuse(window, result, kMessageSuccess);

    const bool succeeded = in.Bool8();
    if (in.Failed())
        return window.EndWork();
    TellOutcome(result, succeeded);
    window.OnResult(succeeded);
}

void RecvMixture(ByteReader& in, uint16_t result)
{
    constexpr uint16_t kMixed = 4112;

    // The packet names no count, so the window is shown a single item.
    ItemInstance mixture{.count = 1};
    if (result == kMixed)
    {
        in.Skip(1);
        mixture.itemId = in.I32();
        const uint8_t option = in.U8();
        // The count is cut to the size of the array before the fill. One option value is repeated:
        // option 5 with count 3 puts 5 into the first three places and leaves the rest as they
        // were.
        const size_t count = std::min<size_t>(in.U8(), mixture.options.size());
        std::fill_n(mixture.options.begin(), count, option);
    }
    if (in.Failed())
        return;
    // Told only after the packet has been read in full, so that a broken one gives no message.
    AcceptResult(result);
    CUIItemMix& window = *g_pUIHandler->GetUIItemMix();
    result == kMixed ? window.ShowResult(mixture) : window.OnRefused();
}

void RecvFromCube(ByteReader& in, uint16_t result)
{
    constexpr int32_t kMessageCubeFailed = 50097;
    constexpr Color kColour = 0xFF32FF00;

    if (!AcceptResult(result))
        return;
    const int32_t itemId = in.I32();
    if (in.Failed())
        return;
    // Id 0 is a regular answer and means that nothing came out. An id that the item table does not
    // know is passed over without a message.
    if (itemId == 0)
        g_pMsgMgr->ShowMessage(kMessageCubeFailed, "", kColour);
    else if (const ItemTableRow* row = ItemTable::Find(itemId))
        g_pMsgMgr->ShowMessage(kMessageGotItem, row->name, kColour);
}

// ---- In the bag itself

void RecvGained(ByteReader& in, uint16_t result)
{
    if (!AcceptResult(result))
        return;
    const ItemInstance item = ReadItem(in);
    if (in.Failed())
        return;
    g_pMyPlayer->AddInvenItem(item);
    g_pUIHandler->SetInfo(InfoButton::Inventory, false);
}

void RecvChangedForMoney(ByteReader& in, uint16_t result)
{
    if (!AcceptResult(result))
        return;
    const ItemInstance item = ReadItem(in);
    const int64_t money = in.I64();
    // Item and money are stored together or not at all.
    if (in.Failed())
        return;
    g_pMyPlayer->UpdateInvenItem(item);
    // The packet carries the new total, which replaces the old one and must not be added to it.
    g_pMyPlayer->m_llMoney = money;
}

// All replies begin with the kind and a 16-bit result. The handlers read on from there, each by
// its own layout, so the reader must not be moved in between.
void RecvItemCraft(ByteReader& in)
{
    const auto sub = in.Read<ItemCraftSub>();
    const uint16_t result = in.U16();
    if (in.Failed())
        return;

    switch (sub)
    {
    case ItemCraftSub::Upgrade: return RecvUpgrade(in, result);
    case ItemCraftSub::UpgradePet: return RecvPetUpgrade(in, result);
    case ItemCraftSub::Melt: return RecvMelting(in, result);
    case ItemCraftSub::TakeStonesOut: return RecvStonesTakenOut(in, result);
    case ItemCraftSub::AddOption: return RecvOptionAdded(in, result);
    case ItemCraftSub::OpenSocket:
    case ItemCraftSub::ChangeOptions: return RecvSocketWork(in, result);
    case ItemCraftSub::TakeOptionsBack: return RecvOptionsTakenBack(in, result);
    case ItemCraftSub::Produce: return RecvProduction(in, result);
    case ItemCraftSub::Cook: return RecvCooking(in, result);
    case ItemCraftSub::TakeLook: return RecvLookChange(CUIItemChangeDress::Mode::TakeLook, result);
    case ItemCraftSub::RestoreLook: return RecvLookChange(CUIItemChangeDress::Mode::RestoreLook, result);
    case ItemCraftSub::HandOver: return RecvHandover(in, result);
    case ItemCraftSub::Make: return RecvMaking(in, result, 0);
    case ItemCraftSub::MakeWithStones: return RecvMaking(in, result, 1);
    case ItemCraftSub::MakeFine: return RecvMaking(in, result, 2);
    case ItemCraftSub::MakeFineWithStones: return RecvMaking(in, result, 3);
    case ItemCraftSub::Mix: return RecvMixture(in, result);
    // The cube is opened and closed whatever the result says.
    case ItemCraftSub::OpenCube: return g_pUIHandler->GetUIItemCube()->SetVisible(true);
    case ItemCraftSub::CloseCube: return g_pUIHandler->GetUIItemCube()->OnClosed();
    case ItemCraftSub::FillCube: return RecvFromCube(in, result);
    case ItemCraftSub::GainItem: return RecvGained(in, result);
    case ItemCraftSub::ChangeForMoney: return RecvChangedForMoney(in, result);
    // An unknown kind is dropped with the rest of its packet.
    default: break;
    }
}
}  // namespace

PacketRows CraftingPackets()
{
    // The table is static, so it outlives the call whatever PacketRows keeps of it.
    static constexpr PacketRow kRows[] = {
        {Command::ItemCraft, RecvItemCraft},
    };
    return kRows;
}
