// The trade with another player.

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "net/EntryWait.h"
#include "net/PacketFields.h"
#include "net/commands/TradeCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "settings/OptionMgr.h"
#include "ui/Invitations.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/Trade.h"
#include "world/characters/CharacterRef.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
enum class TradeReply : uint8_t
{
    Invited = 1,
    Opened = 2,
    Cancelled = 3,
    Item = 4,
    Money = 6,
    ItemTakenBack = 8,
    Locked = 9,
    Completed = 16,
    BothLocked = 19,
};

constexpr int32_t kMessageCancelled = 2009;
constexpr int32_t kMessageTraded = 30069;
constexpr int32_t kMessageTradeFailed = 30070;

CUIItemExchange& Window()
{
    return *g_pUIHandler->GetUIItemExchange();
}

// ---- The question

void SendAnswer(int requesterSid, bool accept)
{
    Send(Request(Command::Trade, TradeSub::Answer).U8(accept).U16(requesterSid));
}

// The trade may belong to somebody else by the time the question is answered. It is changed only
// if this requester is still the partner, but the answer is sent in any case.
void OnInviteAnswer(int requesterSid, bool accept)
{
    if (g_Trade.partnerSid == requesterSid && accept)
        g_Trade.opening.Restart();
    else if (g_Trade.partnerSid == requesterSid)
        g_Trade = {};
    SendAnswer(requesterSid, accept);
}

// A partner already noted in g_Trade counts as busy even before a window is open, so a second
// invitation cannot push out the first.
bool IsFreeToTrade()
{
    return MayBeginWithAnother() && g_pMyPlayer->m_iFollowSid == kNoSid &&
           !g_pUIHandler->IsAnyVisible<CUINPCConver>() && g_Trade.partnerSid == Trade::kNobody &&
           !Window().IsTrading();
}

// Whom the player has asked cannot trade now. Somebody else can.
void OnRequestRefused()
{
    // With an inviter set, g_Trade describes another player's invitation and not the refused
    // request, so it must stay.
    if (g_Trade.inviterSid == Trade::kNobody && !Window().IsTrading())
        g_Trade = {};
}

void OnInvited(ByteReader& in)
{
    const int requesterSid = in.U16();
    // Who asks again has the first question's answer, or will get it.
    if (in.Failed() || requesterSid == g_Trade.inviterSid)
        return;
    // Refuses at once without a question when the player has trades switched off or is busy.
    if (!g_pOptionMgr->tradePermit || !IsFreeToTrade())
        return SendAnswer(requesterSid, false);

    const CLifeEntity* requester = g_pLifeEntityMgr->Find(requesterSid);
    if (!requester || requester->IsMyPlayer())
        return;
    // As partner the requester keeps others out through IsFreeToTrade; as inviter he is recognised
    // when he asks again. Fields not named here return to their defaults.
    g_Trade = {.partnerSid = requesterSid, .inviterSid = requesterSid};
    g_Trade.opening.Begin();
    g_Trade.question = g_Invitations.Ask(
        Invitation::Trade, static_cast<uint32_t>(requesterSid), kMessageHasOffer, requester->GetName(),
        [requesterSid, asked = CharacterRef(*requester)](bool accept) {
            // A yes counts only if the requester can still be found and the player is still free.
            // The character may be gone by then, hence the reference that is looked up again
            // instead of a pointer.
            OnInviteAnswer(requesterSid, accept && asked.Find() && MayBeginWithAnother());
        });
}

// ---- The trade

void OnOpened(bool failed)
{
    if (failed)
    {
        // One that is open ends in its own way.
        if (!Window().IsTrading())
            g_Trade = {};
        return;
    }
    if (Window().IsVisible())
        return;  // said twice; opening anew would forget what has been offered
    // The player may have become busy since agreeing. The trade is then called off before any
    // window opens.
    if (!MayBeginWithAnother())
        return void(SendCommand(Request(Command::Trade, TradeSub::Cancel)));

    CUIHandler& ui = *g_pUIHandler;
    Window().SetVisible(true);
    ui.StopInfoAlerts();
    ui.GetInventory()->SetVisible(true);
    ui.GetInventory()->Dock(Window());
    g_Trade.opening.End();
}

