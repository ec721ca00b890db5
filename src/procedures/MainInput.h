#pragma once

#include "base/Geometry.h"
#include "base/Math.h"
#include "base/TimePoint.h"

#include <cstdint>
#include <optional>

class CGameProcMain;
class CLifeEntity;
enum class CursorKind;

// What the keys and the mouse do in the main game: the camera, the hotkeys, and clicks into the world.
class MainInput
{
public:
    explicit MainInput(CGameProcMain& game) : m_game(game) {}

    // ---- Each frame (MainInput.cpp)

    // For a new stay in the game.
    void Reset();
    void ProcessInput();

    // ---- Clicks (MainInputMouse.cpp)

    void ClickGround(Point pixel);
    CursorKind ChooseCursor() const;

    // ---- Moving (MainInputMove.cpp)

    // Follows whom the player follows, and keeps the server told of a move under way.
    void ReportMovement();
    // Closes what belongs to a place that the player has left, after a leader or a foe or by a scroll.
    void CloseWhatIsLeftBehind();

private:
    bool IsUIHandlingMouse();
    void ZoomByWheel();
    void CameraControl();
    void LookAround();
    void TurnAtEdge(float step);

    // MainInputHotkeys.cpp
    void HotkeyCommands();
    bool GameMasterKeys();
    void FlyFreeCamera();
    void CancelKey();
    // Beside a board game or a web page, which have the other keys.
    static void RefuseByKey();
    void SelectSelf();
    void ActionHotkeys();

    void WorldMouse();
    void LeftPress(Point pixel);
    void OnHouseDoubleClick(Point pixel);
    bool ClickDroppedItem(Point pixel);
    // False when nobody is there whom a click concerns.
    bool ClickCharacter(Point pixel);
    // Sends the player there, or the skill that waits for its place.
    void WalkOrAimAt(Point pixel);
    std::optional<Vector3> PickDestination(Point pixel);
    bool ContextClick(CLifeEntity& target);
    void FirstClick(CLifeEntity& target);
    void SecondClick(CLifeEntity& target);
    void AttackOrTakeStance();

    static bool MayUseMoveKeys();
    bool IsMoveKeyDue() const;
    void KeyboardMove();

    CGameProcMain& m_game;

    bool m_isOnWindow = false;  // the pointer
    // The last click was for a skill, a house or an item in the hand. Its second press, if it is a double
    // one, must not send the player away.
    bool m_wasAimed = false;

    bool m_bAutoCamera = true;  // the camera swings behind the player
    bool m_bEdgeTurnOn = true;
    float m_fEdgeTurnSum = 0;
    float m_fFreeCamSpeed = 1;
    bool m_bFreeCamAutoMove = false;

    uint8_t m_byPrevMoveKeys = 0;
    TimePoint m_fMoveKeyTime;
    bool m_bMoveKeyWarned = false;
    // Where the player was when a shop or the like opened, or was last at a visited stall.
    std::optional<Vector3> m_servicePlace;
};
