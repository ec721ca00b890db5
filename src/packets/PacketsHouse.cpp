// Houses, their furniture, and the treasure hunters who live in them.

#include "base/CodeSet.h"
#include "net/commands/HouseCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/chat/ChatMgr.h"
#include "windows/events/UIHouse.h"
#include "windows/events/UIHunterList.h"
#include "windows/maps/UIMap.h"
#include "windows/quest/UIRest.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/House.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
// The last sid that a house may have; RecvAppear accepts it as well as kFirstHouseSid.
constexpr int kLastHouseSid = 124999;

// Game masters read along.
template <class... Values>
void Trace(fmt::format_string<const Values&...> format, const Values&... values)
{
    constexpr Color kTraceColour = 0xFFA0A0FF;
    // The text is formatted inside this check, so other players do not pay for it.
    if (g_pMyPlayer->IsGameMaster())
        g_pUIHandler->GetChatMgr()->AddChatLine(ChatLineKind::Guild, fmt::format(format, values...),
                                                kTraceColour);
}

// Puts the owner's name into the tooltip of the zone name on the map.
void RecvOwner(ByteReader& in)
{
    const std::string owner = in.Text8();
    if (in.Failed())
        return;
    Trace("SUB_HOUSE_INOUT szOwnerName({})", owner);
    g_pUIHandler->GetUIMap()->SetZoneNameTooltip(owner);
}

// Creates a house that has come into view and hands it to the entity manager. The packet is read
// completely first, so a short one creates nothing.
void RecvAppear(ByteReader& in)
{
    // Values in braces are evaluated from left to right, so the order of the fields here is the
    // order on the wire. Moving one of them would misread the packet.
    HouseInfo info{.sid = in.I32(), .houseId = in.I32(), .tid = in.I32(), .yaw = in.FiniteF32()};
    info.position = {ReadCoordinate(in), ReadCoordinate(in), ReadCoordinate(in)};
    info.openToVisitors = in.U8() != 0;
    info.timeText = in.Text8();
    info.ownerName = in.Text8();
    if (in.Failed())
        return;

    Trace("SUB_HOUSE_UNIT_NPCIN dwSocketID({}) dwHouseID({}) dwTableID({}), fAngle({:.3f}), Pos({:.3f}, "
          "{:.3f}, "
          "{:.3f}), byAllow({}) time({}) name({})",
          info.sid, info.houseId, info.tid, info.yaw, info.position.x, info.position.y, info.position.z,
          int{info.openToVisitors}, info.timeText, info.ownerName);
    // Checked after the trace, so game masters also see the houses that are turned away here. Both
    // ends of the range are valid.
    if (info.sid < kFirstHouseSid || info.sid > kLastHouseSid)
        return;

    auto house = std::make_unique<CHouseEntity>();
    house->Create(info);
    // The pointer is taken before the move, which leaves the unique_ptr empty; from then on the
    // entity manager owns the house.
    const CHouseEntity* added = house.get();
    g_pLifeEntityMgr->Add(std::move(house));
    // If the window is open on this very sid, it is pointed at the new entity.
    if (CUIHouse* window = g_pUIHandler->IfVisible<CUIHouse>(); window && window->GetShownSid() == info.sid)
        window->ShowHouse(added);
}

// Makes every player who rests on this piece stand up. RecvLeave calls it before Leave, while the
// furniture is still there to be compared with.
void LetSittersRise(const CLifeEntity& furniture)
{
    for (const auto& [sid, character] : g_pLifeEntityMgr->All())
        if (const CPlayer* player = character->AsPlayer(); player && player->RestsOn(furniture))
            g_pLifeEntityMgr->SetActionOf(sid, {ActionType::Stand});
}

// Removes a house or a piece of furniture and empties the house window if that was what it showed.
// The window is handled even when no entity with this sid was found.
void RecvLeave(ByteReader& in)
{
    const int32_t sid = in.I32();
    if (in.Failed())
        return;
    Trace("SUB_HOUSE_UNIT_NPCOUT dwSocketID({})", sid);
    // The local player is left alone, whatever sid the packet names.
    if (CLifeEntity* character = g_pLifeEntityMgr->Find(sid); character && !character->IsMyPlayer())
    {
        LetSittersRise(*character);
        character->Leave();
    }

    CUIHouse* window = g_pUIHandler->IfVisible<CUIHouse>();
    if (!window)
        return;
    // A window on the own house may hold no sid, only the house id. In that case the number in the
    // packet is compared with the id of the own house instead.
    const bool showsOwn = window->GetHouseId() == g_OwnHouse.id && window->GetShownSid() == 0;
    if (window->GetShownSid() == sid || (showsOwn && sid == g_OwnHouse.id))
        window->ShowHouse(nullptr);
}

