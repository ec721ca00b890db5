#include "windows/shell/WorldHooks.h"

#include "ui/WindowId.h"
#include "windows/character/UICharacterStatus2.h"
#include "windows/events/UIHouse.h"
#include "windows/items/UIPersonShop.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/CharacterHooks.h"
#include "world/overhead/OverheadHooks.h"

#include <algorithm>

namespace
{
bool IsBusyWithItems()
{
    constexpr WindowId kWindows[] = {
        WindowId::ItemExchange,   WindowId::ItemMaking,        WindowId::ItemMakingInv, WindowId::ItemUpgrade,
        WindowId::ItemUpgradeInv, WindowId::ItemUpgradeSocket, WindowId::MoveCash,      WindowId::PersonShop};
    return std::ranges::any_of(kWindows, [](WindowId id) { return g_pUIHandler->IsWindowVisible(id); });
}

CUICharacterStatus2& OwnStrip()
{
    return *g_pUIHandler->GetUICharacterStatus2();
}
}  // namespace

WorldHooks::WorldHooks()
{
    g_CharacterHooks = {
        .targetChosen = [](int sid) { g_pUIHandler->GetUINPC_HP()->ShowTarget(sid); },
        .ownBuffsCleared = [] { OwnStrip().ClearStates(); },
        .ownBuffAdded = [](const BuffEntry& buff) { OwnStrip().AddState(buff); },
        .ownBuffTimed = [](int32_t buffId, int32_t seconds) { OwnStrip().SetStateTimeById(buffId, seconds); },
    };
    g_OverheadHooks = {
        .isBusyWithItems = IsBusyWithItems,
        .browseStall = [](int keeperSid) { g_pUIHandler->GetUIPersonShop()->VisitPlayer(keeperSid); },
        .showHouse = [](const CHouseEntity* house) { g_pUIHandler->GetUIHouse()->OpenFor(house); },
    };
}

WorldHooks::~WorldHooks()
{
    g_CharacterHooks = {};
    g_OverheadHooks = {};
}
