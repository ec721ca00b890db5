// The stack of open windows, and the ways in which windows are closed.

#include "windows/shell/UIHandler.h"

#include "ui/Attention.h"
#include "ui/Invitations.h"
#include "ui/J8UIManager.h"
#include "ui/J8UITooltip.h"
#include "ui/Question.h"
#include "ui/QuestionWnd.h"
#include "ui/UIMsgBox.h"
#include "windows/community/UIMunpa_Recommend.h"
#include "windows/community/UIPartyInvite.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/maps/UIDunGeon.h"
#include "windows/maps/UIZazaHome.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIMyStateNew.h"
#include "windows/shell/WhileOpen.h"

namespace
{
// While a window of this ID is open, Escape closes nothing else.
constexpr std::string_view kExchangeQuestionId = "ExchangeMsg";

bool HidePinnedTooltips()
{
    // Collected first and hidden afterwards, so that hiding cannot disturb the list of children
    // while it is being walked. The result lets CloseStack count this as something closed.
    std::vector<UIRef<>> pinned;
    for (CJ8UIBase* window : g_pJ8UIManager->GetChildren())
        if (window->GetType() == UIType::Tooltip && static_cast<CJ8UITooltip*>(window)->IsPinned())
            pinned.emplace_back(window);
    if (g_pUITooltip && g_pUITooltip->IsPinned())
        pinned.emplace_back(g_pUITooltip);
    for (const UIRef<>& tooltip : pinned)
        tooltip->SetVisible(false);
    return !pinned.empty();
}

// What stands in front of all ordinary windows.
CJ8UIBase* FindFrontmost()
{
    const auto ifRead = [](CJ8UIBase* window) {
        return window && window->IsVisible() && g_Attention.CouldRead(*window, Key::Escape) ? window
                                                                                            : nullptr;
    };
    // The message box goes before a modal window, and that before an open question. The first and
    // the last count only if visible and able to read Escape; the modal is taken as it is.
    CJ8UIBase* front = ifRead(g_pMsgBox);
    if (!front)
        front = g_pJ8UIManager->GetVisibleModal();
    return front ? front : ifRead(QuestionWnd::GetOpen());
}

bool IsAskedByAnother()
{
    // A question in front decides alone. Only if there is none does the message box count, and
    // then just when others or an NPC ask through it.
    if (const auto* question = dynamic_cast<const QuestionWnd*>(FindFrontmost()))
        return question->IsAskedByOthers();
    const Asker* asker = IsMessageShown() ? g_pMsgBox->WhoAsks() : nullptr;
    return asker && (asker->Is(Asker::Others) || asker->Is(Asker::Npc));
}
}  // namespace

void CUIHandler::OnWindowVisible(bool visible, CJ8UIBase& window)
{
    // Also clears out references whose window is gone, whichever window is being reported.
    std::erase_if(m_openWindows, [&](const UIRef<>& open) { return !open || (!visible && open == &window); });
    if (!visible || std::ranges::count(m_openWindows, &window, &UIRef<>::Get) > 0)
        return;
    // The newest stands first: after A and then B the stack is B, A. Reporting A visible again
    // leaves that order, as the check above returns.
    m_openWindows.insert(m_openWindows.begin(), &window);
    HideExisting<CUISystemMenu>();
}

void CUIHandler::OnEscape()
{
    const auto closeHuntLists = [this] {
        auto* hunt = IfVisible<CUIAuto2>();
        return hunt && hunt->CloseLists();
    };
    // The first step that closes something ends the chain, so one press closes one layer. The
    // order is therefore the order of precedence, and the system menu is toggled only when nothing
    // was left to close.
    if (!CloseMaps() && !CloseFrontmost() && !closeHuntLists() && !CloseStack() &&
        !GetUIZazaHome()->CloseResult())
        ToggleInfo(InfoButton::SystemMenu);
}

void CUIHandler::RefuseQuestion()
{
    CJ8UIBase* front = FindFrontmost();
    // A modal window of another kind may be in front, and it is not closed by this.
    if (front && (front == g_pMsgBox || dynamic_cast<QuestionWnd*>(front)))
        front->Close();
}

