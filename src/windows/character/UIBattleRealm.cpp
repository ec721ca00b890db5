/*
 * Runs a map window that shows who holds each area, when the lords return and where the player
 * stands, and that offers travel by click. RequestInfo asks for the owners and ShowOwners takes
 * them in. Showing the window asks for the return times, which SetRegenTime enters realm by realm.
 * A left press goes from MouseProc to AskTravel, which looks up the area in the table and has the
 * player confirm before the request is sent.
 */
#include "windows/character/UIBattleRealm.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "engine/world/J8Terrain.h"
#include "net/PacketFields.h"
#include "net/commands/WarCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/maps/MapArrow.h"
#include "world/ZoneIds.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextTitle = 526;
constexpr int32_t kTextRealm = 527;
constexpr int32_t kTextCamp = 528;
constexpr int32_t kMessageAskTravel = 50060;

constexpr int kCampId = 0;

// The table counts up the map, in units of which two make a pixel.
constexpr int kMapSide = 1024;
constexpr int kUnitsPerPixel = 2;

bool IsInside(const BattleRealmRow& area, Point units)
{
    // The y of the pointer grows downwards, so z1 is the upper edge and must be the larger one: z1
    // of 400 and z2 of 200 cover y from 624 to 824. The edges themselves belong to no area.
    return units.x > static_cast<int>(area.x1) && units.x < static_cast<int>(area.x2) &&
           units.y > kMapSide - static_cast<int>(area.z1) && units.y < kMapSide - static_cast<int>(area.z2);
}

const BattleRealmRow* FindArea(Point units)
{
    // The ids must run from 0 without a gap, as the first one missing ends the search. Where areas
    // overlap, the lowest id wins.
    for (int32_t id = 0; const BattleRealmRow* area = g_pTableMgr->battleRealms.Find(id); ++id)
        if (IsInside(*area, units))
            return area;
    return nullptr;
}

void AskTravelTo(const Asker& asker, uint8_t zone, uint16_t areaId, const std::string& name)
{
    AskYesNo(asker, kMessageAskTravel, name, [zone, areaId] {
        Send(Request(Command::BattleRealm, BattleRealmSub::Travel).U8(zone).U8(static_cast<uint8_t>(areaId)));
    });
}
}  // namespace

void CUIBattleRealm::RequestInfo()
{
    m_request.Send(Request(Command::BattleRealm, BattleRealmSub::Owners).U8(zone_id::kBattleRealm));
}

bool CUIBattleRealm::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIBattleRealm");
    bind.Text("text_title").Caption(GetUIString(kTextTitle));
    bind.Button("button_close").OnClick([this] { SetVisible(false); });
    m_map = bind.Control("map");
    m_owners = bind.Texts<kRealmCount>("text_owner_%d");
    m_returnTimes = bind.Optional().Texts<kRealmCount>("regen_time_%d");
    m_camp = bind.Control("area_safe");
    return true;
}

void CUIBattleRealm::SetVisible(bool visible)
{
    if (visible)
    {
        // Blanked before asking, so that times from an earlier visit do not stand there until the
        // answer comes.
        for (int realm = 1; realm <= kRealmCount; ++realm)
            SetRegenTime(realm, {});
        Send(Request(Command::BattleRealmTime));
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIBattleRealm::ShowOwners(std::span<const Owner> owners)
{
    m_request.End();
    // The list may leave out areas, and those must not keep an earlier owner.
    for (CJ8UIString* text : m_owners)
        text->SetString("");
    // Ids 1 to 5 fill the texts 0 to 4; others are passed over.
    for (const Owner& owner : owners)
        if (owner.areaId >= 1 && owner.areaId <= kRealmCount)
            m_owners[static_cast<size_t>(owner.areaId - 1)]->SetString(owner.guild);
}

void CUIBattleRealm::SetRegenTime(int realm, const Time& time)
{
    if (realm < 1 || realm > kRealmCount)
        return;
    m_returnTimes[static_cast<size_t>(realm - 1)]->SetString(
        time == Time{}
            ? ""
            : fmt::format("{}-{}-{} {}:{:02}", time.year, time.month, time.day, time.hour, time.minute));
}

MouseResult CUIBattleRealm::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (TakesMouse() && (flags & mouse::kLeftPress) && AskTravel(point))
        return kMouseTaken;
    return CJ8UIBase::MouseProc(flags, point, previous);
}

bool CUIBattleRealm::AskTravel(Point point) const
{
    if (!m_map->IsIn(point))
        return false;

    const Point onMap = point - m_map->GetPos();
    // A press 150 pixels right of the map's corner and 100 below it becomes the point (300, 200)
    // of the table.
    const BattleRealmRow* area = FindArea({onMap.x * kUnitsPerPixel, onMap.y * kUnitsPerPixel});
    // The camp comes first, so it wins over an area that lies beneath it. It needs no row of the
    // table.
    if (m_camp->IsIn(point))
        AskTravelTo(*this, zone_id::kBattleRealm, kCampId, GetUIString(kTextCamp));
    else if (area)
        AskTravelTo(*this, area->zone, area->areaId,
                    fmt::format("[{}{}]{}", GetUIString(kTextRealm), area->areaId, area->name));
    else
        return false;
    return true;
}

void CUIBattleRealm::Render()
{
    CJ8UIBase::Render();
    const float extent = g_pTerrain ? g_pTerrain->GetExtent() : 0;
    // A guild looks at it from anywhere.
    const bool isThere = g_pMyPlayer->GetZoneId() == zone_id::kBattleRealm;
    // The extent is a divisor below, and it is zero while there is no terrain.
    if (!IsVisible() || !isThere || extent <= 0)
        return;

    const Rect& map = m_map->GetRegion();
    const Vector3& me = g_pMyPlayer->GetPosition();
    const int x = ToInt(static_cast<float>(map.Width()) * me.x / extent);
    // Measured up from the bottom edge, since z grows up the map. On a map 512 pixels high with an
    // extent of 2048, a z of 512 lies 128 pixels above the bottom.
    const int y = ToInt(static_cast<float>(map.Height()) * me.z / extent);
    DrawMapArrow({static_cast<float>(map.left + x), static_cast<float>(map.bottom - y)},
                 g_pMyPlayer->GetYaw());
}
