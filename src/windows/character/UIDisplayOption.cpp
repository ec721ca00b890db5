/*
 * Lists the screen sizes on offer and changes the mode in two stages. Opening the window rebuilds
 * the list, and clicks change only the selection and m_windowed. The apply button merely raises
 * g_bRecreateDevice; the main loop then calls ApplyMode, which resets the device and stores the
 * options, and FinishMode, which restores what depends on the mode. Until ApplyMode succeeds,
 * g_pOptionMgr holds the mode in force and m_windowed the one wanted.
 */
#include "windows/character/UIDisplayOption.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "engine/core/J8ColorCorrection.h"
#include "platform/Cursor.h"
#include "settings/OptionMgr.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "ui/UIScreen.h"
#include "windows/character/UIOption.h"
#include "windows/shell/WindowTable.h"
#include "world/GameEng.h"

#include <fmt/format.h>

namespace
{

constexpr int32_t kTextTitle = 639;
constexpr int32_t kTextSizes = 640;
constexpr int32_t kTextModes = 641;
constexpr int32_t kTextWindow = 642;
constexpr int32_t kTextNow = 644;
constexpr int32_t kTextFullScreen = 645;
constexpr int32_t kTextNoFrame = 646;

Size DesktopSize()
{
    return {g_pGameEng->GetDesktopMode().width, g_pGameEng->GetDesktopMode().height};
}

bool IsOffered(Size size)
{
    const Size desktop = DesktopSize();
    return size.width >= Options::kBaseWidth && size.height >= Options::kBaseHeight &&
           size.width <= desktop.width && size.height <= desktop.height;
}

// In a window, with its frame or without one.
bool FitsInWindow(Size size)
{
    return size == DesktopSize() || platform::Window::Current()->FitsOnDesktop(size);
}

std::string Describe(Size size)
{
    std::string text = fmt::format("{} * {}", size.width, size.height);
    if (!FitsInWindow(size))
        text += fmt::format(" ( {} )", GetUIString(kTextNoFrame));
    return text;
}
}  // namespace

bool CUIDisplayOption::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIDisplayOption");
    bind.Text("String_0").Caption(GetUIString(kTextTitle));
    bind.Text("String_1").Caption(GetUIString(kTextSizes));
    bind.Text("String_2").Caption(GetUIString(kTextModes));
    bind.Text("Str_Mode_0").Caption(GetUIString(kTextWindow));
    bind.Text("Str_Mode_1").Caption(GetUIString(kTextFullScreen));
    m_modeMarks = bind.Controls<2>("Imgae_Screen_Mode_%d").Hide();
    m_currentMode = bind.Text("Str_DisplayMode");

    m_rows = bind.Texts<kRowCount>("Str_Display_%d");
    m_rowMark = bind.Control("Mask").Hide();
    m_listArea = bind.Control("Area_Display");
    m_list.Attach(*this, *bind.ScrollBar("ScrollBar"), kRowCount,
                  [this](int row, auto item) { ShowRow(row, item); });

    const auto buttons = bind.Buttons<3>("Ctrl%d");
    buttons[0]->SetText(GetUIString(option_text::kApply));
    Listen(*buttons[0], UIMessage::Click, [this] { RequestMode(); });
    BindWayOut(*this, *buttons[1], *buttons[2]);
    return true;
}

void CUIDisplayOption::SetVisible(bool visible)
{
    if (visible)
        RefreshModes();
    CJ8UIBase::SetVisible(visible);
}

void CUIDisplayOption::RefreshModes()
{
    m_sizes.clear();
    if (IsOffered(UIScreen::kReference))
        m_sizes.push_back(UIScreen::kReference);  // a window may have it, whatever the monitor can do
    for (const platform::DisplayMode& mode : g_pGameEng->GetDisplayModes())
    {
        const Size size{mode.width, mode.height};
        // Modes can share a size, and each size gets just one row.
        if (IsOffered(size) && std::ranges::count(m_sizes, size) == 0)
            m_sizes.push_back(size);
    }
    m_rowMark->SetVisible(false);
    // Needs m_sizes to be complete, since ShowRow looks its items up there.
    m_list.Reset(static_cast<int>(m_sizes.size()));
    // A window mode that was picked but not applied is forgotten when the window opens again.
    SelectWindowed(g_pOptionMgr->windowed);
    ShowCurrentMode();
}

