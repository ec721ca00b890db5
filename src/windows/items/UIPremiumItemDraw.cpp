/*
 * Shows premium charms as a row of two icon slots at the bottom right, one for the bonus of the
 * place and one for the active charm, with the other owned charms folding out in a column above.
 * Load files the child icons by kind number, and the other methods reach them through IconOf,
 * which gives null until then. The active charm and the owned ones are read from g_Premium. A
 * click on the active icon folds the column, while a click on another icon only sends a request;
 * SetActiveKind later adopts what g_Premium says.
 */
#include "windows/items/UIPremiumItemDraw.h"

#include "base/CodeSet.h"
#include "base/Text.h"
#include "data/MsgMgr.h"
#include "data/Placeholder.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "data/TimeUnits.h"
#include "net/EntryWait.h"
#include "net/commands/TradeCommands.h"
#include "ui/J8UITooltip.h"
#include "ui/TextWrap.h"
#include "world/Premium.h"
#include "world/items/ItemKinds.h"
#include "world/player/Bag.h"

#include <fmt/format.h>

namespace
{
constexpr int kIconSize = 32;
constexpr size_t kMostFoldedOut = 23;

constexpr int kBlueDragon = 7;
// No row of kKinds has this number. SetActiveKind ignores it, so the icon shown before stays.
constexpr int kWithoutIcon = 10;
constexpr int kPlaceWithBonus = 13;
constexpr int kPlaceWithout = 14;
constexpr int kPlaceUnknown = 15;

constexpr int32_t kTableTextTimeLeft = 3056;
constexpr int32_t kMessagePlaceBonus = 10083;
constexpr int32_t kNoticeOfPlaceBonus = 4;

struct Kind
{
    int kind;
    std::string_view icon;
    int32_t tableText;  // 0: none
};
// The kind is also the index into m_icons, so a new row needs a number below kKindCount. Rows are
// looked up by kind, so their order is free.
constexpr Kind kKinds[] = {
    {1, "Image_Tortoise", 30000},
    {2, "Image_FireBird", 30001},
    {3, "Image_WhiteTiger", 30002},
    {4, "Image_Bigtiger", 30003},
    {5, "Image_SmallTortoise", 30000},
    {6, "Image_SmallWhitetiger", 30015},
    {kBlueDragon, "Image_BlueDragon", 30016},
    {8, "Image_Man", 30008},
    {9, "Image_Exp", 30009},
    {11, "Image_Sale", 30010},
    {12, "Image_War", 30011},
    {kPlaceWithBonus, "Image_GoldPc", 0},
    {kPlaceWithout, "Image_NotGoldPc", 0},
    {kPlaceUnknown, "Image_GoldPcNone", 0},
    {20, "Image_Whashin", 30013},
    {21, "Image_Sushin", 30014},
    {22, "Image_Younho", 30017},
    {23, "Image_Samu", 30018},
};

// Two kinds go by other numbers on the wire.
uint8_t IconKindOf(uint8_t charmKind)
{
    // Charm 86 shares the icon of kind 22 and charm 87 that of 23. Unconverted, both would have to
    // fit the range of m_icons.
    return charmKind == 86 ? 22 : charmKind == 87 ? 23 : charmKind;
}

std::string FormatMinutes(std::string_view text)
{
    // Text that is not a number counts as 0 instead of failing.
    const DaysAndHours left(ParseNumber<uint32_t>(Trim(text)).value_or(0));
    return fmt::format("{}{} {}{} {}{}", left.days, GetTableString(time_unit::kDays), left.hours,
                       GetTableString(time_unit::kHours), left.minutes, GetTableString(time_unit::kMinutes));
}
}  // namespace

bool CUIPremiumItemDraw::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    for (const Kind& kind : kKinds)
    {
        CJ8UIBase* icon = GetChildByID(kind.icon);
        m_icons[static_cast<size_t>(kind.kind)] = icon;
        // Both kinds may have been set before loading, so visibility is derived from them here. Of
        // the three place icons only the one with a bonus is shown on account of the place.
        const bool isBonus = kind.kind == kPlaceWithBonus && kind.kind == m_placeKind;
        if (icon)
            icon->SetVisible(isBonus || kind.kind == m_activeKind);
    }
    m_foldedOut = false;
    ArrangeSlots();
    return true;
}

