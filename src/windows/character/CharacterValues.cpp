/*
 * Gathers the figures of a character into one plain value and writes it into the titles and the
 * five groups of a character window. OfMyPlayer copies what the player object holds, then
 * TakeStatus and TakeWeapon add the fight figures and the weapon's percentage. ShowValues takes
 * the character from that value alone, so it can show another one the same way. The pet page
 * writes into the same strings, so labels and colours are set again here. StatGroups::LayOut has
 * to come before ShowValues, because it puts back label colours that ShowAttributes changes.
 */
#include "windows/character/CharacterValues.h"

#include "data/ClassCode.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/J8UIString.h"
#include "windows/character/StatGroups.h"
#include "world/characters/RankTexts.h"
#include "world/items/ItemInstance.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

#include <numeric>

namespace
{
constexpr Color kGreen = 0xFF80FF00;
constexpr Color kGold = 0xFFFEB505;
constexpr Color kMagenta = 0xFFFF00FF;

constexpr int32_t kTextBeastWarrior = 713;
constexpr int32_t kTextBeastDancer = 714;
constexpr int32_t kTipWeaponPercent = 926;
constexpr int32_t kTipAgilityPercent = 927;

// The strings of the attributes, of which each pool of points pays three, and of their bonuses.
constexpr std::array kAttributeTexts{10, 11, 12, 14, 15, 16};
constexpr std::array kBonusTexts{17, 18, 19, 20, 21, 22};

std::string AsPercent(double value)
{
    return fmt::format("{:.2f}%", value);
}

std::string AsSpacedPercent(double value)
{
    return fmt::format("{:.2f} %", value);
}

const std::string& ClassNameOf(const CharacterValues& values)
{
    if (IsClassLine4(values.classCode))
        return GetTableString(values.classCode % 10 == 0 ? kTextBeastWarrior : kTextBeastDancer);
    return CMsgMgr::GetClassName(values.job);
}

void ShowGauges(const CharacterValues& values, const StatGroups& groups)
{
    constexpr auto kGroup = StatGroups::kGauges;
    constexpr double kVigourPerPercent = 60000;
    constexpr float kSpeedPerPercent = 0.1f;

    const auto gauge = [](const std::array<int32_t, 2>& value) {
        return fmt::format("{}/{}", value[0], value[1]);
    };
    groups.Set(kGroup, 6, gauge(values.health));
    groups.Set(kGroup, 7, gauge(values.mana));
    // Vigour counts 60000 to the percent, so 90000 reads 1.50%. Attack speed counts ten, so 1250
    // reads 125.00%.
    groups.Set(kGroup, 8, AsPercent(values.vigour / kVigourPerPercent));
    groups.Set(kGroup, 9, AsPercent(values.attackSpeed * kSpeedPerPercent));
    groups.Set(kGroup, 10, fmt::format("{}", values.standing));
    // The pet page puts its own texts on labels 3 to 5, so these restore the ones StatGroups gave
    // them at first.
    for (const auto& [label, text] : {std::pair{3, 680}, {4, 685}, {5, 38}})
        groups.Set(kGroup, label, GetUIString(text));
    groups.SetColors(kGroup, 1, 5, kGreen);
}

void ShowAttributes(const CharacterValues& values, const StatGroups& groups)
{
    constexpr auto kGroup = StatGroups::kAttributes;
    groups.Set(kGroup, 9, fmt::format("{}", values.statPoints[0]));
    groups.Set(kGroup, 13, fmt::format("{}", values.statPoints[1]));
    for (size_t i = 0; i < kAttributeTexts.size(); ++i)
    {
        const int32_t bonus = values.bonuses[i];
        // The attributes include their bonuses, so the bonus is taken off and shown apart: 120
        // with a bonus of 20 reads 100 and +20. In 64 bits the subtraction can't overflow.
        groups.Set(kGroup, kAttributeTexts[i], fmt::format("{}", int64_t{values.attributes[i]} - bonus),
                   kWhite);
        groups.Set(kGroup, kBonusTexts[i], bonus >= 1 ? fmt::format("+{}", bonus) : "");
        // StatGroups hides the bonus strings when it binds them, so a bonus has to reveal its
        // string. Later an empty text is enough to make it vanish.
        if (bonus >= 1)
            groups.Text(kGroup, kBonusTexts[i]).SetVisible(true);
    }
    // A class of tier 0 changes nothing here; LayOut is what brings back the colours of the
    // layout.
    if (GetClassTier(values.classCode) > 0)
    {
        groups.SetColors(kGroup, 5, 5, kGold);
        groups.SetColors(kGroup, 6, 8, kMagenta);
    }
}

void ShowCombat(const CharacterValues& values, const StatGroups& groups)
{
    constexpr auto kGroup = StatGroups::kCombat;
    const auto tip = [](const CharacterValues::Range& range) {
        return fmt::format("{} ~ {}", range.low, range.high);
    };
    groups.Set(kGroup, 8, fmt::format("{}", values.attack.Average()));
    groups.Set(kGroup, 9, fmt::format("{}", values.skillAttack.Average()));
    groups.Set(kGroup, 10, fmt::format("{}", values.Defence()));
    groups.Set(kGroup, 11, fmt::format("{}", values.skillDefence));
    groups.Set(kGroup, 12, fmt::format("{}", values.accuracy));
    groups.Set(kGroup, 13, fmt::format("{}", values.evasion));
    groups.Set(kGroup, 14, AsSpacedPercent(values.armourPercent));
    groups.SetColors(kGroup, 8, 14, kWhite);
    groups.Text(kGroup, 8).SetTooltipText(tip(values.attack), true);
    groups.Text(kGroup, 9).SetTooltipText(tip(values.skillAttack), true);

    for (int i = 0; i < std::ssize(values.elements); ++i)
        groups.Set(StatGroups::kElements, 7 + i, fmt::format("{}", values.elements[static_cast<size_t>(i)]));
}

// The tooltip takes each sum apart.
void ShowAgainstPlayers(const CharacterValues& values, const StatGroups& groups)
{
    struct Sum
    {
        int64_t own;
        int64_t added;
        int32_t ownLabel;
        int32_t addedLabel;
    };
    const auto& extra = values.againstPlayers;
    const int64_t defence = values.Defence();
    // The first two extras are additions, the last two are whole defences, so a defence has its
    // own part subtracted to find what was added. An attack of 150 with an extra of 30 shows 180;
    // a defence of 101 with an extra of 131 has 30 added and shows 131.
    const Sum sums[] = {
        {values.attack.Average(), extra[0], 734, 878},
        {values.skillAttack.Average(), extra[1], 736, 879},
        {defence, extra[2] - defence, 735, 880},
        {values.skillDefence, int64_t{extra[3]} - values.skillDefence, 737, 881},
    };

    constexpr auto kGroup = StatGroups::kAgainstPlayers;
    int index = 7;
    for (const Sum& sum : sums)
    {
        groups.Set(kGroup, index, fmt::format("{}", sum.own + sum.added));
        groups.Text(kGroup, index++)
            .SetTooltipText(fmt::format("{} : {}, {} : {}", GetUIString(sum.ownLabel), sum.own,
                                        GetUIString(sum.addedLabel), sum.added),
                            true);
    }
    // Either value below may stay unset, so the text of an earlier character must go first.
    groups.Clear(kGroup, 11, 12);
    // A weapon's 30 reads 70.00 %, but its 0 reads 0.00 % and not 100.
    if (values.weaponPercent != CharacterValues::kNoWeaponPercent)
    {
        groups.Set(kGroup, 11, AsSpacedPercent(values.weaponPercent > 0 ? 100 - values.weaponPercent : 0));
        groups.Text(kGroup, 5).SetTooltipText(GetUIString(kTipWeaponPercent));
        groups.Text(kGroup, 6).SetTooltipText(GetUIString(kTipAgilityPercent));
    }
    // The second attribute, bonus included, is the key. The rows count in hundredths, so 1250
    // reads 12.50 %.
    if (const AgilityDefenceRow* row = g_pTableMgr->agilityDefences.Find(values.attributes[1]))
        groups.Set(kGroup, 12, AsSpacedPercent(row->percent * 0.01));
}
}  // namespace

