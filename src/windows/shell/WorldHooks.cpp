/*
 * Fills the three global hook tables through which characters, the labels over their heads and the
 * local player reach the windows, and empties them when destroyed. The callbacks either ask
 * whether a window holds the player back or open, hide and refresh windows for an event in the
 * world. A promotion runs as a pair: its beginning clears the screen and lays a cover over it, and
 * its end drops the cover and refreshes what depends on the class.
 */
#include "windows/shell/WorldHooks.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "ui/Attention.h"
#include "ui/J8UIManager.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIChr_View.h"
#include "windows/character/UIClassChangeCover.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatNotice.h"
#include "windows/events/UIHouse.h"
#include "windows/items/UIPersonShop.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/maps/UIDunGeonMission.h"
#include "windows/quest/UIKillerSearch.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/quest/UIQuestText.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "windows/shell/UIWarpMenu.h"
#include "windows/shell/WhileOpen.h"
#include "world/Dungeon.h"
#include "world/characters/CharacterHooks.h"
#include "world/overhead/OverheadHooks.h"
#include "world/player/HouseSiteMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayerHooks.h"
#include "world/player/SkillBook.h"

namespace
{
// Runs as the `died` hook. Closing everything comes first, so that it cannot take away the warp
// menu shown afterwards.
void OfferWaysBack()
{
    CUIHandler& ui = *g_pUIHandler;
    ui.HideExisting<CUIWebPage>();
    ui.CloseAll();
    ui.ShowHUD(true);
    ui.GetUIWarpMenu()->SetVisible(true);
    g_Attention.Renew(*ui.GetUIWarpMenu());
    if (g_Dungeon.onMission)
        ui.GetUIDunGeonMission()->SetButtonState(true);
}

void ShowChatNotice(bool show)
{
    if (CUIChatNotice* notice = g_pUIHandler->GetChatMgr()->GetChatNotice())
        notice->SetVisible(show);
}

// A refusal also shows a message, so asking is not free of effects: each query while such a window
// is open tells the player again.
bool LabelsTakeClicks()
{
    const bool isBusy = IsAnyOpen(while_open::kBlocksSignboards);
    if (isBusy)
        g_pMsgMgr->ShowMessage(kMessageFinishFirst);
    return !isBusy;
}

// As after a click on the body below the label.
bool SetsOff()
{
    if (g_pHouseSiteMgr && g_pHouseSiteMgr->IsActive())
        return false;
    // The click is spent on asking for the mode to change. The player does not set off yet, and
    // its windows stay open.
    if (g_pMyPlayer->m_bMeditating)
    {
        g_pUIHandler->GetUIGameInfo()->RequestModeToggle();
        return false;
    }
    // Reached only when nothing holds the player back, so a refused click hides no windows.
    HideWindows(while_open::kClosesOnLeaving);
    return true;
}

void ClearScreen()
{
    CUIHandler& ui = *g_pUIHandler;
    ui.ShowHUD(false);
    ui.GetChatMgr()->SetChatVisible(false);
    ShowChatNotice(false);
    ui.HideExisting<CUISingong, CUINPCConver, CUINPC_HP, CUIAlramMsg, CUIAlramMsgNotice>();
}
}  // namespace

WorldHooks::WorldHooks()
{
    g_CharacterHooks = {.targetChosen = [](int sid) { g_pUIHandler->GetUINPC_HP()->ShowTarget(sid); }};
    g_OverheadHooks = {
        .takesClicks = LabelsTakeClicks,
        .setsOff = SetsOff,
        .browseStall = [](int keeperSid) { g_pUIHandler->GetUIPersonShop()->VisitPlayer(keeperSid); },
        .showHouse = [](const CHouseEntity* house) { g_pUIHandler->GetUIHouse()->OpenFor(house); },
    };
    // The promotion hooks capture `this`, so the table must not outlive this object. Copying is
    // deleted, which keeps the captured pointer the only one.
    g_PlayerHooks = {
        .isHeld = [] { return IsAnyOpen(while_open::kHoldsClicks); },
        .isTrading = [] { return g_pUIHandler->IsAnyVisible<CUIItemExchange>(); },
        .isSpokenTo =
            [] {
                // A visible window is not enough: the illustration must have more to come, or the
                // text must be waiting for a reply.
                const auto* speech = g_pUIHandler->IfVisible<CUIQuestIllustration>();
                const auto* text = g_pUIHandler->IfVisible<CUIQuestText>();
                return (speech && speech->GoesOn()) || (text && text->AwaitsReply());
            },
        .lightStepOrdered = [] { g_pUIHandler->GetChatMgr()->HideListSettings(); },
        // Who has killed the player may be told while it falls.
        .dying =
            [] {
                if (IsMessageShown())
                    g_pMsgBox->Close();
                HideWindows(while_open::kWithAnother);
                g_pUIHandler->CloseOpenWindows(g_pUIHandler->Existing<CUIKillerSearch>());
            },
        .died = OfferWaysBack,
        .promotionBegins = [this] { BeginPromotion(); },
        .promotionEnds = [this] { EndPromotion(); },
    };
}

WorldHooks::~WorldHooks()
{
    // After this no hook can call into the destroyed object; whoever calls a hook now finds it
    // empty.
    g_CharacterHooks = {};
    g_OverheadHooks = {};
    g_PlayerHooks = {};
}

void WorldHooks::BeginPromotion()
{
    ClearScreen();

    CUIClassChangeCover& cover = *(m_cover = MakeUI<CUIClassChangeCover>());
    cover.Init(g_pJ8UIManager);
    cover.LoadFromFile("UI\\ui_changecover.uif");
    cover.SetAnchor(UIAnchor::Middle);
    cover.Rescale(CJ8UIBase::kUIScale, CJ8UIBase::kUIScale);
    CJ8UIManager::PlaceOver(cover, Rect::At({0, 0}, g_UIScreen.size));
    cover.SetVisible(true);
}

// Expects `m_iClass` to hold the new class already. The skill book hears of it before the quick
// slots drop forgotten skills, so that they are not cleared by the old state.
void WorldHooks::EndPromotion()
{
    m_cover.reset();
    g_pUIHandler->ShowHUD(true);
    ShowChatNotice(true);
    RebuildPreviews();
    g_SkillBook.OnPromoted(g_pMyPlayer->m_iClass);
    g_pUIHandler->GetUIQuickSlot()->RemoveForgottenSkills();
}
