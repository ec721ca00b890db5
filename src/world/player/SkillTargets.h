#pragma once

struct SkillTableRow;

// Whom the request of the local player's current skill names: these fill its m_hitTargets. That is only a
// proposal, which the server checks again.

void CollectSkillTargets(bool aroundPlayer);
void CollectFriendlySkillTargets(bool aroundPlayer);
// Of a skill aimed at the ground. The first becomes the skill's target.
void CollectPartySkillTargets();

// So far out of its range a skill that has been cast still reaches, as the target may have moved meanwhile.
inline constexpr float kFinishedCastBonus = 2;
// -1 for a skill that has not been learned.
float GetAreaRadius(const SkillTableRow& skill);
// Of the current skill.
float GetTechniquePower();
