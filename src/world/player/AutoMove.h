#pragma once

#include "base/Math.h"
#include "world/movement/GridCell.h"

#include <memory>
#include <optional>

class CMyPlayer;
class CPathFollower;

// The local player's long walk to a point of the map, leg by leg.
class CAutoMove
{
public:
    explicit CAutoMove(CMyPlayer& me);
    CAutoMove(const CAutoMove&) = delete;
    CAutoMove& operator=(const CAutoMove&) = delete;
    ~CAutoMove();

    // Forgets the present walk. Before the first call there is none to begin.
    void SetUp();
    bool AutoMoveTo(const Vector3& goal);
    bool IsAutoMoving() const;
    // The body is left as it is.
    void StopAutoMove();
    // After a stop that was not meant to end the walk.
    void SetOffAgain();
    void Tick();

private:
    // Neither a window nor the player's state forbids it.
    bool MayGoOn() const;
    bool IsDelayed() const;
    // Nothing else has stopped the player, or sent it another way.
    bool IsOnItsWay() const;
    void StopBody();

    CMyPlayer& m_me;
    GridCell m_goal;
    std::unique_ptr<CPathFollower> m_pathFollower;
    std::optional<Vector3> m_legEnd;  // once there is a route
};