CJ8UIBase* CUIPremiumItemDraw::IconOf(int kind) const
{
    // Kind 0 and numbers out of range give null, which callers treat as having no icon.
    return kind > 0 && kind < kKindCount ? m_icons[static_cast<size_t>(kind)] : nullptr;
}

void CUIPremiumItemDraw::ShowIfLoaded()
{
    // The presence of this one icon serves as the sign that Load has run.
    if (IconOf(kBlueDragon))
        SetVisible(true);
}

void CUIPremiumItemDraw::ShowWithCoupon()
{
    if (IsItemKindRunning(item_kind::kPremiumCoupon))
        ShowIfLoaded();
}

void CUIPremiumItemDraw::Tick()
{
    if (IsVisible())
        CJ8UIBase::Tick();
}

// ---- What is active

void CUIPremiumItemDraw::SetActiveKind()
{
    const int kind = IconKindOf(g_Premium.activeCharm);
    if (kind == m_activeKind || kind == kWithoutIcon || kind >= kKindCount)
        return;

    // Folding in comes while m_activeKind still has its old value, so the list matches the icons
    // that were folded out. It may hide the icon of the new kind, which is shown again below.
    FoldIn();
    if (CJ8UIBase* former = IconOf(m_activeKind))
        former->SetVisible(false);
    m_activeKind = kind;
    if (CJ8UIBase* icon = IconOf(kind))
        icon->SetVisible(true);
    ArrangeSlots();
}

void CUIPremiumItemDraw::SetGoldPcState(uint16_t code, const std::string& text)
{
    SetVisible(true);
    CJ8UIBase* const bonus = IconOf(kPlaceWithBonus);
    if (!bonus || !IconOf(kPlaceWithout) || !IconOf(kPlaceUnknown))
        return;

    m_placeText.clear();
    // Code 0 means no bonus, 20 and 50 bring a text that is used as it is, 30 and 40 bring the
    // time left as a number, and all others count as unknown.
    m_placeKind = code == 0 ? kPlaceWithout : kPlaceUnknown;
    if (IsOneOf(code, 20, 50))
    {
        m_placeText = text;
        m_placeKind = kPlaceWithBonus;
    }
    else if (IsOneOf(code, 30, 40))
    {
        m_placeText = GetTableString(kTableTextTimeLeft);
        FillPlaceholder(m_placeText, FormatMinutes(text));
        m_placeKind = kPlaceWithBonus;
    }
    bonus->SetVisible(m_placeKind == kPlaceWithBonus);
    ArrangeSlots();
}

void CUIPremiumItemDraw::ArrangeSlots()
{
    int x = GetRegion().right;
    for (const int kind : {m_placeKind, m_activeKind})
    {
        // The slot is used up even if its icon is missing or hidden, so the active charm does not
        // jump. With a right edge of 1000 the place icon is at 968 and the active one at 936.
        x -= kIconSize;
        if (CJ8UIBase* icon = IconOf(kind))
            icon->SetPos(x, GetRegion().bottom - kIconSize);
    }
}

// ---- The owned charms

std::vector<CJ8UIBase*> CUIPremiumItemDraw::GetFoldedIcons() const
{
    std::vector<CJ8UIBase*> icons;
    // Charms without an icon are skipped, and so is the active one, which already has its place in
    // the row.
    for (const PremiumCharm& charm : g_Premium.charms)
        if (CJ8UIBase* icon = IconOf(IconKindOf(charm.kind)); icon && icon != IconOf(m_activeKind))
            icons.push_back(icon);
    return icons;
}

