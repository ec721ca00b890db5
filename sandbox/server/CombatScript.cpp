// Blows, skills, death and what comes of them. Nothing misses, and no distance is checked.

#include "sandbox/server/Goods.h"
#include "sandbox/server/Script.h"

#include <algorithm>
#include <cmath>

namespace stand_in
{
namespace
{

// Runs the fights between the character and the figures of its scene. AttackTarget, OnSweep and
// OnSkill only store a Blow in scene.blows under a sequence number. When OnBlowLanded receives
// that number, it takes the entry out and passes each target to Wound, which may lead on to Kill
// or EndDuel. In the other direction FightBack moves a monster or lets it swing, and
// WoundCharacter settles the blow a moment later. Delayed steps keep a sid and look the figure up
// again, as it may be gone by then.
enum CastingSub : uint8_t
{
    kStartCast = 16,
    kStopCast = 17,
};

enum FallenSub : uint8_t
{
    kDied = 1,
    kWaysBack = 2,
};

constexpr int32_t kNoCause = 0;
constexpr int32_t kChief = 2003;  // of the bandits
constexpr uint8_t kLastSequence = 250;
// This is 1.5 percent of the full gauge. The product comes first, since 3 / 200 alone would be 0
// in whole numbers.
constexpr int32_t kPotencyOfKill = Character::kFullPotency * 3 / 200;
constexpr int32_t kVigourSkill = 7104;
constexpr int32_t kFurySkill = 7401;
constexpr int32_t kFuryOfBlow = 10;

constexpr double kSwingSeconds = 0.4;
constexpr uint8_t kFallSeconds = 4;
constexpr double kCorpseSeconds = 6;
constexpr double kReturnSeconds = 15;
constexpr float kMonsterReach = 3;
constexpr float kLongestChase = 25;

// Sends what is left after the losses, so hpLost and mpLost must be changed before the call.
// SendVitals uses it too, with the character as its own attacker.
void SendOwnHit(Visit& visit, uint16_t attacker, int32_t cause)
{
    const Character& character = visit.character;
    visit.Send(Hit(visit.Sid(), attacker, character.Hp(), character.Mp(), cause)
                   .Put(PlayersGauges{character.potency}));
}

// An entry is an item, or a group of them that several kinds share.
void AddTreasures(std::vector<int32_t>& treasures, int32_t row)
{
    constexpr int32_t kFirstGroup = 90'000;
    static const SampleTable drops("tb_DropItem");
    for (int i = 0; i < 5; ++i)
    {
        const int32_t entry = drops.Number(row, fmt::format("entries{}", i));
        // From 90,000 on an entry is itself a row of this table, and its entries join the same
        // list. A group must not lead back to itself, or this would not end. An entry of 0 is
        // empty.
        if (entry >= kFirstGroup)
            AddTreasures(treasures, entry);
        else if (entry != 0)
            treasures.push_back(entry);
    }
}

// Most leave a jerkin, and the chief of the bandits a ring that nobody has appraised. Now and then it is one
// of the things that the large map promises, in turn.
Item LootOf(const Figure& monster, size_t number)
{
    constexpr int32_t kRing = 2301;
    constexpr size_t kAppraisal = 25;
    constexpr size_t kLootsBetween = 8;  // coins are one, too

    static const SampleTable kinds("tb_NPCTable");
    const int32_t drops = kinds.Number(monster.tableId, "dropId");
    // With a dropId, number 16 passes, as 16 % 8 is 0, and 16 / 8 = 2 picks the treasure at index
    // 2, counted round the list. Number 17 leaves the usual loot.
    if (number % kLootsBetween == 0 && drops != 0)
    {
        std::vector<int32_t> treasures;
        AddTreasures(treasures, drops);
        return NewItem(treasures[number / kLootsBetween % treasures.size()]);
    }
    Item loot{monster.tableId == kChief ? kRing : sample_item::kJerkin};
    // The comparison is stored as a number: 1 for the chief's ring, 0 for a jerkin.
    loot.options[kAppraisal] = monster.tableId == kChief;
    return loot;
}

void Kill(Visit& visit, uint16_t sid, const Figure& monster)
{
    const Place place = monster.walk.At(visit.server.Now());
    // From then on the client's picture pulses.
    constexpr int32_t kHot = Character::kFullPotency * 7 / 10;
    // Noted before the gain, so that the notice comes with the one kill that crosses seven tenths
    // and not with each kill above it.
    const bool wasHot = visit.character.potency >= kHot;
    visit.character.GainPotency(kPotencyOfKill);
    if (!wasHot && visit.character.potency >= kHot)
        Announce(visit, "Your body is hot", "Sit down for a while, or drink Calming Tea.");
    CountKill(visit, monster);
    // A monster of level 10 gives 300, or 450 while the character is feasting.
    GainExperience(visit, (visit.character.feasting ? 45 : 30) * monster.level);
    Drop(visit, place, {.item = LootOf(monster, visit.scene.lastGroundId + 2U)});
    Drop(visit, {place.x + 1, place.z}, {.item = {}, .money = 10 * monster.level});

    visit.After(kCorpseSeconds, [sid](Visit& later) { later.Send(Disappearance(sid)); });
    // A dungeon or a war ends the function here, so figures killed there get no return. The realm
    // zone only counts the kill and goes on.
    if (visit.character.zone == kDungeonZone)
        return CountDungeonKill(visit);
    if (IsWar(visit.character.zone))
        return CountWarKill(visit, monster.tableId);
    if (visit.character.zone == kRealmZone)
        CountLordKill(visit);
    // Who was only passing through does not come back.
    visit.After(kReturnSeconds, [sid](Visit& later) {
        // The figure is copied from a newly made scene, so it comes back as the zone first has it
        // and not with the wounds it died of.
        const Scene fresh = Scene::Of(later.character.zone);
        const auto figure = fresh.figures.find(sid);
        if (figure == fresh.figures.end())
            return;
        later.scene.figures[sid] = figure->second;
        later.Send(Appearance(sid, figure->second, later.character.zone));
    });
}

void Wound(Visit& visit, uint16_t sid, uint16_t attacker, int32_t cause, int32_t damage)
{
    Figure* foe = visit.scene.FindFoe(sid);
    // The foe may have gone between the swing and the landing; then the blow is dropped.
    if (!foe)
        return;
    // A blow of 50 against 30 hp leaves 0, but a rival keeps 1, which ends the duel below instead
    // of killing.
    foe->hp = std::max(foe->hp - damage, sid == visit.scene.rival ? 1 : 0);
    foe->provoked = true;
    visit.Send(Hit(sid, *foe, attacker, cause));
    if (foe->hp == 0)
        Kill(visit, sid, *foe);
    else if (foe->hp == 1 && sid == visit.scene.rival)
        EndDuel(visit, true);
}

// Each of the character's blows fills the gauge, and the skill that needs it empties it.
void SetFury(Visit& visit, int32_t fury)
{
    constexpr uint8_t kGauge = 254;
    visit.character.fury = std::min(fury, Character::kFullFury);
    visit.Send(Body(kKillerSearch).U8(kGauge).U16(visit.Sid()).I32(visit.character.fury));
}

// The chief of the bandits strikes hard now and then.
bool Stuns(const Figure& monster)
{
    constexpr int kBlowsBetween = 4;
    // WoundCharacter raises turns before it asks, so counted from 0 the fourth blow is the first
    // to stun.
    return monster.tableId == kChief && monster.turns % kBlowsBetween == 0;
}

bool IsFeather(const std::pair<const uint16_t, Item>& held)
{
    return KindOf(held.second.id) == kFeather;
}

// The client shows the seconds, and opens the ways back at 0. A feather need not wait.
void CountDown(Visit& visit, uint8_t seconds)
{
    // Asked again at each step, so a revival ends the countdown.
    if (!visit.IsDead())
        return;
    // Looked up anew each second, so a change in the items shows in the next message.
    const bool hasFeather = std::ranges::any_of(visit.character.items, IsFeather);
    visit.Send(Body(kFallen).U8(kWaysBack).Put(WaysBack{.hasFeather = hasFeather, .seconds = seconds}));
    // From 4 this sends 4, 3, 2, 1 and 0, a second apart, and after 0 nothing more is planned.
    if (seconds > 0)
        visit.After(1, [seconds](Visit& later) { CountDown(later, static_cast<uint8_t>(seconds - 1)); });
}

void WoundCharacter(Visit& visit, uint16_t attacker)
{
    Figure* foe = visit.scene.FindFoe(attacker);
    // Either may have changed during the swing, and a dead character must not die a second time.
    if (!foe || visit.IsDead())
        return;
    ++foe->turns;
    const bool inDuel = attacker == visit.scene.rival;
    constexpr int32_t kDefenceOfPoint = 5;  // for each that a blow hurts less
    const int32_t strength = inDuel ? foe->level : 3 * foe->level;
    // A monster of level 20 has strength 60; a defence of 100 takes off 20 and leaves 40. However
    // high the defence, 1 gets through.
    const int32_t damage = std::max(strength - visit.character.Defence() / kDefenceOfPoint, 1);
    // The flag counts as 1 here. With 30 hp left, a blow of 50 costs 29 in a duel, which leaves
    // the 1 that ends it, and 30 elsewhere, which is death.
    visit.character.hpLost += std::min(damage, visit.character.Hp() - inDuel);
    SendOwnHit(visit, attacker, kPlainBlow);
    if (inDuel)
        return visit.character.Hp() == 1 ? EndDuel(visit, false) : void();
    if (!visit.IsDead())
        return Stuns(*foe) ? Stun(visit) : void();
    visit.Send(Body(kFallen).U8(kDied));
    CountDown(visit, kFallSeconds);
}

// What revives who has it.
void TakeFeather(Visit& visit)
{
    const auto entry = std::ranges::find_if(visit.character.items, IsFeather);
    if (entry == visit.character.items.end())
        throw Fault("that way needs a feather");
    Take(visit, entry->first);
}

void AttackTarget(Visit& visit, Command command, Fields& in)
{
    in.U8();
    Scene& scene = visit.scene;
    // The numbers run from 1 to 250 and begin again: 250 % 250 + 1 = 1.
    scene.lastSequence = static_cast<uint8_t>(scene.lastSequence % kLastSequence + 1);
    // The target and the damage are fixed at the swing, so choosing another target before the blow
    // lands does not redirect it.
    scene.blows[scene.lastSequence] = {{scene.target}, kPlainBlow, visit.character.Attack().Average()};
    visit.Send(PlayerAttack(command, visit.Sid(), scene.lastSequence, scene.target));
}

// In all, by the rule that the client's skill book counts with.
int32_t SkillPointsFor(int64_t experience)
{
    constexpr double kOfFirst = 2000;
    // The total grows with the root: 2,000 gives 1 point, 8,000 gives 2 and 18,000 gives 3.
    // Fractions are cut off.
    return static_cast<int32_t>(std::sqrt(static_cast<double>(experience) / kOfFirst));
}

}  // namespace

void GainExperience(Visit& visit, int64_t amount)
{
    constexpr int kStatPointsOfLevel = 5;
    Character& character = visit.character;
    // The difference of two totals loses no fraction over many small gains: from 7,000 to 8,500
    // the totals are 1 and 2, so one point is earned. It must be taken before experience is
    // raised.
    const int32_t earned =
        SkillPointsFor(character.experience + amount) - SkillPointsFor(character.experience);
    character.experience += amount;
    character.skillPoints += earned;
    visit.Send(Body(kExperience).I64(character.experience).I32(character.potency));
    if (character.experience < character.NextLevelExperience())
        return earned > 0 ? visit.Send(OwnStatus(character)) : void();

    // Has to be read before the losses are cleared, or ShowGrowth could not tell that the
    // character was dead.
    const bool isDead = visit.IsDead();  // and stays so
    // One large gain may pass several levels, and each brings its own 5 stat points. The threshold
    // is asked for again after every step.
    for (; character.experience >= character.NextLevelExperience(); ++character.level)
        character.statPoints[0] = static_cast<uint16_t>(character.statPoints[0] + kStatPointsOfLevel);
    character.hpLost = character.mpLost = 0;
    visit.Send(Body(kLevelUp).U16(visit.Sid()));
    ShowGrowth(visit, isDead);
}

void ShowGrowth(Visit& visit, bool wasDead)
{
    Character& character = visit.character;
    // Fits the loss to a changed maximum. If MaxHp is 100 and 150 are lost, a living character is
    // set to 99 lost and keeps 1 hp; a dead one loses all 100 and stays dead.
    character.hpLost = wasDead ? character.MaxHp() : std::min(character.hpLost, character.MaxHp() - 1);
    character.mpLost = std::min(character.mpLost, character.MaxMp());
    visit.Send(OwnStatus(character));
    SendVitals(visit);
}

void SendVitals(Visit& visit)
{
    SendOwnHit(visit, visit.Sid(), kNoCause);
}

void FightBack(Visit& visit, uint16_t sid, Figure& monster)
{
    const double now = visit.server.Now();
    const Place here = monster.walk.At(now);
    const Place prey = visit.character.place;
    // The chase is measured from the monster's home to the character, not from where the monster
    // stands, so it cannot be lured away step by step.
    if (visit.IsDead() || monster.home.DistanceTo(prey) > kLongestChase)
        monster.provoked = false;
    else if (here.DistanceTo(prey) > kMonsterReach)
    {
        // It aims for a point 2.7 from the character, a little inside the reach of 3, so that it
        // can strike on arrival if the character stays.
        monster.walk = {here, prey.Towards(here, 0.9f * kMonsterReach), kRunSpeed, now};
        visit.Send(Movement(sid, monster));
    }
    else
    {
        // Ends the walk at the present place, so the monster stands still while it swings.
        monster.walk = Walk::StandingAt(here);
        visit.Send(monster.kind == Figure::Kind::Player ? PlayerAttack(kAttack, sid, 0, visit.Sid())
                                                        : CreatureAttack(sid, visit.Sid()));
        visit.After(kSwingSeconds, [sid](Visit& later) { WoundCharacter(later, sid); });
    }
}

void OnTarget(Visit& visit, Fields& in)
{
    visit.scene.target = in.U16();
}

void OnAttack(Visit& visit, Fields& in)
{
    AttackTarget(visit, kAttack, in);
}

void OnShot(Visit& visit, Fields& in)
{
    AttackTarget(visit, kShot, in);
}

void OnSweep(Visit& visit, Fields& in)
{
    const uint8_t sequence = in.U8();
    in.Take(2);
    const uint16_t target = in.U16();
    const uint8_t count = in.U8();

    Blow blow{{}, kPlainBlow, visit.character.Attack().Average()};
    constexpr uint8_t kClip = 0;
    Body reply =
        Body(kSweep).U8(kStrikesOn).U16(visit.Sid()).U8(sequence).U16(target).U8(kClip).Unknown(1).U8(count);
    while (blow.targets.size() < count)
    {
        // One read serves twice: the target is stored in the blow, and emplace_back returns it for
        // the reply. The loop ends by the number stored, so each round must add exactly one.
        reply.U16(blow.targets.emplace_back(in.U16())).U8(0).U8(kLanded);
        in.U8();  // the height of the hit
    }
    // A sweep keeps the client's own sequence number, under which OnBlowLanded will look for it.
    visit.scene.blows[sequence] = blow;
    visit.Send(reply);
}

const SampleTable& Skills()
{
    // Made at the first call and shared from then on, so callers may keep the reference.
    static const SampleTable skills("tb_SkillTable");
    return skills;
}

// What the client names for a skill, by its level and the points in its technique.
struct Worth
{
    int32_t mana;
    double seconds;
    int32_t damage;  // the middle of the range
};

// 0 for a skill that promises none.
int32_t DamageOf(const Character& caster, int32_t skillId, int level)
{
    const auto own = [skillId, level](std::string_view end) {
        // The skill's part is cut to a whole number here, before the attack is added to it.
        return std::trunc(Skills().Exact(skillId, fmt::format("damage.{}.base", end)) +
                          level * Skills().Exact(skillId, fmt::format("damage.{}.perLevel", end)));
    };
    if (Skills().Exact(skillId, "damage.min.base") == 0)
        return 0;
    const Damage attack = caster.Attack();
    // With own values of 100 and 140 and an attack of 10 to 20, the middle is (100 + 10 + 140 +
    // 20) / 2 = 135. Strength 50 and level 30 then make it 135 * 160 / 100 = 216.
    const double middle = (own("min") + attack.least + own("max") + attack.most) / 2;
    const int32_t strength = caster.Stat(Character::kStrength) + caster.StatOfGear(Character::kStrength);
    return static_cast<int32_t>(middle * (100 + strength + caster.level / 3.0) / 100);
}

Worth WorthOf(const Character& caster, int32_t skillId)
{
    const auto value = [skillId](std::string_view column) { return Skills().Exact(skillId, column); };
    // A skill that no technique of the caster holds stays at level 0, which leaves the base values
    // of mana and duration.
    int level = 0;
    double saving = 0;
    double lasting = 0;
    for (const Technique& technique : caster.techniques)
        for (const Skill& skill : technique.skills)
            if (skill.id == skillId)
            {
                level = skill.level;
                saving = skill.level * (11 - technique.points[0]) / 15.0;
                lasting = skill.level * (25 + technique.points[1]) / 25.0;
            }
    return {static_cast<int32_t>(std::lround(value("manaCost.base") + saving * value("manaCost.perLevel"))),
            (value("durationBase") + lasting * value("durationPerLevel")) / 10,
            DamageOf(caster, skillId, level)};
}

void OnSkill(Visit& visit, Fields& in)
{
    in.U8();  // the skill's kind
    const uint8_t sequence = in.U8();
    Blow blow{{}, in.I32()};
    const Place aim = ReadPlace(in);
    const uint16_t target = in.U16();
    blow.targets.resize(in.U8());
    std::ranges::generate(blow.targets, [&in] { return in.U16(); });
    // Without a list of targets the skill strikes the one it was aimed at. This comes before the
    // reply, which writes the count.
    if (blow.targets.empty())
        blow.targets = {target};

    const Worth worth = WorthOf(visit.character, blow.cause);
    // Nothing has been changed up to here, so too little mana costs nothing and stores no blow.
    if (visit.character.Mp() < worth.mana)
        return visit.Send(Body(kSkill).U16(kNoMana));
    visit.character.mpLost += worth.mana;
    blow.damage = worth.damage;
    visit.scene.blows[sequence] = blow;
    visit.scene.lastSequence = sequence;  // or the next blow would take its place

    Body reply = Body(kSkill).U16(kDone).U16(visit.Sid()).U8(sequence).I32(blow.cause);
    PutPlace(reply, aim).U8(0).U16(target).U8(static_cast<uint8_t>(blow.targets.size()));
    for (const uint16_t sid : blow.targets)
        reply.U16(sid).U8(kLanded);
    visit.Send(reply);
    SendVitals(visit);
    if (blow.cause == kFurySkill)
        visit.character.fury = 0;  // the client counts it down
    if (blow.cause == kVigourSkill)
        GrantVigour(visit, worth.seconds);
}

void OnCasting(Visit& visit, Fields& in)
{
    if (in.U8() != kStartCast)
        return visit.Send(Body(kCasting).U8(kStopCast).U16(visit.Sid()));

    // The skill comes first in the request but last in the reply, so it is held until the place
    // and the target have been passed on.
    const int32_t skill = in.I32();
    Body reply = Body(kCasting).U8(kStartCast).U16(visit.Sid());
    PutPlace(reply, ReadPlace(in));
    visit.Send(reply.U16(in.U16()).I32(skill));
}

void OnBlowLanded(Visit& visit, Fields& in)
{
    // Taking the entry out makes each blow count once: a number reported a second time, or one
    // never given, finds nothing and is ignored.
    const auto entry = visit.scene.blows.extract(in.U8());
    if (!entry)
        return;
    const Blow& blow = entry.mapped();
    // At a full gauge nothing is sent, as nothing would change.
    if (visit.character.fury < Character::kFullFury)
        SetFury(visit, visit.character.fury + kFuryOfBlow);
    for (const uint16_t sid : blow.targets)
        Wound(visit, sid, visit.Sid(), blow.cause, blow.damage);
}

void OnPetAttack(Visit& visit, Fields& in)
{
    const uint16_t pet = in.U16();
    const uint16_t target = in.U16();
    in.Take(2);  // which of its attacks
    visit.Send(CreatureAttack(pet, target));
    // A pet's blow is not stored for OnBlowLanded; it lands by the clock. The sids are captured by
    // value because this function has returned by then.
    visit.After(kSwingSeconds, [=](Visit& later) { Wound(later, target, pet, kPlainBlow, kPetDamage); });
}

// The way back leads to the save point, or for a feather or money to where the character fell.
void OnRevive(Visit& visit, Fields& in)
{
    constexpr uint8_t kToSavePoint = 1;
    constexpr uint8_t kByFeather = 2;
    constexpr uint8_t kByMoney = 4;
    constexpr uint8_t kToHuntOn = 6;
    constexpr uint8_t kPriceOfWay = 48;
    const uint8_t way = in.U8();
    if (!visit.IsDead())
        throw Fault("the character is alive");
    // Done before anything else changes, since TakeFeather throws if there is no feather.
    if (way == kByFeather || way == kToHuntOn)
        TakeFeather(visit);
    if (way == kByMoney)
    {
        // At level 30 this is 300,000, or 3,000,000 for a promoted character.
        const int64_t price = visit.character.level * (visit.character.IsPromoted() ? 100'000 : 10'000);
        if (price > visit.character.money)
            return visit.Send(Body(kNpc).U8(kPriceOfWay).U16(kTooDear));
        Pay(visit, price);
    }
    // Cleared ahead of the move, so that the character is alive again when it is sent on its way.
    visit.character.hpLost = visit.character.mpLost = 0;
    if (way == kToSavePoint)
        SendHome(visit);
    else
        SendTo(visit, visit.character.place);
    visit.Send(Body(kRevived).U16(kDone));
    SendVitals(visit);
}

}  // namespace stand_in
