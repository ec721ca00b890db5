#pragma once

#include <cstdint>

// Another player calls the local one to its side. The server waits for the answer.
struct Summons
{
    void Answer(bool accepted) const;

    int32_t questionId = -1;
    float askedAt = 0;  // seconds of the program clock; 0 while there is no question
};
inline Summons g_Summons;
