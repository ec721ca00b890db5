/*
 * Takes a snapshot of the local player's pet and writes it into the strings that the character
 * page also uses. OfMyPet gathers the item, its table row and the figures kept in globals; ShowPet
 * relabels and empties the groups, then fills them in turn. WorkOutStats gives the stats in full
 * and as reduced, and ShowStats and ShowCombat both draw on that result. A null row means no pet,
 * and the helpers use the row unchecked, so ShowPet tests it before it calls them.
 */
#include "windows/character/PetValues.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/J8UIString.h"
#include "windows/character/CharacterValues.h"
#include "windows/character/StatGroups.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "world/characters/RankTexts.h"
#include "world/creatures/PetTexts.h"
#include "world/items/ItemKinds.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr Color kGreen = 0xFF80FF00;
constexpr Color kMagenta = 0xFFFF00FF;
constexpr Color kGrey = 0xFF808080;
constexpr Color kRed = 0xFFFF0000;

constexpr int32_t kUITextNoPet = 71;
constexpr int32_t kUITextTrust = 686;
constexpr int32_t kUITextExperience = 701;
constexpr int32_t kTextFed = 104;
constexpr int32_t kTipReduced = 3041;

constexpr int kFarAbove = 10;

constexpr std::array kStatTexts{10, 11, 12, 14, 15, 16};

// The pet item holds the id of an attachment as a 16-bit option at this byte. An id other than 0
// gives the stat string its colour.
struct Attachment
{
    size_t byte;
    int text;
    Color color;
};
constexpr Attachment kAttachments[] = {{10, 14, 0xFF00FF00}, {12, 15, 0xFF0000FF}, {14, 16, kRed}};

struct PetStats
{
    std::array<int32_t, 6> full{};
    std::array<int32_t, 6> effective{};
};

PetStats WorkOutStats(const PetValues& pet)
{
    // A factor of 1 stands for no reduction, so one loop serves both cases.
    const float kept = pet.Reduction().value_or(1);
    const int levelsGrown = pet.Level() - pet.row->petBaseLevel;
    PetStats stats;
    for (size_t i = 0; i < stats.full.size(); ++i)
    {
        stats.full[i] = GrowPetValue(pet.row->stats[i], levelsGrown);
        stats.effective[i] = GrowPetValue(pet.row->stats[i], levelsGrown, kept);
    }
    return stats;
}

// Of the present level alone.
std::optional<double> WorkOutExperience(const PetValues& pet)
{
    const auto& levels = g_pTableMgr->petExperience;
    const PetExpRow* row = levels.Find(pet.Level());
    if (!row)
        return std::nullopt;

    int64_t needed = row->ForGrade(pet.row->petGrade);
    int64_t gained = OwnPet::ExperienceOf(pet.item);
    // The totals run on from level to level, so the previous level's total comes off both numbers.
    // With 300 for the last level, 500 for this one and 350 gained, that leaves 50 of 200, or 25
    // percent. Level 1 has nothing to take off.
    if (const PetExpRow* last = pet.Level() > 1 ? levels.Find(pet.Level() - 1) : nullptr)
    {
        needed -= last->ForGrade(pet.row->petGrade);
        gained -= last->ForGrade(pet.row->petGrade);
    }
    // A total below the previous level's counts as 0, and a level that needs nothing gives 0
    // instead of a division by zero.
    return needed > 0
               ? 100.0 * static_cast<double>(std::max<int64_t>(0, gained)) / static_cast<double>(needed)
               : 0;
}

void ShowLabels(const StatGroups& groups)
{
    constexpr auto kGroup = StatGroups::kGauges;
    // Labels 3 to 5 carry other texts for a character, which ShowGauges in CharacterValues.cpp
    // writes back.
    groups.Set(kGroup, 3, GetTableString(kTextFed));
    groups.Set(kGroup, 4, GetUIString(kUITextTrust));
    groups.Set(kGroup, 5, GetUIString(kUITextExperience));
    groups.SetColors(kGroup, 1, 5, kGreen);
}

