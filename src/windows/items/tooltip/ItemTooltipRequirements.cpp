// What a character needs to use an item.
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/tooltip/ItemTooltip.h"
#include "world/characters/RankTexts.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"

using namespace tooltip_colour;

namespace
{
constexpr int32_t kTextClass = 27;
constexpr int32_t kTextLevel = 28;
constexpr int32_t kTextUnlimited = 192;
constexpr int32_t kTextAmount = 336;
constexpr int32_t kTextAmountUnit = 337;
constexpr int32_t kTextRank = 483;

constexpr uint8_t kNoticeKind = 213;
constexpr uint8_t kNoticeSubKind = 1;

std::string LevelText(uint32_t level)
{
    return FormatLevelText(ToInt(level));
}
}  // namespace

void AddAttributeRequirements(TooltipWriter& out, const std::array<uint16_t, 6>& required,
                              const CharacterSheet* character)
{
    // One index reads the label, the requirement and the character's stat, so all three have to
    // keep the same order. An attribute with a requirement of 0 gets no line.
    for (size_t i = 0; i < required.size(); ++i)
        if (required[i] > 0)
            out.Pair(GetLabel(tooltip_text::kAttributes[i]), required[i],
                     OfRequirement(!character || character->stats[i] >= required[i]));
}

// Serves ordinary items and those that teach a technique. Lines are written whether or not the
// character meets them; only the colour tells the difference, through `OfRequirement()`.
void ItemTooltip::AddRequirementLines()
{
    m_out.Pair(GetLabel(tooltip_text::kGroup), CMsgMgr::GetClassName(m_row.groupReq),
               OfRequirement(IsGroupAllowedForItem(m_character.group, m_row.groupReq)));

    const Color classColour = OfRequirement(m_character.SuitsClass(m_row));
    const UkungTableRow* technique = UkungTable::Find(m_item.itemId);
    // The technique table alone does not decide this, as the icon must also be of the technique
    // kind. Only the first weapon requirement is named, and its colour follows the class test
    // rather than the weapon in hand.
    if (technique && m_icon.GetIconKind() == IconKind::UkungItem)
        m_out.Pair(GetLabel(tooltip_text::kWeapon), GetTableString(KindReqToTextId(technique->weaponReq[0])),
                   classColour);
    m_out.Pair(GetLabel(kTextClass), GetTableString(ClassReqToTextId(m_row.classReq)), classColour);

    AddRankLine();
    const ItemKind& kind = KindOf(m_row.kind);
    if (!kind.Is(item_trait::kHidesLevels))
        AddLevelLines();
    // Without a character no attribute can fall short, so kinds that give attributes show these
    // numbers without being judged by them.
    AddAttributeRequirements(m_out, m_row.statReq,
                             kind.Is(item_trait::kGivesAttributes) ? nullptr : &m_character);

    // For kinds that show an amount, 0 is printed as the unlimited text and not as a number.
    if (kind.Is(item_trait::kShowsAmount) && m_row.kindAmount > 0)
        m_out.Line(kWhite, "{} : {} {}", GetLabel(kTextAmount), m_row.kindAmount, GetLabel(kTextAmountUnit));
    else if (kind.Is(item_trait::kShowsAmount))
        m_out.Line(kWhite, "{} : {}", GetLabel(kTextAmount), GetLabel(kTextUnlimited));
    if (m_row.kind == kNoticeKind && m_row.subKind == kNoticeSubKind)
        m_out.Line(GetLabel(tooltip_text::kNotice), kGreen);
}

// Pet tooltips use this line too, without the rest of the requirements. A `rankReq` of 0 means no
// demand and writes nothing.
void ItemTooltip::AddRankLine()
{
    if (m_row.rankReq == 0)
        return;

    const std::string title = GetPKRankText(m_character.pkState, m_row.classReq);
    m_out.Line(OfRequirement(GetPKRank(m_character.pkState) >= m_row.rankReq), " {} : {}",
               GetLabel(kTextRank), title);
}

// The lower limit is held against the level that `WearersLevel()` gives for this item, the upper
// one against the character's plain level. Both are 64 bits wide, so a negative level would not
// turn into a huge unsigned number in the comparison. A limit of 0 is no limit.
void ItemTooltip::AddLevelLines()
{
    const int64_t level = m_character.level;
    const int64_t wearerLevel = m_character.WearersLevel(m_row);
    if (m_row.levelReq > 0)
        m_out.Line(OfRequirement(wearerLevel >= m_row.levelReq), "{} : {}", GetLabel(kTextLevel),
                   LevelText(m_row.levelReq));
    if (m_row.levelMax > 0)
        m_out.Line(OfRequirement(level <= m_row.levelMax), "{} : {}", GetLabel(tooltip_text::kMaxUserLevel),
                   LevelText(m_row.levelMax));
}
