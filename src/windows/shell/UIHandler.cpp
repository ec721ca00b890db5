#include "windows/shell/UIHandler.h"

#include "base/Log.h"
#include "ui/J8UIManager.h"
#include "ui/UIHooks.h"
#include "windows/character/UIInfoMainLeft.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/chat/ChatMgr.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/shell/MiniTooltip.h"
#include "windows/shell/WorldHooks.h"

CUIHandler::CUIHandler()
    : WindowRegistry(*this), m_InvenExpansion(MakeUI<CUIChrInventory_New>()),
      m_ownIcons(std::make_unique<OwnIcons>()), m_worldHooks(std::make_unique<WorldHooks>()),
      m_pTalkMgr(std::make_unique<CMSNTalkMgr>())
{
    g_pUIHandler = this;
    g_UIHooks.windowVisible = [this](WindowId id, bool visible, CJ8UIBase& window) {
        OnWindowVisible(id, visible, &window);
    };

    GetJ8UITooltip();
    GetUIChr_View();
    CreateInventory();
    for (UIPtr<CMiniTooltip>& tooltip : m_pMiniTooltip)
    {
        tooltip = MakeUI<CMiniTooltip>();
        tooltip->Init(g_pJ8UIManager);
        tooltip->LoadFromFile("UI\\ui_minitooltip.uif");
        tooltip->SetLayer(1);
        tooltip->SetVisible(false);
    }
    Control(KeyOf<CUISafeZone>()).SetVisible(true);
    GetUIAlramButton();
}

CUIHandler::~CUIHandler()
{
    g_UIHooks.windowVisible = {};
    g_pJ8UIManager->ClearRaiseList();
    m_ownIcons.reset();
    m_worldHooks.reset();
    m_pChatMgr.reset();
    m_pTalkMgr.reset();
    DeleteWindows();
    m_pMiniTooltip = {};
    WriteLog(" kill UIHandler complete ");

    m_InvenExpansion.reset();
    DeleteWindows();
    g_pUIHandler = nullptr;
}

void CUIHandler::CreateInventory()
{
    CUIChrInventory_New& bag = *m_InvenExpansion;
    bag.Init(g_pJ8UIManager);
    bag.LoadFromFile("UI\\ui_Inventory_expantion.uif");
    bag.SetLayer(kDefaultLayer);
    g_pJ8UIManager->AddToRaiseList(bag);
    bag.SetAnchor(UIAnchor::Right);
    bag.SetVisible(false);
    bag.PlaceAtEdge();
}

CChatMgr* CUIHandler::GetChatMgr()
{
    if (!m_pChatMgr)
    {
        m_pChatMgr = std::make_unique<CChatMgr>();
        m_pChatMgr->InitWindows();
    }
    return m_pChatMgr.get();
}

CUIInfoPanel& CUIHandler::PanelOf(InfoButton button)
{
    if (IsOnRightPanel(button))
        return *GetUIInfoMainRight();
    return *GetUIInfoMainLeft();
}

void CUIHandler::SetInfo(InfoButton button, bool on)
{
    PanelOf(button).SetInfo(button, on);
}

void CUIHandler::ToggleInfo(InfoButton button)
{
    SetInfo(button, !PanelOf(button).IsOn(button));
}

void CUIHandler::StopInfoAlerts()
{
    GetUIInfoMainRight()->StopAlerts();
    GetUIInfoMainLeft()->StopAlerts();
}
