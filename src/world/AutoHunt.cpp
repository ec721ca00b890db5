/*
 * Answers what the automatic hunt may do, from the stored options and the state of the running
 * hunt. Two accessors turn the running number of a choice into a reference that callers can also
 * write through; the other methods only read.
 */
#include "world/AutoHunt.h"

#include "base/Clock.h"
#include "world/items/ItemRules.h"

namespace
{
constexpr uint8_t kFinestGrade = 168;
}  // namespace

// Numbers 0 to 14 are skills, 15 the technique, 16 to 22 the character's items and 23 to 25 the
// pet's. So 18 gives `character.items[2]` and 24 gives `pet.items[1]`. A number outside 0 to 25
// makes `at` throw.
ItemInstance& AutoHuntOptions::ChoiceAt(int choice)
{
    if (choice < kTechniqueChoice)
        return skills.skills.at(static_cast<size_t>(choice));
    if (choice == kTechniqueChoice)
        return technique.item;
    return choice < kFirstPetChoice ? character.items.at(static_cast<size_t>(choice - kFirstCharacterChoice))
                                    : pet.items.at(static_cast<size_t>(choice - kFirstPetChoice));
}

// Uses the same numbering as `ChoiceAt`, but 15 gives the hunting range and 22 a time in minutes.
int32_t& AutoHuntOptions::ValueAt(int choice)
{
    if (choice < kTechniqueChoice)
        return skills.intervals.at(static_cast<size_t>(choice));
    if (choice == kTechniqueChoice)
        return range.range;
    return choice < kFirstPetChoice
               ? character.thresholds.at(static_cast<size_t>(choice - kFirstCharacterChoice))
               : pet.thresholds.at(static_cast<size_t>(choice - kFirstPetChoice));
}

std::optional<int> AutoHunt::Range() const
{
    return options.range.limited ? std::optional(options.range.range) : std::nullopt;
}

bool AutoHunt::IsLooting() const
{
    const AutoHuntOptions::Looting& looting = options.looting;
    if (looting.plain || looting.equipment || looting.unappraised || looting.finest)
        return true;
    for (size_t i = 0; i < lootingSlots.size(); ++i)
        if (lootingSlots[i] && looting.itemIds[i] != 0)
            return true;
    return false;
}

bool AutoHunt::IsLoot(const ItemInstance& item) const
{
    const AutoHuntOptions::Looting& looting = options.looting;
    for (size_t i = 0; i < lootingSlots.size(); ++i)
    {
        if (lootingSlots[i] && looting.itemIds[i] == item.itemId)
            return true;
    }
    // The finest grade counts even when the item's own kind is switched off; without this option
    // the item is still judged by its kind below.
    if (item.grade == kFinestGrade && looting.finest)
        return true;

    switch (GetItemJudgeState(item))
    {
    case JudgeState::NotAppraisable: return looting.plain;
    case JudgeState::Unappraised: return looting.unappraised;
    case JudgeState::NoAppraisal: return looting.equipment;
    default: return false;
    }
}

bool AutoHunt::MayRevive() const
{
    const AutoHuntOptions::CharacterItems& chosen = options.character;
    const auto heals = [&](size_t item) { return chosen.IsOn(item) && chosen.items[item].itemId != 0; };
    return options.revive && (heals(0) || heals(1));
}

bool AutoHunt::Avoids(int sid) const
{
    const auto avoided = avoidedUntil.find(sid);
    // An entry lapses by its time alone, so old ones may stay in the map without effect.
    return running && avoided != avoidedUntil.end() && GetElapsedTime() < avoided->second;
}
