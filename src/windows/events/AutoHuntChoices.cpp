/*
 * Builds the list of candidates for one place of the hunting options, from the skill book or from
 * the usable bag slots. The number decides the source: below kTechniqueChoice come skills, at it
 * the fury arts, above it items. Skills and arts are returned as ItemInstance too, with nothing
 * set but itemId. Items pass through IsChoice, which asks NeedOf what the place is for, and are
 * then merged by id.
 */
#include "windows/events/AutoHuntChoices.h"

#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "world/AutoHunt.h"
#include "world/characters/SkillArea.h"
#include "world/items/ItemKinds.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <algorithm>

namespace
{
using namespace item_kind;
using Options = AutoHuntOptions;
using Choices = std::vector<ItemInstance>;

constexpr uint8_t kPlainBox = 16;  // the sub-kind

enum class Need
{
    Health,
    Mana,
    Calm,
    Time,
    Loyalty,
};

// The tables follow the order of the places, so the two must change together:
// kFirstCharacterChoice + 4 gives Time, kFirstPetChoice + 2 gives Loyalty. The timed place has no
// entry; IsChoice answers for it before it asks here.
Need NeedOf(int choice)
{
    constexpr Need kNeeds[] = {Need::Health, Need::Health, Need::Mana, Need::Mana, Need::Time, Need::Calm};
    constexpr Need kPetNeeds[] = {Need::Health, Need::Mana, Need::Loyalty};
    return choice < Options::kFirstPetChoice ? kNeeds[choice - Options::kFirstCharacterChoice]
                                             : kPetNeeds[choice - Options::kFirstPetChoice];
}

bool Restores(const ItemTableRow& row, Need need)
{
    // Every need but Health reads opt67, so loyalty must not be asked here. A row with any
    // optFlags passes whatever its amounts are.
    const int amount = need == Need::Health ? row.stats.opt66 : row.stats.opt67;
    return amount > 0 || row.stats.optFlags != 0;
}

// Among the items for the character.
bool Meets(const ItemTableRow& row, Need need)
{
    switch (need)
    {
    case Need::Calm: return row.kind == kCalmingTea;
    case Need::Time: return row.kind == kHuntingTime;
    default:
        return !IsOneOf(row.kind, kHuntingTime, kCalmingTea,
                        need == Need::Health ? kManaCharge : kHealthCharge) &&
               (row.kind != kHealthPotion || Restores(row, need));
    }
}

// An item whose period has not begun.
bool IsUnstarted(const ItemInstance& item, const ItemTableRow& row)
{
    return row.periodType != item_period::kPermanent && item.state == ItemState::Plain;
}

// What can be used every few minutes: whatever stacks or counts, and more time.
bool IsTimedItem(const ItemInstance& item, const ItemTableRow& row)
{
    // A health bottle is left out only until its period begins, while the pet's items are left out
    // altogether.
    if (KindOf(row.kind).Is(item_trait::kForHunterPet) ||
        (row.kind == kHealthBottle && IsUnstarted(item, row)) ||
        (row.kind == kLockedBox && row.subKind == kPlainBox))
        return false;
    return IsOneOf(row.equipPos & 0xFF, 11, 12) || row.kind == kHuntingTime;
}

bool IsChoice(int choice, bool fitting, const ItemInstance& item, const ItemTableRow& row)
{
    // This comes before the test for unstarted items, because the timed place accepts most of
    // those.
    if (choice == Options::kTimedChoice)
        return IsTimedItem(item, row);
    if (IsUnstarted(item, row))
        return false;
    if (choice < Options::kFirstPetChoice)
        return KindOf(row.kind).Is(item_trait::kForHunter) && (!fitting || Meets(row, NeedOf(choice)));

    const Need need = NeedOf(choice);
    // Only potions of this one kind are measured by their amounts. Other items for the pet are
    // offered at each of its places, and loyalty takes the potions unmeasured.
    return KindOf(row.kind).Is(item_trait::kForHunterPet) &&
           (!fitting || row.kind != kManaPotion || need == Need::Loyalty || Restores(row, need));
}

Choices ListItems(int choice, bool fitting)
{
    // A bottle's content is its own.
    const uint8_t bottle = choice < Options::kFirstPetChoice ? kHealthBottle : kManaBottle;
    Choices found;
    for (const int slot : UsableBagSlots())
    {
        const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
        const ItemTableRow* row = item ? ItemTable::Find(item->itemId) : nullptr;
        if (!row || !IsChoice(choice, fitting, *item, *row))
            continue;

        // A merged entry keeps the slot of the first stack found, and its count stops at the
        // field's limit: 60,000 and 10,000 give 65,535.
        const auto same = std::ranges::find(found, item->itemId, &ItemInstance::itemId);
        if (row->kind == bottle || same == found.end())
            found.push_back(*item);
        else
            same->count = static_cast<uint16_t>(std::min(same->count + item->count, UINT16_MAX));
    }
    return found;
}

bool IsSkillChoice(const LearnedSkill& learned, const SkillTableRow& skill)
{
    if (learned.level < skill.minUseLevel || IsFurySkill(skill))
        return false;
    const bool isUnlearned = skill.minUseLevel == 0 && learned.level == 0;
    return !IsClassLine4(g_pMyPlayer->m_iClass) ||
           (!isUnlearned && skill.statCode != skill_code::kChangeForm);
}

Choices ListSkills()
{
    Choices found;
    for (const LearnedTechnique& technique : g_SkillBook.techniques)
    {
        const UkungTableRow* row = UkungTable::Find(technique.id);
        if (!row)
            continue;
        for (const int32_t id : row->skillIds)
        {
            const SkillTableRow* skill = SkillTable::Find(id);
            const LearnedSkill* learned = skill ? g_SkillBook.FindSkill(id) : nullptr;
            if (learned && IsSkillChoice(*learned, *skill))
                found.push_back({.itemId = id});
        }
    }
    return found;
}

Choices ListFuryArts()
{
    Choices found;
    for (const LearnedSkill& art : g_SkillBook.furyArts)
        if (art.id != 0)
            found.push_back({.itemId = art.id});
    return found;
}
}  // namespace

std::vector<ItemInstance> ListAutoHuntChoices(int choice, bool fitting)
{
    if (choice < Options::kTechniqueChoice)
        return ListSkills();
    return choice == Options::kTechniqueChoice ? ListFuryArts() : ListItems(choice, fitting);
}
