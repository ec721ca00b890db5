#pragma once

// The server names everything in the world by a 16-bit id, whose range tells what it is.

constexpr int kNoSid = -1;
constexpr int kPlayerSidCount = 2500;
constexpr int kFirstPetSid = 2500;
constexpr int kFirstCompanionSid = 17500;
constexpr int kFirstNpcSid = 20000;  // houses and animals too

constexpr bool IsPlayerSid(int sid)
{
    return sid >= 0 && sid < kPlayerSidCount;
}

constexpr bool IsPetSid(int sid)
{
    return sid >= kFirstPetSid && sid < kFirstCompanionSid;
}

constexpr bool IsCompanionSid(int sid)
{
    return sid >= kFirstCompanionSid && sid < kFirstNpcSid;
}

// A pet or a companion.
constexpr bool IsCreatureSid(int sid)
{
    return sid >= kFirstPetSid && sid < kFirstNpcSid;
}

constexpr bool IsNpcSid(int sid)
{
    return sid >= kFirstNpcSid;
}

constexpr int OwnerOfCreature(int creatureSid)
{
    return creatureSid % kPlayerSidCount;
}

constexpr int OwnNpcOf(int playerSid)
{
    return playerSid + kFirstNpcSid;
}
