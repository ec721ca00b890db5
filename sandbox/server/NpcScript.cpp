// What the villagers have to offer. A greeting is the row of tb_NPC_Script with the villager's id, and an
// answer to it is a row of tb_NPC_Menu.

#include "sandbox/server/SampleTable.h"
#include "sandbox/server/Script.h"

#include <algorithm>

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kTalk = 1,
    kAnswer = 2,
    kGreet = 2,
    kShop = 3,
    kFarewell = 4,
    kUpgrade = 8,
    kGroup = 9,
    kFoundGuild = 13,
    kJoin = 15,
    kMusic = 17,
    kShowQuest = 18,
    kMusicEnds = 19,
    kMelt = 22,
    kTakeStonesOut = 23,
    kPromote = 33,
    kRentStorehouse = 36,
    kDestroyItems = 39,
    kRags = 40,
    kChannels = 41,
    kGradePet = 49,
    kJoinRare = 50,
    kGiveUpQuest = 53,
    kHandOver = 56,
    kOpenSockets = 57,
    kChangeOptions = 58,
    kForge = 59,
    kCook = 61,
    kChangeLooks = 65,
    kAuctionHouse = 66,
    kChangeOneLook = 67,
    kJoinJewels = 69,
    kJoinRareJewels = 70,
    kGreetAloud = 71,
    kUpgradeAppraised = 73,
};

constexpr uint8_t kYes = 1;
constexpr int32_t kFarewellAnswer = 16;
constexpr int32_t kReadyAnswer = 17;  // for the promotion

// The services that are opened by their number alone, and those that also want to hear that they may open.
template <Sub Service>
void Serve(Visit& visit)
{
    visit.Send(Body(kNpc).U8(Service));
}

template <Sub Service>
void Allow(Visit& visit)
{
    visit.Send(Body(kNpc).U8(Service).U8(kYes));
}

void OpenShop(Visit& visit)
{
    constexpr int32_t kGoods = 1;
    visit.Send(Body(kNpc).U8(kShop).U8(kYes).I32(kGoods));
}

void ShowPicture(Visit& visit)
{
    constexpr int32_t kOldTimes = 100;
    visit.Send(Body(kNpc).U8(kShowQuest).I32(kOldTimes));
}

// The scene is long, and cannot be had again.
void ExplainPromotion(Visit& visit)
{
    constexpr int32_t kNothingMoreToTeach = 1005;
    constexpr int32_t kHowItIs = 1012;
    if (visit.character.IsPromoted())
        return Speak(visit, kElder, kNothingMoreToTeach, {kFarewellAnswer});
    Speak(visit, kElder, kHowItIs, {kReadyAnswer, kFarewellAnswer});
}

void Promote(Visit& visit)
{
    static const SampleTable classes("tb_Player_Table");
    Character& me = visit.character;
    if (me.IsPromoted())
        return ExplainPromotion(visit);
    me.Promote();
    visit.Send(Body(kNpc).U8(kGroup).U8(me.job));
    visit.Send(Body(kNpc).U8(kPromote).U8(me.classCode));
    Tell(visit, fmt::format("You have risen, and are a {} now.", classes.Text(me.classCode, "name")));
}

void OpenRags(Visit& visit)
{
    visit.Send(Body(kNpc).U8(kRags).U8(0));
}

void ListChannels(Visit& visit)
{
    // A number, the players there and the most it holds.
    visit.Send(
        Body(kNpc).U8(kChannels).U8(3).U8(1).U8(10).U8(100).U8(2).U8(65).U8(100).U8(3).U8(100).U8(100));
}

// Each game server is a channel.
void ChangeChannel(Visit& visit, uint8_t channel)
{
    if (channel == visit.Channel())
        Tell(visit, "You are on that channel.");
    else if (channel > 2)
        Tell(visit, "That channel is full.");
    else
        GoToOtherServer(visit);
}

// Rows of tb_NPC_Script
enum WhereItIs : int32_t
{
    kAtBids = 1006,
    kAtSurvey = 1009,
    kAtBowl = 1011,
};

// The client only lights a sign for what begins, so the elder says where that is.
template <Script::Action Begin, WhereItIs Speech>
void Offer(Visit& visit)
{
    Begin(visit);
    Speak(visit, kElder, Speech, {kFarewellAnswer});
}

// No service does it: the bag has a window of its own for it.
void ExplainSockets(Visit& visit)
{
    constexpr int32_t kHowToFill = 1007;
    Speak(visit, kSmith, kHowToFill, {kFarewellAnswer});
}

void SayFarewell(Visit& visit)
{
    visit.Send(Body(kNpc).U8(kMusicEnds).I32(0));
    visit.Send(Body(kNpc).U8(kFarewell));
}

// The client asks it at the bottom of the screen, where the talk would cover it.
void TellRiddle(Visit& visit)
{
    SayFarewell(visit);
    AskRiddle(visit);
}

// For as long as they talk.
void Sing(Visit& visit)
{
    constexpr int32_t kSong = 9100;
    constexpr int32_t kAfterTheSong = 1008;
    visit.Send(Body(kNpc).U8(kMusic).I32(kSong));
    Speak(visit, 1004, kAfterTheSong, {kFarewellAnswer});
}

void ShowWorldMap(Visit& visit)
{
    visit.Send(Body(kWorldMap).U8(1));
}

template <uint8_t Zone>
void TakeTo(Visit& visit)
{
    GoToZone(visit, Zone);
}

