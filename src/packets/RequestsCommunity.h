#pragma once

#include "packets/PacketHandler.h"

// The builders of requests that concern other players. Their fields come from the windows.

RequestBody BuildParty(PartySub sub);
RequestBody BuildDungeon(DungeonSub sub);
RequestBody BuildMasterGroup(MasterSub sub);
RequestBody BuildFriends(FriendSub sub);
// The name is used up.
RequestBody BuildMessengerName(MessengerNameSub sub, std::string& name);
RequestBody BuildMail(MailSub sub);
RequestBody BuildEventMail(int sub);
RequestBody BuildPK();
