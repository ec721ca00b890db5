// Quests.

#include "sandbox/server/Script.h"

namespace stand_in
{

void OfferQuest(Visit&) {}

void CountKill(Visit&, const Figure&) {}

Script QuestScript()
{
    return {.answers = {{kPetSkill, Unscripted}, {kPetRename, Unscripted}, {kCompanionTalk, Unscripted}}};
}

}  // namespace stand_in
