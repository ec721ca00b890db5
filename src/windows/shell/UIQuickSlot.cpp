/*
 * Arranges the rows, page and lock of the shortcut bar, and places the windows around it. Two
 * numberings meet here: a cell is a place on the screen, a slot is what can be shown there, and
 * SlotOfCell leads from one to the other. Cells 0 to 9, the main bar, show copies of the slots of
 * page m_byPage; from 10 on, a cell shows the slot of its own number. ApplyBars brings everything
 * up to date after Load or a change of rows, while RefreshPage is enough for a new page.
 */
#include "windows/shell/UIQuickSlot.h"

#include "base/Clock.h"
#include "input/HotkeyMgr.h"
#include "settings/OptionMgr.h"
#include "ui/ChildBinder.h"
#include "ui/UIScreen.h"
#include "windows/character/UIFuryNew.h"
#include "windows/character/UIInfoMainLeft.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/items/UIPremiumItemState.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/quest/UIRest.h"
#include "windows/shell/KeyLabel.h"
#include "windows/shell/UICastingBar.h"
#include "windows/shell/UICharExp.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIMyStateButton.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kRowHeight = 42;
constexpr uint8_t kRowAlpha = 200;
constexpr int kButtonBarInset = 20;
constexpr int kCastingBarLift = 10;

// Keys belong to cells and not to slots: cell 3 keeps its key on every page, and cell 12 has the
// third of the extra keys.
constexpr Hotkey HotkeyOfCell(int cell)
{
    constexpr int kPerPage = CUIQuickSlot::kSlotsPerPage;
    return cell < kPerPage ? Hotkey::MainSlotFirst + cell : Hotkey::ExtraSlotFirst + (cell - kPerPage);
}
}  // namespace

CUIQuickSlot::CUIQuickSlot()
    : m_iExtraBars(g_pOptionMgr->GetAddSlot()), m_bLocked(g_pOptionMgr->quickSlotLock)
{}

// Clicks change the rows and the lock in the members alone; the options get them back here.
CUIQuickSlot::~CUIQuickSlot()
{
    g_pOptionMgr->SetAddSlot(m_iExtraBars);
    g_pOptionMgr->quickSlotLock = m_bLocked;
}

void CUIQuickSlot::Release()
{
    // The icons go before the base class releases the window, which is the parent of the copies.
    m_pSlot = {};
    m_pPageCopy = {};
    CJ8UIBase::Release();
}

bool CUIQuickSlot::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    ChildBinder bind(*this, "CUIQuickSlot");
    m_keyLabels = bind.Texts<kSlotCount>("TextNum_%d");
    for (int cell = 0; cell < kSlotCount; ++cell)
        SetKeyLabel(cell, g_HotkeyMgr.GetEntry(static_cast<int>(HotkeyOfCell(cell))).KeyText());

    for (int i = 0; i < kPageCount; ++i)
    {
        Row& row = m_rows[i];
        row.cells = bind.Controls<kSlotsPerPage>(ChildBinder::NumberedID("Area_%d_%d", i));
        row.background = bind.Control(ChildBinder::NumberedID("Image_bg_%d", i));
        row.background->SetAlpha(kRowAlpha);
        row.area = bind.Control(ChildBinder::NumberedID("Area_BG_%d", i));
    }

    // Of each pair of buttons the first takes one off, and the second adds one.
    bind.Controls<2>("Button_%d").OnEachClick([this](int up) { SetPage(m_byPage + (up ? 1 : -1)); });
    m_lockImages = bind.Images<2>("Image_Lock_%d");
    bind.Controls<2>("Button_Add_%d").OnEachClick([this](int up) {
        SetExtraBars(m_iExtraBars + (up ? 1 : -1));
    });
    m_lockArea = bind.Control("Area_Lock");
    m_pageNumber = bind.Optional().Text("Text_Page");

    // Comes last, as it uses the controls bound above. LayoutHUD also moves other windows, which
    // g_pUIHandler must have by now.
    ApplyBars();
    return true;
}

void CUIQuickSlot::Tick()
{
    // With no delay running the length is 0 and the test passes too, which changes nothing.
    if (GetElapsedTime() - m_globalDelayStart >= m_globalDelayLength)
        m_globalDelayLength = 0;
    CJ8UIBase::Tick();
}

void CUIQuickSlot::SetPage(int page)
{
    // Pages count from 0, though the text shows them from 1. At either end the page stays: one up
    // from 3 is still 3.
    m_byPage = std::clamp(page, 0, kPageCount - 1);
    RefreshPage();
}

void CUIQuickSlot::SetLock(bool locked)
{
    m_bLocked = locked;
    m_lockImages[0]->SetVisible(!locked);
    m_lockImages[1]->SetVisible(locked);
}

void CUIQuickSlot::SetKeyLabel(int index, std::string_view text)
{
    // The index is a cell here, so 0 to 9 mean the keys of the main bar on any page.
    if (IsSlot(index))
        m_keyLabels[index]->SetString(ShortenKeyText(text));
}

CUIItemIcon* CUIQuickSlot::GetSlotIcon(int index) const
{
    // Here the index is a slot, whichever page is shown.
    return IsSlot(index) ? m_pSlot[index].get() : nullptr;
}

void CUIQuickSlot::SetExtraBars(int count)
{
    m_iExtraBars = std::clamp(count, 0, kPageCount - 1);
    ApplyBars();
}

void CUIQuickSlot::ApplyBars()
{
    // Row 0 is the main bar and is never hidden. FitToBars has to run before LayoutHUD, which
    // places the window by its height.
    for (int row = 1; row < kPageCount; ++row)
        ShowBar(row, row <= m_iExtraBars);
    FitToBars();
    RefreshPage();
    SetLock(m_bLocked);
    LayoutHUD();
}

