/*
 * Loads and drives the icon of something learned, and writes the tooltip lines that come from
 * UkungTable. SetSkill is the way in: it stores the record, finds the icon file in the table that
 * the kind selects, loads that picture and only then fills in the learned entry. SetSkill and
 * ShowLayout share LoadPicture, so a missing file is logged and reported as false in both. Load
 * binds the image that SetImageColor tints, while Flash and Tick work on the overlay of the base
 * class.
 */
#include "windows/character/UISkillItem.h"

#include "base/Log.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "platform/Files.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIManager.h"
#include "windows/items/tooltip/ItemTooltip.h"

using namespace tooltip_colour;

namespace
{
constexpr int32_t kTextClass = 159;
constexpr int kLastLevelWithExperience = 11;
constexpr float kFlashDelay = 0.1f;

// The row types have no shared base here, only a member of the same name. The pointer leads into
// the row itself, and a row that was not found gives null.
template <class Row>
const std::string* IconFileOf(const Row* row)
{
    return row ? &row->iconFile : nullptr;
}

std::string WeaponText(const UkungTableRow& row)
{
    // The separator is chosen by slot, ": " for slot 0 and ", " for slot 1, so a third weapon
    // requirement would need a third separator.
    std::string text = GetTableString(tooltip_text::kWeapon);
    const char* separators[] = {": ", ", "};
    for (size_t i = 0; i < row.weaponReq.size(); ++i)
        if (const int32_t name = KindReqToTextId(row.weaponReq[i]); name != 0 && HasTableString(name))
            text += separators[i] + GetTableString(name);
    return text;
}

void AddRequirementLines(TooltipWriter& out, const UkungTableRow& row, const CharacterSheet& character)
{
    out.Pair(GetTableString(kTextClass), CMsgMgr::GetClassName(row.groupReq),
             OfRequirement(IsGroupAllowedForItem(character.group, row.groupReq)));
    if (row.weaponReq[0] != 0 || row.weaponReq[1] != 0)
        out.Line(WeaponText(row));
    AddAttributeRequirements(out, row.statReq, &character);
    out.Blank();
}
}  // namespace

CDelayTimer::State OverlayOf(const CoolDown& coolDown)
{
    // Whether it sweeps is read once, at the call. The state does not follow the cool-down
    // afterwards.
    return {.startTime = coolDown.startTime,
            .duration = coolDown.duration,
            .flashLength = CDelayTimer::kDefaultFlashLength,
            .sweeping = coolDown.IsRunning()};
}

bool CUISkillItem::SetSkill(const ItemInstance& record, int level, IconKind kind)
{
    if (record.itemId == 0 || kind == IconKind::Item)
        return false;

    m_iconKind = kind;
    item = record;
    // The pointer stays null for NoTooltip, which needs no picture. For the other kinds, a null
    // pointer or a failed load ends the call below.
    const std::string* iconFile = nullptr;
    if (kind == IconKind::Skill)
        iconFile = IconFileOf(SkillTable::Find(item.itemId));
    else if (kind == IconKind::Shinkung)
        iconFile = IconFileOf(ShinkungTable::Find(item.itemId));
    else if (kind != IconKind::NoTooltip)
        iconFile = IconFileOf(UkungTable::Find(item.itemId));
    if (kind != IconKind::NoTooltip && !(iconFile && LoadPicture(*iconFile, g_pJ8UIManager)))
        return false;

    // The skill's row must exist by now: without one, iconFile would be null and the call would
    // have returned. Skills need no row in ItemTable; the other kinds do.
    if (kind == IconKind::Skill)
        learned.maxLevel = SkillTable::Find(item.itemId)->maxLevel;
    else if (m_pItemRow = ItemTable::Find(item.itemId); !m_pItemRow)
        return false;

    // NOLINTNEXTLINE(bugprone-parent-virtual-call): only the flag, so that showing it next runs in full
    CJ8UIBase::SetVisible(false);
    // Written last, so a call that returns false leaves the learned entry as it was.
    learned.id = item.itemId;
    learned.level = level;
    return true;
}

// A table that names a missing icon should not end the game, as a missing layout otherwise does.
bool CUISkillItem::LoadPicture(const std::string& fileName, CJ8UIBase* parent)
{
    Init(parent);
    // A table entry of "null" stands for no icon. It fails like a missing file, but without a line
    // in the log.
    if (fileName == "null")
        return false;
    if (platform::FileExists(fileName))
        return LoadFromFile(fileName);

    WriteLog("CUISkillItem: there is no icon {}", fileName);
    return false;
}

bool CUISkillItem::ShowLayout(const std::string& fileName)
{
    // Taken before LoadPicture initialises the icon again, and put back even if the load fails.
    const Point place = GetPos();
    const bool loaded = LoadPicture(fileName, GetParent());
    SetPos(place);
    return loaded;
}

bool CUISkillItem::Load(LoadContext& file)
{
    if (!CUIItemIcon::Load(file))
        return false;

    m_pSkillImageRef = GetFirstImage();
    if (!m_pSkillImageRef)
        WriteLog("CUISkillItem , m_pSkillImageRef / Load Fail");
    return m_pSkillImageRef != nullptr;
}

void CUISkillItem::SetImageColor(Color color)
{
    if (m_pSkillImageRef)
        m_pSkillImageRef->SetColor(color);
}

void CUISkillItem::Flash()
{
    // The flash would take the place of a cool-down that is running.
    if (!learned.coolDown.IsRunning())
        delay.StartFlash(CDelayTimer::kDefaultFlashLength, kFlashDelay);
}

void CUISkillItem::Tick()
{
    delay.Tick();
    // NOLINTNEXTLINE(bugprone-parent-virtual-call): the item icon's Tick stops while it is hidden
    CJ8UIBase::Tick();
}

// That of a technique.
void CUISkillItem::BuildOwnTooltip(TooltipWriter& out) const
{
    const UkungTableRow* row = item.itemId != 0 ? UkungTable::Find(item.itemId) : nullptr;
    if (!row)
        return;

    out.Blank();
    if (item.state == ItemState::Sealed)
        out.Line(GetTableString(tooltip_text::kSealed), kRed);
    out.Line(row->name, kGreen);
    // Level 11 still gets the line about experience; from level 12 on it is left out.
    if (learned.level <= kLastLevelWithExperience)
        out.Pair(GetTableString(tooltip_text::kExperienceNeeded),
                 GetLevelExperience(learned.level, row->expColumn));
    out.Blank();
    AddRequirementLines(out, *row, SheetOf(otherCharacter));
}
