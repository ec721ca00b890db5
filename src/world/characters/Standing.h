#pragma once

class CPlayer;

// How another player stands follows its weapon, its size and its buffs: call this when they may have changed.
// The local player looks by itself.
void StandAnew(CPlayer& player);
