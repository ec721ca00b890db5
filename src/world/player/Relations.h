#pragma once

#include "world/characters/EntityTypes.h"

class CLifeEntity;
struct Vector3;

// What others are to the local player, and whom it may attack or help. The server still decides every
// outcome.

// A skill row's target type.
enum class TargetType : uint8_t
{
    Self = 0,
    Enemy = 1,
    Friend = 2,
    Nobody = 3,
    Anybody = 4,
};

enum class TargetVerdict
{
    Allowed = 0,
    Refused = 1,
    NeutralObject = 2,
};

enum class NpcRuleVerdict
{
    Refused = 0,
    Allowed = 1,
    NoRule = 2,
};

// A pet or a companion is what its owner is.
Relation GetRelationTo(const CLifeEntity& character);
// Whoever the local player fights a duel with.
bool IsRival(const CLifeEntity& other);
// Whether the player or the point is on a safe tile.
bool IsInSafeZone(const Vector3& point);
TargetVerdict ClassifyTarget(int sid, TargetType type);

// These two go by the current skill. The second tells the player why it refuses.
bool IsValidSkillTarget(const CLifeEntity* target);
NpcRuleVerdict CheckSkillNpcType();

inline constexpr float kTalkingDistance = 9;
// Near enough to talk to.
bool IsInReach(const CLifeEntity& target);
// Deselects one that is out of view.
bool CheckTargetInView(const CLifeEntity* target);

// Fills m_hitTargets for a sweep at the selected target.
void CollectAreaTargets();
// Notes on the target how high the player's blow will meet it.
void MeasureHitHeight(CLifeEntity& target);

// Only players are: by a protection buff, their own or the local player's, and where all fight side by side.
bool IsSparedByAreaAttack(const CLifeEntity& other);
// Whether such a buff forbids aiming at the target, which the player is then told. It does not count where
// players are meant to fight.
bool RefuseIfProtected(const CLifeEntity& target);

bool CanDetectHidden();
// False for a hidden one. Of the two detection flags only the second lets the player aim.
bool CanAimAt(const CLifeEntity& target);
// The local player sees through stealth from now on, or no longer.
void RefreshHidden();