// The global player must exist, as it is dereferenced at once. The fight figures hold their
// defaults until the two Take calls.
CharacterValues CharacterValues::OfMyPlayer()
{
    const CMyPlayer& me = *g_pMyPlayer;
    CharacterValues values{
        .name = me.GetName(),
        .level = me.GetLevel(),
        .classCode = me.m_iClass,
        .job = me.m_iJob,
        .pkState = me.m_iPKState,
        .titleClass = me.m_byTitleClass,
        .health = {me.GetHP(), me.GetMaxHP()},
        .mana = {me.GetMP(), me.GetMaxMP()},
        .vigour = me.m_info.potency,
        .attackSpeed = me.m_wAttackSpeed,
        .standing = me.m_info.standing,
        .statPoints = me.m_info.statPoints,
        .attributes = me.m_info.attributes,
        .bonuses = me.m_attributeBonuses,
        .armourPercent = me.m_armourPercent,
    };
    values.TakeStatus(me.m_status);
    values.TakeWeapon(me.GetInvenItem(me.m_iActiveWeaponSlot));
    return values;
}

void CharacterValues::TakeStatus(const MyStatus& status)
{
    const auto& combat = status.combatValues;
    const auto& words = status.combatWords;
    // Reads the same 16 bits as a signed number: 0xFFFB becomes -5. Words used without it stay
    // within 0 to 65535.
    const auto asSigned = [](uint16_t word) { return static_cast<int16_t>(word); };

    attack = {status.attackMin, status.attackMax};
    // The status holds the high end before the low one, hence 4 before 3.
    skillAttack = {combat[4], combat[3]};
    defences = {combat[0], combat[1], combat[2]};
    skillDefence = static_cast<int32_t>(combat[5]);
    accuracy = asSigned(words[0]);
    evasion = words[1];
    elements = {asSigned(words[3]), words[7], words[5], words[4], asSigned(words[8]), asSigned(words[6])};
    for (size_t i = 0; i < againstPlayers.size(); ++i)
        againstPlayers[i] = static_cast<int32_t>(status.combatTotals[i]);
}

void CharacterValues::TakeWeapon(const ItemInstance* weapon)
{
    // Empty hands and an item the table lacks both end as kNoWeaponPercent, which is not the same
    // as a weapon with 0.
    const ItemTableRow* row = weapon ? ItemTable::Find(weapon->itemId) : nullptr;
    weaponPercent = row ? row->weaponPercent : kNoWeaponPercent;
}

uint32_t CharacterValues::Defence() const
{
    // The mean, rounded down: 100, 101 and 103 give 101. The 64-bit start value makes the whole
    // sum 64 bits wide; three large values would wrap in 32.
    return static_cast<uint32_t>(std::accumulate(defences.begin(), defences.end(), uint64_t{0}) /
                                 defences.size());
}

void ShowValues(const CharacterValues& values, const CharacterTitles& titles, const StatGroups& groups)
{
    titles.rank->SetString(GetPKRankText(values.pkState, values.titleClass));
    titles.name->SetString(values.name);
    titles.level->SetString(FormatLevelText(values.level));
    titles.className->SetString(ClassNameOf(values));

    ShowGauges(values, groups);
    ShowAttributes(values, groups);
    ShowCombat(values, groups);
    ShowAgainstPlayers(values, groups);
}
