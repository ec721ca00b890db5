// The beginning and the end of a hunt, which the server decides, and who strikes the player meanwhile.

#include "windows/events/AutoHunter.h"

#include "base/Log.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemKinds.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

namespace
{
constexpr int32_t kMessageBegun = 53026;
constexpr int32_t kMessageEnded = 53027;
constexpr int32_t kMessageNotHere = 53029;
constexpr int32_t kMessageEndedByHeat = 53176;
constexpr int32_t kTextPotency = 84;

// A zone without a table row counts as allowed, so the request still goes out and the answer is
// left to the server.
bool IsAllowedHere()
{
    const ZoneTableRow* zone = GetCurrentZone();
    return !zone || zone->autoHunting != 0;
}

// Says what would end any hunt at once. The gauge has a name, but no message of its own.
bool RequireReadiness()
{
    // The item windows are asked about only while some potency is left; at 0 the message about the
    // gauge comes instead.
    if (g_pMyPlayer->m_info.potency != 0)
        return RequireItemWindowsClosed();
    g_pMsgMgr->ShowMessageText(kMessageEnded, GetTableString(kTextPotency) + ": 0%", {}, kMessageRed);
    return false;
}

void PutItem(ByteWriter& out, int32_t threshold, const ItemInstance& item)
{
    out.I32(threshold).I32(item.itemId).U16(item.count).U16(item.slot);
}
}  // namespace

bool CAutoHunter::SendStartStop(bool on)
{
    // Readiness matters for a start alone: with on false, the right side of || is not evaluated.
    // In a zone that forbids hunting even an end is met with the message, but the request is sent
    // all the same.
    const bool isAllowed = IsAllowedHere() ? !on || RequireReadiness() : Refuse(kMessageNotHere);
    // A start that is refused is sent as an end.
    on = on && isAllowed;
    if (!on)
        WriteLog("---AutoHunting End!!--- by Client");

    // An end carries the full options too. The fields have no tags, so their order and widths must
    // stay as the server reads them.
    const AutoHuntOptions& options = g_AutoHunt.options;
    const AutoHuntOptions::Looting& looting = options.looting;
    ByteWriter request = Request(Command::AutoHunting, on).U8(options.character.GoesHome());
    for (size_t i = 0; i < options.skills.skills.size(); ++i)
        request.I32(options.skills.skills[i].itemId).I32(options.skills.intervals[i]);
    request.I32(options.technique.item.itemId).U8(options.technique.use);
    request.U8(options.range.limited).I32(options.range.range);
    request.U8(looting.plain).U8(looting.equipment).U8(looting.unappraised).U8(looting.finest);
    request.Array(looting.itemIds).I32(static_cast<int32_t>(options.reaction)).U8(options.revive);
    // One flag per item belongs here; whether the hunter goes home was sent at the head of the
    // request.
    request.Array(std::span(options.character.flags).first(options.character.items.size()))
        .I32(options.mixing);
    for (size_t i = 0; i < options.character.items.size(); ++i)
        PutItem(request, options.character.thresholds[i], options.character.items[i]);
    request.Array(options.pet.flags);
    for (size_t i = 0; i < options.pet.items.size(); ++i)
        PutItem(request, options.pet.thresholds[i], options.pet.items[i]);
    Send(request.U8(options.skills.inOrder));
    return isAllowed;
}

// The hunter starts and stops on the server's word: SendStartStop calls neither Start nor Stop.
void CAutoHunter::OnAutoHuntingState(bool on)
{
    if (on)
    {
        Start();
        g_pMsgMgr->ShowWarning(kMessageBegun);
        return;
    }

    Stop();
    const ZoneTableRow* zone = GetCurrentZone();
    // Heat explains the end only if going home is chosen and the gauge has reached 100 percent.
    // The zone is checked before it, so its message wins when both apply.
    const bool isHot = g_AutoHunt.options.character.GoesHome() && GaugePercent() >= 100;
    if (!zone || zone->autoHunting != 1)
        g_pMsgMgr->ShowWarning(kMessageNotHere);
    else if (isHot)
        g_pMsgMgr->ShowWarning(kMessageEndedByHeat);
    else
    {
        // The result is ignored; the call is made for its message, which comes before the general
        // one.
        RequireReadiness();
        g_pMsgMgr->ShowWarning(kMessageEnded);
    }
    g_pLifeEntityMgr->SelectTarget(kNoSid);
    if (g_pMyPlayer->m_bCombatStance)
    {
        SendCommand(Request(Command::Rest, false));
        g_pMyPlayer->SetCombatStance(false, false);
    }
}

void CAutoHunter::CheckTarget(const CLifeEntity* attacker)
{
    // Monsters, players who are not hostile and a missing attacker change nothing.
    if (!attacker || !attacker->IsPlayer() || GetRelationTo(*attacker) != Relation::Hostile)
        return;

    using enum AutoHuntOptions::Reaction;
    switch (g_AutoHunt.options.reaction)
    {
    case FightEquals:
    case FightBack:
        if (!Spares(*attacker))
            g_pLifeEntityMgr->SelectTarget(attacker->GetSID());
        return;
    case UseItem:
        // The :: is needed because using enum brings an enumerator of the same name into scope.
        // Without a scroll in the bag nothing happens.
        if (const ItemInstance* item = FindBagItemByKind(item_kind::kReturnScroll))
            ::UseItem(*item);
        return;
    default: return;
    }
}
