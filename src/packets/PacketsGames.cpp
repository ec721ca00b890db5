// Games, events, the calendar and hunting by itself.

#include "base/Log.h"
#include "base/Unbuilt.h"
#include "net/commands/GameCommands.h"
#include "packets/PacketFamilies.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIMemorial.h"
#include "windows/events/UIAuto2.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayStats.h"

namespace
{
void RecvChamhap(ByteReader&)
{
    UNBUILT();
}

void RecvBoardGame(ByteReader&)
{
    UNBUILT();
}

void RecvDays(ByteReader& in)
{
    std::vector<CUIMemorial::Day> days;
    for (int count = in.U8(); count > 0 && !in.Failed(); --count)
    {
        CUIMemorial::Day day{.row = in.U8(), .month = in.U8(), .day = in.U8()};
        if (day.row != CUIMemorial::kBirthday)
            day.name = in.Text8();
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

    const bool done = in.U8() != 0;
    const int days = sub == MemorialSub::Select && done ? in.U16() : 0;
    if (in.Failed())
        return;
    if (sub == MemorialSub::Save)
        g_pUIHandler->GetUIMemorial()->OnSaveResult(done);
    else if (sub == MemorialSub::Delete)
        g_pUIHandler->GetUIMemorial()->OnDeleteResult(done);
    else if (sub == MemorialSub::Select && done)
        g_pUIHandler->GetUICharacterInfo()->SetCalendarText(days, true);
}

void RecvDice(ByteReader&)
{
    UNBUILT();
}

void RecvBidding(ByteReader&)
{
    UNBUILT();
}

void RecvEventProgress(ByteReader&)
{
    UNBUILT();
}

void RecvAutoHunting(ByteReader& in)
{
    const uint16_t sid = in.U16();
    const bool on = in.U8() == 1;
    if (in.Failed())
        return;

    if (CPlayer* player = g_pLifeEntityMgr->FindPlayer(sid))
        player->SetAutoHunting(on);
    if (sid != g_pMyPlayer->GetSID() || (!on && !g_AutoHunt.running))
        return;

    WriteLog("---AutoHunting {}!!---", on ? "Start" : "End");
    if (on)
    {
        g_pUIHandler->CloseOpenWindows();
        g_pUIHandler->SetInfo(InfoButton::SystemMenu, false);
    }
    g_pUIHandler->GetUIAuto2()->OnAutoHuntingState(on);
    g_AutoHunt.running = on;
    g_pPlayStats->SetRecording(on);
}
}  // namespace

PacketRows GamesPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::Chamhap, RecvChamhap},         {Command::BoardGame, RecvBoardGame},
        {Command::Memorial, RecvMemorial},       {Command::Dice, RecvDice},
        {Command::Bidding, RecvBidding},         {Command::EventProgress, RecvEventProgress},
        {Command::AutoHunting, RecvAutoHunting},
    };
    return kRows;
}