// Replaces what is known of the own house and brings the alarm button and the rest window in line
// with it. An id of zero means that the player has no house.
void RecvOwnHouse(ByteReader& in)
{
    // Works on a copy. A short packet then leaves g_OwnHouse untouched, and what this packet does
    // not carry, such as the hunters and the rest, is kept.
    OwnHouse house = g_OwnHouse;
    house.id = in.I32();
    house.tableId = in.U32();
    house.open = in.U8() != 0;
    house.time = in.Text8();
    house.position = {ReadCoordinate(in), ReadCoordinate(in), ReadCoordinate(in)};
    if (in.Failed())
        return;

    Trace("SUB_HOUSE_INFO dwHouseid({}), dwTableID({}), byAllow({}) time({}) pos({:.1f}, {:.1f}, {:.1f})",
          house.id, house.tableId, int{house.open}, house.time, house.position.x, house.position.y,
          house.position.z);
    if (house.id == 0)
        house.taxWeek = 0;  // the next house owes nothing for this one
    // The zone is not in the packet; it is the one given by g_iEnterZoneID at this moment.
    house.zoneId = g_iEnterZoneID;
    g_OwnHouse = house;
    // The alarm stands for having a house, its blinking for a tax that is due, which is why the
    // two are set separately.
    g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::House, house.id != 0);
    g_pUIHandler->GetUIAlramButton()->SetBlink(AlarmKind::House, house.IsTaxDue());
    if (house.id == 0)
        g_pUIHandler->HideExisting<CUIRest>();
    else if (IsAtHome())  // whoever enters the game there only hears of it now
    {
        g_pUIHandler->GetUIRest()->SetVisible(true);
        g_pUIHandler->GetUIRest()->ShowHome(true);
    }
}

// Lets a player use a piece of furniture. An actor who is not among the known players is ignored.
void RecvMotion(ByteReader& in)
{
    const int32_t furniture = in.I32();
    const int32_t actor = in.I32();
    const int32_t motion = in.I32();
    const float yaw = in.FiniteF32();
    if (in.Failed())
        return;
    Trace("SUB_HOUSE_MOTION dwSocketID({}), dwActorID({}), dwMotion({}), fAngle({:.3f})", furniture, actor,
          motion, yaw);
    if (CPlayer* player = g_pLifeEntityMgr->FindPlayer(actor))
        player->DoHouseMotion(static_cast<HouseMotion>(motion), furniture, yaw);
}

// Stores the current and the highest rest value, and opens the rest window if it is hidden.
void RecvRest(ByteReader& in)
{
    const int32_t value = in.I32();
    const int32_t maximum = in.I32();
    if (in.Failed())
        return;
    Trace("SUB_HOUSE_REST dwCurrent({}), dwMax({})", value, maximum);

    g_OwnHouse.rest = {value, maximum};
    if (CUIRest& window = *g_pUIHandler->GetUIRest(); !window.IsVisible())
        window.SetVisible(true);
}

// Ends the work of a harvesting character by letting its motion advance.
void RecvHarvest(ByteReader& in)
{
    const int32_t sid = in.I32();
    const int32_t motion = in.I32();
    if (in.Failed())
        return;
    // The motion has to be the one that the packet names. Otherwise a late packet would cut short
    // whatever the character does by now.
    Trace("SUB_HOUSE_HARVEST dwSocketID({}), dwAction({})", sid, motion);
    // The work goes round and round until now; the clip in which the character rises is still to come.
    if (CLifeEntity* character = g_pLifeEntityMgr->Find(sid);
        character && static_cast<int32_t>(character->GetMotion()) == motion)
        character->m_bAdvanceNow = true;
}

// Opens a house to visitors or closes it, and keeps the own house's record in step.
void RecvAllow(ByteReader& in)
{
    const int32_t sid = in.I32();
    const bool allow = in.U8() != 0;
    if (in.Failed())
        return;
    Trace("SUB_HOUSE_ALLOW dwSocketID({}), byAllow({})", sid, int{allow});
    // The cast gives null both for an unknown sid and for a character that is not a house.
    auto* const house = dynamic_cast<CHouseEntity*>(g_pLifeEntityMgr->Find(sid));
    if (!house)
        return;
    house->SetOpenToVisitors(allow);
    const HouseTableRow* row = house->GetRow();
    // An entity can belong to the own house without being the house itself, so its table row must
    // be of the house kind before the record changes.
    if (g_OwnHouse.Is(house->m_iHouseId) && row && row->kind == CUIHouse::kHouseKind)
        g_OwnHouse.open = allow;
}

