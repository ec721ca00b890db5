#pragma once

#include "net/commands/GameCommands.h"
#include "net/commands/SurveyCommands.h"
#include "windows/requests/Requests.h"

// The builders of the requests of games, the calendar and surveys. Their fields come from the windows.

RequestBody BuildChamhap(int action);
RequestBody BuildBoardGame(BoardGameSub sub);
RequestBody BuildSurvey(SurveySub sub);
