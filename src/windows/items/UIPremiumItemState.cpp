/*
 * Shows one picture while g_Premium.teleports is set, and turns a left press on it into a request
 * to end that state. Tick copies the flag to the picture, so nothing about the state is stored in
 * the window itself.
 */
#include "windows/items/UIPremiumItemState.h"

#include "data/CommonMessages.h"
#include "net/EntryWait.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/items/TravelRules.h"
#include "windows/shell/WhileOpen.h"
#include "world/CurrentZone.h"
#include "world/Premium.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr size_t kTeleportCell = 4;
constexpr int kZoneWithoutCancel = 21;
}  // namespace

bool CUIPremiumItemState::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPremiumItemState");
    // All seven pictures start hidden, and Tick brings back just this one.
    m_teleport = bind.Images<7>("Image_%d").Hide()[kTeleportCell];
    bind.Texts<6>("Text_%d").Hide();
    return true;
}

void CUIPremiumItemState::Tick()
{
    if (!IsVisible())
        return;
    m_teleport->SetVisible(g_Premium.teleports);
    CJ8UIBase::Tick();
}

MouseResult CUIPremiumItemState::MouseProc(MouseFlags flags, Point point, Point)
{
    if (!TakesMouse() || !g_Premium.teleports || !m_teleport->IsIn(point) || !(flags & mouse::kLeftPress))
        return kMouseIgnored;

    if (IsAnyOpen(while_open::kExcludesOthers))
        Refuse(kMessageCloseOtherWindows);
    else
        CancelTeleport();
    return kMouseTaken;
}

void CUIPremiumItemState::CancelTeleport()
{
    if (!RequireShopsClosed() || !RequireTravelGround())
        return;
    // The flag drops only when SendCommand succeeds, so a request that did not go out leaves the
    // picture up for another try.
    if (g_iEnterZoneID == kZoneWithoutCancel)
        Refuse(kMessageNoTravelHere);
    else if (!g_pMyPlayer->IsMovementHeld() && SendCommand(Request(Command::PremiumState)))
        g_Premium.teleports = false;
}
