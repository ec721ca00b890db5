#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "world/GameBoards.h"
#include "world/characters/ServerId.h"

#include <optional>

class CJ8UIImage;
class CJ8UIString;
enum class BoardGameSub : uint8_t;

// Five in a row against another player. The server passes the moves on, and decides who has won.
class CUIBoardGame : public CJ8UIBase
{
public:
    // Asks the selected character for a game.
    void Challenge();
    void OnAccepted();
    // The server does not take what the player has sent.
    void OnRefused(BoardGameSub request);
    void OnInvited(int challengerSid);
    void OnOpponentMove(Point cell);
    // Of any game in view. It tells who has accepted when the player has challenged several.
    void OnPlayersNamed(int firstSid, int secondSid);
    // The game is over.
    void End();
    int GetOpponentSID() const { return m_opponentSid; }

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;
    void Render() override;

private:
    static constexpr uint8_t kOwnStone = 1;
    static constexpr uint8_t kOpponentStone = 2;

    void Accept(int challengerSid, bool isStillThere);
    static void Answer(int challengerSid, bool accepted);
    // The one who was asked moves first, with blue stones, and sees the board turned round.
    void Start(bool wasAsked);
    void AskGiveUp(int32_t messageId);
    void OnHover();
    void OnPress();
    void OnOk();
    void OnClose();
    void PlaceStone(Point cell);
    // Sends the move to the cursor's cell and ends the turn.
    void EndTurn();
    void TakeBackStone();
    void OnTimeUp();
    void UpdateTurnText();
    void UpdateTimer(float secondsLeft);

    // Of the pointer and on the screen, where the columns may run the other way.
    Point PointedCell() const;
    Point Turned(Point cell) const;
    Point ScreenPos(Point cell) const;
    void DrawStone(Point cell, bool own);

    CJ8UIBase* m_area = nullptr;
    CJ8UIString* m_count = nullptr;
    CJ8UIImage* m_blue = nullptr;
    CJ8UIImage* m_red = nullptr;
    CJ8UIImage* m_hoverMark = nullptr;
    CJ8UIBase* m_lastMark = nullptr;

    int m_opponentSid = kNoSid;
    BoardCells m_cells;
    Point m_cursor{8, 8};           // what OK or the clock plays
    std::optional<Point> m_chosen;  // the player has clicked there, and has yet to confirm it
    std::optional<Point> m_lastStone;
    bool m_turnedRound = false;
    bool m_myTurn = false;
    TimePoint m_turnStart;
};
