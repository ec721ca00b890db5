/*
 * Leads a fallen player through the choice of a way back. A first SetVisible(true) only notes the
 * time, and Tick makes the second call that shows the menu. While it shows, Tick runs Wait, which
 * makes the buttons usable once the wait is over; SetReady can do so earlier. A choice disables
 * the buttons again, and Warp keeps its kind in m_lastWarp for the answer to a price. A refusal
 * brings the buttons back, and m_active tells Wait that there is nothing left to count.
 */
#include "windows/shell/UIWarpMenu.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "data/ClassCode.h"
#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/NpcServiceCommands.h"
#include "net/commands/TradeCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "ui/UIScreen.h"
#include "windows/events/AutoHunter.h"
#include "windows/items/QuickStrip.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr float kShowDelaySeconds = 1;
constexpr int kWaitSeconds = 15;
constexpr int kLongestCountdown = 10;

// Of the local player's m_iRevivalMenu.
constexpr int kReviveWithoutItem = 1;
constexpr int kReviveByReturnOnly = 2;

constexpr std::array<int64_t, 3> kCostPerLevel = {10'000, 100'000, 200'000};  // by class tier
constexpr int kRevivalShopPage = 3;
constexpr int kRevivalArticle = 15600001;

constexpr int32_t kTextByItem = 90;
constexpr int32_t kTextReturn = 91;
constexpr int32_t kTextByMoney = 442;
constexpr int32_t kTextBeforeCountdown = 647;
constexpr int32_t kTextAfterCountdown = 648;
constexpr int32_t kMessageAskToPay = 53194;

bool HasRevivalItem()
{
    return IsItemKindInBag(item_kind::kRevival);
}
}  // namespace

bool CUIWarpMenu::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIWarpMenu");
    const ChildBinder menu = bind.Optional();
    m_return = menu.Button("Button_0").Caption(GetUIString(kTextReturn)).OnClick([this] { ChooseReturn(); });
    m_byItem = menu.Button("Button_1").Caption(GetUIString(kTextByItem)).OnClick([this] { ChooseItem(); });
    m_byMoney = menu.Button("Button_2").Caption(GetUIString(kTextByMoney)).OnClick([this] { ChooseMoney(); });
    m_ready = bind.Text("Str_Ready").Caption("");
    SetCenter(g_UIScreen.size.width / 2, g_UIScreen.size.height / 2);
    return true;
}

void CUIWarpMenu::SetVisible(bool visible)
{
    // The first request only starts the delay. A second one while m_showRequestedAt is set passes
    // this branch and shows the menu, which is how Tick opens it.
    if (visible && !m_showRequestedAt)
    {
        m_showRequestedAt = GetElapsedTime();
        m_huntRefused = false;
        if (CUIChrInventory_New* bag = g_pUIHandler->GetInventory(); bag->IsVisible())
            bag->SetVisible(false);
        return;
    }

    // Hiding comes through here too, so it also cancels a show that is still pending.
    m_showRequestedAt.reset();
    if (visible)
    {
        // RefreshButtons takes the state of this button as the offer. Without this line, a button
        // disabled earlier would stay so.
        m_byItem->SetUsable(true);
        RefreshButtons();
    }
    else
        m_price.Decline();
    CJ8UIBase::SetVisible(visible);
}

void CUIWarpMenu::Tick()
{
    // Only the step from inside to outside hides the menu. A player who was never in such an area
    // is not affected.
    if (Changed(m_inReportedArea, g_pMyPlayer->m_requestedArea != 0) && !m_inReportedArea)
        SetVisible(false);
    if (m_showRequestedAt && GetElapsedTime() - *m_showRequestedAt > kShowDelaySeconds)
        SetVisible(true);
    if (!IsVisible())
        return;

    CJ8UIBase::Tick();
    Wait();
    if (g_pMyPlayer->GetLifeState() != LifeState::Normal)
        return;
    SetVisible(false);
}

void CUIWarpMenu::Wait()
{
    // Nothing is counted any more. A countdown left from the server is shown as 0.
    if (m_active)
    {
        if (m_countdown != 0)
            ShowCountdown(0);
        return;
    }

    // Four seconds after m_waitStart this gives 11, and after twenty it gives 0 instead of -5. A
    // countdown from the server is shown in its place, but at most as 10, so 30 reads as 10.
    const int left = std::max(kWaitSeconds - ToInt(GetElapsedTime() - m_waitStart), 0);
    if (left == 0)
        Activate();
    // Where the server does not count, the menu does.
    ShowCountdown(m_countdown != 0 ? std::min(m_countdown, kLongestCountdown) : left);
}

void CUIWarpMenu::ShowCountdown(int value)
{
    m_ready->SetString(
        fmt::format("{} {} {}", GetUIString(kTextBeforeCountdown), value, GetUIString(kTextAfterCountdown)));
}

void CUIWarpMenu::SetReady(bool offerItemRevive, uint8_t countdown)
{
    // The offer must be on the button before RefreshButtons reads it back. A countdown of 0 ends
    // the wait, 10 or more starts it afresh, and 1 to 9 leaves it running.
    m_byItem->SetUsable(offerItemRevive && !g_AutoHunt.running);
    if (countdown == 0)
        ActivateAtOnce();
    else if (countdown >= kLongestCountdown)
        RefreshButtons();
    m_countdown = countdown;
}

