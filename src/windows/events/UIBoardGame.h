#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

constexpr size_t kBoardSide = 17;
// Row after row.
using BoardCells = std::array<uint8_t, kBoardSide * kBoardSide>;

class CUIBoardGame : public CUIUnbuiltWindow
{
public:
    bool IsPlaying() const
    {
        UNBUILT();
        return false;
    }
    void CreateWorldBoard(int /*firstSid*/, int /*secondSid*/, const BoardCells&, uint16_t /*gameId*/)
    {
        UNBUILT();
    }
    void StartAsChallenged() { UNBUILT(); }
    void Reset() { UNBUILT(); }
    int GetOpponentSID() const
    {
        UNBUILT();
        return -1;
    }

    bool challengeAccepted = false;
    bool myTurn = false;
    Point cursor;  // column and row
};
