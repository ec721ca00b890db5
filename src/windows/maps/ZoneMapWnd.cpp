/*
 * Shows the picture of a zone with marks for its NPCs and the player's own house. ShowZone sets
 * the picture and the orientation and builds the marks; Tick rearranges them when the blinking
 * changes and follows the house. World positions are divided by GetScale to get pixels of the
 * virtual map, which PixelsToMap flips or turns and adds to m_origin. ArrangeMarks refreshes
 * m_origin from the picture, puts the icons in their places and then pushes overlapping ones
 * apart, so new icons need it.
 */
#include "windows/maps/ZoneMapWnd.h"

#include "base/Changed.h"
#include "data/TableMgr.h"
#include "ui/J8UIImage.h"
#include "windows/maps/MapArrow.h"
#include "world/CurrentZone.h"
#include "world/House.h"
#include "world/player/MyPlayer.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int32_t kTurnedZone = 1;
constexpr int kSmallestSide = 256;
constexpr uint8_t kLargestExponent = 2;

constexpr int32_t kFirstMarkedNpc = 20000;
constexpr int32_t kLastMarkedNpc = 30000;
constexpr uint8_t kMiniMapOnlyKinds[] = {2, 3};  // of the NPC table

constexpr int kIconRadius = 6;
constexpr int kLeastNudge = 3;
constexpr float kBlinkSeconds = 0.5f;

struct QuestLook
{
    QuestMark state;
    std::string_view layoutFile;
    Color color;
};

constexpr QuestLook kQuestLooks[] = {
    {QuestMark::UnderWay, "UI\\Map_ingMark.uif", 0xFF00DC00},
    {QuestMark::Ready, "UI\\Map_ReadyMark.uif", 0xFF0046DC},
    {QuestMark::ToDo, "UI\\Map_doMark.uif", 0xFF00DC00},
};

QuestLook LookOf(int32_t npcId, QuestMark state)
{
    for (const QuestLook& look : kQuestLooks)
        if (look.state == state)
            return look;

    // States without a look of their own end here, and only here does the NPC's own file count.
    QuestLook plain{QuestMark::None, "UI\\Map_noneMark.uif", MapMark{}.color};
    if (const NpcTableRow* npc = NpcTable::Find(npcId); npc && !npc->mapMarkFile.empty())
        plain.layoutFile = npc->mapMarkFile;
    return plain;
}

bool IsMarked(const NpcPositionRow& row)
{
    return (row.npcId >= kFirstMarkedNpc && row.npcId <= kLastMarkedNpc) ||
           row.angle == NpcPositionRow::kAngleOfMapRows;
}

// Moves one of two icons that nearly cover each other. A second icon 4 to the right and 2 lower
// moves on by 6 and 2. Straight in line, a second one 4 higher moves down by 18, one at the same
// height by 12, and one 5 lower by another 5.
void PushApart(CJ8UIBase& first, CJ8UIBase& second)
{
    const int across = second.GetPos().x - first.GetPos().x;
    if (across < 0 || across > kIconRadius)
        return;

    const int belowTop = second.GetPos().y - first.GetPos().y;
    const int belowBottom = second.GetPos().y - first.GetRegion().bottom;
    if (std::abs(belowTop) > kIconRadius)
    {
        // The second icon begins near the lower edge of the first, so the first goes up: by 5 if
        // the gap is 5, and by 3 if it is 1.
        if (std::abs(belowBottom) <= kIconRadius)
            first.MoveOffset(0, -std::max(belowBottom, kLeastNudge));
    }
    else if (across > 0)
        second.MoveOffset(kIconRadius, belowTop);
    else if (belowTop <= -kLeastNudge)
        second.MoveOffset(0, 3 * kIconRadius);
    else
        second.MoveOffset(0, belowTop <= kLeastNudge ? 2 * kIconRadius : belowTop);
}

// Only zones for houses show it.
std::optional<Vector3> FindOwnHouse()
{
    constexpr int32_t kHousingZone = 1;
    const ZoneTableRow* zone = GetCurrentZone();
    const bool isHere =
        zone && zone->houseClass == kHousingZone && g_OwnHouse.id != 0 && g_OwnHouse.zoneId == zone->id;
    return isHere ? std::optional(g_OwnHouse.position) : std::nullopt;
}
}  // namespace

