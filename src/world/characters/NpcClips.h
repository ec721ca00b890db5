#pragma once

// The clips that the model of every NPC and pet has, and so a player in an NPC's shape.
namespace npc_clip
{
constexpr int kIdle = 1;
constexpr int kStand = 2;
constexpr int kWalk = 3;
constexpr int kRun = 4;
constexpr int kFirstAttack = 5;  // of three
constexpr int kPetReady = 6;
constexpr int kSpecialAttack = 8;
constexpr int kHit = 9;
constexpr int kCriticalHit = 10;
constexpr int kGuard = 11;
constexpr int kFall = 12;
constexpr int kFirstSkill = 13;
constexpr int kHeldSkill = 15;
constexpr int kLastSkill = 24;
constexpr int kBattleStand = 26;
}  // namespace npc_clip
