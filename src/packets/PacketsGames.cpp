// Games, events, the calendar and hunting by itself.

#include "base/Log.h"
#include "data/MsgMgr.h"
#include "data/Placeholder.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/commands/GameCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/ReplyEffects.h"
#include "packets/WireRecords.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIMemorial.h"
#include "windows/events/AutoHunter.h"
#include "windows/events/UIBoardGame.h"
#include "windows/events/UIChamhap.h"
#include "windows/events/UIDicePlay.h"
#include "windows/events/UIEventProgress.h"
#include "windows/events/UIPrice.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayStats.h"

#include <fmt/format.h>

namespace
{
// ---- The mixing game

constexpr int32_t kMessagePrize = 31001;

enum class MixSub : uint8_t
{
    Item = 1,
    Money = 2,
    Lost = 3,
    Granted = 4,
    Answer = 5,
    Value = 6,
    Experience = 7,
    SecondPrize = 8,
    ExperienceOver = 9,
};

// What has come of the game, also in its window.
void ShowOutcome(int32_t messageId, const std::string& line, const std::string& result)
{
    g_pMsgMgr->ShowWarning(messageId, line);
    g_pUIHandler->GetUIChamhap()->SetResultText(result);
}

void ShowLost()
{
    constexpr int32_t kMessageLost = 31002;
    constexpr int32_t kTableTextLost = 314;
    constexpr int32_t kSoundLost = 205;
    g_pMsgMgr->ShowWarning(kMessageLost);
    CUIChamhap& game = *g_pUIHandler->GetUIChamhap();
    game.SetResultText(GetTableString(kTableTextLost));
    game.OnLost();
    PlayOwnSound(kSoundLost);
}

void RecvMixedItem(ByteReader& in)
{
    // The item and the money replies both begin with these five bytes, which are not used. Item id
    // or amount starts right after them.
    in.Skip(sizeof(uint32_t) + sizeof(uint8_t));
    const int32_t itemId = in.I32();
    const int count = in.U8();
    const ItemTableRow* row = ItemTable::Find(itemId);
    // An item that the table does not know is dropped entirely: without a row there is no name to
    // show, and the statistics do not count it either.
    if (in.Failed() || !row)
        return;
    ShowOutcome(kMessagePrize, fmt::format(" [{}] ", row->name), row->name);
    g_pPlayStats->AddItem(itemId, count);
}

void RecvMixedMoney(ByteReader& in)
{
    constexpr int32_t kTableTextMoney = 317;
    constexpr int32_t kTableTextMoneyWon = 318;
    in.Skip(sizeof(uint32_t) + sizeof(uint8_t));
    const int64_t amount = in.I64();
    // Nothing is shown or counted for an amount of zero or less.
    if (in.Failed() || amount <= 0)
        return;
    ShowOutcome(
        kMessagePrize,
        fmt::format("{}[{}] ", GetTableString(kTableTextMoney), FormatMoney(amount, MoneyWords::NoCurrency)),
        GetTableString(kTableTextMoneyWon));
    // This goes into the statistics only. The player's own money is not touched here, unlike in
    // RecvRoll.
    g_pPlayStats->AddMoney(amount);
}

void RecvMixAnswer(ByteReader& in)
{
    const bool good = in.U8() != 0;
    if (in.Failed())
        return;
    constexpr int32_t kMessageGood = 31004;
    constexpr int32_t kMessageBad = 31005;
    constexpr int32_t kTableTextGood = 316;
    constexpr int32_t kTableTextBad = 315;
    g_pMsgMgr->ShowWarning(good ? kMessageGood : kMessageBad);
    g_pUIHandler->GetUIChamhap()->SetResultText(GetTableString(good ? kTableTextGood : kTableTextBad));
    g_pUIHandler->GetUIChamhap()->OnFurtherTry();
}

void RecvSecondPrize(ByteReader& in)
{
    constexpr int32_t kMessageSecondPrize = 31009;
    constexpr int32_t kMessageNoSecondPrize = 31010;
    const bool won = in.U8() != 0;
    // The item id follows only if there is a prize. Reading it after a loss would run past the end
    // of the packet and suppress the message that nothing was won.
    const ItemTableRow* row = won ? ItemTable::Find(in.I32()) : nullptr;
    if (in.Failed())
        return;
    // A prize whose item is not in the table falls through both branches and shows nothing.
    if (!won)
        g_pMsgMgr->ShowWarning(kMessageNoSecondPrize);
    else if (row)
        ShowOutcome(kMessageSecondPrize, fmt::format(" [{}] ", row->name), row->name);
}

void RecvChamhap(ByteReader& in)
{
    constexpr int32_t kTableTextExperience = 312;
    constexpr int32_t kTableTextExperienceWon = 313;
    constexpr int32_t kMessageExperienceOver = 31007;
    const auto sub = in.Read<MixSub>();
    // This check has to come before the switch: its default case announces a loss, so an empty
    // packet would otherwise tell the player that the game is lost.
    if (in.Failed())
        return;
    switch (sub)
    {
    case MixSub::Item: return RecvMixedItem(in);
    case MixSub::Money: return RecvMixedMoney(in);
    case MixSub::Granted: return g_pUIHandler->GetUIChamhap()->OnGranted();
    case MixSub::Answer: return RecvMixAnswer(in);
    case MixSub::Value:
        if (const int32_t value = in.I32(); !in.Failed())
            g_pMyPlayer->m_iMixGameValue = value;
        return;
    case MixSub::Experience:
        ShowOutcome(kMessagePrize, GetTableString(kTableTextExperience) + " ",
                    GetTableString(kTableTextExperienceWon));
        // Remembered until ExperienceOver comes, which is announced only if this was set.
        g_pMyPlayer->m_wonExperience = true;
        return;
    case MixSub::SecondPrize: return RecvSecondPrize(in);
    case MixSub::ExperienceOver:
        // The exchange reads the mark and clears it in one step, so the end is announced once for
        // each time that experience was won. A second ExperienceOver stays silent.
        if (std::exchange(g_pMyPlayer->m_wonExperience, false))
            g_pMsgMgr->ShowWarning(kMessageExperienceOver);
        return;
    // Lost has no case of its own. It arrives here together with every value that is not listed.
    default: return ShowLost();
    }
}

// ---- The board game

Point ReadCell(ByteReader& in)
{
    // The column comes first in the packet, then the row.
    const int column = in.I16();
    const Point cell{column, in.I16()};
    // A cell outside the board counts as a failed read. The callers therefore need only check
    // Failed() and never hand such a cell on.
    if (!BoardCells::Holds(cell))
        in.Fail();
    return cell;
}

void RecvBoardGameStart(ByteReader& in)
{
    constexpr int32_t kMessageDeclined = 41006;
    const bool accepted = in.U8() != 0;
    if (in.Failed())
        return;
    if (accepted)
        g_pUIHandler->GetUIBoardGame()->OnAccepted();
    else
        g_pMsgMgr->ShowWarning(kMessageDeclined);
}

void RecvBoardGameOver(ByteReader& in)
{
    constexpr int32_t kMessageWon = 41010;
    const uint16_t gameId = in.U16();
    const int sid = in.U16();
    if (in.Failed())
        return;
    // The winner may not be among the characters known here. Then no name is announced, but the
    // steps below still run.
    if (const CLifeEntity* winner = g_pLifeEntityMgr->Find(sid))
        g_pMsgMgr->ShowWarning(kMessageWon, winner->GetName());
    CUIBoardGame& game = *g_pUIHandler->GetUIBoardGame();
    // The packet may be about a game between others. The player's own game ends only if he is at a
    // board and the winner is himself or his opponent.
    if (g_AtGameBoard && (sid == g_pMyPlayer->GetSID() || sid == game.GetOpponentSID()))
        game.End();
    // The board in the world is burst for every finished game, whether or not the player took part
    // in it.
    BurstWorldBoard(gameId);
}

void RecvWorldMove(ByteReader& in)
{
    const uint16_t gameId = in.U16();
    const int firstSid = in.U16();
    const int secondSid = in.U16();
    const uint8_t side = in.U8();
    const Point cell = ReadCell(in);
    if (in.Failed())
        return;
    ShowWorldMove(firstSid, secondSid, gameId, side, cell);
    g_pUIHandler->GetUIBoardGame()->OnPlayersNamed(firstSid, secondSid);
}

void RecvBoardGame(ByteReader& in)
{
    const auto sub = in.Read<BoardGameSub>();
    // ReadResult is false both for a refusal and for a packet that is too short. Only a real
    // refusal is passed to the window, along with the request that it answers.
    if (!ReadResult(in))
        return in.Failed() ? void() : g_pUIHandler->GetUIBoardGame()->OnRefused(sub);
    switch (sub)
    {
    case BoardGameSub::Challenge:
        if (const int sid = in.U16(); !in.Failed())
            g_pUIHandler->GetUIBoardGame()->OnInvited(sid);
        return;
    case BoardGameSub::Answer: return RecvBoardGameStart(in);
    case BoardGameSub::Move:
        if (const Point cell = ReadCell(in); !in.Failed())
            g_pUIHandler->GetUIBoardGame()->OnOpponentMove(cell);
        return;
    case BoardGameSub::Over: return RecvBoardGameOver(in);
    case BoardGameSub::WorldMove: return RecvWorldMove(in);
    default: return;
    }
}

// ---- The calendar

void RecvDays(ByteReader& in)
{
    std::vector<CUIMemorial::Day> days;
    // The loop stops at the first failed read, so a count of 200 in a short packet does not add
    // 200 empty days.
    for (int count = in.U8(); count > 0 && !in.Failed(); --count)
    {
        CUIMemorial::Day day{.row = in.U8(), .month = in.U8(), .day = in.U8()};
        // The birthday is sent without a name. Reading one here would take bytes of the next day
        // and shift all that follow.
        if (day.row != CUIMemorial::kBirthday)
            day.name = in.Text8();
        // Rows run from the birthday up to kRowCount, both included. One outside fails the reader,
        // and with it the whole list is dropped, including the good days before it.
        if (day.row < CUIMemorial::kBirthday || day.row > CUIMemorial::kRowCount)
            in.Fail();
        days.push_back(std::move(day));
    }
    if (!in.Failed())
        g_pUIHandler->GetUIMemorial()->OnList(days);
}

void RecvMemorial(ByteReader& in)
{
    const auto sub = in.Read<MemorialSub>();
    if (sub == MemorialSub::List)
        return RecvDays(in);

    CUIMemorial& calendar = *g_pUIHandler->GetUIMemorial();
    const bool done = in.U8() != 0;
    // The number follows only a Select that succeeded. In all other cases it stays 0 and is not
    // used.
    const int days = sub == MemorialSub::Select && done ? in.I16() : 0;
    // Whether the packet has a mark byte depends on what the player was saving, which only the
    // window knows. It is therefore asked before the read and before OnSaveResult.
    const bool withMark = sub == MemorialSub::Save && calendar.IsSavingBirthday();
    // Without a mark in the packet the present one is taken, so the assignment below changes
    // nothing.
    const uint8_t plateMark = withMark ? in.U8() : g_pMyPlayer->m_byPlateMark;
    if (in.Failed())
        return;

    g_pMyPlayer->m_byPlateMark = plateMark;
    if (sub == MemorialSub::Save)
        calendar.OnSaveResult(done);
    else if (sub == MemorialSub::Delete)
        calendar.OnDeleteResult(done);
    else if (sub == MemorialSub::Select && done)
        g_pUIHandler->GetUICharacterInfo()->SetCalendarText(days, true);
}

// ---- The dice

void RecvRoll(ByteReader& in)
{
    CUIDicePlay::Result result;
    result.computerDie = in.U8();
    result.playerDie = in.U8();
    result.outcome = in.Read<CUIDicePlay::Outcome>();
    // Outcomes below Draw bring an item, the gain and the new money. A draw ends after its three
    // bytes, so nothing more may be read for it.
    const bool hasPrize = result.outcome < CUIDicePlay::Outcome::Draw;
    const ItemInstance prize = hasPrize ? ReadItem(in) : ItemInstance();
    const int64_t gain = hasPrize ? in.I64() : 0;
    // The whole sum that the player has now, not a difference. After a draw it is the present sum,
    // which the last line then writes back unchanged.
    const int64_t money = hasPrize ? in.I64() : g_pMyPlayer->m_llMoney;
    // An outcome beyond Draw has had no prize read for it, as hasPrize is false there too. It is
    // dropped before the window sees it.
    if (in.Failed() || result.outcome > CUIDicePlay::Outcome::Draw)
        return;

    CUIDicePlay& game = *g_pUIHandler->GetUIDicePlay();
    game.SetResult(result);
    game.SetPrize(prize);
    // The gain is only for display. With a gain of 500 and a money field of 1500 the player ends
    // up with 1500, whatever he had before.
    if (gain > 0)
        ShowMoneyGain(gain);
    g_pMyPlayer->m_llMoney = money;
}

void RecvDice(ByteReader& in)
{
    const auto sub = in.Read<DiceSub>();
    const uint16_t result = in.U16();
    if (in.Failed())
        return;
    // Done before the result is looked at, so that a refusal also ends the waiting.
    g_pUIHandler->GetUIDicePlay()->StopWaiting();
    // AcceptResult stands first so that it runs for every reply, not just for a roll. The dice are
    // read only if it agrees.
    if (AcceptResult(result) && sub == DiceSub::Roll)
        RecvRoll(in);
}

// ---- Bids and events

// The server tells how many have bid that amount.
PriceBid ReadBid(ByteReader& in)
{
    const int64_t amount = in.I64();
    // The flag is true for a count of 0 or 1 and false from 2 on, when somebody else has bid the
    // same amount.
    return {amount, in.U32() < 2};
}

PriceEvent ReadPriceEvent(ByteReader& in)
{
    PriceEvent event{.id = in.I32(), .prizeItemId = in.I32()};
    for (int32_t& coin : event.coinItemIds)
        coin = in.I32();
    event.description = in.Text8();
    event.start = in.Text8();
    event.end = in.Text8();
    event.state = in.Read<PriceEvent::State>();
    // These three fields are sent only for a decided event. Reading them for another state would
    // take the start of the next event for a name.
    if (event.state == PriceEvent::State::Decided)
    {
        event.winner = in.Text8();
        event.received = in.U8() != 0;
        event.winningAmount = in.I64();
    }
    return event;
}

// In the list of all events.
void ShowWhetherBidding(const CUIPrice& window)
{
    g_pUIHandler->GetUIEventProgress()->AddEvent(CUIEventBox::Kind::Bidding, 0, window.IsBidding());
}

void RecvPriceEvents(ByteReader& in)
{
    std::vector<PriceEvent> events;
    // The count is signed; zero or less means no events. The bids are still read after them.
    for (int count = in.I16(); count > 0 && !in.Failed(); --count)
        events.push_back(ReadPriceEvent(in));
    // The bids are kept aside until the whole packet is read, then added after SetEvents, because
    // each belongs to an event by its id.
    std::vector<std::pair<int32_t, PriceBid>> bids;
    for (int count = in.I16(); count > 0 && !in.Failed(); --count)
    {
        const int32_t id = in.I32();
        bids.emplace_back(id, ReadBid(in));
    }
    if (in.Failed())
        return;

    CUIPrice& window = *g_pUIHandler->GetUIPrice();
    window.SetEvents(std::move(events));
    for (const auto& [id, bid] : bids)
        window.AddBid(id, bid);
    ShowWhetherBidding(window);
}

void RecvPriceWinner(ByteReader& in)
{
    constexpr int32_t kMessageWon = 9005;
    constexpr int32_t kMessageNobodyWon = 9011;
    const int32_t id = in.I32();
    const std::string winner = in.Text8();
    const int64_t amount = in.I64();
    if (in.Failed())
        return;

    CUIPrice& window = *g_pUIHandler->GetUIPrice();
    window.SetWinner(id, winner, amount);
    // An empty name means that the event ended without a winner. The text is then chosen
    // accordingly, and both texts get the event's id and the name.
    const std::string& text = GetMessageText(winner.empty() ? kMessageNobodyWon : kMessageWon);
    g_pMsgMgr->ShowString(DisplayKind::ChatLine, FillPlaceholders(text, {std::to_string(id), winner}));
    // Asked after SetWinner, so it tells what is left. The entry among all events is touched only
    // when no bidding remains.
    if (!window.IsBidding())
        ShowWhetherBidding(window);
}

void RecvBidding(ByteReader& in)
{
    constexpr int32_t kMessageOpened = 9004;
    constexpr int32_t kMessageReceived = 9006;
    const auto sub = in.Read<BiddingSub>();
    if (sub == BiddingSub::List)
        return RecvPriceEvents(in);
    if (sub == BiddingSub::Won)
        return RecvPriceWinner(in);
    if (sub == BiddingSub::Message)
    {
        // The request ends before the result is read, so the window does not go on waiting after a
        // refusal.
        g_pUIHandler->GetUIPrice()->EndRequest();
        return static_cast<void>(ReadResult(in));
    }
    // The remaining kinds all start with an event id. Anything else must leave here, or it would
    // be treated as Opened at the end.
    if (sub != BiddingSub::NewBid && sub != BiddingSub::Received && sub != BiddingSub::Opened)
        return;

    const int32_t id = in.I32();
    const PriceBid bid = sub == BiddingSub::NewBid ? ReadBid(in) : PriceBid();
    if (in.Failed())
        return;
    CUIPrice& window = *g_pUIHandler->GetUIPrice();
    if (sub == BiddingSub::NewBid)
        return window.AddBid(id, bid);
    if (sub == BiddingSub::Received)
    {
        window.SetReceived(id);
        g_pMsgMgr->ShowMessage(kMessageReceived);
        return;
    }
    // Must be taken before SetOpen, which may change the answer. The entry among all events is
    // renewed only if no bidding was going on before.
    const bool wasBidding = window.IsBidding();
    window.SetOpen(id);
    if (!wasBidding)
        ShowWhetherBidding(window);
    g_pMsgMgr->ShowMessage(kMessageOpened, id);
}

void RecvEventProgress(ByteReader& in)
{
    const auto kind = in.Read<CUIEventBox::Kind>();
    const float rate = in.FiniteF32();
    const uint32_t value = in.U32();
    if (!in.Failed())
        g_pUIHandler->GetUIEventProgress()->AddEvent(kind, rate, value);
}

void RecvAutoHunting(ByteReader& in)
{
    const uint16_t sid = in.U16();
    const bool on = in.U8() == 1;
    if (in.Failed())
        return;

    // The packet may be about any player in view, whose figure gets the new state. All that
    // follows the next check concerns the player himself.
    if (CPlayer* player = g_pLifeEntityMgr->FindPlayer(sid))
        player->SetAutoHunting(on);
    // An end is ignored if hunting was not running here, so it is neither logged nor passed to the
    // hunter. A repeated start does go through.
    if (sid != g_pMyPlayer->GetSID() || (!on && !g_AutoHunt.running))
        return;

    WriteLog("---AutoHunting {}!!---", on ? "Start" : "End");
    if (on)
        g_pUIHandler->CloseOpenWindows();
    g_pAutoHunter->OnAutoHuntingState(on);
    g_AutoHunt.running = on;
    g_pPlayStats->SetRecording(on);
}
}  // namespace

PacketRows GamesPackets()
{
    // Only AutoHunting names a subject: SubjectAt<0> points to the start of the packet, where
    // RecvAutoHunting reads the sid.
    static constexpr PacketRow kRows[] = {
        {Command::Chamhap, RecvChamhap},
        {Command::BoardGame, RecvBoardGame},
        {Command::Memorial, RecvMemorial},
        {Command::Dice, RecvDice},
        {Command::Bidding, RecvBidding},
        {Command::EventProgress, RecvEventProgress},
        {Command::AutoHunting, RecvAutoHunting, SubjectAt<0>},
    };
    return kRows;
}
