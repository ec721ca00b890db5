#pragma once

#include "net/commands/DungeonCommands.h"
#include "net/commands/FriendCommands.h"
#include "net/commands/MailCommands.h"
#include "net/commands/PartyCommands.h"
#include "windows/requests/Requests.h"

// The builders of requests that concern other players. Their fields come from the windows.

RequestBody BuildParty(PartySub sub);
RequestBody BuildDungeon(DungeonSub sub);
RequestBody BuildMasterGroup(MasterSub sub);
RequestBody BuildFriends(FriendSub sub);
// The name is used up.
RequestBody BuildMessengerName(MessengerNameSub sub, std::string& name);
RequestBody BuildMail(MailSub sub);
RequestBody BuildEventMail(int sub);
