/*
 * Hands the base menu three pairs of a number and a function: leaving the party, asking for a
 * stall and showing the battle options.
 */
#include "windows/community/UIPartyMenuSelf.h"

#include "net/EntryWait.h"
#include "net/commands/PartyCommands.h"
#include "windows/items/UIPersonShop.h"
#include "windows/maps/UIBFOption.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

namespace
{
bool LeaveParty()
{
    SendCommand(Request(Command::Party, PartySub::Leave).I32(g_pMyPlayer->GetTID()));
    return true;
}

bool OpenBattleOptions()
{
    g_pUIHandler->GetUIBFOption()->SetVisible(true);
    return true;
}
}  // namespace

CUIPartyMenuSelf::CUIPartyMenuSelf()
    : CUIPartyMenu([] {
          // Static, since the span returned below refers to this array and keeps no copy.
          static constexpr Item kItems[] = {
              {86, LeaveParty}, {87, CUIPersonShop::AskForStall}, {185, OpenBattleOptions}};
          return std::span<const Item>(kItems);
      }())
{}
