#pragma once

#include "base/Math.h"
#include "engine/fx/FXRef.h"

class CLifeEntity;

// What the things that fly from one character to another have in common.

// Shown in place of a hit's effect when the target did not react.
constexpr int32_t kEffectBlockedHit = 20001;

bool IsMyPlayerSid(int sid);
// The local player's effects always show, and those of others when the settings allow.
bool ShowsEffectsOf(int sid);

// Empty for number 0 and for an effect that does not exist.
FXRef StartEffect(int32_t number, const Vector3& position, const Vector3& direction);
// Puts the effect, if it is still there, at the position with its +z along the direction.
void SteerEffect(FXRef effect, const Vector3& position, const Vector3& direction);
// What a skill has sent from target to target is done. Its caster may have been free for a while.
void EndPose(CLifeEntity& caster);
// Lets the effect fade. Unlike FXRef::Stop, it leaves the caller's reference to it alone.
void FadeEffect(FXRef effect);
