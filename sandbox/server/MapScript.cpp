// Journeys by the map of the world, and what the large map shows a game master.

#include "sandbox/server/SampleTable.h"
#include "sandbox/server/Script.h"

#include <sstream>

namespace stand_in
{
namespace
{

enum WorldMapSub : uint8_t
{
    kConfirm = 2,
};

enum MarkSub : uint8_t
{
    kPlayer = 37,
    kMonster = 38,
};

constexpr uint8_t kWarpAnswer = 185;
constexpr uint8_t kForWorldMap = 1;

void OnWorldMap(Visit& visit, Fields& in)
{
    if (in.U8() != kConfirm)
        throw Fault("no script knows it");

    static const SampleTable zones("tb_ZoneTable");
    const uint8_t zone = in.U8();
    // A character of level 10 going to a zone of level 20 pays (10 + 5 * 20) * 20 = 2200.
    const int32_t price = (visit.character.level + 5 * zones.Number(zone, "level")) * 20;
    // A closed zone is refused before the payment, so the attempt costs nothing.
    if (zones.Number(zone, "warpRule") == 0)
        throw Fault("nobody may go there");
    Pay(visit, price);
    GoToZone(visit, zone);
}

// Sends one message for each player in the scene, with the place computed for this moment from the
// player's walk. The byte after the name is 1 for an even sid and 2 for an odd one; the numbers in
// the last line are the same for everyone.
void ShowPlayers(Visit& visit)
{
    for (const auto& [sid, figure] : visit.scene.figures)
    {
        if (figure.kind != Figure::Kind::Player)
            continue;
        const Place place = figure.walk.At(visit.server.Now());
        Body body = Body(kMapMarks).U8(kPlayer).Text(figure.name).U8(sid % 2 == 0 ? 1 : 2).I32(figure.level);
        body.F32(place.x).F32(place.z).I32(PlayerId(sid)).U8(static_cast<uint8_t>(figure.tableId)).U8(2);
        visit.Send(body.U16(20).U16(30).I32(10).I32(12).I32(14).I32(40).I32(60).I32(8));
    }
}

// Sends one message for each figure whose table id matches, and nothing at all if there is none.
void ShowMonsters(Visit& visit, int32_t kind)
{
    for (const auto& [sid, figure] : visit.scene.figures)
        if (figure.tableId == kind)
        {
            const Place place = figure.walk.At(visit.server.Now());
            visit.Send(Body(kMapMarks).U8(kMonster).I32(kind).F32(place.x).F32(place.z));
        }
}

}  // namespace

// Answers with kDone for whatever zone is asked; the price and the warpRule are only looked at in
// OnWorldMap. Zone 3 gives a throughWar of 0, zone 4 gives 1.
void AllowWarp(Visit& visit, Fields& in)
{
    const uint8_t zone = in.U8();
    const bool throughWar = zone > 3;
    visit.Send(Body(kCharacter).U8(kWarpAnswer).U16(kDone).U8(zone).U8(throughWar).U8(kForWorldMap));
}

// Returns true only if the text was carried out as a command. Without game master mode, or with an
// unknown command, it does nothing and returns false.
bool ObeyGameMaster(Visit& visit, std::string_view text)
{
    std::istringstream words{std::string(text)};
    std::string command;
    int first = 0;
    int second = 0;
    int third = 0;
    // Numbers that are missing or cannot be read end up as 0. So "/distribution" alone shows the
    // players, while "/distribution 1 2005" shows the figures with table id 2005.
    words >> command >> first >> second >> third;
    if (visit.character.gameMasterMode == 0)
        return false;
    if (command == "/distribution")
        first == 0 ? ShowPlayers(visit) : ShowMonsters(visit, second);
    else if (command == "/warp")
        SendTo(visit, {static_cast<float>(first), static_cast<float>(second)});
    else if (command == "/warpzone")
        GoToZone(visit, static_cast<uint8_t>(first));
    else
        return false;
    return true;
}

Script MapScript()
{
    return {.answers = {{kWorldMap, OnWorldMap}}};
}

}  // namespace stand_in
