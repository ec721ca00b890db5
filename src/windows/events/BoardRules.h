#pragma once

#include "world/GameBoards.h"

#include <optional>

// The rules of five in a row, as far as the client keeps them. The own stones are 1.

// Nobody may make two open threes with one stone.
bool IsLegalMove(BoardCells cells, Point cell);
// The free cell nearest to the point in which a stone may be placed; nothing on a full board.
std::optional<Point> FindFreeCell(const BoardCells& cells, Point around);
