#pragma once

#include <cstdint>
#include <optional>
#include <string>

// What the two windows have in common in which an NPC speaks.
namespace npc_talk
{

// A conversation ends when the player is further away than this.
constexpr float kReach = 15;

// How far away the NPC or companion is that was last talked to; nothing when it is gone.
std::optional<float> Distance();

struct Speech
{
    std::string speaker;
    std::string portrait;  // a texture
    std::string text;
    int32_t nextScriptId;  // 0: none
};
// By ids of the NPC table and of the script table. Nothing when one of them has no row.
std::optional<Speech> FindSpeech(int32_t npcId, int32_t scriptId);

// The text of an answer; null when it is not offered.
const std::string* FindAnswer(int32_t menuId);

// One for each thing that the NPC says: a second press would answer what nobody has read yet.
void SendAnswer(int32_t value);
void OnSaid();

}  // namespace npc_talk
