#pragma once

#include <memory>

class CJ8Shape;

// The local player's duel, and the flag that marks its place.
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
    static void Answer(int challengerSid, bool accept);

    bool running = false;

private:
    std::unique_ptr<CJ8Shape> m_flag;
};
