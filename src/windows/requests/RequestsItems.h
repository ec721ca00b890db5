#pragma once

#include "net/commands/GuildCommands.h"
#include "net/commands/ItemCommands.h"
#include "net/commands/TradeCommands.h"
#include "windows/requests/Requests.h"

// The builders of requests about items and money.

RequestBody BuildTrade(TradeSub sub);
RequestBody BuildItemAction(ItemSub sub);