// Stores the tax of the own house. Week 0 stops the blinking of the alarm, any other week starts
// it. The remaining count is only traced.
void RecvTax(ByteReader& in)
{
    const uint8_t week = in.U8();
    const int64_t price = in.I64();
    const uint8_t left = in.U8();
    if (in.Failed())
        return;
    Trace("SUB_HOUSE_TAX byWeek({}) i64Price({}) remainCount({})", week, price, left);
    g_OwnHouse.taxWeek = week;
    g_OwnHouse.taxPrice = price;
    g_pUIHandler->GetUIAlramButton()->SetBlink(AlarmKind::House, week != 0);
}

// Reads the sub command and the result that open every house packet, then passes the rest to the
// handler of that sub command.
void RecvHouse(ByteReader& in)
{
    const auto sub = in.Read<HouseSub>();
    const uint16_t result = in.U16();
    if (in.Failed())
        return;
    // Stands before the check of the result, because a refused tax request is over too.
    if (CUIHouse* window = g_pUIHandler->Existing<CUIHouse>(); window && sub == HouseSub::Tax)
        window->EndTaxRequest();
    // After a refusal the rest of the packet is not read, and no handler runs.
    if (!AcceptResult(result))
    {
        using enum ActionState;
        if (sub == HouseSub::Harvest && IsOneOf(g_pMyPlayer->GetActionState(), Harvesting, SecondHarvesting))
            g_pMyPlayer->m_bAdvanceNow = true;  // or it would work on for ever
        return Trace("SUB_ {} Error({})", static_cast<int>(sub), result);
    }

    switch (sub)
    {
    case HouseSub::Owner: return RecvOwner(in);
    case HouseSub::Appear: return RecvAppear(in);
    case HouseSub::Leave: return RecvLeave(in);
    case HouseSub::OwnHouse: return RecvOwnHouse(in);
    case HouseSub::Motion: return RecvMotion(in);
    case HouseSub::Rest: return RecvRest(in);
    case HouseSub::Harvest: return RecvHarvest(in);
    case HouseSub::Allow: return RecvAllow(in);
    case HouseSub::Tax: return RecvTax(in);
    default: return;
    }
}

// ---- Treasure hunters

struct NumberedHunter
{
    // Counts from 1, as on the wire; TakeHunter turns it into an index.
    uint32_t number = 0;
    HunterEntry entry;

    std::string Text() const
    {
        return fmt::format("dwIndex({}), dwAdventure({}), byState({}), szTime({})", number, entry.adventures,
                           static_cast<int>(entry.state), entry.time);
    }
};

// Reads one hunter in the order of the wire, the number first. The caller has to check in.Failed()
// before using it.
NumberedHunter ReadHunter(ByteReader& in)
{
    NumberedHunter hunter{.number = in.U32()};
    hunter.entry.adventures = in.U32();
    hunter.entry.state = in.Read<HunterEntry::State>();
    hunter.entry.time = in.Text8();
    return hunter;
}

// A number that no hunter has is ignored.
void TakeHunter(const NumberedHunter& hunter)
{
    // Zero has to be refused here, since number - 1 would wrap round to a huge index. Number 1
    // goes to hunters[0], and kHunterCount to the last place.
    if (hunter.number < 1 || hunter.number > OwnHouse::kHunterCount)
        return;
    g_OwnHouse.hunters[hunter.number - 1] = hunter.entry;
    g_pUIHandler->GetUIHunterList()->ShowHunter(hunter.number);
}

// Reads a fixed number of hunters, as the packet holds no count. They are stored only after the
// whole list was read, so a short packet changes none of them.
void RecvHunterList(ByteReader& in)
{
    std::array<NumberedHunter, OwnHouse::kHunterCount> hunters;
    for (NumberedHunter& hunter : hunters)
        hunter = ReadHunter(in);
    if (in.Failed())
        return;

    for (const NumberedHunter& hunter : hunters)
    {
        Trace("          {}", hunter.Text());
        TakeHunter(hunter);
    }
    g_pUIHandler->GetUIHunterList()->SetVisible(true);
}

void RecvHouseHunter(ByteReader& in)
{
    const auto sub = in.Read<HunterSub>();
    if (sub == HunterSub::List)
        return RecvHunterList(in);
    // List has been dealt with above. What lies after it, up to and including Result, carries a
    // single hunter in the same layout.
    if (sub < HunterSub::List || sub > HunterSub::Result)
        return;

    const NumberedHunter hunter = ReadHunter(in);
    if (in.Failed())
        return;
    Trace("SUB_HOUSE_HUNTER SUB_BYTE({}), {}", static_cast<int>(sub), hunter.Text());
    TakeHunter(hunter);
}
}  // namespace

PacketRows HousePackets()
{
    // The actor's id of a motion starts at byte 7: one byte of sub command, two of result and four
    // for the furniture.
    static constexpr PacketRow kRows[] = {
        {Command::House, RecvHouse, SubjectAt<7, HouseSub::Motion>},
        {Command::HouseHunter, RecvHouseHunter},
    };
    return kRows;
}
