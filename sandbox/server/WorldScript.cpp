// Entering a zone, getting about in it and leaving it; and talk.

#include "sandbox/server/Script.h"

#include <algorithm>

namespace stand_in
{
namespace
{

// What the client may ask for in OnLeave, apart from kMoveServer: that one is sent by
// GoToOtherServer and is a Fault if it comes in.
enum LeaveSub : uint8_t
{
    kQuit = 6,
    kMoveServer = 7,
    kToLogin = 8,
    kToCharacterList = 9,
};

enum QuickSlotsSub : uint8_t
{
    kSaveSlots = 0,
    kLoadSlots = 1,
};

// Some kinds go one way only: an announcement comes in as kAnnouncement and goes out as
// kAnnounced, while kSystemLine and kBanner are lines of the server's own.
enum ChatKind : uint8_t
{
    kWhisper = 2,
    kChatCommand = 7,
    kSystemLine = 8,
    kEmote = 9,
    kAnnounced = 14,
    kAnnouncement = 15,
    kWorld = 18,
    kBanner = 20,
};

// Kinds that OnChat sends back under the same number, as ordinary speech.
constexpr uint8_t kSpokenKinds[] = {1, 3, 4, 5, 17};

constexpr uint32_t kGoOn = 254;  // the answer to an entry or a portal that shows no message
constexpr uint32_t kPortalClosed = 1;
constexpr uint32_t kToHollow = 1001;
constexpr uint32_t kToValley = 1002;
constexpr Place kValleyGate{329, 230};

constexpr double kTurnSeconds = 1.5;
// At 1.5 seconds a turn, a figure left in peace strolls every 7.5 seconds.
constexpr int kTurnsBetweenStrolls = 5;
constexpr float kStrollRadius = 3;
constexpr float kStrollSpeed = 2;

// A client has whoever is placed stand up there, also from the dead.
void SendPlace(Visit& visit)
{
    visit.Send(Body(kPlaced).F32(visit.character.place.x).F32(visit.character.place.z));
    // SendTo, SendHome and BeginScene all come through here, so each of them brings a dead
    // character back with full health.
    if (!visit.IsDead())
        return;
    visit.character.hpLost = 0;
    SendVitals(visit);
}

void EndScene(Visit& visit)
{
    visit.scene = {};
    // Timers set with After compare this number and do nothing once it has changed. Without the
    // step, turns and war minutes of the old scene would go on in the new one.
    ++visit.session.sceneNumber;
}

void BeginScene(Visit& visit)
{
    EndScene(visit);
    visit.scene = Scene::Of(visit.character.zone);
    // Whoever leaves a duel leaves its camp.
    if (std::exchange(visit.character.camp, kPlayersCamp) != kPlayersCamp)
        visit.Send(OwnStatus(visit.character));
    SendPlace(visit);
}

// What the sky shows, one after the other: a morning, rain, noon, a night, the dawn, snow and a morning
// again. The client takes any hour after the twelfth for half past nine in the evening.
constexpr TimeOfDay kDay[] = {{10, 30}, {11, 5}, {12, 5}, {21, 30}, {5, 20}, {7, 5}, {9, 0}};
constexpr int kSecondsOfMoment = 600;

// On the twelfth of May. The clock goes along with the sky.
void TellTime(Visit& visit)
{
    const auto [hour, minute] = ReadClock(visit);
    Body body = Body(kSystem).U8(1).U8(1).Text("Willow").U8(visit.Channel());
    body.U16(23).U16(4).U16(12).U16(hour).U16(minute).U16(0).U16(0);
    visit.Send(body.U16(hour).U16(minute).U16(0));
    // Waits for the next moment to begin: at 1250 seconds, 50 have passed of the current one, so
    // it comes in 550. The wait is never 0, as the remainder stays below 600.
    visit.After(kSecondsOfMoment - static_cast<int>(visit.server.Now()) % kSecondsOfMoment, TellTime);
}

void Stroll(Visit& visit, uint16_t sid, Figure& figure)
{
    const double now = visit.server.Now();
    // A figure strolls on every fifth turn, so the angle grows by 12 radians between strolls,
    // which is some 32 degrees short of two full circles. The sid makes neighbours set out in
    // different directions.
    const auto angle = static_cast<float>(figure.turns + sid) * 2.4f;
    const Place end{figure.home.x + kStrollRadius * std::cos(angle),
                    figure.home.z + kStrollRadius * std::sin(angle)};
    // Starts from where the figure is at this moment, so it does not jump if still walking. The
    // end lies on a circle round its home, so it never drifts away.
    figure.walk = {figure.walk.At(now), end, kStrollSpeed, now};
    visit.Send(Movement(sid, figure));
}

void TakeTurns(Visit& visit)
{
    for (auto& [sid, figure] : visit.scene.figures)
    {
        // The dead, the villagers and whoever keeps a stall take no turns.
        if (figure.hp == 0 || figure.kind == Figure::Kind::Villager || !figure.stall.empty())
            continue;
        if (figure.provoked)
            FightBack(visit, sid, figure);
        else if ((++figure.turns + sid) % kTurnsBetweenStrolls == 0)
            Stroll(visit, sid, figure);
    }
    // Sets itself going again, until the scene ends and After drops it.
    visit.After(kTurnSeconds, TakeTurns);
}

// The character is taken to be where it is going, unless that was in the zone that it has left.
void ReadMove(Visit& visit, Fields& in)
{
    in.U8();  // the mode
    ReadPlace(in);
    const Place destination = ReadPlace(in);
    // False from EndScene until OnArrived. A late step from the old zone is read to its end but
    // cannot overwrite the place in the new one.
    if (visit.scene.shown)
        visit.character.place = destination;
    in.U16();  // the facing
    in.F32();  // the speed
}

// A whisper is shown to both sides, and the other players repeat what they are told.
// Sora takes some words for a wish.
void Whisper(Visit& visit, Fields& in)
{
    const std::string name = in.Text();
    const std::string text = in.LongText();
    for (const auto& [sid, figure] : visit.scene.figures)
        if (figure.kind == Figure::Kind::Player && figure.name == name)
        {
            // The first line bears the character's sid, the second that of the player addressed,
            // who thus seems to repeat the words.
            visit.Send(ChatLine(kWhisper, visit.Sid(), visit.character.name, text));
            visit.Send(ChatLine(kWhisper, sid, name, text));
            if (sid == Scene::kSora)
                InviteByWord(visit, text);
            return;
        }
    Tell(visit, "Nobody of that name is here.");
}

void ObeyCommand(Visit& visit, std::string_view text)
{
    constexpr std::string_view kOpen = "/open ";
    if (text == "/home")
    {
        // Asked before CoolDown, which would change the answer.
        if (visit.character.potency == Character::kFullPotency)
            Tell(visit, "You are too hot, and cool down at the save point.");
        visit.character.CoolDown();
        SendHome(visit);
        SendVitals(visit);
    }
    else if (ObeyGameMaster(visit, text))
        return;
    else if (!text.starts_with(kOpen))
        Tell(visit, "The server knows no such command.");
    else if (!OpenByWord(visit, text.substr(kOpen.size())))
        Tell(visit, "Nothing opens by that word.");
}

}  // namespace

// At 4000 seconds six moments have passed, so the seventh, 9:00, is on, and its 400 seconds make
// it 9:06. At most nine minutes are added, which never carries an hour over. After 4200 seconds
// the list starts again.
TimeOfDay ReadClock(const Visit& visit)
{
    const auto passed = static_cast<int>(visit.server.Now());
    TimeOfDay time = kDay[static_cast<size_t>(passed / kSecondsOfMoment) % std::size(kDay)];
    time.minute = static_cast<uint16_t>(time.minute + passed % kSecondsOfMoment / 60);
    return time;
}

void Tell(Visit& visit, std::string_view text)
{
    visit.Send(Body(kChat).U8(kSystemLine).Text(text));
}

void Announce(Visit& visit, std::string_view title, std::string_view text)
{
    visit.Send(Body(kChat).U8(kBanner).Text(fmt::format("[{}]{}", title, text)));
    Tell(visit, fmt::format("{}. {}", title, text));
}

void OnEnterWorld(Visit& visit, Fields& in)
{
    CheckTicket(in);
    Character& character = visit.character;
    // Settled before the character is sent. SendPlace would raise the dead as well, but on the
    // spot where they fell instead of at the zone's home.
    if (visit.IsDead())
    {
        character.hpLost = 0;
        character.place = Scene::HomeOf(character.zone);
    }
    // Lifts a potency below the rested mark up to it, and leaves a higher one alone.
    character.potency = std::max(character.potency, Character::kRestedPotency);
    character.feasting = false;  // nor does the client's board know of a feast

    visit.Send(Body(kPortal).U32(kGoOn));
    visit.Send(OwnCharacter(visit.Sid(), character, visit.server.account.faction));
    visit.Send(OwnStatus(character));
    BeginScene(visit);
    visit.Send(Body(kQuickSlots).U8(kLoadSlots).Append(character.quickSlots));
    visit.server.Note(character.name + " has entered the world");
}

// The zone and the place were set when the character was sent here, and BeginScene builds the
// scene from them.
void OnEnterZone(Visit& visit, Fields& in)
{
    CheckTicket(in);
    visit.Send(Body(kPortal).U32(kGoOn));
    BeginScene(visit);
}

void OnArrived(Visit& visit, Fields&)
{
    // Lets one arrival through for each scene. A second would start the clock and the turns again,
    // and the figures would act twice as often.
    if (std::exchange(visit.scene.shown, true))
        return;

    TellTime(visit);
    constexpr uint8_t kArea = 185;
    visit.Send(Body(kCharacter)
                   .U8(kArea)
                   .U16(kDone)
                   .U8(visit.character.zone)
                   .U8(IsBattlefield(visit.character.zone))
                   .U8(0));
    for (const auto& [sid, figure] : visit.scene.figures)
        visit.Send(Appearance(sid, figure, visit.character.zone, visit.server.account.faction));
    if (visit.character.items.contains(Character::kPetSlot) && !visit.character.petIsAway)
        ShowPet(visit);
    TellArrived(visit);
    // The timers of the old scene died with it, so those for stored deadlines are set again here.
    visit.AwaitDeadlines();
    visit.After(kTurnSeconds, TakeTurns);
}

void SendTo(Visit& visit, Place place)
{
    visit.character.place = place;
    SendPlace(visit);
}

void SendHome(Visit& visit)
{
    SendTo(visit, Scene::HomeOf(visit.character.zone));
}

void OnWalk(Visit& visit, Fields& in)
{
    ReadMove(visit, in);
    in.U8();  // the purpose
}

// Carries the same fields as a walk, but without the purpose at the end.
void OnLeap(Visit& visit, Fields& in)
{
    ReadMove(visit, in);
}

void GoToZone(Visit& visit, uint8_t zone)
{
    GoToZone(visit, zone, Scene::HomeOf(zone));
}

void GoToZone(Visit& visit, uint8_t zone, Place place)
{
    Character& me = visit.character;
    // Remembered only on leaving open land. Going from one enclosed place to another keeps the
    // earlier way out, so GoOutside still leads back to the land.
    if (Scene::IsOpenLand(me.zone))
    {
        me.landOutside = me.zone;
        // GoOutside passes this very member as its destination; the parameter is a copy, so
        // overwriting the member here does not change where the character goes.
        me.placeOutside = me.place;
    }
    me.zone = zone;
    me.place = place;
    // Ends the old scene at once, without waiting for the client to enter the next: its timers
    // fall silent, and steps still on their way are ignored.
    EndScene(visit);
    Body body = Body(kEnterZone).U8(zone);
    visit.Send(PutPlace(body, me.place));
}

void GoOutside(Visit& visit)
{
    GoToZone(visit, visit.character.landOutside, visit.character.placeOutside);
}

void GoTo(Visit& visit, uint8_t zone, Place place)
{
    // Within the zone the scene goes on, with its figures and timers; another zone ends it.
    zone == visit.character.zone ? SendTo(visit, place) : GoToZone(visit, zone, place);
}

// The message names just the server, so the zone and the place have to be set on the character
// beforehand, as OnPortal does.
void GoToOtherServer(Visit& visit)
{
    EndScene(visit);
    const Role other = visit.session.GetRole() == Role::Game ? Role::SecondGame : Role::Game;
    visit.Send(Body(kLeave).U8(kMoveServer).U8(0).Text(Server::kAddress).U32(visit.server.Port(other)));
}

// The way to the hollow stays on this server, and the way back leads to the other.
void OnPortal(Visit& visit, Fields& in)
{
    // The player has read how a war ended.
    if (in.Left() == 1)
    {
        // The length tells the two messages apart: a single byte here, four for the number of a
        // portal. That is why it is tested before anything is read.
        in.U8();
        return GoOutside(visit);
    }

    const uint32_t portal = in.U32();
    if (portal != kToHollow && portal != kToValley)
        return visit.Send(Body(kPortal).U32(kPortalClosed));

    if (portal == kToHollow)
        return GoToZone(visit, Scene::kHollow);
    // From an enclosed place, the way to the valley leads back to where the character came in, and
    // no server is changed.
    if (!Scene::IsOpenLand(visit.character.zone))
        return GoOutside(visit);

    // Set directly and not through GoToZone, which would send the client into a zone on this
    // server.
    visit.character.zone = Scene::kValley;
    visit.character.place = kValleyGate;
    GoToOtherServer(visit);
}

void OnLeave(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    // Thrown before anything is changed, so an unknown request leaves the scene running.
    if (sub != kQuit && sub != kToLogin && sub != kToCharacterList)
        throw Fault("no script knows it");

    EndScene(visit);
    visit.server.Note(visit.character.name + " has left the world");
    // Whoever quits gets no answer, just the end of the connection; the other two are answered
    // first.
    if (sub == kQuit)
        return visit.session.HangUp();
    visit.Send(Body(kLeave).U8(sub).U8(0));
    visit.session.AllowPlain();
}

void OnQuickSlots(Visit& visit, Fields& in)
{
    auto& slots = visit.character.quickSlots;
    // Any sub but saving is answered with the slots as they are kept.
    if (in.U8() != kSaveSlots)
        return visit.Send(Body(kQuickSlots).U8(kLoadSlots).Append(slots));
    // Takes exactly as many bytes as there are slots and keeps them unread; OnEnterWorld sends the
    // same bytes back.
    std::ranges::copy(in.Take(slots.size()), slots.begin());
    visit.Send(Body(kQuickSlots).U8(kSaveSlots));
}

void OnChat(Visit& visit, Fields& in)
{
    const uint8_t kind = in.U8();
    if (kind == kWhisper)
        Whisper(visit, in);
    else if (kind == kChatCommand)
        ObeyCommand(visit, in.Text());
    else if (kind == kAnnouncement)
        visit.Send(Body(kChat).U8(kAnnounced).Text(visit.character.name).Text(in.Text()));
    else if (kind == kWorld)
        visit.Send(Body(kChat).U8(kWorld).Text(visit.character.name).LongText(in.LongText()));
    else if (kind == kEmote)
    {
        // Read into variables first, since the fields have to be taken in the order they came, and
        // the last of them is not sent on.
        const uint8_t motion = in.U8();
        const int32_t sound = in.I32();
        in.I32();  // the row of the word
        visit.Send(Body(kChat).U8(kEmote).U16(visit.Sid()).U8(motion).I32(sound));
    }
    else if (std::ranges::count(kSpokenKinds, kind) > 0)
        visit.Send(ChatLine(kind, visit.Sid(), visit.character.name, in.LongText()));
    else
        in.TakeRest();
}

}  // namespace stand_in
