/*
 * Lists the stalls that the server reports and visits one on a double click. ToggleShopList merely
 * asks for the list; the reply in OnShopListPacket fills m_stalls and opens the window, and
 * SetVisible sizes the list to match. FillRow and GoTo use the list's items as indices into
 * m_stalls.
 */
#include "windows/items/UIShopLIstCash.h"

#include "base/Clock.h"
#include "base/CodePage.h"
#include "base/CodeSet.h"
#include "net/PacketFields.h"
#include "net/commands/TradeCommands.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIPersonShop.h"
#include "windows/shell/UIHandler.h"
#include "world/VisitedStall.h"

namespace
{
constexpr int32_t kTableTextTitle = 457;
constexpr int32_t kMessageTooSoon = 30031;
constexpr int32_t kMessageLeaveShopFirst = 30032;

constexpr float kVisitPause = 3;

constexpr Color kOpenColor = 0xFFFF0000;
constexpr Color kListedColor = 0xFF0000FF;

void LeaveVisitedShop()
{
    CUIPersonShop* shop = g_pUIHandler->IfVisible<CUIPersonShop>();
    if (shop && shop->IsVisitorView())
        shop->LeaveShop();
}
}  // namespace

bool CUIShopLIstCash::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    Bind(ChildBinder(*this, "CUIShopLIstCash"), kTableTextTitle);
    return true;
}

void CUIShopLIstCash::SetVisible(bool visible)
{
    if (visible)
        m_list.Reset(static_cast<int>(m_stalls.size()));
    CJ8UIBase::SetVisible(visible);
}

void CUIShopLIstCash::ToggleShopList()
{
    if (IsVisible())
        SetVisible(false);
    else
        Send(Request(Command::PersonShop, PersonShopSub::List));
}

void CUIShopLIstCash::OnShopListPacket(ByteReader& in)
{
    // Two bytes for the keeper, one for the status and at least one for the title. CheckCount gets
    // this before the vector is allocated.
    constexpr size_t kSmallestEntry = 4;
    std::vector<Stall> stalls(in.CheckCount(in.I16(), kSmallestEntry));
    for (Stall& stall : stalls)
    {
        stall.keeper = in.U16();
        stall.status = in.Read<Status>();
        stall.title = cp949::Cut(in.Text8(), kLongestStallTitle);
    }
    // A packet that ends early leaves the former list and the window as they were.
    if (in.Failed())
        return;

    // The status is read raw and may lie outside the enum. After this, FillRow can take whatever
    // is not Open for Listed.
    std::erase_if(stalls,
                  [](const Stall& stall) { return !IsOneOf(stall.status, Status::Open, Status::Listed); });
    m_stalls = std::move(stalls);
    SetVisible(true);
}

void CUIShopLIstCash::FillRow(CJ8UIString& text, std::optional<int> item)
{
    // A row without an item gets a default Stall, whose empty title wipes the old text and
    // tooltip.
    const Stall stall = item ? m_stalls[static_cast<size_t>(*item)] : Stall{};
    text.SetString(stall.title);
    text.SetTooltipText(stall.title, true);
    text.SetColor(stall.status == Status::Open ? kOpenColor : kListedColor);
}

MouseResult CUIShopLIstCash::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const std::optional<int> row =
        TakesMouse() && (flags & mouse::kLeftDoubleClick) ? RowAt(point) : std::nullopt;
    if (!row)
        return ChoiceListWnd::MouseProc(flags, point, previous);
    GoTo(*m_list.ItemInRow(*row));
    return kMouseTaken;
}

void CUIShopLIstCash::OnChosen()
{
    if (g_pUIHandler->IsAnyVisible<CUIPersonShop>())
        Refuse(kMessageLeaveShopFirst);
}

void CUIShopLIstCash::Close()
{
    LeaveVisitedShop();
    SetVisible(false);
}

void CUIShopLIstCash::GoTo(int item)
{
    if (const auto* shop = g_pUIHandler->IfVisible<CUIPersonShop>(); shop && !shop->IsVisitorView())
    {
        Refuse(kMessageLeaveShopFirst);
        return;
    }

    const TimePoint now = GetElapsedTime();
    if (m_lastVisit && now < *m_lastVisit + kVisitPause)
    {
        // A refused try restarts the pause: after a visit at 0 s and a try at 2 s, the next can
        // succeed from 5 s on.
        m_lastVisit = now;
        Refuse(kMessageTooSoon);
        return;
    }

    LeaveVisitedShop();
    const Stall& stall = m_stalls[static_cast<size_t>(item)];
    if (stall.status == Status::Open && g_pUIHandler->GetUIPersonShop()->Visit(stall.keeper, stall.title))
        m_lastVisit = now;
}