void CUIQuickSlot::ShowBar(int row, bool show)
{
    m_rows[row].background->SetVisible(show);
    m_rows[row].area->SetVisible(show);
    for (int column = 0; column < kSlotsPerPage; ++column)
    {
        // From row 1 on, cell and slot have the same number, so one index serves both the label
        // and the icon.
        const int index = row * kSlotsPerPage + column;
        m_rows[row].cells[column]->SetVisible(show);
        m_keyLabels[index]->SetVisible(show);
        if (m_pSlot[index])
            m_pSlot[index]->SetVisible(show);
    }
}

// There is room for the lock above the main bar: beside the first extra row, when there is one.
void CUIQuickSlot::FitToBars()
{
    Rect region = GetRegion();
    // The bottom holds while the top moves: two extra rows make a height of 3 * 42 = 126.
    region.top = region.bottom - kRowHeight * (m_iExtraBars + 1);
    if (m_iExtraBars == 0)
        region.top -= m_lockArea->GetHeight();
    SetRegion(region);
}

void CUIQuickSlot::RefreshPage()
{
    m_pageNumber->SetString(fmt::format("{}", m_byPage + 1));
    for (int column = 0; column < kSlotsPerPage; ++column)
    {
        // The main bar needs copies because the slot's own icon may be on the screen at the same
        // time, in an extra row. With m_byPage at 2, column 3 copies slot 23.
        const CUIItemIcon* icon = m_pSlot[SlotOfCell(column)].get();
        UIPtr<CUIItemIcon>& copy = m_pPageCopy[column];
        if (!icon)
        {
            copy.reset();
            continue;
        }

        // Only another item or kind needs a new copy. Otherwise the one at hand takes over the
        // count and the cool-down below.
        if (!copy || copy->item.itemId != icon->item.itemId || copy->GetIconKind() != icon->GetIconKind())
            copy = CopyIcon(*icon, column);
        copy->SetItemInstance(icon->item);
        copy->SetCount(icon->item.count, IsCharged(*icon));
        copy->delay.SetState(icon->delay.GetState());
        copy->SetVisible(true);
    }
}

// The copy is hidden, and lies under the cell's key label.
UIPtr<CUIItemIcon> CUIQuickSlot::CopyIcon(const CUIItemIcon& source, int cell)
{
    // The bag shows a book as a kind of its own. Here it is an item like any other.
    const bool isSkill = source.GetIconKind() == IconKind::Skill;
    UIPtr<CUIItemIcon> icon = MakeUI<CUIItemIcon>();
    icon->SetItem(source.item, isSkill ? IconKind::Skill : IconKind::Item);
    icon->SetVisible(false);
    icon->SetParent(this);
    icon->SetSelected(false);
    // Cell 23 would be row 2, column 3.
    icon->SetPos(m_rows[cell / kSlotsPerPage].cells[cell % kSlotsPerPage]->GetPos());
    icon->delay.SetState(source.delay.GetState());

    // Taking the same parent again, after the icon did, brings the label above the icon. A label
    // with another parent is left where it is.
    if (CJ8UIString* label = m_keyLabels[cell]; label->GetParent() == this)
        label->SetParent(this);
    return icon;
}

void CUIQuickSlot::LayoutHUD()
{
    CUIHandler& ui = *g_pUIHandler;
    const Size screen = g_UIScreen.size;
    // The bar moves first, since everything below is placed by its new region.
    SetPos(screen.width / 2 - GetWidth() / 2, screen.height - ui.GetUICharExp()->GetHeight() - GetHeight());

    const Rect bar = GetRegion();
    // Without extra rows the region begins with the strip for the lock. Skipping that strip gives
    // the upper edge of the main row, so the buttons stand beside the lock and not above it.
    const int top = bar.top + (m_iExtraBars == 0 ? m_lockArea->GetHeight() : 0);

    CJ8UIBase& petButtons = *ui.GetUIPetStateButton();
    petButtons.SetPos(bar.left + kButtonBarInset, top - petButtons.GetHeight());
    CJ8UIBase& buttons = *ui.GetUIMyStateButton();
    buttons.SetPos(bar.right - kButtonBarInset - buttons.GetWidth(), top - buttons.GetHeight());
    CJ8UIBase& fury = *ui.GetUIFuryNew();
    // Reads the place that the buttons were given just before.
    fury.SetPos(buttons.GetPos().x - fury.GetWidth(), top);

    CJ8UIBase& casting = *ui.Get<CUICastingBar>();
    // Only the x of this is kept; the next line sets the height, 10 above the state buttons.
    casting.PlaceNextTo(*this, ui_side::kCentreX | ui_side::kTop, false);
    casting.SetPos(casting.GetPos().x, top - buttons.GetHeight() - kCastingBarLift);

    CJ8UIBase& right = *ui.GetUIInfoMainRight();
    // The premium items stand next to this window, and the rest window next to the left one, so
    // each must follow its neighbour.
    right.PlaceNextTo(*this, ui_side::kRight | ui_side::kBottom, false);
    ui.GetUIPremiumItemState()->PlaceNextTo(right, ui_side::kLeft | ui_side::kTop, false);
    CJ8UIBase& left = *ui.GetUIInfoMainLeft();
    left.PlaceNextTo(*this, ui_side::kLeft | ui_side::kBottom, false);
    ui.GetUIRest()->PlaceNextTo(left, ui_side::kLeft | ui_side::kTop);
}