int GetMapSide(const ZoneTableRow& zone)
{
    // Exponents 0, 1 and 2 give 256, 512 and 1024; a larger one falls back to 512.
    return kSmallestSide << (zone.sizeExponent <= kLargestExponent ? zone.sizeExponent : 1);
}

void ZoneMapWnd::Release()
{
    m_houseIcon = nullptr;
    // Forgotten so that a later Tick sees the house as new and makes its icon again.
    m_house.reset();
    m_marks.clear();
    m_image = nullptr;
    m_worldSize = {};
    CJ8UIBase::Release();
}

bool ZoneMapWnd::MoveOffset(int dx, int dy, bool keepClip)
{
    const Point before = GetPos();
    const bool moved = CJ8UIBase::MoveOffset(dx, dy, keepClip);
    // Takes the distance really moved, which may differ from dx and dy.
    m_origin = m_origin + (GetPos() - before);
    return moved;
}

void ZoneMapWnd::Tick()
{
    if (Changed(m_blinkedOut, !m_blink.IsLit(kBlinkSeconds, 2 * kBlinkSeconds)))
        ArrangeMarks();
    if (Changed(m_house, ShowsOwnHouse() ? FindOwnHouse() : std::nullopt))
        MarkHouse();
    if (m_houseIcon)
        m_houseIcon->SetTooltipText(g_pMyPlayer->GetName());
    CJ8UIBase::Tick();
}

// ---- The picture

void ZoneMapWnd::ShowZone(const ZoneTableRow& zone, std::string_view unknownPicture)
{
    m_zoneId = zone.id;
    if (zone.mapImage.empty())
        m_orientation = Orientation::NoMap;
    else
        m_orientation = zone.id == kTurnedZone ? Orientation::Turned : Orientation::NorthUp;
    m_image->SetTexture(zone.mapImage.empty() ? unknownPicture : zone.mapImage);
    m_image->SetUVRect({});
    BuildNpcMarks(zone.id);
}

Vector2 ZoneMapWnd::GetScale() const
{
    // WorldToMap divides by the scale, so an unset world size must not make it 0.
    if (m_worldSize.x <= 0 || m_worldSize.y <= 0)
        return {1, 1};
    return {m_worldSize.x / m_virtualSize, m_worldSize.y / m_virtualSize};
}

Vector2 ZoneMapWnd::PixelsToMap(float x, float z) const
{
    const Vector2 origin{static_cast<float>(m_origin.x), static_cast<float>(m_origin.y)};
    // World z grows upwards on the map and pixels grow downwards: on a virtual map of 512, a z of
    // 500 pixels lies 12 below the origin. The turned map exchanges the axes instead.
    return origin + (m_orientation == Orientation::Turned ? Vector2{z, x} : Vector2{x, m_virtualSize - z});
}

Vector2 ZoneMapWnd::WorldToMap(float x, float z) const
{
    return PixelsToMap(x / GetScale().x, z / GetScale().y);
}

Rect ZoneMapWnd::WorldRectToMap(const Rect& world) const
{
    const float scale = GetScale().x;
    const auto corner = [&](int x, int z) {
        const Vector2 pixel =
            PixelsToMap(std::trunc(static_cast<float>(x) / scale), std::trunc(static_cast<float>(z) / scale));
        return Point{ToInt(pixel.x), ToInt(pixel.y)};
    };
    const Point first = corner(world.left, world.top);
    const Point second = corner(world.right, world.bottom);
    if (m_orientation == Orientation::Turned)
        return {first.x, first.y, second.x, second.y};
    // The flip makes the world's bottom the upper edge: z from 0 to 100 at scale 1 on a virtual
    // map of 512 gives 412 to 512.
    return {first.x, second.y, second.x, first.y};
}

Point ZoneMapWnd::MapToWorld(Point pixel, int side) const
{
    const Point offset = pixel - m_image->GetPos();
    // The whole picture stands for side units: with a side of 512 and a width of 256, an offset of
    // 64 means 128. The lower bound of 1 keeps a picture without size from dividing by 0.
    const int right = side * offset.x / std::max(m_image->GetWidth(), 1);
    const int down = side * offset.y / std::max(m_image->GetHeight(), 1);
    return m_zoneId == kTurnedZone ? Point{down, right} : Point{right, side - down};
}

void ZoneMapWnd::DrawArrow(const Vector3& position, float direction, const MapArrowLook& look) const
{
    DrawMapArrow(WorldToMap(position.x, position.z), direction,
                 m_orientation == Orientation::Turned ? kPi / 2 : 0, look);
}

