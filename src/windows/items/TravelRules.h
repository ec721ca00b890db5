#pragma once

// What the windows ask before the player is moved by a teleport, or ends its effect.

// Tells the player when a shop is in the way.
bool RequireShopsClosed();
// Where players may fight, only safe ground will do.
bool IsOnTravelGround();
