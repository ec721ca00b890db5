/*
 * Turns characters, figures and items into the bodies that the client reads. The public functions
 * start a Body with a command, append fields to it and hand it back unsent, while the Put
 * functions extend a Body they are given, so that several replies share one run of fields. The
 * order and the width of these calls are the layout: a field added to a shared helper moves what
 * follows it in OwnCharacter, OwnStatus and PutSheet alike. Nothing is kept between calls. Where a
 * count stands before entries that must first be filtered, the entries gather in a second Body,
 * which is appended after the count.
 */
#include "sandbox/server/Records.h"

#include "sandbox/server/Handlers.h"

#include <algorithm>

namespace stand_in
{
namespace
{

constexpr uint8_t kAppear = 1;
constexpr uint8_t kVanish = 2;
constexpr uint8_t kAlive = 1;
constexpr uint8_t kKeepsStall = 2;
constexpr int32_t kMonstersCamp = -1;
constexpr uint8_t kPlainGrade = 161;

constexpr uint8_t kArtCount = 10;
constexpr size_t kQuestCount = 2000;

// Swaps 1 and 2, as 3 - 1 = 2 and 3 - 2 = 1. A 0 stays 0, where the subtraction would make it 3.
uint8_t OtherFaction(uint8_t faction)
{
    constexpr uint8_t kBoth = 3;
    return faction == 0 ? faction : static_cast<uint8_t>(kBoth - faction);
}

// Writes a pair for each attribute: the character's own value, then that value with the gear's
// share added. With 20 of its own and 5 from gear, the pair is 20 and 25. Both are cut to 16 bits.
void PutAttributes(Body& body, const Character& character)
{
    for (size_t i = 0; i < character.raisedStats.size(); ++i)
    {
        const int32_t own = character.Stat(i);
        const int32_t total = own + character.StatOfGear(i);
        body.U16(static_cast<uint16_t>(own)).U16(static_cast<uint16_t>(total));
    }
}

// What follows from the attributes and the equipment.
void PutFigures(Body& body, const Character& character)
{
    // RidingSpeed may hold no value, and then the walking speed of 4 takes its place, so the field
    // is there either way.
    body.U8(0).F32(character.RidingSpeed().value_or(kWalkSpeed)).F32(character.RunSpeed());
    body.U16(kNormalAttackSpeed);
    body.F32(character.Reach()).I32(character.MaxHp()).I32(character.MaxMp());
    const Damage attack = character.Attack();
    const int32_t defence = character.Defence();
    // There is one defence figure, and it fills all three places. The attack's bounds are narrowed
    // to 16 bits.
    body.Put(FightFigures{.leastAttack = static_cast<uint16_t>(attack.least),
                          .mostAttack = static_cast<uint16_t>(attack.most),
                          .defences = {defence, defence, defence}});
}

void PutStatPoints(Body& body, const Character& character)
{
    for (const uint16_t points : character.statPoints)
        body.U16(points);
}

void PutSkillPoints(Body& body, const Character& character)
{
    // The levels of the arts are added up, not the arts counted: two arts of levels 3 and 5 give
    // 8.
    uint16_t artLevels = 0;
    for (const auto& [code, art] : character.arts)
        artLevels += art.level;
    body.I32(character.skillPoints).U16(artLevels);
}

// Writes three runs one after another: the techniques with their points, then the skills of all
// techniques, then the arts. The techniques are walked twice because their skills come after the
// last technique and not beside their own. No count is written here before a run, so one technique
// or skill more moves everything behind it.
void PutSkillBook(Body& body, const Character& character)
{
    for (const Technique& technique : character.techniques)
        body.I32(technique.id).Append(technique.points);
    for (const Technique& technique : character.techniques)
        for (const Skill& skill : technique.skills)
            body.I32(skill.id).U8(skill.level);
    // Walks the codes 0 to 9 and not the map, so that an art the character lacks still fills its
    // cell, with the id and level of a default Skill. Skipping it would shift the later arts to
    // wrong codes.
    for (uint8_t code = 0; code < kArtCount; ++code)
    {
        const auto art = character.arts.find(code);
        const Skill known = art == character.arts.end() ? Skill{} : art->second;
        body.I32(known.id).U8(known.level);
    }
}

// Writes one state byte for each id from 0 to 1999, then the number of running quests and their
// records. With quest 5 finished and quest 7 running, byte 5 holds the state, byte 7 stays 0, the
// count is 1, and the record of 7 follows.
void PutQuests(Body& body, const std::map<int32_t, Quest>& quests)
{
    std::array<uint8_t, kQuestCount> states{};
    Body running;
    uint16_t runningCount = 0;
    for (const auto& [id, quest] : quests)
    {
        if (quest.state != Quest::kRunning)
        {
            // The checked access throws for an id outside the table; a negative id becomes a huge
            // index and throws too.
            states.at(static_cast<size_t>(id)) = quest.state;
            continue;
        }
        PutQuest(running, id, quest);
        ++runningCount;
    }
    body.Append(states).U16(runningCount).Append(running);
}

// All that a character has is in the first list.
void PutEmptyItemLists(Body& body, int count)
{
    while (count-- > 0)
        body.U16(0);
}

// Writes the number of seen items as one byte, then the entries in the order of their slots.
// Equipment relies on that count being the very first byte.
void PutWornItems(Body& body, const std::map<uint16_t, Item>& items)
{
    uint8_t count = 0;
    Body seen;
    for (const auto& [slot, item] : items)
    {
        if (!Character::IsSeen(slot))
            continue;
        seen.I32(item.id).U16(slot).U8(kPlainGrade).I32(0);
        ++count;
    }
    body.U8(count).Append(seen);
}

}  // namespace

Body ReplyTo(const Fields& in, uint16_t result)
{
    return Body(in.Command()).U8(in.Sub()).U16(result);
}

Place ReadPlace(Fields& in)
{
    // Braces evaluate their values from left to right, so x is read before z. Arguments in
    // parentheses would not promise that order.
    const Place place{in.F32(), in.F32()};
    // The third coordinate is read to move past it, and then dropped. One check does for all
    // three, because a NaN or an infinity in any of them keeps the sum from being finite.
    if (!std::isfinite(place.x + place.z + in.F32()))
        throw Fault("a point is not finite");
    return place;
}

// The counterpart of ReadPlace: the third coordinate goes out as 0. It returns the body, so calls
// can be nested, and the inner place is then written first.
Body& PutPlace(Body& body, Place place)
{
    return body.F32(place.x).F32(place.z).F32(0);
}

int32_t PlayerId(uint16_t sid)
{
    return 1000 + sid;
}

// The grade byte holds the level for the two pets named here, and the plain grade for other items.
// A further pet has to be added to this test to show its level.
Body& PutItem(Body& body, uint16_t slot, const Item& item)
{
    const bool pet = item.id == sample_item::kFox || item.id == sample_item::kSnowWolf;
    const uint8_t grade = pet ? kPetLevel : kPlainGrade;
    body.I32(item.id).U8(item.state).U8(grade).U16(item.count).U16(slot);
    return body.Append(item.options).I32(item.look);
}

// The state takes 16 bits here but a single byte in the table of PutQuests. The values follow
// without a count.
Body& PutQuest(Body& body, int32_t id, const Quest& quest)
{
    body.I32(id).U16(quest.state);
    for (const int32_t value : quest.values)
        body.I32(value);
    return body;
}

Body OwnCharacter(uint16_t sid, const Character& character, uint8_t faction)
{
    Body body = Body(kMyCharacter).U16(sid).I32(character.id).Text(character.name);
    body.U8(character.classCode).U8(character.job).U8(character.zone).U8(faction);
    PutPlace(body, character.place).I32(character.level).I32(0).I32(character.fury);  // no standing
    PutAttributes(body, character);
    PutStatPoints(body, character);
    PutSkillPoints(body, character);
    body.I64(character.experience).I64(character.NextLevelExperience());
    body.I32(character.potency);
    body.Put(OwnState{.hp = character.Hp(),
                      .maxHp = character.MaxHp(),
                      .mp = character.Mp(),
                      .maxMp = character.MaxMp(),
                      .weaponSlot = character.weaponSlot,
                      .shownCostumes = character.shownCostumes,
                      .showsHat = character.showsHat,
                      .showsMask = character.showsMask,
                      .scaleStep = character.scaleStep,
                      .headId = character.headId,
                      .faceId = character.faceId,
                      .classOfTitle = character.classCode,
                      .money = character.money,
                      .storedMoney = character.storedMoney});

    // The number of items comes first, since the reader cannot tell otherwise where the list ends.
    // The five empty lists after it are a zero count each.
    body.U16(static_cast<uint16_t>(character.items.size()));
    for (const auto& [slot, item] : character.items)
        PutItem(body, slot, item);
    PutEmptyItemLists(body, 5);

    PutSkillBook(body, character);
    // It may look for five things by name while it hunts by itself.
    constexpr TimedService kOpen{1, "2030-12-31 23:59:00"};
    constexpr TimedService kLootingSlots[]{kOpen, kOpen, kOpen, kOpen, kOpen};
    body.Put(kLootingSlots);
    PutQuests(body, character.quests);
    return body.U8(character.premium);
}

// Potency stands between the two experience values here, but after both in OwnCharacter, so these
// lines cannot be shared. Unlike that reply, this one has the figures that follow from the
// equipment, and no items.
Body OwnStatus(const Character& character)
{
    Body body = Body(kMyStatus).I32(character.level).I32(character.camp);
    PutStatPoints(body, character);
    PutSkillPoints(body, character);
    body.I64(character.experience).I32(character.potency).U8(character.gameMasterMode);
    body.I64(character.NextLevelExperience());
    PutAttributes(body, character);
    PutFigures(body, character);
    return body.Put(OwnBonuses{.charm = character.charm, .premium = character.premium});
}

// Appends to a body that the caller has begun, so the command and whatever precedes the sheet are
// the caller's. Three empty lists follow the items here, against five in OwnCharacter.
Body& PutSheet(Body& body, const Character& character)
{
    body.U8(character.classCode).I32(character.level).U8(character.job);
    PutStatPoints(body, character);
    PutSkillPoints(body, character);
    constexpr uint8_t kSkillsLocked = 0;
    body.U8(kSkillsLocked).I64(character.experience).I64(character.NextLevelExperience());
    PutAttributes(body, character);
    PutFigures(body, character);
    constexpr float kSkillReach = 0;
    body.F32(kSkillReach).U16(static_cast<uint16_t>(character.items.size()));
    for (const auto& [slot, item] : character.items)
        PutItem(body, slot, item);
    PutEmptyItemLists(body, 3);
    body.U8(character.weaponSlot);
    PutSkillBook(body, character);
    return body;
}

Body Equipment(uint16_t sid, const Character& character)
{
    constexpr uint8_t kEquipment = 5;
    Body body = Body(kItem).U8(kEquipment).U16(kDone).U16(sid).U8(character.weaponSlot);
    Body worn;
    PutWornItems(worn, character.items);
    // With something in the pet slot, the list can go out as PutWornItems made it.
    if (character.items.contains(Character::kPetSlot))
        return body.Append(worn);
    // Only an entry for its slot tells that no pet is there any more.
    const ByteSpan entries = worn;
    // Puts an entry with item 0 for the pet slot before the others. If worn holds 3 entries, the
    // count becomes 4, and the old count byte is left out below, as it would otherwise be read as
    // part of an entry.
    body.U8(static_cast<uint8_t>(entries[0] + 1)).I32(0).U16(Character::kPetSlot).U8(kPlainGrade).I32(0);
    return body.Append(entries.subspan(1));
}

Body PlayerAppearance(uint16_t sid, const Figure& player, uint8_t faction,
                      const std::map<uint16_t, Item>& items)
{
    const auto classCode = static_cast<uint8_t>(player.tableId);
    Body body = Body(kPlayerInView).U8(kAppear).U16(sid);
    body.I32(PlayerId(sid)).U8(kAlive).I32(player.camp).Text(player.name);
    body.Put(PlayerRank{.level = player.level, .classCode = classCode});
    // Home is written twice, where Movement has the start and the end of a walk.
    PutPlace(PutPlace(body, player.home), player.home);
    body.Put(PlayerLook{.hp = player.hp,
                        .classOfTitle = classCode,
                        .guild = sid == Scene::kSora ? kSorasGuild : kGuildless,
                        .faction = faction});
    PutWornItems(body, items);
    // A player without a stall gets a single 0. For one with a stall, the title stands between the
    // marker and a closing 0.
    if (player.stall.empty())
        body.U8(0);
    else
        body.U8(kKeepsStall).Text(player.stall).U8(0);
    return body.Put(PlayerPastime{});
}

// Players take another layout, and their zone is not used. They are shown with a sword as their
// one item, and Daon gets the opposite faction; with the default faction of 0, both stay at 0.
Body Appearance(uint16_t sid, const Figure& figure, uint8_t zone, uint8_t faction)
{
    if (figure.kind == Figure::Kind::Player)
        return PlayerAppearance(sid, figure, sid == Scene::kDaon ? OtherFaction(faction) : faction,
                                {{Character::kWeaponSlot, {sample_item::kSword}}});

    const bool pet = figure.kind == Figure::Kind::Pet;
    Body body = Body(kEntity).U8(kAppear).U16(sid).I32(figure.tableId).I32(figure.level);
    // The camp follows from the kind: a pet is in the players' camp, a monster in -1, and a
    // villager in 0. The camp of the figure itself counts for players alone.
    body.I32(pet ? kPlayersCamp : figure.kind == Figure::Kind::Monster ? kMonstersCamp : 0).Text(figure.name);
    body.I32(figure.hp).I32(figure.mp).I32(figure.MaxHp()).I32(figure.maxMp).U8(zone).U8(kWalking);
    PutPlace(PutPlace(body, figure.home), figure.home).Put(CreatureLook{.speed = pet ? kRunSpeed : 0});
    constexpr uint8_t kOtherShape = 0;
    // A pet's body is one byte longer than that of a monster or villager.
    return pet ? body.U8(kOtherShape) : body;
}

Body Disappearance(uint16_t sid)
{
    return Body(kEntity).U8(kVanish).U16(sid);
}

// The kind decides both the command and the tail: a player's movement ends with two bytes, that of
// others with one. The pace shown comes from being provoked, not from the speed of the walk.
Body Movement(uint16_t sid, const Figure& figure)
{
    const bool player = figure.kind == Figure::Kind::Player;
    Body body = Body(player ? kMyPosition : kMove).U16(sid).U8(figure.provoked ? kRunning : kWalking);
    PutPlace(PutPlace(body, figure.walk.from), figure.walk.to).F32(figure.walk.speed);
    constexpr uint8_t kFlag = 0, kAfterimage = 0;
    return player ? body.U8(kFlag).U8(kAfterimage) : body.U8(kFlag);
}

Body Hit(uint16_t target, uint16_t attacker, int32_t hp, int32_t mp, int32_t cause)
{
    return Body(kHit).U16(target).U16(attacker).I32(hp).I32(mp).I32(cause).Put(HitEffects{});
}

Body Hit(uint16_t target, const Figure& figure, uint16_t attacker, int32_t cause)
{
    const Body body = Hit(target, attacker, figure.hp, figure.mp, cause);
    // The body is const, so the gauges go onto a copy, which lives until the returned Body has
    // been made from it.
    return figure.kind == Figure::Kind::Player ? Body(body).Put(PlayersGauges{}) : body;
}

Body CreatureAttack(uint16_t attacker, uint16_t target)
{
    return Body(kAttack).U8(kStrikesOn).U16(attacker).Put(Struck{target});
}

// Unlike CreatureAttack, it takes the command from the caller and carries a sequence number before
// the target.
Body PlayerAttack(uint8_t command, uint16_t attacker, uint8_t sequence, uint16_t target)
{
    return Body(command).U8(kStrikesOn).U16(attacker).U8(sequence).Put(Struck{target});
}

Body ChatLine(uint8_t kind, uint16_t sid, std::string_view name, const std::string& text)
{
    return Body(kChat).U8(kind).U16(sid).Text(name).LongText(text);
}

}  // namespace stand_in