void CUIHandler::CloseOpenWindows(const CJ8UIBase* opening)
{
    if (IsAnyOpen(while_open::kWithAnother))
        return;
    CloseMaps();
    // Only the player answers others.
    if (!IsAskedByAnother())
        CloseFrontmost();
    // The window about to open is passed on so that CloseStack spares it.
    CloseStack(opening);
    HideExisting<CUISystemMenu>();
}

void CUIHandler::CloseAll()
{
    HideWindows(while_open::kClosesWithAll | while_open::kClosesWithBag);
    if (CUIZazaHome* home = Existing<CUIZazaHome>())
        home->HideScore();
}

void CUIHandler::LeaveZone()
{
    HideWindows(while_open::kClosesWithZone);
    EndOwnQuestions();
    // In the next zone somebody else may have the number of one who has asked here.
    HideExisting<CUIBoardGame, CUIInitiate>();
    // Only these two are declined on a change of zone; LeaveWorld declines the rest.
    for (const Invitation what : {Invitation::Trade, Invitation::Duel})
        g_Invitations.Decline(what);
    // Its sound would go on for as long as the next zone loads.
    HideExisting<CUICastingBar>();
    GetUIZazaHome()->ForgetScore();
    GetUIAlramButton()->SetAlarm(AlarmKind::WarNotice, false);
}

bool CUIHandler::CloseHudMenus()
{
    bool any = false;
    if (auto* state = Existing<CUIMyStateNew>())
    {
        // Asked before clearing, or the answer would come too late to tell whether a menu was
        // open.
        any |= state->IsMenuOpen();
        state->Clear();
    }
    if (auto* dungeon = Existing<CUIDunGeon>())
    {
        any |= dungeon->IsMenuOpen();
        dungeon->HideContextMenu();
    }
    return any;
}

void CUIHandler::LeaveWorld()
{
    LeaveZone();
    g_Invitations.DeclineAll();
    for (QuestionWnd* invitation :
         std::initializer_list<QuestionWnd*>{IfVisible<CUIPartyInvite>(), IfVisible<CUIMunpa_Recommend>()})
        if (invitation)
            invitation->Close();
}

bool CUIHandler::CloseMaps()
{
    // Has to be read before hiding, since OnEscape stops at this step only if a map was really
    // visible.
    const bool any = IsAnyVisible<CUIWorldMap, CUIMapMax>();
    HideVisible<CUIWorldMap, CUIMapMax>();
    return any;
}

// It goes first, and alone.
bool CUIHandler::CloseFrontmost()
{
    CJ8UIBase* front = FindFrontmost();
    // The quest illustration has its turn only when nothing stands in front.
    if (!front)
        front = Shown(KeyOf<CUIQuestIllustration>());
    if (front)
        front->Close();
    return front != nullptr;
}

bool CUIHandler::CloseStack(const CJ8UIBase* opening)
{
    bool any = HidePinnedTooltips();
    // Joined with |= and not ||, so that the menus are closed even if a tooltip was hidden.
    any |= CloseHudMenus();

    // A copy, because closing changes the stack.
    std::vector<UIRef<>> windows = m_openWindows;
    const auto question = std::ranges::find_if(
        windows, [](const UIRef<>& open) { return open && open->GetID() == kExchangeQuestionId; });
    // With the exchange question open, the copy shrinks to that one window and the others stay.
    if (question != windows.end())
        windows = {*question};

    for (const UIRef<>& window : windows)
    {
        // Escape passes no opening window, so nothing is spared. Otherwise the inventory stays
        // along with the window being opened.
        const bool stays = opening && (window == opening || window == GetInventory());
        // Closing one window may have destroyed or hidden a later one in the copy, so each is
        // checked at its turn.
        if (!window || !window->IsVisible() || stays)
            continue;
        window->Close();
        any = true;
    }
    // The talks stand to the left of || so that they are closed even if any is true already.
    return m_pTalkMgr->CloseVisibleTalks() || any;
}