void CUIPremiumItemDraw::FoldOut()
{
    const std::vector<CJ8UIBase*> icons = GetFoldedIcons();
    if (icons.empty() || g_Premium.charms.size() > kMostFoldedOut)
        return;

    Rect region = GetRegion();
    int y = region.bottom - kIconSize;
    for (CJ8UIBase* icon : icons)
    {
        y -= kIconSize;
        // The column stands over the active icon, two widths from the right edge. The first icon
        // lies 64 above the bottom and the next 96.
        icon->SetPos(region.right - 2 * kIconSize, y);
        icon->SetVisible(true);
    }
    // Height is counted from all owned charms plus the bottom row: three charms give 4 * 32 = 128.
    // The bottom edge stays, as ArrangeSlots places the row by it.
    region.top = region.bottom - kIconSize * (static_cast<int>(g_Premium.charms.size()) + 1);
    SetRegion(region);
    m_foldedOut = true;
}

void CUIPremiumItemDraw::FoldIn()
{
    if (std::exchange(m_foldedOut, false))
        for (CJ8UIBase* icon : GetFoldedIcons())
            icon->SetVisible(false);
    // Done even when nothing was folded out, which brings the region to the height of one icon in
    // either case.
    Rect region = GetRegion();
    region.top = region.bottom - kIconSize;
    SetRegion(region);
}

// ---- The mouse

MouseResult CUIPremiumItemDraw::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    // Only visible icons take the mouse, so the gaps in the region let it through to whatever lies
    // beneath.
    const auto icon = std::ranges::find_if(m_icons, [point](const CJ8UIBase* shown) {
        return shown && shown->IsVisible() && shown->IsIn(point);
    });
    if (icon == m_icons.end())
        return kMouseIgnored;  // nothing is seen there

    const int kind = static_cast<int>(icon - m_icons.begin());
    // The text is built only while no tooltip is showing, not on every move of the mouse.
    if (g_pUITooltip && !g_pUITooltip->IsVisible())
    {
        ShowTooltip(*g_pUITooltip, kind);
        g_pUITooltip->SetOwner(*icon);
    }
    if (!(flags & (mouse::kLeftRelease | mouse::kRightRelease)))
        return CJ8UIBase::MouseProc(flags, point, previous);

    if (kind != m_activeKind)  // the server's next status makes it the active one
        SendCommand(Request(Command::PremiumDraw, PremiumDrawSub::Switch).U8(kind));
    else if (m_foldedOut)
        FoldIn();
    else
        FoldOut();
    return kMouseTaken;
}

void CUIPremiumItemDraw::ShowTooltip(CJ8UITooltip& tooltip, int kind) const
{
    // The search always hits, because the kind is the index of an icon that Load stored from this
    // same table.
    const Kind* const known = std::ranges::find(kKinds, kind, &Kind::kind);
    const bool isPlace = kind == kPlaceWithBonus;
    // The place with a bonus has no table text either, but builds its lines from m_placeText and a
    // notice.
    if (!isPlace && known->tableText == 0)
        return;

    std::vector<std::string> lines;
    if (isPlace)
    {
        lines = {fmt::format("  {} : {}", GetMessageText(kMessagePlaceBonus), m_placeText)};
        if (const NoticeRow* notice = g_pTableMgr->notices.Find(kNoticeOfPlaceBonus))
            for (const std::string_view line : SplitText(notice->text, "\n"))
                lines.emplace_back(line);
    }
    else
    {
        // Compared after conversion, so a charm of kind 86 is found under icon 22. If the charm is
        // not owned, the line for its end stays blank.
        const auto owned = std::ranges::find(
            g_Premium.charms, kind, [](const PremiumCharm& charm) { return IconKindOf(charm.kind); });
        lines = {" "};
        for (const std::string_view line : SplitText(GetTableString(known->tableText), "|"))
            lines.emplace_back(line);
        lines.push_back(owned == g_Premium.charms.end() ? "" : owned->until);
        lines.emplace_back(" ");
    }

    tooltip.Clear();
    // The tooltip is shared, so its style is put back after the lines have been set.
    const uint32_t style = tooltip.GetTextStyle();
    tooltip.SetTextStyle(text_style::kLineLeft);
    for (size_t i = 0; i < lines.size(); ++i)
        tooltip.SetLine(static_cast<int>(i), lines[i]);
    tooltip.SetTextStyle(style);
}
