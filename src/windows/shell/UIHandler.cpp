/*
 * Sets up and tears down the shared parts of the main interface, and opens and closes the windows
 * behind the info buttons. The constructor links the handler to the general interface code through
 * hooks, which the destructor has to cut again. SetInfo is the central path for the buttons: it
 * checks whether the player may open the window, lets the window table decide which to show or
 * close, then makes room beside the bag and stops the button's alert.
 */
#include "windows/shell/UIHandler.h"

#include "base/CodeSet.h"
#include "base/Log.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "net/EntryWait.h"
#include "ui/J8UIManager.h"
#include "ui/UIHooks.h"
#include "windows/character/UIHotkeyOption.h"
#include "windows/character/UIInfoMainLeft.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/character/UISingong.h"
#include "windows/chat/ChatMgr.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/shell/OpenWithBag.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/WhileOpen.h"
#include "windows/shell/WindowTable.h"
#include "windows/shell/WorldHooks.h"
#include "world/GameEng.h"
#include "world/player/MyPlayer.h"

CUIHandler::CUIHandler()
    : WindowRegistry(*this), m_ownIcons(std::make_unique<OwnIcons>()),
      m_worldHooks(std::make_unique<WorldHooks>()), m_pTalkMgr(std::make_unique<CMSNTalkMgr>())
{
    g_pUIHandler = this;
    g_UIHooks.windowVisible = [this](bool visible, CJ8UIBase& window) { OnWindowVisible(visible, window); };
    // Looks only for a keypad that already exists; none is made just to end a question.
    g_UIHooks.questionsEnd = [this](const CJ8UIBase& control) {
        if (auto* keypad = Existing<CUICalculation>())
            keypad->EndFor(control);
    };
    // True while keys belong to a number entry or to the choice of a hotkey.
    g_UIHooks.isTypedInto = [this] {
        const auto* hotkeys = IfVisible<CUIHotkeyOption>();
        return IsAnyOpen(while_open::kTakesNumber) || (hotkeys && hotkeys->AwaitsKeys());
    };
    g_UIHooks.areWindowsShown = [] { return g_EntryWait.IsWorldShown() && g_pGameEng->IsInterfaceShown(); };

    GetJ8UITooltip();
    GetUIChr_View();
    GetInventory();
    Control(KeyOf<CUISafeZone>()).SetVisible(true);
}

CUIHandler::~CUIHandler()
{
    // The hooks hold this handler and go first, so that windows deleted below can no longer call
    // into it.
    g_UIHooks.windowVisible = {};
    g_UIHooks.questionsEnd = {};
    g_UIHooks.isTypedInto = {};
    g_UIHooks.areWindowsShown = {};
    m_ownIcons.reset();
    m_worldHooks.reset();
    m_pChatMgr.reset();
    m_pTalkMgr.reset();
    // The windows go after the managers, and the global pointer is cleared last, so code that runs
    // during the deletion still finds the handler.
    DeleteWindows();
    WriteLog(" kill UIHandler complete ");
    g_pUIHandler = nullptr;
}

// Creates the manager on first use. It is stored before InitWindows runs, so a call back to here
// from there gets the same manager instead of making a second.
CChatMgr* CUIHandler::GetChatMgr()
{
    if (!m_pChatMgr)
    {
        m_pChatMgr = std::make_unique<CChatMgr>();
        m_pChatMgr->InitWindows();
    }
    return m_pChatMgr.get();
}

// ---- The info buttons

bool CUIHandler::IsInfoOn(InfoButton button) const
{
    // Several windows can share a button, and any visible one counts as on.
    return std::ranges::any_of(WindowTable(), [&](const WindowRow& row) {
        return row.settings.infoButton == button && IsVisible(row.key);
    });
}

void CUIHandler::SetInfo(InfoButton button, bool on)
{
    const bool needsLife =
        IsOneOf(button, InfoButton::Inventory, InfoButton::AutoHunting, InfoButton::SystemMenu);
    // Applies only to opening; a dead player can still close these windows. A refusal leaves
    // everything as it was, the alert included.
    if (on && needsLife && g_pMyPlayer && g_pMyPlayer->IsDyingOrDead())
        return g_pMsgMgr->ShowWarning(kMessageNotNow);
    if (button == InfoButton::Character)
        HideVisible<CUIItemShop>();
    ShowInfoWindow(button, on);

    // The mail windows follow the bag, and give way to every other window that opens.
    if (on && button != InfoButton::Inventory)
        HideWindows(while_open::kGivesWay);
    // Checked after the window has been shown or hidden, so it covers the bag just opened as well
    // as a window opened beside it.
    if (GetInventory()->IsVisible())
        MakeRoomForBag(button);

    GetUIInfoMainRight()->StopAlert(button);
    GetUIInfoMainLeft()->StopAlert(button);
}

// When the bag opens, or a window beside it.
void CUIHandler::MakeRoomForBag(InfoButton opened)
{
    const bool isBag = opened == InfoButton::Inventory;
    // The character window is docked to when either it or the bag has been opened; the auction
    // house moves only for the bag.
    if (CJ8UIBase* character = Shown(KeyOf<CUICharacterInfo>());
        character && (isBag || opened == InfoButton::Character))
        GetInventory()->Dock(*character);
    if (CJ8UIBase* auction = Shown(KeyOf<CUIAuctionHouse>()); auction && isBag)
        KeepOffBag(*auction);
    if (auto* techniques = IfVisible<CUISingong>(); techniques && (isBag || opened == InfoButton::Singong))
        techniques->MakeRoomForBag();
}

// The first window in the table is the one that opens; another may have taken its place.
void CUIHandler::ShowInfoWindow(InfoButton button, bool on)
{
    for (const WindowRow& row : WindowTable())
    {
        if (row.settings.infoButton != button)
            continue;
        // The exchange hands out true once. With three windows on a button, switching on shows the
        // first and closes the other two if they are open; switching off closes whichever are
        // shown.
        if (std::exchange(on, false))
            Control(row.key).SetVisible(true);
        else if (CJ8UIBase* window = Shown(row.key))
            window->Close();
    }
}

void CUIHandler::StopInfoAlerts()
{
    GetUIInfoMainRight()->StopAlerts();
    GetUIInfoMainLeft()->StopAlerts();
}
