#include "windows/requests/RequestsEvents.h"

#include "windows/character/UIMemorial.h"
#include "windows/events/UIBoardGame.h"
#include "windows/events/UIChamhap.h"
#include "windows/shell/UIHandler.h"

RequestBody BuildChamhap(int action)
{
    return Request(Command::Chamhap, g_pUIHandler->GetUIChamhap()->mode - 1).U8(action);
}

RequestBody BuildBoardGame(BoardGameSub sub)
{
    ByteWriter request = Request(Command::BoardGame, sub);
    CUIBoardGame& game = *g_pUIHandler->GetUIBoardGame();
    switch (sub)
    {
    case BoardGameSub::Challenge: return request.U16(game.GetOpponentSID());
    case BoardGameSub::Answer:
        if (game.challengeAccepted)
            game.StartAsChallenged();
        return request.U8(game.challengeAccepted).U16(game.GetOpponentSID());
    case BoardGameSub::Move: game.myTurn = false; return request.U16(game.cursor.x).U16(game.cursor.y);
    case BoardGameSub::GiveUp:
        game.Reset();
        game.SetVisible(false);
        return request;
    default: return request;
    }
}

RequestBody BuildMemorial(MemorialSub sub)
{
    ByteWriter request = Request(Command::Memorial, sub);
    const CUIMemorial& calendar = *g_pUIHandler->GetUIMemorial();
    switch (sub)
    {
    case MemorialSub::Save:
        request.U8(calendar.row).U8(calendar.month).U8(calendar.day);
        return calendar.row == CUIMemorial::kBirthdayRow ? request : request.Text8(calendar.name);
    case MemorialSub::Delete:
    case MemorialSub::Select: return request.U8(calendar.row);
    default: return request;
    }
}
