/*
 * Shows the board games of players in the world: a board effect between the two, a stone effect
 * for each occupied cell, and a burst at the end. Each board in `g_GameBoards` keeps its cells and
 * the effects it started, so that removing it can stop them. Cells are placed from the board's
 * centre and the direction of the second player, and creating, moving and bursting share that
 * calculation.
 */
#include "world/GameBoards.h"

#include "data/MsgMgr.h"
#include "engine/fx/J8FXManager.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr float kCellSize = 0.47f;
constexpr float kBoardHeight = 10;
constexpr float kBoardScale = 2.35f;

constexpr int32_t kEffectBoard = 310018;
constexpr int32_t kEffectFirstStone = 310017;
constexpr int32_t kEffectSecondStone = 310016;
constexpr int32_t kEffectBurst = 310002;
constexpr int32_t kSoundGameOver = 80;

// Over the middle between the two.
Vector3 CentreBetween(const CLifeEntity& first, const CLifeEntity& second)
{
    const Vector3 middle = (first.GetPosition() + second.GetPosition()) * 0.5f;
    // The height comes from the first player alone, so callers must pass the two in the same order
    // to get the same centre.
    return {middle.x, first.GetPosition().y + kBoardHeight, middle.z};
}

FXRef StartScaled(int32_t effect, const Vector3& position, const Vector3& direction, float scale)
{
    CJ8FXBundle* bundle = g_pFXManager->TriggerFX(effect, position, &direction);
    if (bundle)
    {
        bundle->SetScaled(true);
        bundle->SetScale(scale);
    }
    return bundle;
}

template <class Predicate>
void RemoveBoardsIf(const Predicate& isOver)
{
    std::erase_if(g_GameBoards, [&isOver](GameBoard& board) {
        if (!isOver(board))
            return false;
        // The effects are stopped here, before the board that holds them is erased.
        for (FXRef& effect : board.effects)
            effect.Stop(true);
        return true;
    });
}
}  // namespace

// The middle cell lies on the centre, and a cell one lower in x lies 0.47 along x before the turn.
// Only the horizontal part of `facing` matters, since the offset is turned about the vertical
// axis.
Vector3 CellWorldPos(const Vector3& centre, const Vector3& facing, Point cell)
{
    constexpr int kMiddle = kBoardSide / 2;
    const Vector3 offset{static_cast<float>(kMiddle - cell.x) * kCellSize,
                         static_cast<float>(kMiddle - cell.y) * kCellSize, 0};
    return centre + offset.TransformNormal(Matrix44::RotationY(std::atan2(facing.x, facing.z)));
}

// The pointer is good only until boards are added or removed.
GameBoard* FindGameBoard(uint16_t key)
{
    const auto board = std::ranges::find(g_GameBoards, key, &GameBoard::key);
    return board == g_GameBoards.end() ? nullptr : &*board;
}

void RemoveGameBoard(uint16_t key)
{
    RemoveBoardsIf([key](const GameBoard& board) { return board.key == key; });
}

void RemoveGameBoardOf(int playerSid)
{
    RemoveBoardsIf([playerSid](const GameBoard& board) {
        return std::ranges::find(board.players, playerSid) != board.players.end();
    });
}

void CreateWorldBoard(int firstSid, int secondSid, const BoardCells& cells, uint16_t gameId)
{
    CPlayer* first = g_pLifeEntityMgr->FindPlayer(firstSid);
    CPlayer* second = g_pLifeEntityMgr->FindPlayer(secondSid);
    if (!first || !second)
        return;

    first->m_wGameId = second->m_wGameId = gameId;
    // Both turn before their directions are read below, as those decide how the board and its
    // stones lie.
    first->LookAt(second, true);
    second->LookAt(first, true);
    GameBoard board{
        gameId, {firstSid, secondSid}, CentreBetween(*first, *second), second->GetDirection(), cells};
    board.effects.push_back(StartScaled(kEffectBoard, board.centre, first->GetDirection(), kBoardScale));
    cells.ForEachStone([&board](Point cell, uint8_t stone) {
        board.effects.push_back(StartScaled(stone == 1 ? kEffectFirstStone : kEffectSecondStone,
                                            CellWorldPos(board.centre, board.facing, cell), board.facing,
                                            kStoneScale));
    });
    g_GameBoards.push_back(std::move(board));
}

void ShowWorldMove(int firstSid, int secondSid, uint16_t gameId, uint8_t side, Point cell)
{
    CPlayer* first = g_pLifeEntityMgr->FindPlayer(firstSid);
    CPlayer* second = g_pLifeEntityMgr->FindPlayer(secondSid);
    if (!first || !second)
        return;

    // Side 1 is the first player; any other value counts as the second.
    CPlayer& player = side == 1 ? *first : *second;
    player.m_wGameId = gameId;
    player.m_byBoardSide = side;
    // Worked out from where the players are now, not from a stored board, so the move shows even
    // when no board has this id.
    const Vector3 place = CellWorldPos(CentreBetween(*first, *second), second->GetDirection(), cell);
    // When the leap is refused, the stone is placed at once, so the move is not lost.
    if (!player.SetAction({.type = ActionType::Leap, .point = place}))
        player.PlaceStone(place);
    // Recorded so that a later burst covers this stone too.
    if (GameBoard* board = FindGameBoard(gameId))
        board->cells[cell] = side;
}

void BurstWorldBoard(uint16_t gameId)
{
    const GameBoard* board = FindGameBoard(gameId);
    if (!board)
        return;

    board->cells.ForEachStone([board](Point cell, uint8_t) {
        g_pFXManager->TriggerFX(kEffectBurst, CellWorldPos(board->centre, board->facing, cell));
    });
    // Must follow the bursts, which still read the cells through `board`; the removal leaves that
    // pointer dangling.
    RemoveGameBoard(gameId);
    g_pMsgMgr->PlaySound(kSoundGameOver, &g_pMyPlayer->GetPosition());
}
