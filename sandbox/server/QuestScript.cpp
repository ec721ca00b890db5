// Quests and questions.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

constexpr uint8_t kBegin = 2;
constexpr int32_t kFirstSurvey = 10;

enum SystemSub : uint8_t
{
    kRiddle = 5,
    kSolution = 6,
};

constexpr int32_t kRiddleNumbers[] = {17, 25};

// The other requests of this command only inform the server.
void OnSystem(Visit& visit, Fields& in)
{
    if (in.Left() == 0 || in.U8() != kSolution)
    {
        in.TakeRest();
        return;
    }
    const bool late = in.U8() != 0;
    const bool wrong = in.I32() != kRiddleNumbers[0] + kRiddleNumbers[1];
    visit.Send(Body(kSystem).U8(kSolution).U8(late || wrong));
}

}  // namespace

void OfferQuest(Visit&) {}

void CountKill(Visit&, const Figure&) {}

void AskSurvey(Visit& visit)
{
    visit.Send(Body(kSurvey).U8(kBegin).I32(kFirstSurvey).I32(1));
}

void AskRiddle(Visit& visit)
{
    visit.Send(Body(kSystem).U8(kRiddle).I32(kRiddleNumbers[0]).I32(kRiddleNumbers[1]));
}

Script QuestScript()
{
    return {.answers = {{kSystem, OnSystem},
                        {kSurvey, Unscripted},
                        {kSurveyText, Unscripted},
                        {kServerMove, Unscripted},
                        {kPetButtons, Unscripted},
                        {kPetSkill, Unscripted},
                        {kPetRename, Unscripted},
                        {kCompanionTalk, Unscripted},
                        {kKillerSearch, Unscripted}},
            .pushes = {{"question", AskRiddle}, {"survey", AskSurvey}}};
}

}  // namespace stand_in