void CUIWarpMenu::Activate()
{
    m_ready->SetString("");
    m_return->SetUsable(true);
    m_byItem->SetUsable(g_pMyPlayer->m_iRevivalMenu != kReviveByReturnOnly);
    // In other zones the button keeps the disabled state that Deactivate gave it.
    if (const ZoneTableRow* zone = GetCurrentZone(); zone && zone->reviveRule == 0)
        m_byMoney->SetUsable(true);
    m_active = true;
    // A hunter does not click, so the end of the wait makes the choice.
    if (g_AutoHunt.running)
        ChooseForAutoHunting();
}

void CUIWarpMenu::ActivateAtOnce()
{
    // Activate empties the text, so the 0 has to be written after it.
    Activate();
    ShowCountdown(0);
}

void CUIWarpMenu::Deactivate()
{
    m_ready->SetString("");
    for (CJ8UIButton* button : {m_return, m_byItem, m_byMoney})
        button->SetUsable(false);
    // Every choice passes here and restarts the wait. If nothing comes of it, Wait makes the
    // buttons usable again 15 seconds later.
    m_waitStart = GetElapsedTime();
    m_active = false;
}

void CUIWarpMenu::RefreshButtons()
{
    const int mode = g_pMyPlayer->m_iRevivalMenu;
    const bool onlyReturns = mode == kReviveByReturnOnly;
    // To be read before Deactivate, which disables the button and would lose the offer.
    const bool itemOffered = m_byItem->GetState() != UIState::Disabled;
    Deactivate();
    m_active = onlyReturns && !g_AutoHunt.running;  // a hunter's choice is made after the wait
    m_return->SetUsable(onlyReturns);
    m_byItem->SetUsable(itemOffered && !onlyReturns && mode != kReviveWithoutItem && !g_AutoHunt.running);
}

void CUIWarpMenu::Warp(WarpKind kind)
{
    // Confirm sends this kind along with the answer, and OnRefused looks at it to see whether the
    // hunter was refused.
    m_lastWarp = kind;
    SendCommand(Request(Command::WarpMenu, kind));
    g_pMyPlayer->m_wonExperience = false;
    g_PendingItems = {};
}

void CUIWarpMenu::ChooseReturn()
{
    Deactivate();
    Warp(WarpKind::SavePoint);
}

void CUIWarpMenu::ChooseItem()
{
    Deactivate();
    // Without the item in the bag no warp is requested here. The shop opens at the item's page if
    // none could be used.
    if (HasRevivalItem())
        return Warp(WarpKind::ByItem);
    if (!UseFirstItemOfKind(item_kind::kRevival))
        g_pUIHandler->OnZazaCashCommand(CashShopSub::Open, false, kRevivalShopPage, kRevivalArticle);
    // With a countdown from the server, the buttons return only through Wait.
    if (m_countdown == 0)
        ActivateAtOnce();
}

void CUIWarpMenu::ChooseMoney()
{
    Deactivate();
    // At level 50 and 10,000 a level the player is asked for 500,000. A tier outside 0 to 2 makes
    // at() throw.
    const int64_t perLevel = kCostPerLevel.at(static_cast<size_t>(GetClassTier(g_pMyPlayer->m_iClass)));
    AskYesNo(
        *this, kMessageAskToPay, FormatMoney(g_pMyPlayer->GetLevel() * perLevel, MoneyWords::NoCurrency),
        [this] { Warp(WarpKind::ByMoney); }, [this] { ActivateAtOnce(); });
}

void CUIWarpMenu::ChooseForAutoHunting()
{
    // After a refusal, Activate comes here again. Without m_huntRefused the same request would go
    // out over and over; with it the hunt stops.
    if (g_AutoHunt.MayRevive() && HasRevivalItem() && !m_huntRefused)
        Warp(WarpKind::AutoHunting);
    else
        CAutoHunter::SendStartStop(false);
}

void CUIWarpMenu::AskToConfirm(int64_t cost)
{
    EndQuestions();
    // Confirm(false) goes on to OnRefused, which hides the menu for a player who lives.
    if (!g_pMyPlayer->IsDyingOrDead())
        return Confirm(false);  // somebody else has been faster
    m_price = AskYesNo(
        *this, kMessageConfirmCost, FormatMoney(cost), [this] { Confirm(true); }, [this] { Confirm(false); });
}

void CUIWarpMenu::Confirm(bool accepted)
{
    // Without an earlier request there is nothing to answer, but a refusal still reaches
    // OnRefused.
    if (m_lastWarp != WarpKind::None)
        SendCommand(Request(Command::NpcService, NpcServiceSub::WarpAnswer).U8(accepted).U8(m_lastWarp));
    if (!accepted)
        OnRefused();
}

void CUIWarpMenu::OnRefused()
{
    if (!g_pMyPlayer->IsDyingOrDead())
        return SetVisible(false);
    // To be set before ActivateAtOnce, which can choose for the hunter within the same call.
    m_huntRefused = m_lastWarp == WarpKind::AutoHunting;
    ActivateAtOnce();
}
