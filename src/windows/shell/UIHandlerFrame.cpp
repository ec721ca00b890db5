// What the UI handler does each frame, and the heads-up display as a whole.

#include "windows/shell/UIHandler.h"

#include "input/LocalInput.h"
#include "net/PacketFields.h"
#include "net/commands/TradeCommands.h"
#include "ui/Attention.h"
#include "ui/J8UIManager.h"
#include "ui/J8UITooltip.h"
#include "windows/character/UIFuryNew.h"
#include "windows/chat/ChatMgr.h"
#include "windows/community/UIParty.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/shell/UIMyStateNew.h"
#include "windows/shell/WhileOpen.h"
#include "world/GameEng.h"
#include "world/Party.h"
#include "world/Trade.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

namespace
{
// At the top of the taller one. Whichever has been filled anew has moved to the pointer.
void PlaceSideBySide(CJ8UITooltip& left, CJ8UITooltip& right)
{
    // On equal heights the right tooltip's y is taken.
    const int top = (left.GetHeight() > right.GetHeight() ? left : right).GetPos().y;
    // The seam is the right tooltip's x unless the left one would then start off the screen. With
    // the right at 500 and the left 200 wide, the left goes to 300. With the right at 120 the seam
    // becomes 200, so the left starts at 0 and the right is pushed over to 200.
    const int seam = std::max(right.GetPos().x, left.GetWidth());
    left.SetPos(seam - left.GetWidth(), top);
    right.SetPos(seam, top);
}
}  // namespace

bool CUIHandler::Tick()
{
    {
        // Lives only to the end of this inner block, so the mouse handling below does not run
        // under it.
        const OthersAct time;
        m_pTalkMgr->DeleteClosedTalks();
        g_pJ8UIManager->Tick();
        CallOffLateTrade();
    }

    // What is hidden is not clicked either.
    constexpr Point kNowhere{-10'000, -10'000};
    const CLocalInput& input = *g_pLocalInput;
    const bool isShown = g_pGameEng->IsInterfaceShown();
    const Point pointer = isShown ? input.MousePos() : kNowhere;
    const Point previous = isShown ? input.PrevMousePos() : kNowhere;
    const MouseFlags flags = input.GetMouseFlags();
    // Kept from before the windows see the mouse, so that the press check below can tell whether
    // this very press has picked an item up.
    const UIRef<> inHand = CUIItemWndBase::s_pPickedIcon.get();
    // Decided before MouseProc, because the release has to be taken out of the flags that the
    // windows get. PutDownDragged then acts on it once they are done.
    const bool endsDrag = (flags & mouse::kLeftRelease) && HasDraggedTo(pointer);
    // What it ends over has not been clicked.
    const bool tookMouse = g_pJ8UIManager->MouseProc(
        endsDrag ? flags & ~(mouse::kLeftRelease | mouse::kLeftDoubleClick) : flags, pointer, previous);
    if (endsDrag)
        PutDownDragged(pointer);
    if (flags & mouse::kLeftPress)
    {
        CJ8UIBase* const picked = CUIItemWndBase::s_pPickedIcon.get();
        // Only an icon that was not in hand before this press starts a drag. If the same icon is
        // still held, or the press has put it down, m_dragged becomes null, and the next release
        // is an ordinary one.
        m_dragged = picked == inHand ? nullptr : picked;
        m_dragStart = pointer;
    }

    // A comparison goes with the tooltip beside it.
    CJ8UITooltip& tooltip = *GetJ8UITooltip();
    // The comparison is hidden once its owner is no longer that of the main tooltip. A pinned one
    // is left alone, both in place and in visibility.
    if (!tooltip.IsPinned() && tooltip.GetOwner() != g_pUITooltip->GetOwner())
        tooltip.SetVisible(false);
    else if (!tooltip.IsPinned() && tooltip.IsVisible())
        PlaceSideBySide(tooltip, *g_pUITooltip);

    // The character view shows only beside a pinned tooltip.
    if (IsAnyVisible<CUIChr_View>())
    {
        CJ8UIBase& view = Control(KeyOf<CUIChr_View>());
        if (tooltip.IsPinned())
            view.SetPos(tooltip.GetPos() - Point{view.GetWidth(), 0});
        else
            view.SetVisible(false);
    }
    return tookMouse;
}