void ShowNoPet(const CharacterTitles& titles, const StatGroups& groups)
{
    for (CJ8UIString* title : {titles.rank, titles.level, titles.className})
        title->SetString("");
    titles.name->SetString(GetUIString(kUITextNoPet));
    groups.SetColors(StatGroups::kAttributes, 14, 16, kGrey);
}

void ShowGauges(const PetValues& pet, const StatGroups& groups)
{
    constexpr auto kGroup = StatGroups::kGauges;
    groups.Set(kGroup, 6, fmt::format("{}/{}", pet.health.now, pet.health.most));
    groups.Set(kGroup, 7, fmt::format("{}/{}", pet.mana.now, pet.mana.most));
    // Has to follow ShowLabels, which turns the same two labels green.
    groups.SetColors(kGroup, 1, 2, pet.equipBonus[0] < 1 ? kGreen : kMagenta);
    groups.Set(kGroup, 8, fmt::format("{}/100", OwnPet::FoodOf(pet.item)));
    groups.Set(kGroup, 9, fmt::format("{}/100", OwnPet::LoyaltyOf(pet.item)));
}

void ShowStats(const PetValues& pet, const PetStats& stats, const StatGroups& groups)
{
    constexpr auto kGroup = StatGroups::kAttributes;
    const bool reduced = pet.Reduction().has_value();
    for (size_t i = 0; i < kStatTexts.size(); ++i)
    {
        // What the pet lacks, or has.
        const int32_t shown = reduced ? stats.full[i] - stats.effective[i] : stats.full[i];
        // With 200 in full and 160 effective, a reduced pet shows 40 in red, where another would
        // show 200 in white.
        groups.Set(kGroup, kStatTexts[i], fmt::format("{}", shown), reduced ? kRed : kWhite);
        groups.Text(kGroup, kStatTexts[i]).SetTooltipText(reduced ? GetTableString(kTipReduced) : "");
    }
    // Comes after the loop, because Set has just coloured strings 14 to 16 white or red.
    for (const Attachment& attachment : kAttachments)
        if (pet.item.OptionU16(attachment.byte) != 0)
            groups.SetColors(kGroup, attachment.text, attachment.text, attachment.color);
}

void ShowCombat(const PetValues& pet, const PetStats& stats, const StatGroups& groups)
{
    constexpr auto kGroup = StatGroups::kCombat;
    const auto marked = [](bool helped) { return helped ? kMagenta : kWhite; };
    const auto showRange = [&](int index, int64_t low, int64_t high, Color color) {
        groups.Set(kGroup, index, fmt::format("{}", (low + high) / 2), color);
        groups.Text(kGroup, index).SetTooltipText(fmt::format("{}~{}", low, high), true);
    };

    const PetFigures& figures = pet.figures;
    const auto& bonus = pet.equipBonus;
    // A third of the level and the third effective stat are added to 100: level 60 with a stat of
    // 80 gives 200, which turns an attack of 150 to 250 into 300~500, shown as 400. The 64-bit
    // operand makes the products below 64 bits wide as well.
    const int64_t percent = pet.Level() / 3 + int64_t{stats.effective[2]} + 100;
    showRange(8, figures.attackMin, figures.attackMax, marked(bonus[2] >= 1 || bonus[3] >= 1));
    showRange(9, figures.attackMin * percent / 100, figures.attackMax * percent / 100, kWhite);
    groups.Set(kGroup, 10, fmt::format("{}", figures.defence), marked(bonus[4] >= 1));
    groups.Set(kGroup, 11, fmt::format("{}", figures.skillDefence),
               marked(bonus[5] >= 1 || pet.hasChanceCharm));
    // The second effective stat gives both values, doubled and halved without the fraction: 81
    // gives 162 and 40. String 14 gets nothing, since LayOut takes its row away for a pet.
    groups.Set(kGroup, 12, fmt::format("{}", int64_t{stats.effective[1]} * 2), kWhite);
    groups.Set(kGroup, 13, fmt::format("{}", stats.effective[1] / 2), kWhite);
}

