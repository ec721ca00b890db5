#pragma once

// Returns what the server has told about the local player and its company to its start values: the party, the
// friends, the house and the like. For when the player leaves the world, and not just the zone.
void ResetPlayerData();
