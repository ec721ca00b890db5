// The beginning and the end of a hunt, and what the server has to do with it.

#include "base/Log.h"
#include "base/Text.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "ui/ChildBinder.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIClock.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

#include <chrono>

namespace
{
constexpr int32_t kMessageBegun = 53026;
constexpr int32_t kMessageEnded = 53027;
constexpr int32_t kMessageNotHere = 53029;
constexpr int32_t kMessageEndedByHeat = 53176;
constexpr int32_t kTextStart = 195;
constexpr int32_t kTextStop = 676;
constexpr int32_t kTextOver = 917;

constexpr int kWeakerByLevels = 10;
constexpr int kMinutesPerDay = 24 * 60;
constexpr size_t kGoHomeFlag = 7;

// A zone that the table does not know counts as allowed.
bool IsAllowedHere()
{
    const ZoneTableRow* zone = ZoneTable::Find(g_pMyPlayer->GetZoneId());
    return !zone || zone->autoHunting != 0;
}

// Each item takes the same fields in the same order, and an empty choice is written like any
// other, so the items after it keep their places in the request.
void PutItem(ByteWriter& out, int32_t threshold, const ItemInstance& item)
{
    out.I32(threshold).I32(item.itemId).U16(item.count).U16(item.slot);
}

// Minutes of the calendar; nothing for a day that it does not have.
std::optional<int64_t> MinutesOf(int year, int month, int day, int hour, int minute)
{
    const std::chrono::year_month_day date{std::chrono::year(year),
                                           std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    // A date such as February 30 is refused here, before it could be counted in days.
    if (!date.ok())
        return std::nullopt;
    const int64_t days = std::chrono::sys_days(date).time_since_epoch().count();
    return days * kMinutesPerDay + hour * 60 + minute;
}

// "2026-03-05 14:30:00"
std::optional<int64_t> ParseExpiry(std::string_view text)
{
    // A part that is missing or is no number becomes 0, and the size is tested because substr
    // throws when it starts past the end. "2026-03-05" alone thus means midnight, while a text
    // without a month gives month 0, which MinutesOf refuses.
    const auto number = [text](size_t first, size_t length) {
        return text.size() < first ? 0 : ParseNumber<int>(text.substr(first, length)).value_or(0);
    };
    return MinutesOf(number(0, 4), number(5, 2), number(8, 2), number(11, 2), number(14, 2));
}
}  // namespace

// Sends the applied options of g_AutoHunt, not the draft, and sends all of them with an end too.
// The result tells whether the zone allows hunting, not whether a start was sent: an end in an
// allowed zone also gives true.
bool CUIAuto2::SendStartStop(bool on)
{
    const bool isAllowed = IsAllowedHere();
    if (!isAllowed)
        Refuse(kMessageNotHere);
    // A start that the zone refuses is sent as an end.
    on = on && isAllowed;
    if (!on)
        WriteLog("---AutoHunting End!!--- by Client");

    const AutoHuntOptions& options = g_AutoHunt.options;
    const AutoHuntOptions::Looting& looting = options.looting;
    // The order of the fields is the format of the request. The flag for going home travels here
    // at the front, apart from the other character flags.
    ByteWriter request = Request(Command::AutoHunting, on).U8(options.character.flags[kGoHomeFlag]);
    for (size_t i = 0; i < options.skills.skills.size(); ++i)
        request.I32(options.skills.skills[i].itemId).I32(options.skills.intervals[i]);
    request.I32(options.technique.item.itemId).U8(options.technique.use);
    request.U8(options.range.limited).I32(options.range.range);
    request.U8(looting.plain).U8(looting.equipment).U8(looting.unappraised).U8(looting.finest);
    request.Array(looting.itemIds).I32(static_cast<int32_t>(options.reaction)).U8(options.revive);
    // Only flags 0 to 6, as flag 7 has been written already.
    request.Array(std::span(options.character.flags).first(kGoHomeFlag)).I32(options.mixing);
    for (size_t i = 0; i < options.character.items.size(); ++i)
        PutItem(request, options.character.thresholds[i], options.character.items[i]);
    request.Array(options.pet.flags);
    for (size_t i = 0; i < options.pet.items.size(); ++i)
        PutItem(request, options.pet.thresholds[i], options.pet.items[i]);
    Send(request.U8(options.skills.inOrder));
    return isAllowed;
}

// Makes the window and the hunter follow the given state. Stopping also gives up the target and
// the combat stance, so that the character does not go on fighting.
void CUIAuto2::OnAutoHuntingState(bool on)
{
    m_start->SetText(GetUIString(on ? kTextStop : kTextStart));
    if (on)
    {
        m_hunter.Start();
        g_pMsgMgr->ShowWarning(kMessageBegun);
        return;
    }

    m_hunter.Stop();
    const ZoneTableRow* zone = ZoneTable::Find(g_pMyPlayer->GetZoneId());
    const bool isHot = g_AutoHunt.options.character.flags[kGoHomeFlag] && CAutoHunter::GaugePercent() >= 100;
    // The zone is looked at first, so its message wins even when the gauge is full as well.
    g_pMsgMgr->ShowWarning(!zone || zone->autoHunting != 1 ? kMessageNotHere
                           : isHot                         ? kMessageEndedByHeat
                                                           : kMessageEnded);
    g_pLifeEntityMgr->SelectTarget(kNoSid);
    if (g_pMyPlayer->m_bCombatStance)
    {
        // The stance is changed on both sides: the command tells the server, the call after it
        // changes the character here.
        SendCommand(Request(Command::Rest, false));
        g_pMyPlayer->SetCombatStance(false, false);
    }
}

// Chooses the answer to an attack by a hostile player; other attackers, and none at all, are
// ignored.
void CUIAuto2::CheckTarget(const CLifeEntity* attacker)
{
    if (!attacker || !attacker->IsPlayer() || GetRelationTo(*attacker) != Relation::Hostile)
        return;

    using enum AutoHuntOptions::Reaction;
    CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    switch (g_AutoHunt.options.reaction)
    {
    case FightEquals:
        // An attacker more than 10 levels below is left alone: at level 60 the player ignores
        // level 49 (60 > 59) but fights level 50 (60 > 60 is false).
        if (g_pMyPlayer->GetLevel() > attacker->GetLevel() + kWeakerByLevels)
            return;
        [[fallthrough]];
    case FightBack: return g_pLifeEntityMgr->SelectTarget(attacker->GetSID());
    case UseItem:
        // Without such a scroll in the bag nothing happens.
        if (const ItemInstance* item = bag.FindBagItemByKind(item_kind::kReturnScroll))
            bag.UseItem(*item);
        return;
    default: return;
    }
}

// ---- Items to look for by name

void CUIAuto2::SetLootingSlots(ByteReader& in)
{
    constexpr size_t kTextSize = 20;
    constexpr size_t kYear = 5;
    constexpr size_t kDayAndTime = 11;

    struct Slot
    {
        bool open;
        std::string until;
    };
    // All slots are read before any is applied, so a message that is too short changes nothing.
    // The braces guarantee that the flag is read before the text.
    std::array<Slot, kLootingSlotCount> slots;
    for (Slot& slot : slots)
        slot = {in.Bool8(), in.FixedText(kTextSize)};
    if (in.Failed())
        return;

    for (size_t i = 0; i < slots.size(); ++i)
    {
        const auto& [open, until] = slots[i];
        g_AutoHunt.lootingSlots[i] = open;
        m_looting[i].expiry = ParseExpiry(until);
        m_looting[i].image->SetColor(open ? kWhite : kMessageRed);
        // A closed slot shows that it is over. An open one shows the part from the month to the
        // minute, "03-05 14:30" of "2026-03-05 14:30:00", or the whole text when it is no date.
        m_looting[i].until->SetString(!open                 ? GetUIString(kTextOver)
                                      : m_looting[i].expiry ? until.substr(kYear, kDayAndTime)
                                                            : until);
    }
}

// Before the hunt's time is up.
bool CUIAuto2::IsLootingSlotExpiring() const
{
    const ServerTime& time = g_pUIHandler->GetUIClock()->GetTime();
    const std::optional<int64_t> now = MinutesOf(time.year, time.month, time.day, time.hour, time.minute);
    // With 30 minutes of hunting left, a slot that ends in 20 counts, while one that ends in 30 or
    // has already ended does not. When no minutes are shown yet the limit is 0, and no slot
    // counts.
    return now && std::ranges::any_of(m_looting, [&](const LootingSlot& slot) {
               return slot.expiry && *slot.expiry > *now && *slot.expiry - *now < m_minutesShown.value_or(0);
           });
}