// Its last attachment adds to the three defences.
void ShowElements(const PetValues& pet, const StatGroups& groups)
{
    const uint16_t id = pet.item.OptionU16(kAttachments[2].byte);
    // An id of 0 means nothing is attached; an id the table lacks adds nothing either.
    const ItemTableRow* attached = id != 0 ? ItemTable::Find(id) : nullptr;
    const std::array<int, 3> bonuses =
        attached ? std::array<int, 3>{attached->chanceA, attached->chanceB, attached->chanceC}
                 : std::array<int, 3>{};
    // Blocks 1 and 2 change places on screen: strings 8 and 11 show block 2, strings 9 and 12
    // block 1. The bonuses go by block, so chanceB ends up in string 12.
    constexpr std::array<size_t, 3> kOrder{0, 2, 1};
    for (int i = 0; i < std::ssize(kOrder); ++i)
    {
        const size_t block = kOrder[static_cast<size_t>(i)];
        const PetFixedPair& pair = pet.row->fixedPairs[block];
        groups.Set(StatGroups::kElements, 7 + i, fmt::format("{}", pair.plain));
        groups.Set(StatGroups::kElements, 10 + i, fmt::format("{}", pair.raised + bonuses[block]));
    }
}
}  // namespace

PetValues PetValues::OfMyPet()
{
    PetValues pet{.item = g_pMyPlayer->GetPetItem()};
    pet.row = pet.item.itemId != 0 ? PetTable::Find(pet.item.itemId) : nullptr;
    // A fresh value also drops the item when the table does not know it, so that case equals
    // having no pet.
    if (!pet.row)
        return {};

    pet.ownerLevel = g_pMyPlayer->GetLevel();
    pet.equipBonus = g_OwnPet.equipBonus;
    pet.figures = g_PetFigures;
    pet.levelGapExempt = g_OwnPet.levelGapExempt;
    pet.hasChanceCharm = IsItemKindRunning(item_kind::kChanceCharm);
    pet.health = PetGauge::Of(pet.item, PetGauge::kHealth);
    pet.mana = PetGauge::Of(pet.item, PetGauge::kMana);
    return pet;
}

int PetValues::Level() const
{
    // The row must not be null, which holds for Reduction too unless the pet is exempt.
    return GetPetLevel(item, *row);
}

std::optional<float> PetValues::Reduction() const
{
    // A pet exactly ten levels above its owner still loses nothing; the eleventh starts the
    // reduction.
    if (levelGapExempt || Level() - ownerLevel <= kFarAbove)
        return std::nullopt;
    // The owner's level divided by the mean of both levels: owner 40 and pet 60 give 80 / 100, so
    // the pet keeps 0.8.
    return 2 * static_cast<float>(ownerLevel) / static_cast<float>(Level() + ownerLevel);
}

void ShowPet(const PetValues& pet, const CharacterTitles& titles, const StatGroups& groups)
{
    ShowLabels(groups);
    // Emptied first, because the early returns below leave strings unwritten. A pet whose level
    // has no row of experience shows its titles and gauges but no stats.
    groups.ClearValues();
    if (!pet.row)
        return ShowNoPet(titles, groups);

    titles.rank->SetString(GetPetGradeText(pet.row->petGrade));
    titles.name->SetString(pet.row->petName);
    titles.level->SetString(FormatLevelText(pet.Level()));
    titles.className->SetString(GetPetTypeText(pet.row->petType));
    ShowGauges(pet, groups);

    const std::optional<double> experience = WorkOutExperience(pet);
    if (!experience)
        return;
    groups.Set(StatGroups::kGauges, 10, fmt::format("{:.2f}%", *experience));
    const PetStats stats = WorkOutStats(pet);
    ShowStats(pet, stats, groups);
    ShowCombat(pet, stats, groups);
    ShowElements(pet, groups);
    for (int i = 7; i <= 12; ++i)
        groups.Set(StatGroups::kAgainstPlayers, i, "0");
}
