#pragma once

// What the windows ask before the player is moved by a teleport, or ends its effect.

// Tells the player when a shop is in the way.
bool RequireShopsClosed();
// Or when he stands on open ground where players may fight.
bool RequireTravelGround();
