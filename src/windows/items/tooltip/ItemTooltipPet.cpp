// The tooltip of an item that stands for a pet.
#include "base/Math.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/tooltip/ItemTooltip.h"
#include "world/OwnPet.h"
#include "world/characters/RankTexts.h"
#include "world/creatures/PetTexts.h"
#include "world/items/ItemKinds.h"

using namespace tooltip_colour;

namespace
{
constexpr int32_t kTextGrade = 99;
// `AddPetGauges()` adds the gauge's kind to this id, so the gauge labels have to follow the values
// of `PetGauge::Kind`.
constexpr int32_t kTextFirstGauge = 100;
constexpr int32_t kTextOwnerLevel = 102;
constexpr int32_t kTextExperience = 103;
constexpr int32_t kTextFood = 104;
constexpr int32_t kTextLoyalty = 105;
constexpr int32_t kTextLevelUnits = 266;
constexpr int32_t kTextLevelTens = 267;
constexpr int32_t kTextSpecialPet = 331;
constexpr int32_t kTextPetLevel = 3143;

// The first of these marks in the option bytes that is set colours the name.
constexpr std::pair<size_t, Color> kMarkBytes[] = {{14, kRed}, {12, 0xFF0000FF}, {10, kGreen}};

constexpr size_t kShownStats = 3;
constexpr uint32_t kDefaultExperience = 1000;

Color PetNameColour(const ItemInstance& item)
{
    for (const auto& [byte, colour] : kMarkBytes)
        if (item.OptionU16(byte) != 0)
            return colour;
    return kWhite;
}
}  // namespace

// An item without a pet row gets nothing from this method, but `BuildItemTooltip()` still adds its
// description. The pet's level is worked out once and passed on, so that the level line, the grown
// stats and the experience needed agree.
void ItemTooltip::BuildPetItemTooltip()
{
    const PetTableRow* pet = PetTable::Find(m_item.itemId);
    if (!pet)
        return;

    AddPetTitle(*pet);
    const std::string_view priceLabel = GetLabel(tooltip_text::kPrice);
    // The result of `AddShopPrice()` is not looked at, so the sections below follow even when the
    // price could not be written. Goods on sale show `petShopPrice`, and a pet anywhere else shows
    // `petValue`.
    if (m_place == ItemPlace::ShopBuyBack)
        AddShopPrice(priceLabel);
    else
        m_out.Pair(priceLabel, IsInShop() ? pet->petShopPrice : pet->petValue);

    const int level = GetPetLevel(m_item, *pet);
    // A `levelReq` of 0 hides this line as well as the owner's level in `AddPetConditions()`.
    if (m_row.levelReq != 0)
        m_out.Line(kWhite, "{} : {}", GetLabel(kTextPetLevel), FormatLevelText(level));
    m_out.Pair(GetLabel(tooltip_text::kType), GetPetTypeText(pet->petType));
    m_out.Pair(GetLabel(kTextGrade), GetPetGradeText(pet->petGrade));
    m_out.Blank();

    AddPetGauges();
    AddRankLine();
    // Tens and units have labels of their own: a limit of 45 is split into 45 / 10 = 4 and 45 % 10
    // = 5. The character's level is widened to 64 bits so that the comparison stays signed.
    if (m_row.levelMax != 0)
        m_out.Line(OfRequirement(int64_t{m_character.level} <= m_row.levelMax), "{}: {}{} {}{}",
                   GetLabel(tooltip_text::kMaxUserLevel), m_row.levelMax / 10, GetLabel(kTextLevelTens),
                   m_row.levelMax % 10, GetLabel(kTextLevelUnits));
    AddPetValues(*pet, level);
    AddPetConditions(*pet);
}

void ItemTooltip::AddPetTitle(const PetTableRow& pet)
{
    m_out.Icon(pet.petIconFile);
    // The comparison mark takes two orange lines where the ordinary tooltip has one blank line.
    if (m_setting.isComparison)
    {
        m_out.Line("", kOrange);
        m_out.Line(GetUIString(tooltip_ui_text::kWornNow), kOrange);
    }
    else
        m_out.Blank();
    if (m_item.state == ItemState::Started)
        AddStateNote(tooltip_text::kActive, kGreen);

    m_out.Title(pet.petName, PetNameColour(m_item));
    // The name given to the pet is a line of its own below the name of its sort, and is left out
    // when empty.
    if (const std::string name = OwnPet::NameOf(m_item); !name.empty())
        m_out.Line(name, kGreen);
    m_out.Blank();
    if (m_item.state == ItemState::Sealed)
        AddStateNote(tooltip_text::kSealed, kRed);
    m_out.Pair(GetLabel(tooltip_text::kType), GetItemKindText(m_row.kind));
}

void ItemTooltip::AddPetGauges()
{
    for (const PetGauge::Kind kind : {PetGauge::kHealth, PetGauge::kMana})
    {
        const PetGauge gauge = PetGauge::Of(m_item, kind);
        m_out.Line(kWhite, "{}: {} / {}", GetLabel(kTextFirstGauge + kind), gauge.now, gauge.most);
    }
    m_out.Blank();
}

void ItemTooltip::AddPetValues(const PetTableRow& pet, int level)
{
    // Only the levels gained above the base level count as growth: a pet of level 12 with base
    // level 10 passes 2. The index is shared by the labels and the stats, so both have to keep the
    // same order.
    for (size_t i = 0; i < kShownStats; ++i)
        m_out.Pair(GetLabel(tooltip_text::kAttributes[i]),
                   GrowPetValue(pet.stats[i], level - pet.petBaseLevel));
    m_out.Blank();

    // A level without a row in the experience table falls back to a need of 1000, so the line is
    // always complete.
    const PetExpRow* needed = g_pTableMgr->petExperience.Find(level);
    m_out.Line(kWhite, "{}: {} / {}", GetLabel(kTextExperience),
               static_cast<int32_t>(OwnPet::ExperienceOf(m_item)),
               needed ? needed->ForGrade(pet.petGrade) : kDefaultExperience);
    m_out.Blank();

    m_out.Line(kWhite, "{}: {} / 100", GetLabel(kTextFood), OwnPet::FoodOf(m_item));
    m_out.Line(kWhite, "{}: {} / 100", GetLabel(kTextLoyalty), OwnPet::LoyaltyOf(m_item));
    m_out.Blank();
}

void ItemTooltip::AddPetConditions(const PetTableRow& pet)
{
    if (m_row.levelReq != 0)
        m_out.Line(OfRequirement(m_character.level >= int64_t{m_row.levelReq}), "{} : {}",
                   GetLabel(kTextOwnerLevel), FormatLevelText(ToInt(m_row.levelReq)));
    m_out.Pair(GetLabel(tooltip_text::kGroup), CMsgMgr::GetClassName(pet.petGroupReq),
               OfRequirement(IsGroupAllowedForItem(m_character.group, pet.petGroupReq)));
    m_out.Blank();

    if (m_row.subKind != 0)
        m_out.Line(kYellow, "{} {}", GetLabel(tooltip_text::kBonus), GetLabel(kTextSpecialPet));
    // Time left on the item itself goes first, whatever its state. An untouched item whose period
    // begins with the first use shows the full duration instead, and other items show no time.
    if (m_item.remainTime != 0)
        AddMinutesLine(m_item.remainTime, kYellow);
    else if (m_item.state == ItemState::Plain && m_row.periodType == item_period::kFromFirstUse)
        AddMinutesLine(m_row.duration, kYellow);
    m_out.Blank();
}
