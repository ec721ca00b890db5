#pragma once

#include "world/characters/ServerId.h"

#include <memory>

class CJ8Shape;
class CLifeEntity;

// The local player's duel, the question that leads to it, and the flag that marks its place.
class Duel
{
public:
    Duel();
    Duel(const Duel&) = delete;
    Duel& operator=(const Duel&) = delete;
    ~Duel();

    void Tick();
    void Render();

    void CreateVsFlag(float x, float z);
    // Also when the player goes to another zone, where there is nobody to fight it with.
    void End();
    // Asks the player, unless there is a challenge that awaits its answer.
    void OnChallenged(const CLifeEntity& challenger);
    static void Answer(int challengerSid, bool accept);

    bool running = false;

private:
    std::unique_ptr<CJ8Shape> m_flag;
};
