// What a character knows: techniques with their skills, and inner arts. Each level costs what the client
// names.

#include "sandbox/server/Goods.h"
#include "sandbox/server/Script.h"

#include <algorithm>

namespace stand_in
{
namespace
{

// The byte that follows kSkillBook. OnSkillBook acts on the last four; kLearned goes out from
// LearnTechnique, and if it comes in it is left to Unscripted.
enum TechniqueSub : uint8_t
{
    kLearned = 1,
    kRaiseSkill = 2,
    kLowerSkill = 3,
    kSpendPoint = 5,
    kForget = 6,
};

// The byte that follows kTechniques. kMeditate goes both ways: the client asks with it, and
// Meditate answers with it.
enum ArtSub : uint8_t
{
    kArtLearned = 1,
    kRaiseArt = 2,
    kLowerArt = 3,
    kForgetArt = 4,
    kMeditate = 5,
};

// Columns of the experience table
constexpr int kOfSkills = 0;
constexpr int kOfArts = 1;

// The table holds running totals, so a step costs the difference of two rows, and at level 0, with
// no row before it, the row in full. The level given is the one before the step: with rows of 100,
// 250 and 450, rising from 1 to 2 costs 250 - 100 = 150. The column becomes the end of the name,
// experience0 or experience1.
int32_t CostOfLevel(int level, int column)
{
    static const SampleTable experience("tb_UkungExpTable");
    const std::string name = fmt::format("experience{}", column);
    return experience.Number(level, name) - (level > 0 ? experience.Number(level - 1, name) : 0);
}

void Raise(Character& me, uint8_t& level, int column)
{
    const int32_t cost = CostOfLevel(level, column);
    // Checked before either change, so a refused raise leaves both the points and the level as
    // they were.
    if (me.skillPoints < cost)
        throw Refusal(kNoPoints);
    me.skillPoints -= cost;
    ++level;
}

void Lower(Character& me, uint8_t& level, int column)
{
    if (level == 0)
        throw Fault("it has no level to lose");
    // The level drops first, so that the refund equals what Raise took for the same step: between
    // 3 and 4, both reckon with level 3.
    me.skillPoints += CostOfLevel(--level, column);
}

// ---- Techniques

Technique& TechniqueIn(Visit& visit, uint8_t row)
{
    std::array<Technique, 7>& techniques = visit.character.techniques;
    // An id of 0 means an empty row. The reference returned leads into the character itself, so
    // what a caller changes there stays changed.
    if (row >= techniques.size() || techniques[row].id == 0)
        throw Fault("there is no technique in that row");
    return techniques[row];
}

void ChangeSkill(Visit& visit, uint8_t sub, Fields& in)
{
    const uint8_t row = in.U8();
    const uint8_t cell = in.U8();
    Technique& technique = TechniqueIn(visit, row);
    // A cell out of range throws here, before any points move.
    Skill& skill = technique.skills.at(cell);
    sub == kRaiseSkill ? Raise(visit.character, skill.level, kOfSkills)
                       : Lower(visit.character, skill.level, kOfSkills);
    // Built after the change, so it carries the new level. If Raise or Lower throws, neither this
    // nor the status is sent.
    Body reply = ReplyTo(in).U8(row).U8(cell).I32(skill.id).U8(skill.level);
    if (sub == kLowerSkill)
        reply.U8(technique.points[1]).U8(technique.points[2]).U8(technique.points[0]);
    visit.Send(reply);
    visit.Send(OwnStatus(visit.character));
}

void OnSkillBook(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    // ChangeSkill gets the fields with the sub already taken, and reads the row and the cell
    // itself.
    if (sub == kRaiseSkill || sub == kLowerSkill)
        return ChangeSkill(visit, sub, in);
    if (sub != kSpendPoint && sub != kForget)
        return Unscripted(visit, in);

    const uint8_t row = in.U8();
    Technique& technique = TechniqueIn(visit, row);
    if (sub == kForget)
    {
        // An empty technique has the id 0, which frees the row for LearnTechnique to fill again.
        technique = {};
        return visit.Send(ReplyTo(in).U8(row).I32(in.I32()));
    }
    const uint8_t kind = in.U8();
    visit.Send(ReplyTo(in).U8(row).U8(kind).I32(in.I32()).U8(++technique.points.at(kind)));
}

void LearnTechnique(Visit& visit, int32_t id)
{
    std::array<Technique, 7>& known = visit.character.techniques;
    // The first empty row. None is left when all seven are taken, and the book is then refused
    // just as one already known.
    const auto row = std::ranges::find(known, 0, &Technique::id);
    if (std::ranges::count(known, id, &Technique::id) > 0 || row == known.end())
        throw Refusal(kKnown);

    *row = TechniqueOf(id);
    Body body = Body(kSkillBook).U8(kLearned).U8(static_cast<uint8_t>(row - known.begin())).I32(id);
    body.Append(row->points);
    for (const Skill& skill : row->skills)
        body.I32(skill.id).U8(skill.level);
    visit.Send(body);
}

// ---- Inner arts, by the codes of their places

Skill& ArtIn(Visit& visit, uint8_t code)
{
    // Arts are kept by the code of their place, so a character has at most one art in each.
    const auto art = visit.character.arts.find(code);
    if (art == visit.character.arts.end())
        throw Fault("there is no inner art in that place");
    return art->second;
}

// For as long as the character has been sitting since then.
void Rest(Visit& visit, int sitting)
{
    constexpr double kSecondsOfBreath = 2;
    visit.After(kSecondsOfBreath, [sitting](Visit& later) {
        Character& me = later.character;
        // A newer sitting, or getting up, has changed the number, and this chain then ends. Death
        // ends it too, and rising again does not resume it.
        if (later.scene.sitting != sitting || later.IsDead())
            return;
        if (me.hpLost + me.mpLost > 0 || me.potency > Character::kRestedPotency)
        {
            // The outer min keeps a potency that is already below the rested mark from being
            // lifted to it when only health or mana is missing.
            me.potency = std::min(
                me.potency, std::max(me.potency - Character::kFullPotency / 20, Character::kRestedPotency));
            // A twentieth of the maximum with each breath: with 1000 at most and 120 lost, 70, 20
            // and then 0 remain, which takes six seconds.
            me.hpLost = std::max(me.hpLost - me.MaxHp() / 20, 0);
            me.mpLost = std::max(me.mpLost - me.MaxMp() / 20, 0);
            SendVitals(later);
        }
        Rest(later, sitting);
    });
}

void Meditate(Visit& visit, bool begins)
{
    visit.Send(Body(kTechniques).U8(kMeditate).U16(visit.Sid()).U8(begins));
    // Counted up at the end as well as at the beginning, so that a Rest still waiting finds
    // another number and stops. Beginning twice therefore leaves one chain running, not two.
    const int sitting = ++visit.scene.sitting;
    if (begins)
        Rest(visit, sitting);
}

void OnArts(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    if (sub == kMeditate)
        return Meditate(visit, in.U8() != 0);
    if (sub == kForgetArt)
    {
        const int32_t id = in.I32();
        const uint8_t code = in.U8();
        // Read before the art goes, because ShowGrowth has to be told how the character stood
        // before the change.
        const bool isDead = visit.IsDead();
        // The code alone chooses the art; the id is merely sent back. A code with no art behind it
        // changes nothing and is answered all the same.
        visit.character.arts.erase(code);
        visit.Send(ReplyTo(in).I32(id).U8(code));
        return ShowGrowth(visit, isDead);
    }
    if (sub != kRaiseArt && sub != kLowerArt)
        return Unscripted(visit, in);

    const uint8_t code = in.U8();
    Skill& art = ArtIn(visit, code);
    const bool isDead = visit.IsDead();
    sub == kRaiseArt ? Raise(visit.character, art.level, kOfArts)
                     : Lower(visit.character, art.level, kOfArts);
    visit.Send(ReplyTo(in).U8(code).U8(art.level));
    ShowGrowth(visit, isDead);
}

// The scroll's sub-kind says what it teaches: a core, the light step or a fury.
void LearnArt(Visit& visit, int32_t id)
{
    constexpr std::array<uint8_t, 4> kCodes{0, 0, Character::kMovementArt, 5};
    // Sub-kinds 0 and 1 share the place 0, 2 is the movement art and 3 goes to place 5. Anything
    // beyond throws.
    const uint8_t code = kCodes.at(static_cast<size_t>(Items().Number(id, "subKind")));
    // emplace never replaces: a place already taken refuses a different art too, until the old one
    // is forgotten.
    if (!visit.character.arts.emplace(code, Skill{id}).second)
        throw Refusal(kKnown);
    visit.Send(Body(kTechniques).U8(kArtLearned).U8(code).I32(id));
}

}  // namespace

void Learn(Visit& visit, int32_t itemId)
{
    // Whatever is not a technique book is looked up as the scroll of an art.
    KindOf(itemId) == kTechniqueBook ? LearnTechnique(visit, itemId) : LearnArt(visit, itemId);
}

Script TrainingScript()
{
    return {.answers = {{kSkillBook, OnSkillBook}, {kTechniques, OnArts}}};
}

}  // namespace stand_in
