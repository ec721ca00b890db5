#pragma once

#include "net/commands/DungeonCommands.h"
#include "net/commands/FriendCommands.h"
#include "windows/requests/Requests.h"

// The builders of requests that concern other players. Their fields come from the windows.

RequestBody BuildDungeon(DungeonSub sub);
