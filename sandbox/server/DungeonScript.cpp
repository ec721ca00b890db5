// A dungeon with three snow wolves, and those who enter it together.

#include "sandbox/server/Script.h"

#include <algorithm>

namespace stand_in
{
namespace
{

// Runs the party room and the dungeon itself. OnDungeon answers the room's requests, and its
// replies are built on the spot, since no list of members is kept. Going in is separate:
// OpenDungeon changes the zone, Arrive then starts the clock and fixes the reward, and
// CountDungeonKill reports deaths until the last one pays it out. Whether the dungeon is won is
// read from the figures' hp each time, not stored.
enum Sub : uint8_t
{
    kJoined = 1,
    kLeft = 2,
    kInvite = 3,
    kAnswer = 4,
    kExpel = 5,
    kLeaveParty = 6,
    kDissolved = 7,
    kRoom = 16,
    kRoomChange = 18,
    kMission = 23,
    kTargetProgress = 24,
    kCountProgress = 25,
    kGiveUp = 26,
};

constexpr int32_t kRoomId = 1;
constexpr uint8_t kEasy = 0;
constexpr uint8_t kFinderKeeps = 0;
constexpr int32_t kSeconds = 300;
constexpr int32_t kSecondsToLoot = 30;  // after the last wolf

// Members are full of life, and have no buffs.
void PutMember(Body& body, int32_t id, std::string_view name, int32_t hp, int32_t mp)
{
    body.I32(id).U8(1).Text(name).I32(hp).I32(hp).I32(mp).I32(mp).U8(0);
}

void PutPlayer(Body& body, uint16_t sid)
{
    const Figure player = Scene::OtherPlayer(sid);
    PutMember(body, PlayerId(sid), player.name, player.MaxHp(), 100);
}

// The character and Sora, one of whom leads.
void PairWithSora(Visit& visit, bool sheLeads)
{
    const Character& me = visit.character;
    // The leader is told by id alone. The two members follow in the same order whoever leads.
    Body body = Body(kDungeon).U8(kRoom).I32(kRoomId).I32(sheLeads ? PlayerId(Scene::kSora) : me.id);
    body.U8(kEasy).U8(kFinderKeeps).U8(2);
    PutMember(body, me.id, me.name, me.MaxHp(), me.MaxMp());
    PutPlayer(body, Scene::kSora);
    visit.Send(body);
}

// Daon goes nowhere without her.
void Join(Visit& visit, std::string_view name)
{
    constexpr uint8_t kNobody = 1;
    if (name != "Sora" && name != "Daon")
        return visit.Send(Body(kDungeon).U8(kAnswer).I32(0).U8(0).U8(kNobody));
    PairWithSora(visit, false);
    if (name == "Sora")
        return;
    // The room with Sora has to be sent first, as this message only adds a third member to it.
    Body body = Body(kDungeon).U8(kJoined).I32(kRoomId).U8(kEasy);
    PutPlayer(body, Scene::kDaon);
    visit.Send(body);
}

// Whoever is named leads from now on; the room's own number leaves the lead as it is.
void ChangeRoom(Visit& visit, Fields& in)
{
    const int32_t id = in.I32();
    const uint8_t level = in.U8();
    visit.Send(
        Body(kDungeon).U8(kRoomChange).I32(id == kRoomId ? visit.character.id : id).U8(level).U8(in.U8()));
}

void OnDungeon(Visit& visit, Fields& in)
{
    switch (in.U8())
    {
    case kInvite: return Join(visit, in.Text());
    // A yes opens the room with Sora as its leader, since the invitation was hers. A no gets no
    // reply.
    case kAnswer: in.I32(); return in.U8() != 0 ? PairWithSora(visit, true) : void();
    case kExpel: return visit.Send(Body(kDungeon).U8(kLeft).I32(in.I32()));
    case kLeaveParty: return visit.Send(Body(kDungeon).U8(kDissolved));
    case kRoomChange: return ChangeRoom(visit, in);
    case kGiveUp: return GoOutside(visit);
    default: return Unscripted(visit, in);
    }
}

void SetClock(Visit& visit, int32_t seconds)
{
    constexpr int32_t kFirstMission = 1;
    visit.Send(Body(kDungeon).U8(kMission).I32(seconds).I32(kFirstMission));
}

int64_t CountDead(const Visit& visit)
{
    return std::ranges::count_if(visit.scene.figures, [](const auto& entry) { return entry.second.hp == 0; });
}

bool IsWon(const Visit& visit)
{
    // Won when every figure in the scene has no hp left. A scene without figures counts as won
    // too, 0 being equal to 0.
    return CountDead(visit) == std::ssize(visit.scene.figures);
}

void Arrive(Visit& visit)
{
    // Called on arrival in other zones as well, which have no clock.
    if (visit.character.zone != kDungeonZone)
        return;
    SetClock(visit, kSeconds);
    const Character& me = visit.character;
    // Half of what the character has beyond LastLevelExperience: 1500 against 1000 promises 250.
    // It is fixed on arrival, so experience gained inside does not change the reward.
    visit.scene.promisedExperience = (me.experience - me.LastLevelExperience()) / 2;
    // This timer still fires after a victory. It must do nothing then, because CountDungeonKill
    // has set its own, shorter one for the way out.
    visit.After(kSeconds, [](Visit& later) { return IsWon(later) ? void() : GoOutside(later); });
}

void Invite(Visit& visit)
{
    visit.Send(Body(kDungeon).U8(kInvite).I32(kRoomId).Text("Sora"));
}

}  // namespace

void OpenDungeon(Visit& visit)
{
    GoToZone(visit, kDungeonZone);
}

void CountDungeonKill(Visit& visit)
{
    // Expects one call for each death, once the figure's hp is zero, as the total is counted anew
    // from the figures.
    visit.Send(Body(kDungeon).U8(kCountProgress).U16(static_cast<uint16_t>(CountDead(visit))));
    // Each of them is what the mission names as its target.
    visit.Send(Body(kDungeon).U8(kTargetProgress).U16(1));
    if (!IsWon(visit))
        return;
    constexpr int32_t kFeather = 3005;
    Give(visit, {kFeather});
    GainExperience(visit, visit.scene.promisedExperience);
    Tell(visit, "Well done! Gather what lies about: in half a minute you are outside again.");
    SetClock(visit, kSecondsToLoot);
    visit.After(kSecondsToLoot, GoOutside);
}

Script DungeonScript()
{
    return {.answers = {{kDungeon, OnDungeon}},
            .pushes = {{"dungeon", OpenDungeon}},
            .invitations = {{"dungeon", Invite}},
            .arrive = Arrive};
}

}  // namespace stand_in
