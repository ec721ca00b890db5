#pragma once

#include "net/commands/GameCommands.h"
#include "windows/requests/Requests.h"

// The builders of the requests of games and the calendar. Their fields come from the windows.

RequestBody BuildChamhap(int action);
RequestBody BuildBoardGame(BoardGameSub sub);
