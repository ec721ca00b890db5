#pragma once

#include "base/Math.h"

#include <memory>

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
    bool AutoMoveTo(const Vector3& start, const Vector3& goal);
    bool IsAutoMoving() const;
    void StopAutoMove();
    void Tick();

private:
    // Neither a window nor the player's state forbids it.
    bool MayGoOn() const;

    CMyPlayer& m_me;
    std::unique_ptr<CPathFollower> m_pathFollower;
    bool m_waypointTaken = false;
    Vector3 m_legEnd;
    Vector3 m_legDirection;
};
