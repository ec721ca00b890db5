#pragma once

#include "base/Geometry.h"
#include "base/Math.h"
#include "engine/fx/FXRef.h"
#include "world/PlayerData.h"

#include <array>
#include <cstdint>
#include <vector>

constexpr int kBoardSide = 17;
constexpr float kStoneScale = 0.6f;  // of its effect

// The stones on a game board: 0 for none, or 1 or 2.
class BoardCells
{
public:
    static constexpr bool Holds(Point cell)
    {
        return cell.x >= 0 && cell.x < kBoardSide && cell.y >= 0 && cell.y < kBoardSide;
    }

    // The column and the row of a cell on the board.
    uint8_t& operator[](Point cell) { return m_stones[IndexOf(cell)]; }
    uint8_t operator[](Point cell) const { return m_stones[IndexOf(cell)]; }
    bool IsFree(Point cell) const { return Holds(cell) && (*this)[cell] == 0; }

    template <class Visit>
    void ForEachStone(const Visit& visit) const
    {
        for (int column = 0; column < kBoardSide; ++column)
            for (int row = 0; row < kBoardSide; ++row)
                if (const uint8_t stone = (*this)[{column, row}])
                    visit(Point{column, row}, stone);
    }

private:
    static constexpr size_t IndexOf(Point cell) { return static_cast<size_t>(cell.x * kBoardSide + cell.y); }

    std::array<uint8_t, size_t{kBoardSide} * kBoardSide> m_stones{};
};

// A game that two players in view play: an upright board between them, with an effect for each stone.
struct GameBoard
{
    uint16_t key = 0;  // the m_wGameId of its players
    std::array<int, 2> players{};
    Vector3 centre{};
    Vector3 facing{};
    BoardCells cells{};
    std::vector<FXRef> effects{};
};
inline std::vector<GameBoard> g_GameBoards = PlayerFact(&g_GameBoards);

// The local player is at a game itself.
inline bool g_AtGameBoard = PlayerFact(&g_AtGameBoard);

// Null when no such game is in view.
GameBoard* FindGameBoard(uint16_t key);
void RemoveGameBoard(uint16_t key);
// One of its players is no longer in view.
void RemoveGameBoardOf(int playerSid);

Vector3 CellWorldPos(const Vector3& centre, const Vector3& facing, Point cell);
// Nothing happens unless both players are in view.
void CreateWorldBoard(int firstSid, int secondSid, const BoardCells& cells, uint16_t gameId);
// One of the two, the first for side 1, leaps up to the board to place its stone.
void ShowWorldMove(int firstSid, int secondSid, uint16_t gameId, uint8_t side, Point cell);
// The game is over.
void BurstWorldBoard(uint16_t gameId);
