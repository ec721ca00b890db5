/*
 * Opens one of two web pages, whose addresses come from the server settings, and closes itself
 * afterwards. Other open windows can hold its buttons back. Two static methods share the class
 * without using the window: one switches meditation on or off, the other starts the chat
 * connection when a friend window is shown.
 */
#include "windows/shell/UIGameInfo.h"

#include "base/Clock.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/TechniqueCommands.h"
#include "settings/IniFile.h"
#include "settings/Scramble.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/items/UIPersonShop.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WebAddress.h"
#include "windows/shell/WhileOpen.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextFirstPage = 518;
constexpr int32_t kTextTitle = 520;
constexpr int32_t kMessageCannotMeditate = 17000;
constexpr int32_t kMessageLevelNeeded = 50005;

constexpr std::string_view kPagesSection = "WEB";
// In the order of the page buttons, whose index picks the key.
constexpr std::string_view kPageKeys[] = {"BOARD", "SITE"};

void OpenPage(int index)
{
    OpenInBrowser(CIniFile(kServerSettingsFile).FindString(kPagesSection, kPageKeys[index]).value_or(""));
}
}  // namespace

bool CUIGameInfo::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    ChildBinder bind(*this, "CUIGameInfo");
    bind.Control("Button_Close").OnClick([this] { Close(); });
    bind.Text("String_title").Caption(GetUIString(kTextTitle));
    m_pageButtons = bind.Buttons<2>("Button_%d").OnClick([this](int index) { OnPageButton(index); });
    // The buttons take consecutive texts, 518 and 519.
    int32_t caption = kTextFirstPage;
    for (CJ8UIButton* button : m_pageButtons)
        button->SetText(GetUIString(caption++));
    return true;
}

bool CUIGameInfo::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // While such a window is open, the message is dropped but still reported as handled.
    if (!IsAnyOpen(while_open::kHoldsButtons))
        CJ8UIBase::ReceiveMessage(sender, message);
    return true;
}

MouseResult CUIGameInfo::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (g_pUIHandler->IsAnyVisible<CUIItemExchange>())
        return kMouseIgnored;

    // An item being carried stays centred on the pointer while that is over this window.
    if (CUIItemWndBase::IsItemPicked())
        CUIItemWndBase::s_pPickedIcon->SetCenter(point.x, point.y);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIGameInfo::OnPageButton(int index)
{
    if (g_pUIHandler->IsAnyVisible<CUIPersonShop>())
        return;

    ResetButtons();
    OpenPage(index);
    Close();
}

void CUIGameInfo::ResetButtons()
{
    for (CJ8UIButton* button : m_pageButtons)
        button->SetState(UIState::Normal);
}

// Works out the wish from the current state, asks the server, and changes the player at once
// without waiting for a reply. Needs a player.
void CUIGameInfo::RequestModeToggle()
{
    CMyPlayer& me = *g_pMyPlayer;
    // These states block stopping as well as starting, and without a message.
    if (g_pUIHandler->IsAnyVisible<CUIBoardGame>() || me.m_classChange.presenting || me.IsMotionLocked() ||
        me.IsDyingOrDead() || me.IsBusy() || me.GetMotion() == Motion::DrawWeapon || me.m_casting.running)
        return;
    const bool begin = !me.m_bMeditating;
    // Only a start is refused for combat stance or riding; the player can still stop.
    if (begin && (me.m_bCombatStance || me.IsRiding()))
    {
        Refuse(kMessageCannotMeditate);
        return;
    }

    // The flag is already off here, but a meditation motion is still playing, so a new start waits
    // until that is over.
    if (begin && IsMeditationMotion(me.GetMotion()))
        return;
    // When the command is not sent, flag and stance stay as they are and still agree.
    if (!SendCommand(Request(Command::TechniqueEquip, TechniqueEquipSub::Stance).U8(begin)))
        return;
    me.m_bMeditating = begin;
    g_pLifeEntityMgr->SetStance(me.GetSID(), begin, false);
}

void CUIGameInfo::OnFriendWindowShown(bool shown)
{
    if (!shown)
        return;

    // Without a level of at least 1 the player gets a message naming that level, and no connection
    // is started.
    if (g_pMyPlayer->GetLevel() <= 0)
        g_pMsgMgr->ShowMessage(kMessageLevelNeeded, "1");
    else
        g_pIrc->Start();
}
