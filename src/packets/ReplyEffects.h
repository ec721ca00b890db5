#pragma once

#include "base/Color.h"
#include "data/CommonMessages.h"
#include "world/characters/Action.h"

struct ItemInstance;

// What several replies do to the world.

// Through the manager that holds the SID. False when it is absent, or in no state to act.
bool GiveAction(int sid, const Action& action);

// Of the lines that tell what the local player has gained or lost.
constexpr Color kGainColour = 0xFFB09979;

// Shows the first message for a gain and the second for a loss, each with the amount.
void ShowChange(int64_t change, int32_t gainMessage, int32_t lossMessage);

// Money from the ground, a prize or a box.
void ShowMoneyGain(int64_t gain);

// The bag's item as the server lists it; one without a count is gone.
void ApplyListedItem(const ItemInstance& item);

// Whether other characters leave afterimages too.
bool ShowsAllAfterimages();

// At the terrain's height, whatever stands there. A point beyond the terrain keeps its own.
Vector3 OnTerrain(Vector3 point);

// The local player hears it where it stands.
void PlayOwnSound(int32_t soundId);

// The zone's animals, around the place where the local player arrives.
void SpawnAnimals(const Vector3& position);

// What shines on the two who have just been through an initiation.
constexpr int32_t kEffectInitiated = 220043;
constexpr int32_t kEffectInitiator = 220044;

// The flash and the sound of somebody who vanishes.
void ShowWarp(const Vector3& position);
