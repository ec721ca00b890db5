/*
 * Shows one row of order buttons for each of two pets, and turns clicks into requests to the
 * server. A click runs through OnOrder and SelectAction, which send the order but light nothing.
 * Tick compares the state in g_OwnPet with what was last shown, and redraws the rows and the lit
 * orders when it differs. The call button goes through ToggleRide, which lets a player whose pet
 * is out skip most of the checks made for calling one.
 */
#include "windows/quest/UIPetStateButton.h"

#include "base/Changed.h"
#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "net/PacketFields.h"
#include "net/commands/PetCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Tabs.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/GameBoards.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kFirstOrderTip = 1;
constexpr int32_t kCallTip = 5;

constexpr int32_t kMessageNotWhileTransformed = 1041;
constexpr int32_t kMessageNotWhileSwimming = 10099;

constexpr uint8_t kForbidsPets = 2;
constexpr uint8_t kTakesNoOrders = 0;  // a pet to ride on

// The view points into the table row's text. A missing row gives an empty view, and so an empty
// tooltip.
std::string_view GetTip(int32_t id)
{
    const BottomMenuRow* row = BottomMenuTable::Find(id);
    return row ? std::string_view(row->text) : std::string_view();
}

const PetTableRow* FindPet()
{
    return PetTable::Find(g_pMyPlayer->GetPetItem().itemId);
}

bool IsPetOut()
{
    return g_OwnPet.isOut || g_pMyPlayer->IsRiding();
}

// Tells the player why not, if it is the player's doing.
bool MayCommandPets()
{
    const PetTableRow* pet = FindPet();
    const ZoneTableRow* zone = GetCurrentZone();
    // These cases are refused without a message. The CUIInitiate window stands in the way only of
    // a pet that is not out yet.
    if (!pet || (zone && zone->petRule == kForbidsPets) ||
        (g_pUIHandler->IsAnyVisible<CUIInitiate>() && !IsPetOut()))
        return false;
    // A pet that takes orders has passed here. The checks below hold only for one to ride on.
    if (pet->action != kTakesNoOrders)
        return true;
    if (g_pMyPlayer->m_bMeditating || g_AtGameBoard)
        return false;
    if (g_pMyPlayer->IsStallShown())
        return Refuse(kMessageFinishFirst);
    if (g_pMyPlayer->m_bSwimming)
        return Refuse(kMessageNotWhileSwimming);
    return !g_pMyPlayer->IsTransformed() || Refuse(kMessageNotWhileTransformed);
}

// Whoever asks stands still, which would end a leap in the middle of the river.
bool CanGetOnOrOff(const CMyPlayer& me)
{
    return !me.IsDyingOrDead() && !IsMounting() && !me.IsLeaping() && !me.HasBuff(BuffKind::Confused) &&
           !me.HasBuff(BuffKind::Rooted);
}
}  // namespace

bool CUIPetStateButton::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPetStateButton");
    m_backgrounds = bind.Controls<kButtonCount>("bgimage_%d");
    m_orders = bind.Buttons<kButtonCount>("btn_%d").OnClick([this](int button) { OnOrder(button); });
    // Both rows share four tips: button 6 is 6 % 4 = 2 in its row and gets tip 1 + 2 = 3.
    for (size_t i = 0; i < kButtonCount; ++i)
        m_orders[i]->SetTooltipText(GetTip(kFirstOrderTip + static_cast<int32_t>(i % kOrderCount)));
    m_link = bind.Button("btn_check").OnClick([this] { ToggleLink(); });
    m_call = bind.Button("btn_call").OnClick([this] { ToggleRide(); });
    SetCallTooltip({});
    // m_shownMode starts as Hidden, so this hides both rows until Tick finds another mode. It also
    // resets the link, for which m_link must be bound by now.
    ShowRows();
    return true;
}

void CUIPetStateButton::SetCallTooltip(std::string_view key)
{
    m_call->SetTooltipText(key.empty() ? std::string(GetTip(kCallTip))
                                       : fmt::format("{} [{}]", GetTip(kCallTip), key));
}

