// What happens to anyone: a death, a move, a new zone, another server, a question from somebody.

#include "data/TableMgr.h"
#include "sandbox/server/Script.h"
#include "tests/journeys/stuck/Deeds.h"
#include "world/characters/LifeEntityMgr.h"

namespace never_stuck
{
namespace
{
using stand_in::Body;
using stand_in::Scene;

void Ask(Player& player, Dice& dice)
{
    constexpr std::string_view kQuestions[] = {"party",   "master", "trade",     "duel",
                                               "dungeon", "board",  "initiation"};
    if (!player.Visit().scene.figures.contains(Scene::kSora))
        player.BringSora();  // nobody asks from afar
    stand_in::Visit visit = player.Visit();
    // The word is drawn with the step's own dice and goes into the story, because the name of the
    // deed alone would not tell which of the seven questions was asked.
    const std::string_view question = dice.OneOf(kQuestions);
    player.Tell(question);
    stand_in::InviteByWord(visit, question);
}

// What a villager's answers lead to.
void Serve(Player& player, Dice& dice)
{
    constexpr int32_t kServices[] = {101, 102, 103, 104, 105, 106, 107, 108, 109, 201, 202, 203,
                                     204, 205, 301, 302, 303, 304, 305, 306, 307, 308, 309, 401,
                                     402, 403, 404, 405, 406, 407, 408, 409, 501, 502, 503};
    // Drawn evenly over single answers, whatever villager they belong to. The number goes into the
    // story so that a finding tells which service was opened.
    const int32_t service = dice.OneOf(kServices);
    player.Tell(fmt::to_string(service));
    player.BeServed(service);
}

// What only a server can begin.
void Open(Player& player, Dice& dice)
{
    constexpr std::string_view kWords[] = {
        "summon", "dungeon", "feast",   "mixing",        "looting",  "storehouse", "recommendation",
        "rest",   "hunters", "tax",     "letter",        "question", "survey",     "password",
        "score",  "start",   "ranking", "guild-ranking", "endless",  "teleporting"};
    stand_in::Visit visit = player.Visit();
    const std::string_view word = dice.OneOf(kWords);
    player.Tell(word);
    stand_in::OpenByWord(visit, word);
}

void Die(Player& player, Dice& dice)
{
    // Takes all health at once, tells the client of the fall, and four seconds later sends the
    // ways back. The dead are passed over, or a second fall would start its own four seconds
    // beside the first.
    stand_in::Visit visit = player.Visit();
    if (visit.IsDead())
        return;
    constexpr uint8_t kDied = 1;
    constexpr uint8_t kWaysBack = 2;
    constexpr double kFallSeconds = 4;
    visit.character.hpLost = visit.character.MaxHp();
    SendVitals(visit);
    visit.Send(Body(stand_in::kFallen).U8(kDied));
    visit.After(kFallSeconds, [](stand_in::Visit& later) {
        later.Send(Body(stand_in::kFallen).U8(kWaysBack).Put(stand_in::WaysBack{}));
    });
    // Sometimes the client runs for 6 seconds, past the 4 after which the ways back arrive.
    // Otherwise the next deed comes while the player is still falling.
    if (dice.Happens(60))
        player.client.RunFor(kFallSeconds + 2);
}

void BeAttacked(Player& player, Dice&)
{
    // Changes the figures of the scene itself, hence the reference. Monsters without health stay
    // as they are, and a scene without living monsters makes this deed do nothing.
    for (auto& [sid, figure] : player.Visit().scene.figures)
        if (figure.kind == stand_in::Figure::Kind::Monster && figure.hp > 0)
            figure.provoked = true;
}

void BeMoved(Player& player, Dice& dice)
{
    stand_in::Visit visit = player.Visit();
    if (visit.IsDead())
        return;
    const stand_in::Place here = visit.character.place;
    // Each axis shifts by 6 at most, so from x 100 the player lands between 94 and 106. Within
    // braces x is drawn before z with any compiler, which keeps the place the same for the same
    // seed.
    SendTo(visit, {here.x + dice.Between(-6, 6), here.z + dice.Between(-6, 6)});
}

void ComeToANewZone(Player& player, Dice& dice)
{
    // The hollow stands here twice, so it is drawn twice as often as either other zone. The zone
    // where the player already is may be drawn too.
    constexpr uint8_t kZones[] = {Scene::kValley, Scene::kHollow, Scene::kHollow, stand_in::kGardenZone};
    stand_in::Visit visit = player.Visit();
    if (visit.IsDead())
        return;
    const uint8_t zone = dice.OneOf(kZones);
    player.Tell(fmt::to_string(zone));
    GoToZone(visit, zone);
}

void ComeToAnotherServer(Player& player, Dice&)
{
    stand_in::Visit visit = player.Visit();
    if (!visit.IsDead())
        GoToOtherServer(visit);
}

void LoseTheTarget(Player& player, Dice&)
{
    // Without a target the number is not above zero and nothing happens. The check also comes
    // before the number is narrowed to 16 bits.
    if (const int sid = g_pLifeEntityMgr->GetTargetSID(); sid > 0)
        player.SendAway(static_cast<uint16_t>(sid));
}

void LoseAnItem(Player& player, Dice& dice)
{
    stand_in::Visit visit = player.Visit();
    // The bag must hold something before the dice are asked for a position in it. The whole stack
    // goes, and the story is told first, while the entry is still there to be read.
    const auto& items = visit.character.items;
    if (items.empty())
        return;
    const auto item = std::next(items.begin(), static_cast<ptrdiff_t>(dice.Below(items.size())));
    player.Tell(fmt::format("item {} of slot {}", item->second.id, item->first));
    stand_in::Take(visit, item->first, item->second.count);
}

void FindAnItem(Player& player, Dice& dice)
{
    // Any row of the table may be found, so new items take part by themselves. The id comes from
    // the table, which is why the name can be looked up without a check. One to three pieces are
    // given.
    std::vector<int32_t> ids;
    for (const ItemTableRow& row : g_pTableMgr->items)
        ids.push_back(row.id);
    const int32_t id = dice.OneOf(ids);
    player.Tell(fmt::format("{} {}", id, ItemTable::Find(id)->name));
    stand_in::Visit visit = player.Visit();
    stand_in::Give(visit, {.id = id, .count = static_cast<uint16_t>(1 + dice.Below(3))});
}

// Some seconds of a buff.
void FeelAState(Player& player, Dice& dice)
{
    constexpr uint8_t kBegins = 2;
    constexpr uint8_t kEnds = 3;
    constexpr int32_t kSeconds = 6;
    // Begins a buff drawn from the whole table and has the server end it after the same six
    // seconds that the first message announces.
    std::vector<int32_t> ids;
    for (const BuffTableRow& row : g_pTableMgr->buffs)
        ids.push_back(row.id);
    const int32_t id = dice.OneOf(ids);
    player.Tell(BuffTable::Find(id)->name);
    const stand_in::Visit visit = player.Visit();
    visit.Send(Body(stand_in::kTimedState).U8(kBegins).I32(id).U8(1).I32(kSeconds).U8(1));
    // It ends wherever the player has come to.
    stand_in::Session& session = visit.session;
    visit.server.After(kSeconds, session,
                       [id, &session] { session.Send(Body(stand_in::kTimedState).U8(kEnds).I32(id)); });
}

void RiseALevel(Player& player, Dice&)
{
    stand_in::Visit visit = player.Visit();
    // Gives just what is lacking: with 300 of 1000 points the player gets 700.
    if (!visit.IsDead())
        GainExperience(visit, visit.character.NextLevelExperience() - visit.character.experience);
}

// The weights add up to 34, so somebody asks in 6 draws of 34. Rows and weights decide what a seed
// draws: after a change here an old seed plays other steps.
constexpr Deed kEvents[] = {
    {"somebody asks", Ask, 6},
    {"the server opens", Open, 4},
    {"a villager serves", Serve, 5},
    {"the player finds", FindAnItem, 6},
    {"the player feels", FeelAState, 1},
    {"the player dies", Die, 2},
    {"everybody attacks", BeAttacked, 2},
    {"the server moves the player", BeMoved, 2},
    {"the server leads to another zone", ComeToANewZone, 2},
    {"the server leads to another server", ComeToAnotherServer, 1},
    {"the target goes away", LoseTheTarget, 1},
    {"an item is taken away", LoseAnItem, 1},
    {"the player rises a level", RiseALevel, 1},
};

// Rows without a number weigh 1, which makes a death 2 draws of 5.
constexpr Deed kInterruptions[] = {
    {"the player dies", Die, 2},
    {"the server moves the player", BeMoved},
    {"the server leads to another zone", ComeToANewZone},
    {"the server leads to another server", ComeToAnotherServer},
};
}  // namespace

// The table lives as long as the program, so a step may keep a pointer to its deed.
std::span<const Deed> Interruptions()
{
    return kInterruptions;
}

std::span<const Deed> Events()
{
    return kEvents;
}

}  // namespace never_stuck
