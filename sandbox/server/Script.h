#pragma once

#include "sandbox/server/Handlers.h"
#include "sandbox/server/Records.h"
#include "sandbox/server/Visit.h"

namespace stand_in
{

// All that the server does for one subject of the game. A script's file ends with the function that returns
// it, which has a declaration below and a line in Handlers.cpp; nothing else knows the file.
struct Script
{
    using Action = void (*)(Visit&);

    struct Answer
    {
        Command command;
        void (*answer)(Visit&, Fields&);
    };

    struct Word
    {
        std::string_view word;
        Action action;
    };

    std::vector<Answer> answers{};
    std::vector<Word> pushes{};       // on "/open WORD" in the chat: what only a server can begin
    std::vector<Word> invitations{};  // when the word is whispered to Sora
    Action arrive = nullptr;          // when the character has come into a zone
};

// Bag.cpp: whatever changes in the bag, the client learns of it at once.
inline constexpr uint16_t kLargestStack = 999;
std::optional<uint16_t> FindFreeSlot(const Character& character);
// A Refusal when the bag is full.
uint16_t FreeSlotOf(const Character& character);
// Without a word to the client: onto a stack of the same, or into a free slot, which is the answer.
std::optional<uint16_t> Stow(Character& character, const Item& item);
// A Fault when the slot is empty, or holds another item.
Item& ItemIn(Visit& visit, uint16_t slot);
Item& ItemAt(Visit& visit, uint16_t slot, int32_t id);
// What finds no room falls to the ground.
void Give(Visit& visit, const Item& item);
// A Fault when the slot does not hold as many.
void Take(Visit& visit, uint16_t slot, uint16_t count = 1);
uint16_t CountInBag(const Character& character, int32_t itemId);
// From as many stacks as it needs. False when there are too few.
bool TakeAnywhere(Visit& visit, int32_t itemId, uint16_t count);
// False when there is nothing, or the other place is taken.
bool Carry(Visit& visit, uint16_t from, uint16_t to);
// Below 0 for earnings. A Refusal when the purse does not hold as much: pay before anything else changes.
void Pay(Visit& visit, int64_t amount);
// After a script has changed the item itself. `formerId` is needed when it is gone.
void ShowSlot(Visit& visit, uint16_t slot, int32_t formerId = 0);

// In place of an answer that has not been written, and for sub-commands without one.
void Unscripted(Visit& visit, Fields& in);

Script CharmScript();
Script AuctionScript();
Script BountyScript();
Script CalendarScript();
Script ChangeScript();
Script CraftingScript();
Script DuelScript();
Script DungeonScript();
Script ExchangeScript();
Script FriendsScript();
Script GamesScript();
Script GuildScript();
Script HouseScript();
Script MailScript();
Script MapScript();
Script MerchantScript();
Script NpcScript();
Script OwnStorehouseScript();
Script PartyScript();
Script PetScript();
Script QuestScript();
Script QuestionScript();
Script RealmScript();
Script SafekeepingScript();
Script SheetScript();
Script StallScript();
Script StateScript();
Script TrainingScript();
Script WarScript();

// NpcScript.cpp: a villager says a row of tb_NPC_Script and offers these rows of tb_NPC_Menu. The elder
// speaks in the large window, and the others in the small one.
void Speak(Visit& visit, int32_t villager, int32_t scriptId, const std::vector<int32_t>& answers = {});
inline constexpr int32_t kElder = 1001;
inline constexpr int32_t kSmith = 1003;

// WorldScript.cpp: a line in the chat; the same on a banner, too; and the time that the client shows
void Tell(Visit& visit, std::string_view text);
void Announce(Visit& visit, std::string_view title, std::string_view text);
struct TimeOfDay
{
    uint16_t hour;
    uint16_t minute;
};
TimeOfDay ReadClock(const Visit& visit);

// What a villager's answer leads to in other scripts.
void AskSurvey(Visit& visit);       // QuestionScript.cpp
void AskRiddle(Visit& visit);       // QuestionScript.cpp
void OpenStorehouse(Visit& visit);  // StorehouseScript.cpp
void OpenFeast(Visit& visit);       // GamesScript.cpp
void StartMixing(Visit& visit);     // GamesScript.cpp
void OpenDungeon(Visit& visit);     // DungeonScript.cpp
void ShowBounties(Visit& visit);    // BountyScript.cpp
void ShowRealms(Visit& visit);      // RealmScript.cpp
void TellOfWar(Visit& visit);       // WarScript.cpp

// GroundScript.cpp and ItemUseScript.cpp: those of the requests about items that do more than move them.
void PickUp(Visit& visit, Fields& in);
void LayDown(Visit& visit, Fields& in);
void UseItem(Visit& visit, Fields& in);
void OpenJar(Visit& visit, Fields& in);
void OpenChest(Visit& visit, Fields& in);
void FillBottle(Visit& visit, Fields& in);
void Appraise(Visit& visit, Fields& in);
void SavePlace(Visit& visit, Fields& in);
void ReturnToPlace(Visit& visit, Fields& in);
// OwnStorehouseScript.cpp: the character's own storehouse, and what makes room
// By the key in that slot, which it uses up, or by the merchant.
void OpenSecondBag(Visit& visit, std::optional<uint16_t> keySlot = {});
void ShowExtensions(Visit& visit);
bool OnStorehouseLock(Visit& visit, uint8_t sub, Fields& in);
// TrainingScript.cpp: what the book or scroll teaches
void Learn(Visit& visit, int32_t itemId);
// DuelScript.cpp: it leaves no wounds
void EndDuel(Visit& visit, bool won);
// StateScript.cpp
void GrantState(Visit& visit, int32_t state, int32_t seconds);
void GrantVigour(Visit& visit, double seconds);
void Stun(Visit& visit);
// CharmScript.cpp
void ShowCharms(Visit& visit);
// PartyScript.cpp: one disciple more
void GrantDisciple(Visit& visit);

// StorehouseScript.cpp: those of the guild's requests that are about its storehouse.
void OnStorehouse(Visit& visit, uint8_t sub, Fields& in);
// MerchantScript.cpp: for one who sells it, and who pays twice as much to have it back
int64_t PriceFor(const Character& seller, const Item& item);
// SafekeepingScript.cpp: in place of an end for good
void ThrowIntoBasket(Visit& visit, uint16_t slot);
void KeepSold(Visit& visit, const Item& item);
// ProductionScript.cpp
void OnProduction(Visit& visit, uint8_t sub, Fields& in);
// ChangeScript.cpp
void OnLookChange(Visit& visit, uint8_t sub, Fields& in);
void OnCharmOfChange(Visit& visit, Fields& in);
// MakingScript.cpp: those of the crafting requests that need no smith.
void OnMaking(Visit& visit, uint8_t sub, Fields& in);
// DungeonScript.cpp: who dies there does not return.
inline constexpr uint8_t kDungeonZone = 200;
void CountDungeonKill(Visit& visit);
// WarScript.cpp and RealmScript.cpp: the lands of war. Who falls in a war does not return.
inline constexpr uint8_t kEndlessWarZone = 147;
inline constexpr uint8_t kRealmZone = 233;
inline constexpr uint8_t kOreWarZone = 235;
inline constexpr uint8_t kTwoSidedWarZone = 249;
inline constexpr int32_t kFirstLord = 2011;  // of five
constexpr bool IsWar(uint8_t zone)
{
    return zone == kEndlessWarZone || zone == kOreWarZone || zone == kTwoSidedWarZone;
}
constexpr bool IsBattlefield(uint8_t zone)
{
    return IsWar(zone) || zone == kRealmZone;
}
void CountWarKill(Visit& visit, int32_t raider);
void CountLordKill(Visit& visit);
// HouseScript.cpp: where a click on the own house leads
inline constexpr uint8_t kGardenZone = 150;
// MapScript.cpp: the answer to a click on the map of the world
void AllowWarp(Visit& visit, Fields& in);
// False for what is no game master's command, and for other players.
bool ObeyGameMaster(Visit& visit, std::string_view text);
// QuestScript.cpp
void CountKill(Visit& visit, const Figure& monster);
// Whether a villager's greeting offers the answer.
bool IsQuestAnswerOpen(const Visit& visit, int32_t textId);
// False for an answer that has nothing to do with the quest.
bool TakeQuestAnswer(Visit& visit, int32_t textId);
void GiveUpQuest(Visit& visit, int32_t questId);

// Does what the scripts have for the word. False when they have nothing.
bool OpenByWord(Visit& visit, std::string_view word);
bool InviteByWord(Visit& visit, std::string_view word);
void TellArrived(Visit& visit);

}  // namespace stand_in
