/*
 * Puts the globals about the local player and its company back to their start values. The list is
 * written out by hand, so this function resets a new global only once it has a line here.
 */
#include "world/PlayerData.h"

#include "ui/Invitations.h"
#include "ui/Pending.h"
#include "world/AutoHunt.h"
#include "world/Conversation.h"
#include "world/ConversationMusic.h"
#include "world/Dungeon.h"
#include "world/ExitCountdown.h"
#include "world/Friends.h"
#include "world/GameBoards.h"
#include "world/House.h"
#include "world/Initiation.h"
#include "world/Mailbox.h"
#include "world/MasterGroup.h"
#include "world/OwnGuild.h"
#include "world/OwnPet.h"
#include "world/Party.h"
#include "world/PetFigures.h"
#include "world/Premium.h"
#include "world/SecondInventory.h"
#include "world/ServerClock.h"
#include "world/Trade.h"
#include "world/ViewedCharacter.h"
#include "world/VisitedStall.h"
#include "world/WorldChannel.h"
#include "world/items/AskedSwaps.h"
#include "world/items/ItemRequests.h"
#include "world/player/SkillBook.h"

void ResetPlayerData()
{
    // Comes first, while the globals below still hold the old values.
    Pending::EndAll();
    g_AskedSwaps = {};
    g_AutoHunt = {};
    g_ConversationMusic = {};
    g_Dungeon = {};
    g_ExitCountdown = {};
    g_bFullScreenTalk = false;
    g_Friends = {};
    // Named outright, because {} would give whichever role has the value 0.
    g_InitiationRole = InitiationRole::None;
    g_Invitations = {};
    g_Mailbox = {};
    g_MasterGroup = {};
    g_OwnGuild = {};
    g_OwnHouse = {};
    g_OwnPet = {};
    g_Party = {};
    g_PendingItems = {};
    g_PetFigures = {};
    g_Premium = {};
    g_SecondInventory = {};
    g_ServerClock = {};
    g_SkillBook = {};
    g_GameBoards.clear();
    g_AtGameBoard = false;
    g_Trade = {};
    g_ViewedCharacter.reset();
    g_ZoneChannel.reset();
    g_VisitedStall = {};
}
