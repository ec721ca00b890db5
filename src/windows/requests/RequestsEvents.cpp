/*
 * Builds the requests of two event windows from the state those windows hold. Some board game
 * cases also change the window while building, so each call must stand for one real action of the
 * player.
 */
#include "windows/requests/RequestsEvents.h"

#include "base/CodePage.h"
#include "settings/Account.h"
#include "windows/character/UIMemorial.h"
#include "windows/events/UIBoardGame.h"
#include "windows/events/UIChamhap.h"
#include "windows/shell/UIHandler.h"

RequestBody BuildChamhap(int action)
{
    // The window's mode is one above the sub-command: mode 1 goes out as 0.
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
    // The turn ends here, before the move is sent.
    case BoardGameSub::Move: game.myTurn = false; return request.U16(game.cursor.x).U16(game.cursor.y);
    case BoardGameSub::GiveUp:
        game.Reset();
        game.SetVisible(false);
        return request;
    default: return request;
    }
}
