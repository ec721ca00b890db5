// Quests.

#include "sandbox/server/Goods.h"
#include "sandbox/server/Script.h"

#include <algorithm>

namespace stand_in
{
namespace
{

// Runs one task for a zone, from the offer through the kills to the reward. The progress is in
// visit.character.quests, and TaskIn finds the task by the character's zone. TakeQuestAnswer
// drives the talk: accepting starts the quest, CountKill then adds kills and pelts, and bringing
// the pelts leads to a choice of potion, which Reward pays out. Changes of state go through
// ShowQuest, which also renews the marks over the NPCs.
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

// Some monsters to drive away, and then two of their pelts to bring.
struct Task
{
    int32_t id;
    uint8_t zone;
    int32_t giver;
    int32_t taker;
    int32_t prey;
    int32_t preyCount;
    int32_t speech;  // the row of tb_NPC_Script that explains it; the next two are the taker's thanks, and
                     // "not yet"
};

constexpr int32_t kWoodcutter = 1010;
// TaskIn finds the first task of a zone, so a second one there would not be reached. The speeches
// take three rows for a task: 20001 explains the first, 20002 thanks and 20003 says "not yet". A
// kill gives one pelt, so preyCount should not be less than kPeltCount.
constexpr Task kTasks[] = {
    {1, Scene::kValley, kElder, kSmith, 2101, 3, 20001},
    {2, Scene::kHollow, kWoodcutter, kWoodcutter, 2102, 2, 20004},
};

constexpr int kPeltCount = 2;
constexpr int32_t kRewardMoney = 500;
constexpr int32_t kRewardExperience = 200;
constexpr uint16_t kRewardPotions = 5;

// Null where nobody has one.
const Task* TaskIn(uint8_t zone)
{
    const auto task = std::ranges::find(kTasks, zone, &Task::zone);
    return task == std::end(kTasks) ? nullptr : task;
}

// What hangs over the giver and the taker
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

    const Task* task = TaskIn(visit.character.zone);
    if (!task)
        return;
    // Adds the entry if it is missing. IsReady and IsQuestAnswerOpen read with at, which throws
    // when there is none, so they rely on this having run for the zone.
    const Quest& quest = visit.character.quests[task->id];
    for (const auto& [sid, figure] : visit.scene.figures)
    {
        if (figure.tableId != task->giver && figure.tableId != task->taker)
            continue;
        // Sent even when it stays kNone, which clears an older mark.
        Mark mark = kNone;
        // One NPC can be both giver and taker, as the woodcutter is. An open quest then matches
        // here, and a running one falls through to the next test. With 2 of 3 kills that gives
        // kUnderWay, with 3 kReady.
        if (figure.tableId == task->giver && quest.state == Quest::kOpen)
            mark = kToDo;
        else if (figure.tableId == task->taker && quest.state == Quest::kRunning)
            mark = quest.values[0] < task->preyCount ? kUnderWay : kReady;
        visit.Send(Body(kEntity).U8(kMarked).U16(sid).U8(mark).I32(figure.tableId));
    }
}

void ShowQuest(Visit& visit, int32_t id)
{
    const Quest& quest = visit.character.quests[id];
    Body body = Body(kNpc).U8(kQuestState);
    visit.Send(quest.state == Quest::kRunning ? PutQuest(body, id, quest) : body.I32(id).U16(quest.state));
    ShowMarks(visit);
}

void BeginQuest(Visit& visit, int32_t id, uint8_t state)
{
    // Replaces the whole record, so kills counted before are dropped, both on accepting and on
    // giving up.
    visit.character.quests[id] = {.state = state};
    ShowQuest(visit, id);
}

bool IsReady(const Character& character, const Task& task)
{
    // Equality is enough for the kills, as CountKill stops at preyCount. The pelts are counted
    // apart, because they may have left the bag since.
    const Quest& quest = character.quests.at(task.id);
    return quest.state == Quest::kRunning && quest.values[0] == task.preyCount &&
           CountInBag(character, sample_item::kPelt) >= kPeltCount;
}

void TakePelts(Visit& visit, const Task& task)
{
    if (!IsReady(visit.character, task))
        return Speak(visit, task.taker, task.speech + 2);
    // Nothing is handed over yet. The player sees both potions and chooses, and that choice comes
    // back as a new answer that leads to Reward.
    Speak(visit, task.taker, task.speech + 1, {kWantHealth, kWantMana});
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

void Reward(Visit& visit, const Task& task, int32_t potion)
{
    // Checked again, because the choice is a request of its own and may come without TakePelts
    // before it. Once the state is kDone this throws, so the reward is paid once for a quest.
    if (!IsReady(visit.character, task))
        throw Fault("the quest is not done");
    TakeAnywhere(visit, sample_item::kPelt, kPeltCount);
    Give(visit, {.id = potion, .count = kRewardPotions});
    // Pay takes a cost, so a negative one adds the money.
    Pay(visit, -kRewardMoney);
    Tell(visit, fmt::format("You receive {} coins, and {} of these: {}.", kRewardMoney, kRewardPotions,
                            Items().Text(potion, "name")));
    GainExperience(visit, kRewardExperience);
    visit.character.quests[task.id].state = Quest::kDone;
    ShowQuest(visit, task.id);
}

}  // namespace

void CountKill(Visit& visit, const Figure& monster)
{
    const Task* task = TaskIn(visit.character.zone);
    if (!task || monster.tableId != task->prey)
        return;
    Quest& quest = visit.character.quests[task->id];
    // Further kills after the last one needed bring neither progress nor pelts.
    if (quest.state != Quest::kRunning || quest.values[0] == task->preyCount)
        return;
    ++quest.values[0];
    Give(visit, {.id = sample_item::kPelt});
    ShowQuest(visit, task->id);
}

bool IsQuestAnswerOpen(const Visit& visit, int32_t textId)
{
    const Task* task = TaskIn(visit.character.zone);
    // Pelts can be brought while the quest runs; the other answers need it to be open still.
    return task && visit.character.quests.at(task->id).state ==
                       (textId == kBringPelts ? Quest::kRunning : Quest::kOpen);
}

// False means that the answer is not about a quest here. Answers that lead to more speech return
// at once, while those that break out of the switch end the talk with a farewell.
bool TakeQuestAnswer(Visit& visit, int32_t textId)
{
    const Task* task = TaskIn(visit.character.zone);
    if (!task)
        return false;
    switch (textId)
    {
    case kAskForTask: Speak(visit, task->giver, task->speech, {kAccept, kRefuse}); return true;
    case kAccept: BeginQuest(visit, task->id, Quest::kRunning); break;
    case kRefuse: break;
    case kBringPelts: TakePelts(visit, *task); return true;
    case kWantHealth: Reward(visit, *task, sample_item::kPotion); break;
    case kWantMana: Reward(visit, *task, sample_item::kManaPotion); break;
    default: return false;
    }
    visit.Send(Body(kNpc).U8(kFarewell));
    return true;
}

void GiveUpQuest(Visit& visit, int32_t questId)
{
    // Checked first, because BeginQuest would add a record for any number the client sends.
    if (std::ranges::count(kTasks, questId, &Task::id) == 0)
        throw Fault("there is no such quest");
    BeginQuest(visit, questId, Quest::kOpen);
}

Script QuestScript()
{
    return {.answers = {{kPetSkill, Unscripted}, {kCompanionTalk, Unscripted}}, .arrive = ShowMarks};
}

}  // namespace stand_in