void CUIHandler::CallOffLateTrade()
{
    if (!g_Trade.opening.HasRunOut())
        return;
    // Has to go out before ForgetTrade, which resets g_Trade and partnerSid with it.
    Send(Request(Command::Trade, TradeSub::Cancel).U8(0).U16(g_Trade.partnerSid));
    ForgetTrade();
}

void CUIHandler::ForgetTrade()
{
    // The question and the window are dealt with first, since the reset at the end wipes the
    // question along with the rest of g_Trade.
    g_Trade.question.Withdraw();
    if (auto* window = Existing<CUIItemExchange>())
    {
        window->EndTrade();
        window->SetVisible(false);
    }
    g_Trade = {};
}

void CUIHandler::Render()
{
    SortHousePlates();
    g_pJ8UIManager->Render();
}

void CUIHandler::ShowHUD(bool show)
{
    // The quick slots stand for the state of the whole display: if they are hidden already, a
    // second call to hide does nothing.
    CJ8UIBase& quickSlots = Control(KeyOf<CUIQuickSlot>());
    // Nothing that comes in the middle of a promotion's scene brings it back.
    if (show ? g_pMyPlayer->m_classChange.presenting : !quickSlots.IsVisible())
        return;

    quickSlots.SetVisible(show);
    GetChatMgr()->SetChatVisible(show);
    GetUIMyStateNew()->SetVisible(show);
    if (CJ8UIBase* alarms = Find(KeyOf<CUIAlramButton>()))
        alarms->SetVisible(show);

    // Showing the display brings this one back only if fury is ready; hiding it needs no
    // condition.
    Control(KeyOf<CUIFuryNew>()).SetVisible(show && g_pMyPlayer->m_fury.IsReady());

    for (const WindowKey key :
         {KeyOf<CUIInfoMainRight>(), KeyOf<CUIInfoMainLeft>(), KeyOf<CUIPremiumItemState>(),
          KeyOf<CUIPremiumItemDraw>(), KeyOf<CUIMyStateButton>(), KeyOf<CUIClock>()})
        Control(key).SetVisible(show);
    if (g_pMyPlayer->GetInvenItem(item_slot::kPet))
    {
        Control(KeyOf<CUIPetStateNew>()).SetVisible(show);
        Control(KeyOf<CUIPetStateButton>()).SetVisible(show);
    }
    g_pMyPlayer->OnHudHidden(!show);
    if (g_Party.members[0].id != PartyMember::kNobody)
        GetUIParty()->SetVisible(show);

    if (show)
    {
        // The exchange empties the list before the windows are shown, so a later call does not
        // bring the same ones back again.
        for (const WindowKey key : std::exchange(m_setAside, {}))
            Control(key).SetVisible(true);
        return;
    }
    // Noted before the calls below hide them, otherwise neither would be found visible and showing
    // the display could not restore them.
    for (const WindowKey key : {KeyOf<CUIMap>(), KeyOf<CUIQuestHelper>()})
        if (IsVisible(key))
            m_setAside.push_back(key);
    CloseAll();
    HideExisting<CUIMap, CUIQuestHelper, CUISystemMenu>();
    StopInfoAlerts();
}

bool CUIHandler::IsChatInputActive()
{
    return GetChatMgr()->IsInputActive();
}

void CUIHandler::AddChatMessage(ChatLineKind kind, const std::string& name, const std::string& text,
                                Color colour)
{
    GetChatMgr()->AddChatLine(kind, name + " : " + text, colour);
}

bool CUIHandler::IsWorldInputFree()
{
    // Every condition has to hold: no chat input, no window that holds the keys, no hold on
    // movement, and a player who is neither dying nor dead.
    return !IsChatInputActive() && !IsAnyOpen(while_open::kHoldsKeys) && !g_pMyPlayer->IsMovementHeld() &&
           !g_pMyPlayer->IsDyingOrDead();
}
