/*
 * Turns a command and its integer argument into the body of a request, or into nothing when the
 * request must not go out. BuildRequest casts the argument to the sub-command type that the
 * command implies and passes it to a builder, which takes further fields from the target, the
 * windows or the staged items. SendCommand sends what comes back and returns false on an empty
 * body.
 */
#include "windows/requests/Requests.h"

#include "net/commands/SystemCommands.h"
#include "windows/crafting/UIOtherItemView.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/quest/UIItemServerMove.h"
#include "windows/requests/RequestsCommunity.h"
#include "windows/requests/RequestsItems.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/StagedItem.h"
#include "world/player/MyPlayer.h"

namespace
{
enum class RefreshSub : uint8_t
{
    Ask = 1,
};

RequestBody BuildOtherItems(OtherItemsSub sub)
{
    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    if (sub != OtherItemsSub::View || !target)
        return std::nullopt;
    // Building has a side effect: the view gets the target's name before the request is sent.
    g_pUIHandler->GetUIOtherItemView()->SetOwnerName(target->GetName());
    return Request(Command::OtherItems, sub).U16(target->GetSID());
}

RequestBody BuildSystem(SystemSub sub)
{
    // Any sub-command but Channel is dropped, and the bare command goes out.
    return sub == SystemSub::Channel ? Request(Command::System, sub).U8(1) : Request(Command::System);
}
}  // namespace

RequestBody BuildRequest(Command command, int argument)
{
    switch (command)
    {
    case Command::Trade: return BuildTrade(static_cast<TradeSub>(argument));
    case Command::ItemAction: return BuildItemAction(static_cast<ItemSub>(argument));

    case Command::OtherItems: return BuildOtherItems(static_cast<OtherItemsSub>(argument));
    case Command::System: return BuildSystem(static_cast<SystemSub>(argument));
    case Command::Dungeon: return BuildDungeon(static_cast<DungeonSub>(argument));

    case Command::Refresh:
        // SendCommand's default argument of 0 gives an empty body here, so a caller must pass 1.
        return static_cast<RefreshSub>(argument) == RefreshSub::Ask ? RequestBody(Request(command, argument))
                                                                    : RequestBody();
    case Command::Silent: return std::nullopt;
    case Command::PremiumState: return Request(command);

    default: return Request(command, argument);
    }
}
