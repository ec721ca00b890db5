/*
 * Shows a titled board over a character and turns clicks on it into selecting the owner, browsing
 * its stall or walking up to talk. Load and CopyTo both bind the title, so that each board writes
 * to its own text child. MouseProc turns a left press into a Click message to the board itself,
 * and ReceiveMessage then looks the owner up by id and picks the action.
 */
#include "world/overhead/UISignBoard.h"

#include "input/HotkeyMgr.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIString.h"
#include "ui/UIEventScope.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/overhead/OverheadHooks.h"
#include "world/overhead/OverheadTemplates.h"
#include "world/player/MyPlayer.h"
#include "world/player/WalkUpTo.h"

namespace
{
constexpr int kMargin = 6;

void GoAndTalk(const CLifeEntity& npc)
{
    // The hook is asked only when there is a player, and a no from it drops the walk.
    if (g_pMyPlayer && g_OverheadHooks.setsOff())
        WalkUpTo(InteractKind::Npc, npc.GetSID(), npc.GetPosition());
}
}  // namespace

UIPtr<CUISignBoard> CUISignBoard::Create(int ownerSid, std::string_view layoutFile)
{
    UIPtr<CUISignBoard> board = CreateOverhead<CUISignBoard>(g_UISBoardResManager, layoutFile, kLayer);
    board->m_ownerSid = ownerSid;
    return board;
}

bool CUISignBoard::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    BindTitle();
    return true;
}

void CUISignBoard::CopyTo(CJ8UIBase& target) const
{
    CJ8UIBase::CopyTo(target);
    if (auto* board = dynamic_cast<CUISignBoard*>(&target))
        board->BindTitle();
}

void CUISignBoard::BindTitle()
{
    m_title = ChildBinder(*this, "CUISignBoard").Text("Text_Title");
}

void CUISignBoard::SetTitle(std::string_view title)
{
    if (!m_title)
        return;
    m_title->SetString(title);
    // The margin counts on both sides. A text 188 wide needs 200, so a board 100 wide is stretched
    // by 2. It is never shrunk again for a shorter title, and a width of 0 is left out because it
    // would be the divisor.
    const int needed = m_title->GetTextSize().width + 2 * kMargin;
    if (const int width = GetWidth(); width > 0 && needed > width)
        Rescale(static_cast<float>(needed) / static_cast<float>(width), 1);
}

void CUISignBoard::Render()
{
    if (!(g_pMyPlayer && g_pMyPlayer->m_classChange.presenting))
        CJ8UIBase::Render();
}

MouseResult CUISignBoard::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // While this key is held the press is passed over before it can become a click.
    if (g_HotkeyMgr.IsDown(Hotkey::ClickThrough))
        return kMouseIgnored;

    const UIEventScope scope(*this);
    if ((flags & mouse::kLeftPress) && IsVisible() && IsIn(point))
        ReceiveMessage(this, UIMessage::Click);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

bool CUISignBoard::ReceiveMessage(CJ8UIBase* /*sender*/, UIMessage message)
{
    // The owner is looked up anew for each message, since it may have gone while its board was
    // still there.
    const CLifeEntity* owner = g_pLifeEntityMgr ? g_pLifeEntityMgr->Find(m_ownerSid) : nullptr;
    if (message != UIMessage::Click || !owner)
        return true;
    if (!g_OverheadHooks.takesClicks())
        return false;

    // Only a click on the present target goes further than selecting. A player who is not selling,
    // or an NPC with a camp, gets nothing more from it.
    if (g_pLifeEntityMgr->GetTargetSID() != m_ownerSid)
        g_pLifeEntityMgr->SelectTarget(m_ownerSid);
    else if (owner->GetKind() == EntityKind::Player &&
             g_pLifeEntityMgr->GetShopStateOf(m_ownerSid) == ShopState::Selling)
        g_OverheadHooks.browseStall(m_ownerSid);
    else if (owner->IsNpc() && !owner->HasCamp())
        GoAndTalk(*owner);
    return true;
}
