// What the server asks a player: riddles, surveys, and whether to move to another server.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum SystemSub : uint8_t
{
    kRiddle = 5,
    kSolution = 6,
    kFirework = 9,
    kBattleFieldOptions = 13,
};

enum SurveySub : uint8_t
{
    kBegin = 2,
    kVote = 3,
    kResults = 4,
};

enum ServerMoveSub : uint8_t
{
    kOpen = 1,
    kServers = 2,
    kChoose = 3,
    kRequirements = 4,
    kMove = 5,
};

constexpr int32_t kRiddleNumbers[] = {17, 25};
constexpr int32_t kFirstSurvey = 10;

// The first requires nothing that a character of the sample lacks.
constexpr uint8_t kOwnServer = 1;
constexpr uint8_t kWillowBank = 2;
constexpr uint8_t kRedCliffs = 4;

// The picture comes back as it was drawn, but for the last word, which the client sends twice.
void LaunchFirework(Visit& visit, Fields& in)
{
    constexpr size_t kPicture = 16 * sizeof(uint16_t) + 26 * sizeof(uint32_t);
    in.I32();
    Take(visit, in.U16());
    const Place at = visit.character.place;
    Body body = Body(kSystem).U8(kFirework).U16(visit.Sid()).F32(at.x).F32(at.z).F32(0).I16(0).U8(1);
    visit.Send(body.Append(in.Take(kPicture)));
    in.I32();
}

// The other requests of this command only inform the server.
void OnSystem(Visit& visit, Fields& in)
{
    const uint8_t sub = in.Left() == 0 ? 0 : in.U8();
    if (sub == kBattleFieldOptions)
        return visit.Send(Body(kSystem).U8(sub).U8(in.U8()));
    if (sub == kFirework)
        return LaunchFirework(visit, in);
    if (sub != kSolution)
    {
        in.TakeRest();
        return;
    }
    const bool late = in.U8() != 0;
    const bool wrong = in.I32() != kRiddleNumbers[0] + kRiddleNumbers[1];
    visit.Send(Body(kSystem).U8(kSolution).U8(late || wrong));
    if (!late && !wrong)
        Tell(visit, "Elder Ruo smiles: \"Forty-two it is. You will go far.\"");
}

void OnSurvey(Visit& visit, Fields& in)
{
    if (in.U8() != kVote)
        throw Fault("no script knows it");
    in.Text();  // the account
    in.Text();  // the character
    in.I32();
    const int32_t survey = in.I32();
    const uint8_t choice = in.U8();
    in.Text();  // an opinion

    Give(visit, {sample_item::kPotion});
    Body results = Body(kSurvey).U8(kResults).I32(survey);
    int32_t total = 0;
    for (int32_t i = 1, votes = 7; i <= 5; ++i, votes /= 2)
    {
        const int32_t sum = votes + (i == choice);
        results.I32(sum);
        total += sum;
    }
    visit.Send(results.I32(total));
}

void OnServerMove(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    if (sub == kOpen)
    {
        Body servers = Body(kServerMove).U8(kServers).U8(kOwnServer);
        for (uint8_t server = 0; server < 5; ++server)
            servers.U8(server == kOwnServer || server == kWillowBank || server == kRedCliffs);
        return visit.Send(servers);
    }

    const bool open = in.U8() == kWillowBank;
    if (sub == kChoose)
        return visit.Send(
            Body(kServerMove).U8(kRequirements).U8(1).U8(open).U8(1).U8(1).U8(!open).U8(open).U8(1).U8(1));
    if (sub != kMove || !open)
        throw Fault("nobody may go there");
    Take(visit, in.U16());
    GoToOtherServer(visit);
}

// ---- Is somebody there?

constexpr int32_t kPassword = 4711;

// The number to type, the try and the most tries, and the seconds for it.
void AskPassword(Visit& visit)
{
    visit.Send(Body(kAutoPassword).U8(1).I32(kPassword).U8(1).U8(3).I32(60));
}

// The answer, or a report of somebody whom a program seems to play.
void OnPassword(Visit& visit, Fields& in)
{
    constexpr uint8_t kReport = 1;
    if (in.U8() == kReport)
        in.U16();  // whom
    else if (in.I32() == kPassword)
        visit.Send(Body(kAutoPassword).U8(2));
    else
        AskPassword(visit);
}

}  // namespace

void AskSurvey(Visit& visit)
{
    visit.Send(Body(kSurvey).U8(kBegin).I32(kFirstSurvey).I32(1));
}

void AskRiddle(Visit& visit)
{
    visit.Send(Body(kSystem).U8(kRiddle).I32(kRiddleNumbers[0]).I32(kRiddleNumbers[1]));
}

Script QuestionScript()
{
    return {.answers = {{kSystem, OnSystem},
                        {kSurvey, OnSurvey},
                        {kSurveyText, Unscripted},
                        {kServerMove, OnServerMove},
                        {kAutoPassword, OnPassword}},
            .pushes = {{"question", AskRiddle}, {"survey", AskSurvey}, {"password", AskPassword}}};
}

}  // namespace stand_in