void CUIPetStateButton::ShowRows()
{
    // Basic shows buttons 0 to 3, the first pet's row, and any mode other than Hidden and Basic
    // shows all eight.
    const int shown = m_shownMode == PetBarMode::Hidden  ? 0
                      : m_shownMode == PetBarMode::Basic ? kOrderCount
                                                         : kButtonCount;
    for (int i = 0; i < kButtonCount; ++i)
    {
        m_orders.at(static_cast<size_t>(i))->SetVisible(i < shown);
        m_backgrounds.at(static_cast<size_t>(i))->SetVisible(i < shown);
    }
    m_link->SetVisible(m_shownMode == PetBarMode::Full);
    // Without the link button the player could not undo a link, and orders would still go to both
    // groups.
    if (m_shownMode != PetBarMode::Full)
        SetLinked(false);
}

void CUIPetStateButton::Tick()
{
    if (!IsVisible())
        return;

    if (Changed(m_shownMode, g_OwnPet.barMode))
        ShowRows();
    if (Changed(m_shownOrders, g_OwnPet.orders))
        ShowOrders();
    // The state is set at each tick, so the button stays down for as long as a pet is out or
    // ridden, whatever a click did to it.
    m_call->SetState(g_pMyPlayer && IsPetOut() ? UIState::Down : UIState::Normal);
    CJ8UIBase::Tick();
}

MouseResult CUIPetStateButton::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse() || g_pUIHandler->IsAnyVisible<CUIItemExchange>())
        return kMouseIgnored;

    // A row that is not shown does not stand in the way.
    if (!CUIItemWndBase::IsItemPicked())
        return MouseProcChildren(flags, point, previous);
    // With an item on the pointer the whole area of the bar takes the mouse, so that the drag goes
    // on over it.
    if (!IsHit(point))
        return kMouseIgnored;
    CUIItemWndBase::DragPickedItem(point, false);
    return kMouseTaken;
}

// ---- Orders

// The other pet of a linked pair hears it second.
void CUIPetStateButton::OnOrder(int button)
{
    const PetTableRow* pet = FindPet();
    if (pet && pet->action == kTakesNoOrders)
        return;

    // Button 6 gives group 6 / 4 = 1 and index 6 % 4 = 2. When linked, group 1 - 1 = 0 gets index
    // 2 as well. That sum works for two groups only.
    const int group = button / kOrderCount;
    const int index = button % kOrderCount;
    SelectAction(index, group);
    if (m_linked)
        SelectAction(index, 1 - group);
}

void CUIPetStateButton::SelectAction(int index, int group)
{
    const PetMode order{static_cast<uint8_t>(index)};
    // The order in force is compared first, so repeating it sends nothing and brings up no
    // message. A group without an order yet differs from every index.
    if (g_OwnPet.orders.at(static_cast<size_t>(group)) != order && MayCommandPets() && g_OwnPet.isOut)
        Send(Request(Command::PetButtons, PetSub::Order).U8(group).U8(index));
}

void CUIPetStateButton::ShowOrders()
{
    // A group that has no order keeps its buttons as they are. Group 1 lights one among buttons 4
    // to 7.
    for (size_t group = 0; group < kGroupCount; ++group)
        if (const std::optional<PetMode> order = g_OwnPet.orders[group])
            SelectTab(std::span(m_orders).subspan(group * kOrderCount, kOrderCount),
                      static_cast<int>(*order));
}

void CUIPetStateButton::SetLinked(bool linked)
{
    m_linked = linked;
    m_link->SetState(linked ? UIState::Down : UIState::Normal);
}

void CUIPetStateButton::ToggleLink()
{
    SetLinked(!m_linked);
    // On linking, the second pet is asked to take the first one's order, so that both start alike.
    // Unlinking sends nothing.
    if (m_linked && g_OwnPet.orders[0])
        SelectAction(static_cast<int>(*g_OwnPet.orders[0]), 1);
}

void CUIPetStateButton::ToggleRide()
{
    // Whatever forbids getting on must not keep a rider in the saddle.
    const bool isOut = IsPetOut();
    // With a pet out, only CanGetOnOrOff can refuse. To call one, MayCommandPets must agree too,
    // and the pet item must not be idle.
    if ((!isOut && (!MayCommandPets() || g_pMyPlayer->IsPetItemIdle())) || !CanGetOnOrOff(*g_pMyPlayer))
        return;
    // If the request does not go out, the player is not stopped either.
    if (!m_callRequest.Send(Request(Command::PetButtons, isOut ? PetSub::PutAway : PetSub::Call)))
        return;
    g_pMyPlayer->ReportMove(MoveReport::StopNow);
    g_pMyPlayer->m_autoMove.SetOffAgain();
}
