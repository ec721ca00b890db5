// Quests.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// ---- The quest: three wolves for the elder, then two pelts for the smith

enum NpcSub : uint8_t
{
    kFarewell = 4,
    kReward = 55,
    kQuestState = 64,
};

// Rows of tb_NPC_Menu
enum Choice : int32_t
{
    kAskForTask = 10,
    kAccept = 11,
    kRefuse = 12,
    kWantHealth = 13,
    kWantMana = 14,
    kBringPelts = 15,
};

// Rows of tb_NPC_Script
constexpr int32_t kTask = 20001;
constexpr int32_t kThanks = 20002;
constexpr int32_t kNotYet = 20003;

constexpr int32_t kWolves = 1;
constexpr int32_t kGreyWolf = 2101;
constexpr int32_t kWolfCount = 3;
constexpr int kPeltCount = 2;
constexpr int32_t kRewardMoney = 500;
constexpr int32_t kRewardExperience = 200;
constexpr uint16_t kRewardPotions = 5;

// What hangs over the elder and the smith
void ShowMarks(Visit& visit)
{
    enum Mark : uint8_t
    {
        kNone = 0,
        kUnderWay = 1,
        kReady = 3,
        kToDo = 4,
    };
    constexpr uint8_t kMarked = 3;

    const Quest& quest = visit.character.quests[kWolves];
    const bool running = quest.state == Quest::kRunning;
    const Mark ofElder = quest.state == Quest::kOffered ? kToDo : kNone;
    const Mark ofSmith = !running ? kNone : quest.values[0] < kWolfCount ? kUnderWay : kReady;
    for (const auto& [sid, figure] : visit.scene.figures)
    {
        if (figure.tableId == kElder || figure.tableId == kSmith)
            visit.Send(Body(kEntity)
                           .U8(kMarked)
                           .U16(sid)
                           .U8(figure.tableId == kElder ? ofElder : ofSmith)
                           .I32(figure.tableId));
    }
}

void ShowQuest(Visit& visit)
{
    const Quest& quest = visit.character.quests[kWolves];
    Body body = Body(kNpc).U8(kQuestState);
    visit.Send(quest.state == Quest::kRunning ? PutQuest(body, kWolves, quest)
                                              : body.I32(kWolves).U16(quest.state));
    ShowMarks(visit);
}

// The client forgets the quest first, since it only follows by itself what is new to it.
void BeginQuest(Visit& visit, uint8_t state)
{
    visit.Send(Body(kNpc).U8(kQuestState).I32(kWolves).U16(0));
    visit.character.quests[kWolves] = {.state = state};
    ShowQuest(visit);
}

bool IsReady(const Character& character)
{
    const Quest& quest = character.quests.at(kWolves);
    return quest.state == Quest::kRunning && quest.values[0] == kWolfCount &&
           CountInBag(character, sample_item::kPelt) >= kPeltCount;
}

void TakePelts(Visit& visit)
{
    if (!IsReady(visit.character))
        return Speak(visit, kSmith, kNotYet);
    Speak(visit, kSmith, kThanks, {kWantHealth, kWantMana});
    visit.Send(Body(kNpc)
                   .U8(kReward)
                   .I32(kRewardExperience)
                   .I64(kRewardMoney)
                   .U8(2)
                   .I32(sample_item::kPotion)
                   .U16(kRewardPotions)
                   .I32(sample_item::kManaPotion)
                   .U16(kRewardPotions));
}

void Reward(Visit& visit, int32_t potion)
{
    if (!IsReady(visit.character))
        throw Fault("the quest is not done");
    TakeAnywhere(visit, sample_item::kPelt, kPeltCount);
    Give(visit, {.id = potion, .count = kRewardPotions});
    Pay(visit, -kRewardMoney);
    GainExperience(visit, kRewardExperience);
    visit.character.quests[kWolves].state = Quest::kDone;
    ShowQuest(visit);
}

}  // namespace

void CountKill(Visit& visit, const Figure& monster)
{
    Quest& quest = visit.character.quests[kWolves];
    if (monster.tableId != kGreyWolf || quest.state != Quest::kRunning || quest.values[0] == kWolfCount)
        return;
    ++quest.values[0];
    Give(visit, {.id = sample_item::kPelt});
    ShowQuest(visit);
}

bool IsQuestAnswerOpen(const Visit& visit, int32_t textId)
{
    return textId != kBringPelts || visit.character.quests.at(kWolves).state == Quest::kRunning;
}

bool TakeQuestAnswer(Visit& visit, int32_t textId)
{
    switch (textId)
    {
    case kAskForTask: Speak(visit, kElder, kTask, {kAccept, kRefuse}); return true;
    case kAccept: BeginQuest(visit, Quest::kRunning); break;
    case kRefuse: break;
    case kBringPelts: TakePelts(visit); return true;
    case kWantHealth: Reward(visit, sample_item::kPotion); break;
    case kWantMana: Reward(visit, sample_item::kManaPotion); break;
    default: return false;
    }
    visit.Send(Body(kNpc).U8(kFarewell));
    return true;
}

void GiveUpQuest(Visit& visit, int32_t questId)
{
    if (questId != kWolves)
        throw Fault("there is no such quest");
    BeginQuest(visit, Quest::kOffered);
}

Script QuestScript()
{
    return {.answers = {{kPetSkill, Unscripted}, {kCompanionTalk, Unscripted}}, .arrive = ShowMarks};
}

}  // namespace stand_in
