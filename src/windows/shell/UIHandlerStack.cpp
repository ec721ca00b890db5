// The stack of open windows, and the ways in which windows are closed.

#include "windows/shell/UIHandler.h"

#include "net/EntryWait.h"
#include "net/commands/CraftingCommands.h"
#include "net/commands/TradeCommands.h"
#include "ui/J8UIManager.h"
#include "ui/J8UITooltip.h"
#include "ui/UIMsgBox.h"
#include "ui/WindowId.h"
#include "windows/crafting/UIItemCube.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/crafting/UIItemFood.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/maps/UIWorldMap.h"
#include "windows/maps/UIZazaHome.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/quest/UINPCConver.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/shell/UIAlramButton.h"
#include "world/player/MyPlayer.h"

namespace
{
// While a window of this ID is open, Escape closes nothing else.
constexpr std::string_view kExchangeQuestionId = "ExchangeMsg";

struct Closable
{
    WindowId id;
    WindowKey key;
};

// What CloseAllExcept closes, in its order.
const Closable kClosables[] = {
    {WindowId::Jewel, KeyOf<CUIJewel>()},
    {WindowId::SecondInventory, KeyOf<CUIChrInventory2>()},
    {WindowId::MunpaInventory, KeyOf<CUIMunpaInventory>()},
    {WindowId::MunpaInvenRental, KeyOf<CUIMunpaInvenRental>()},
    {WindowId::NpcConversation, KeyOf<CUINPCConver>()},
    {WindowId::ItemExchange, KeyOf<CUIItemExchange>()},
    {WindowId::ItemShop, KeyOf<CUIItemShop>()},
    {WindowId::PersonShop, KeyOf<CUIPersonShop>()},
    {WindowId::Calculation2, KeyOf<CUICalculation2>()},
    {WindowId::Calculation, KeyOf<CUICalculation>()},
    {WindowId::PartyMenuSelf, KeyOf<CUIPartyMenuSelf>()},
    {WindowId::PartyMenuTarget, KeyOf<CUIPartyMenuTarget>()},
    {WindowId::MapMax, KeyOf<CUIMapMax>()},
    {WindowId::Map, KeyOf<CUIMap>()},
    {WindowId::WebPage, KeyOf<CUIWebPage>()},
    {WindowId::Option, KeyOf<CUIOption>()},
    {WindowId::GraphicOption, KeyOf<CUIGraphicOption>()},
    {WindowId::HotkeyOption, KeyOf<CUIHotkeyOption>()},
    {WindowId::GameOption, KeyOf<CUIGameOption>()},
    {WindowId::ItemProduction, KeyOf<CUIItemProduction>()},
    {WindowId::Messenger, KeyOf<CUIMessanger>()},
    {WindowId::Post, KeyOf<CUIPost>()},
    {WindowId::PostSub, KeyOf<CUIPostSub>()},
    {WindowId::CouponInfo, KeyOf<CUICouponInfo>()},
    {WindowId::PKSystem, KeyOf<CUIPKSystem>()},
    {WindowId::Boom, KeyOf<CUIBoom>()},
    {WindowId::BFOption, KeyOf<CUIBFOption>()},
    {WindowId::MunpaInfo, KeyOf<CUIMunpaInfo>()},
    {WindowId::LockInven2, KeyOf<CUILockInven2>()},
    {WindowId::UnlockInven2, KeyOf<CUIUnlockInven2>()},
    {WindowId::ZazaWarNotice, KeyOf<CUIZazaWarNotice>()},
    {WindowId::Memorial, KeyOf<CUIMemorial>()},
    {WindowId::CharacterInfo, KeyOf<CUICharacterInfo>()},
    {WindowId::Inventory, KeyOf<CUIChrInventory_New>()},
    {WindowId::Singong, KeyOf<CUISingong>()},
    {WindowId::MasterInfo, KeyOf<CUIMasterInfo>()},
    {WindowId::MunpaSimple, KeyOf<CUIMunpaSimple_ex>()},
    {WindowId::MunpaSimple, KeyOf<CUIMunpaBoard>()},
    {WindowId::MunpaSimple, KeyOf<CUIDonation>()},
    {WindowId::QuestWindow, KeyOf<CUIQuestWindow>()},
    {WindowId::QuestText, KeyOf<CUIQuestText>()},
    {WindowId::QuestIllustration, KeyOf<CUIQuestIllustration>()},
    {WindowId::ItemUpgradeSocket, KeyOf<CUIItemUpgradeSocket>()},
    {WindowId::ItemTeleport, KeyOf<CUIItem_Teleport>()},
    {WindowId::OtherItemView, KeyOf<CUIOtherItemView>()},
    {WindowId::ItemFood, KeyOf<CUIItemFood>()},
    {WindowId::Survey, KeyOf<CUISurvey>()},
    {WindowId::ItemChangeDress, KeyOf<CUIItemChangeDress>()},
    {WindowId::MuhanWarView, KeyOf<CUIMuhanWarView>()},
    {WindowId::SynthesisDataView, KeyOf<CUISynthesisDataView>()},
    {WindowId::House, KeyOf<CUIHouse>()},
    {WindowId::HunterStatus, KeyOf<CUIHunterStatus>()},
    {WindowId::HunterList, KeyOf<CUIHunterList>()},
    {WindowId::ItemCube, KeyOf<CUIItemCube>()},
    {WindowId::AuctionHouse, KeyOf<CUIAuctionHouse>()},
    {WindowId::Initiate, KeyOf<CUIInitiate>()},
    {WindowId::MoveCash, KeyOf<CUIMoveCash>()},
    {{}, KeyOf<CUIBoardGame>()},
    {{}, KeyOf<CUIBossNPC_HP>()},
    {{}, KeyOf<CUIWorldMap>()},
    {{}, KeyOf<CUIWarMap>()},
};

// Such a window holds items on the server, too.
void TellServerOfClosing(const CJ8UIBase& window)
{
    if (g_pUIHandler->Existing<CUIItemCube>() == &window)
        SendCommand(Request(Command::ItemCraft, ItemCraftSub::CloseCube));
    else if (g_pUIHandler->Existing<CUIItemExchange>() == &window)
        SendCommand(Request(Command::Trade, TradeSub::Cancel));
}

void HidePinnedTooltips()
{
    for (CJ8UIBase* window : g_pJ8UIManager->GetChildren())
    {
        if (window->GetType() == UIType::Tooltip && static_cast<CJ8UITooltip*>(window)->IsPinned())
            window->SetVisible(false);
    }
    if (g_pUITooltip && g_pUITooltip->IsPinned())
        g_pUITooltip->SetVisible(false);
}
}  // namespace