void CUIDisplayOption::ShowRow(int row, std::optional<int> item)
{
    m_rows[row]->SetVisible(item.has_value());
    m_rows[row]->SetString(item ? Describe(m_sizes[*item]) : "");

    const std::optional<int> selection = m_list.GetSelection();
    // The first test matters: without a selection, an empty row would match, none being equal to
    // none.
    if (selection && selection == item)
        m_rowMark->SetPos(m_rows[row]->GetPos());
    // Each row decides this anew. A selection scrolled out of view has no row, so the mark is
    // hidden and not left on another size.
    m_rowMark->SetVisible(selection && m_list.RowOfItem(*selection));
}

void CUIDisplayOption::ShowCurrentMode()
{
    m_currentMode->SetString(fmt::format("{} : {} * {}", GetUIString(kTextNow), g_pOptionMgr->screenWidth,
                                         g_pOptionMgr->screenHeight));
}

void CUIDisplayOption::SelectWindowed(bool windowed)
{
    // Just the wish of the player, which takes effect in ApplyMode.
    m_windowed = windowed;
    m_modeMarks[0]->SetVisible(windowed);
    m_modeMarks[1]->SetVisible(!windowed);
}

MouseResult CUIDisplayOption::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    m_list.TakeWheel(*m_listArea, point);
    if (flags & mouse::kLeftPress)
    {
        // Hidden rows have no item and are passed over. If the list refuses the row, the click
        // goes on to the marks and the base class.
        for (int row = 0; row < kRowCount; ++row)
            if (m_rows[row]->IsVisible() && m_rows[row]->IsIn(point) && m_list.SelectRow(row))
                return kMouseTaken;
        for (CJ8UIBase* mark : m_modeMarks)
        {
            // The mark's rectangle counts even while the mark is hidden, which is how the mode not
            // in use can be clicked.
            if (!mark->IsIn(point))
                continue;
            SelectWindowed(mark == m_modeMarks[0]);
            return kMouseTaken;
        }
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

// ---- Changing the mode

void CUIDisplayOption::RequestMode()
{
    if (m_sizes.empty())
        return;
    if (!m_list.GetSelection())
        return g_pMsgMgr->ShowWarning(kMessageChooseFirst);
    // If neither the size nor the window mode differs, no request is made and the device is left
    // alone.
    if (m_sizes[*m_list.GetSelection()] != CJ8Eng::GetScreenSize() || m_windowed != g_pOptionMgr->windowed)
        g_bRecreateDevice = true;
}

void CUIDisplayOption::ApplyMode()
{
    // Checked again because this runs later than the click that asked for it.
    if (!m_list.GetSelection())
        return;

    const Size size = m_sizes[*m_list.GetSelection()];
    // The size can overrule the chosen mode. One that does not fit on the desktop as a window goes
    // to full screen. One that fits but that the monitor has no mode for goes to a window, as can
    // happen with kReference, which is listed without asking the monitor.
    if (!FitsInWindow(size))
        SelectWindowed(false);
    else if (!platform::Window::Current()->HasMode(size))
        SelectWindowed(true);
    // On failure the marks go back to the mode in force, and neither the options nor the interface
    // have been touched yet.
    if (!g_pGameEng->Reset(m_windowed, size.width, size.height))
        return SelectWindowed(g_pOptionMgr->windowed);

    g_pOptionMgr->windowed = m_windowed;
    g_pOptionMgr->SaveScreen(size.width, size.height);
    // Comes after the reset has succeeded, so the windows are not laid out for a size that was
    // refused.
    g_pJ8UIManager->SetScreen(size, m_windowed);
}

void CUIDisplayOption::FinishMode()
{
    // Render states and the gamma ramp are set up again because a device reset can drop them.
    g_pGameEng->SetDefaultRenderStates();
    g_pGameEng->Zoom(0);
    CJ8ColorCorrection::ApplyGammaRamp();
    // Reads the option that ApplyMode has just stored, so it must run after it. The cursor is held
    // in full screen only.
    platform::SetCursorConfined(!g_pOptionMgr->windowed);
    RefitWindows();
    ShowCurrentMode();
}
