#pragma once

#include "packets/PacketHandler.h"

// The builders of the requests of games, the calendar and surveys. Their fields come from the windows.

RequestBody BuildChamhap(int action);
RequestBody BuildBoardGame(BoardGameSub sub);
RequestBody BuildMemorial(MemorialSub sub);
RequestBody BuildSurvey(SurveySub sub);
