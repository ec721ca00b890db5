#pragma once

#include "data/BoxStyle.h"
#include "world/characters/ServerId.h"

#include <memory>

class CJ8Shape;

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
    void DeleteVsFlag();
    void OnDuelAnswer(BoxAnswer answer);
    void DeclineQuestion();

    bool running = false;
    bool accepted = false;
    int requesterSid = kNoSid;
    float askedAt = 0;  // seconds of the program clock; 0 while there is no question

private:
    std::unique_ptr<CJ8Shape> m_flag;
};