void CloseWindows()
{
    // Also takes back a question still on the screen, since a trade can be cancelled before it was
    // answered.
    g_Trade.question.Withdraw();
    // A player who has closed the trade may have opened the bag for something else.
    const bool wasShown = Window().IsVisible();
    Window().EndTrade();
    Window().SetVisible(false);
    if (wasShown)
        g_pUIHandler->GetInventory()->SetVisible(false);
}

void OnCancelled(uint16_t result)
{
    CloseWindows();
    g_pMsgMgr->ShowWarning(result == kMessageNoRoom ? kMessageNoRoom : kMessageCancelled);
}

void OnItem(ByteReader& in, bool failed)
{
    const int ownerSid = in.U16();
    const uint8_t cell = in.U8();
    // All fields are read before the window is asked, for refused offers as well, as both cases
    // share one layout.
    const ItemInstance item = ReadItem(in);
    if (in.Failed() || !Window().IsTrading())
        return;
    if (failed)
        Window().RefuseOffer(ownerSid, item);
    else
        Window().AddItem(ownerSid, item, cell);
}

// What one side has put in, taken back or locked.
void OnSide(ByteReader& in, TradeReply sub)
{
    const int ownerSid = in.U16();
    // Money takes eight bytes, a cell or a lock just one. The common variable is cast back below:
    // value 3 is cell 3 for an item taken back, and for a lock only 1 means locked.
    const int64_t value = sub == TradeReply::Money ? in.I64() : in.U8();
    if (in.Failed() || !Window().IsTrading())
        return;
    if (sub == TradeReply::Money)
        Window().SetMoney(ownerSid, value);
    else if (sub == TradeReply::ItemTakenBack)
        Window().RemoveItem(ownerSid, static_cast<size_t>(value));
    else
        Window().SetLock(ownerSid, value == 1);
}

void OnCompleted(ByteReader& in, bool failed)
{
    if (failed)
    {
        CloseWindows();
        g_pMsgMgr->ShowWarning(kMessageTradeFailed);
        return;
    }

    const int64_t money = in.I64();
    std::vector<ItemInstance> received(in.CheckCount(in.U8(), ItemInstance::kLongFormSize));
    for (ItemInstance& item : received)
        item = ReadItem(in);
    // Up to here the trade is untouched. The items given away are deleted only once all the
    // received ones have been read.
    if (in.Failed())
        return;

    // Has to come before CloseWindows, which ends the trade in the window that knows the offered
    // items.
    Window().DeleteTradedItems();
    CloseWindows();
    for (const ItemInstance& item : received)
        g_pMyPlayer->AddInvenItem(item);
    // This is the new total, not the sum that changed hands.
    g_pMyPlayer->m_llMoney = money;
    g_pMsgMgr->ShowMessage(kMessageTraded);
}

void RecvTrade(ByteReader& in)
{
    const auto sub = in.Read<TradeReply>();
    const uint16_t result = in.U16();
    if (in.Failed())
        return;
    // Handled ahead of AcceptResult, because OnCancelled chooses the message itself and would
    // otherwise be the second to speak.
    if (sub == TradeReply::Cancelled)
        return OnCancelled(result);

    const bool failed = !AcceptResult(result);
    switch (sub)
    {
    case TradeReply::Invited: return failed ? OnRequestRefused() : OnInvited(in);
    case TradeReply::Opened: return OnOpened(failed);
    case TradeReply::Item: return OnItem(in, failed);
    case TradeReply::Money:
    case TradeReply::ItemTakenBack: return failed ? void() : OnSide(in, sub);
    // A lock goes through even with a failed result, and the byte in the packet decides: 0 unlocks
    // that side. Failed replies about money or items taken back are dropped instead.
    case TradeReply::Locked: return OnSide(in, sub);
    case TradeReply::Completed: return OnCompleted(in, failed);
    case TradeReply::BothLocked:
        // Hidden, it is being called off.
        if (!failed && Window().IsVisible())
            Window().AskConfirm();
        return;
    default: return;
    }
}
}  // namespace

PacketRows ExchangePackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::Trade, RecvTrade},
    };
    return kRows;
}