void CUIHandler::OnWindowVisible(WindowId id, bool visible, CJ8UIBase* window)
{
    if (window && visible)
    {
        if (std::ranges::count(m_vecOpenWindows, window, &UIRef<>::Get) > 0)
            return;
        m_vecOpenWindows.insert(m_vecOpenWindows.begin(), window);
        if (IsAnyVisible<CUISystemMenu>())
            SetInfo(InfoButton::SystemMenu, false);
    }
    else if (window)
        std::erase_if(m_vecOpenWindows, [window](const UIRef<>& open) { return open == window; });

    if (visible)
        m_visibleWindows.insert(id);
    else
        m_visibleWindows.erase(id);
}

void CUIHandler::CloseAllExcept(WindowId spared)
{
    for (const Closable& closable : kClosables)
    {
        CJ8UIBase* window = closable.id == WindowId::Inventory ? GetInventory() : Find(closable.key);
        if (!window || closable.id == spared)
            continue;

        if (window->IsVisible())
            TellServerOfClosing(*window);
        window->SetVisible(false);
    }

    if (spared == WindowId::None)
        StopInfoAlerts();
    GetUIZazaHome()->HideScore();
}

void CUIHandler::LeaveZone()
{
    GetUIZazaHome()->ForgetScore();
    GetUIAlramButton()->SetAlarm(AlarmKind::WarNotice, false);
}

void CUIHandler::CloseOpenWindows(const CJ8UIBase* keep)
{
    HidePinnedTooltips();
    if (IsAnyVisible<CUIWorldMap, CUIMapMax>())
    {
        HideExisting<CUIWorldMap, CUIMapMax>();
        return;
    }

    std::erase_if(m_vecOpenWindows, [](const UIRef<>& open) { return !open; });
    if (!CloseFrontmost())
    {
        if (!m_vecOpenWindows.empty())
            CloseStack(keep);
        else if (IsAnyVisible<CUIWarpMenu>())
            return SetInfo(InfoButton::SystemMenu, false);
        else if (g_pMyPlayer->GetLifeState() == LifeState::Normal)
            SetInfo(InfoButton::SystemMenu, !IsAnyVisible<CUISystemMenu>());
    }
    m_pTalkMgr->CloseVisibleTalks();
}

// What stands in front of all ordinary windows goes first, and alone.
bool CUIHandler::CloseFrontmost()
{
    if (g_pMsgBox && g_pMsgBox->IsVisible())
        g_pMsgBox->Cancel();
    else if (CJ8UIBase* modal = g_pJ8UIManager->GetVisibleModal())
        modal->SetVisible(false);
    else if (IsAnyVisible<CUIQuestIllustration>())
    {
        GetUIQuestIllustration()->PlayCloseSound();
        HideExisting<CUIQuestIllustration>();
    }
    else
        return false;
    return true;
}

void CUIHandler::CloseStack(const CJ8UIBase* keep)
{
    // A copy, because closing changes the stack.
    std::vector<UIRef<>> windows = m_vecOpenWindows;
    const auto question = std::ranges::find_if(
        windows, [](const UIRef<>& open) { return open->GetID() == kExchangeQuestionId; });
    if (question != windows.end())
        windows = {*question};

    for (const UIRef<>& window : windows)
    {
        if (window && window != keep)
            CloseStacked(*window);
    }
}

void CUIHandler::CloseStacked(CJ8UIBase& window)
{
    const auto is = [&](WindowKey key) { return Find(key) == &window; };
    if (is(KeyOf<CUIMap>()) || is(KeyOf<CUIWarpMenu>()) || is(KeyOf<CUIClock>()))
        return;

    if (is(KeyOf<CUINPCConver>()))
        return CUINPCConver::EndConversation();
    if (is(KeyOf<CUIZazaCashNew>()))
    {
        // The server's answer hides it.
        SendCommand(Request(Command::CashShop, CashShopSub::Close));
        return;
    }

    if (window.IsVisible())
        window.SetVisible(false);

    TellServerOfClosing(window);
}