bool ZoneMapWnd::IsInWorld(const Vector3& position) const
{
    return position.x >= 0 && position.x <= m_worldSize.x && position.z >= 0 && position.z <= m_worldSize.y;
}

// ---- The marks

CJ8UIBase& ZoneMapWnd::CreateIcon(std::string_view layoutFile)
{
    CJ8UIBase& icon = CreateChild<CJ8UIBase>();
    icon.LoadFromFile(layoutFile);
    icon.SetVisible(false);
    return icon;
}

void ZoneMapWnd::BuildNpcMarks(int32_t zoneId)
{
    // m_marks is emptied before the icons are deleted, so it holds no pointer to a deleted one.
    // Quest marks and blinking are lost with it.
    for (const MapMark& mark : std::exchange(m_marks, {}))
        DeleteChild(mark.icon);

    const auto& positions = g_pTableMgr->npcPositions;
    for (int32_t key = 1; key <= positions.Count(); ++key)
    {
        const NpcPositionRow* row = positions.Find(key);
        if (!row || row->zoneId != zoneId || !IsMarked(*row))
            continue;
        if (const NpcTableRow* npc = NpcTable::Find(row->npcId))
            m_marks.push_back({.npcId = npc->id,
                               .kind = npc->npcType,
                               .name = npc->name,
                               .position = {row->x0, 0, row->z0},
                               .icon = &CreateIcon(LookOf(npc->id, QuestMark::None).layoutFile)});
    }
    ArrangeMarks();
}

void ZoneMapWnd::SetQuestMark(int32_t npcId, QuestMark state)
{
    const QuestLook look = LookOf(npcId, state);
    for (MapMark& mark : m_marks)
    {
        if (mark.npcId != npcId)
            continue;
        // Several marks may share the NPC, and each gets an icon of its own. It is created hidden,
        // and ArrangeMarks shows it.
        DeleteChild(std::exchange(mark.icon, &CreateIcon(look.layoutFile)));
        mark.color = look.color;
    }
    ArrangeMarks();
}

void ZoneMapWnd::BlinkMark(int32_t npcId)
{
    if (npcId == kNoNpc)
    {
        for (MapMark& mark : m_marks)
            mark.blinks = false;
        m_blink.Stop();
        ArrangeMarks();
    }
    else if (const auto mark = std::ranges::find(m_marks, npcId, &MapMark::npcId); mark != m_marks.end())
    {
        // Only the first mark of this NPC blinks, and marks already blinking go on.
        mark->blinks = true;
        m_blink.Start();
    }
}

void ZoneMapWnd::MarkHouse()
{
    DeleteChild(std::exchange(m_houseIcon, nullptr));
    if (!m_house)
        return;
    m_houseIcon = &CreateIcon("ui\\Map_House.uif");
    ArrangeMarks();
}

void ZoneMapWnd::PlaceIcon(CJ8UIBase& icon, const Vector3& position) const
{
    const Vector2 pixel = WorldToMap(position.x, position.z);
    // Puts the middle of a 12-pixel icon on the spot: (100, 80) gives (94, 74).
    icon.SetPos(ToInt(pixel.x - kIconRadius), ToInt(pixel.y - kIconRadius));
}

void ZoneMapWnd::PlaceMarks()
{
    m_origin = m_image->GetPos();
    for (const MapMark& mark : m_marks)
    {
        PlaceIcon(*mark.icon, mark.position);
        mark.icon->SetTooltipText(mark.name);
        mark.icon->SetVisible(!IsBlinkedOut(mark) && std::ranges::count(kMiniMapOnlyKinds, mark.kind) == 0);
    }
    if (m_houseIcon)
    {
        PlaceIcon(*m_houseIcon, *m_house);
        m_houseIcon->SetVisible(true);
    }
}

void ZoneMapWnd::SpreadMarks()
{
    // Both orders of a pair are needed, as PushApart passes over a second icon that lies to the
    // left. Hidden icons count too, so blinking does not shift the others.
    for (const MapMark& first : m_marks)
        for (const MapMark& second : m_marks)
            if (&first != &second)
                PushApart(*first.icon, *second.icon);
}

void ZoneMapWnd::ArrangeMarks()
{
    // Placing first undoes earlier pushes, which would otherwise add up with each call.
    PlaceMarks();
    SpreadMarks();
}