struct Answer
{
    int32_t textId;        // which the client sends back
    Script::Action serve;  // null for those of the quest
};

const std::map<int32_t, std::vector<Answer>> kAnswers = {
    {kElder,
     {{10, nullptr},  // the client shows it only while the elder has a quest mark
      {101, Serve<kFoundGuild>},
      {102, Serve<kRentStorehouse>},
      {103, OpenStorehouse},
      {104, ShowBounties},
      {105, ShowPicture},
      {106, Offer<AskSurvey, kAtSurvey>},
      {107, TellRiddle},
      {108, Offer<OpenFeast, kAtBids>},
      {109, Offer<StartMixing, kAtBowl>},
      {110, ExplainPromotion}}},
    {1002,
     {{201, OpenShop},
      {202, Serve<kAuctionHouse>},
      {203, [](Visit& visit) { OpenSecondBag(visit); }},
      {204, Serve<kDestroyItems>},
      {205, OpenRags}}},
    {kSmith,
     {{15, nullptr},
      {301, Allow<kUpgrade>},
      {302, Allow<kUpgradeAppraised>},
      {303, Allow<kTakeStonesOut>},
      {304, Allow<kMelt>},
      {305, Serve<kOpenSockets>},
      {306, ExplainSockets},
      {309, Serve<kChangeOptions>},
      {307, Allow<kHandOver>},
      {308, Allow<kForge>}}},
    {1004,
     {{401, Serve<kCook>},
      {402, Allow<kJoin>},
      {403, Allow<kJoinRare>},
      {404, Allow<kJoinJewels>},
      {405, Allow<kJoinRareJewels>},
      {406, Serve<kGradePet>},
      {407, Serve<kChangeLooks>},
      {408, Serve<kChangeOneLook>},
      {409, Sing}}},
    {1101,
     {{501, ShowWorldMap},
      {502, ListChannels},
      {503, OpenDungeon},
      {504, TakeTo<kTwoSidedWarZone>},
      {505, TakeTo<kOreWarZone>},
      {506, TakeTo<kEndlessWarZone>},
      {507, TakeTo<kRealmZone>}}},
    {1010, {{10, nullptr}, {15, nullptr}}},
    {2911, {{601, GoOutside}, {602, TellOfWar}}},
};

void Greet(Visit& visit, int32_t villager)
{
    const auto entry = kAnswers.find(villager);
    if (entry == kAnswers.end())
        return;
    std::vector<int32_t> answers;
    for (const Answer& answer : entry->second)
        if (answer.serve || IsQuestAnswerOpen(visit, answer.textId))
            answers.push_back(answer.textId);
    Speak(visit, villager, villager, answers);
}

void TakeAnswer(Visit& visit, int32_t textId)
{
    if (TakeQuestAnswer(visit, textId))
        return;
    if (textId == kFarewellAnswer)
        return SayFarewell(visit);
    if (textId == kReadyAnswer)
        return Promote(visit);
    for (const auto& [villager, answers] : kAnswers)
    {
        const auto answer = std::ranges::find(answers, textId, &Answer::textId);
        if (answer != answers.end() && answer->serve)
            return answer->serve(visit);
    }
    throw Fault("nobody has offered that answer");
}

void DestroyItems(Visit& visit, Fields& in)
{
    for (uint8_t left = in.U8(); left > 0; --left)
    {
        const uint16_t slot = in.U16();
        Take(visit, slot, in.U16());
    }
}

// Each item yields a herb, which is as good as a rag here.
void MakeRags(Visit& visit, Fields& in)
{
    constexpr uint8_t kObtained = 1;
    constexpr uint8_t kNothing = 2;
    constexpr int32_t kHerb = 4002;

    const uint8_t count = in.U8();
    for (uint8_t left = count; left > 0; --left)
    {
        const uint16_t slot = in.U16();
        Take(visit, slot, in.U16());
    }
    if (count == 0)
        return visit.Send(Body(kNpc).U8(kRags).U8(kNothing));
    Give(visit, {kHerb, count});
    visit.Send(Body(kNpc).U8(kRags).U8(kObtained).I32(kHerb));
}

void OnNpc(Visit& visit, Fields& in)
{
    switch (in.U8())
    {
    case kTalk:
    {
        const uint16_t sid = in.U16();
        in.U32();
        const auto figure = visit.scene.figures.find(sid);
        return figure == visit.scene.figures.end() ? void() : Greet(visit, figure->second.tableId);
    }
    case kAnswer: return TakeAnswer(visit, in.I32());
    case kDestroyItems: return DestroyItems(visit, in);
    case kChannels: return ChangeChannel(visit, in.U8());
    case kGiveUpQuest: return GiveUpQuest(visit, in.I32());
    case kRags: return MakeRags(visit, in);
    default: return Unscripted(visit, in);
    }
}

}  // namespace

void Speak(Visit& visit, int32_t villager, int32_t scriptId, const std::vector<int32_t>& answers)
{
    Body body = Body(kNpc).U8(villager == kElder ? kGreetAloud : kGreet).I32(villager).I32(scriptId);
    body.U8(static_cast<uint8_t>(answers.size()));
    for (const int32_t textId : answers)
        body.I32(textId).I32(textId);
    visit.Send(body);
}

Script NpcScript()
{
    return {.answers = {{kNpc, OnNpc}}};
}

}  // namespace stand_in
