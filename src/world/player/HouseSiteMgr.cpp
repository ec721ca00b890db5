/*
 * Runs the choice of a building plot, from the deed used to the request sent to the server.
 * StartPreview makes a house that exists only here and fills m_sites, a map of the cells around it
 * that are meant for its kind and that no standing house covers. From then on OnMouse drives the
 * preview: in Placing it follows the mouse until a click on allowed ground, in Turning the wheel
 * turns it until a second click sends the request and ends it. The map is filled once per preview,
 * and both the drawn markers and the footprint test read it, so what the player sees is what is
 * checked.
 */
#include "world/player/HouseSiteMgr.h"

#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/core/Device.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "input/LocalInput.h"
#include "net/PacketFields.h"
#include "net/commands/HouseCommands.h"
#include "platform/gfx/Device.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
using HouseTable = TableLookup<&GameTables::houses>;

// The sites are the cells within this many steps of the centre.
constexpr int kRadius = 16;
constexpr int kSide = 2 * kRadius + 1;

constexpr int kHouseKindCount = 3;
// The first kind has area 101 and the last 103, as kinds count from 1.
constexpr int kAreaBeforeFirstKind = 100;

constexpr Color kMarkerColour = 0x4000FF00;
constexpr Color kMarkerOpacity = 0x80008000;
constexpr float kMarkerLift = 0.01f;
constexpr float kPickRange = 70;
constexpr float kTurnStep = ToRadians(5);

Point CellOf(const Vector3& point)
{
    return {CJ8TileMap::IndexOf(point.x), CJ8TileMap::IndexOf(point.z)};
}

// The middle of the tile that the coordinate falls in: 2.7 tiles become 2.5. Both the marker
// looked up and the house placed then belong to the same cell.
float Snapped(float coordinate)
{
    return (std::trunc(coordinate / kTileSize) + 0.5f) * kTileSize;
}

const Tile* TileAt(Point cell)
{
    const CJ8TileMap* tiles = g_pTerrain ? g_pTerrain->GetTileMap() : nullptr;
    return tiles ? tiles->GetTile(cell.x, cell.y) : nullptr;
}

bool HasObjectsAt(const Vector3& point)
{
    const Tile* tile = TileAt(CellOf(point));
    return tile && tile->Has(tile_flag::kUpperLevel);
}

// A kind outside 1 to 3 is refused before the sum, so that no other area can be taken for a
// building plot.
bool TakesHouse(Point cell, int houseKind)
{
    const Tile* tile = TileAt(cell);
    return tile && houseKind >= 1 && houseKind <= kHouseKindCount &&
           tile->area == kAreaBeforeFirstKind + houseKind;
}

// Cells from the middle one to the edge. No footprint reaches past the sites.
int HalfFootprint(const HouseTableRow& row)
{
    // A footprint of 5 gives 2, which is the middle cell and two on either side. An even one
    // rounds down: 4 gives 1, and so covers three cells. Zero and negative footprints count as 1,
    // and the upper limit keeps bad table data from making the loops over a footprint huge.
    return (std::clamp(row.footprint, 1, 4 * kSide) - 1) / 2;
}

// Never lower than the point. Of several floors, the one nearest to the local player's head counts.
float GetSiteHeight(const Vector3& point)
{
    // A tile is found only when there is a terrain, so g_pTerrain needs no test of its own below.
    if (!TileAt(CellOf(point)))
        return point.y;

    float height = std::max(point.y, g_pTerrain->GetHeight(point.x, point.z));
    if (g_pShapeMgr && g_pMyPlayer && HasObjectsAt(point))
        height = std::max(height, g_pShapeMgr->GetHeight(point, g_pMyPlayer->GetTopPos().y));
    return height;
}

// On an object that can be walked on, or else on the terrain.
std::optional<Vector3> PickGround(Point mouse)
{
    // A hit on an object counts only where the tile is flagged for an upper level. A hit on
    // anything else, such as a wall on a plain tile, falls through to the terrain behind it.
    Vector3 point;
    if (g_pShapeMgr && g_pMyPlayer &&
        g_pShapeMgr->Pick(kPickRange, mouse.x, mouse.y, g_pMyPlayer->GetPosition(), &point).bFound &&
        HasObjectsAt(point))
        return point;
    if (g_pTerrain && g_pTerrain->Pick(mouse.x, mouse.y))
        return g_pTerrain->GetPickedPos();
    return {};
}
}  // namespace

// The whole square of 33 by 33 cells is allotted once and never resized, so IndexOf can't lead
// past its end.
CHouseSiteMgr::CHouseSiteMgr() : m_sites(kSide * kSide)
{
    g_pHouseSiteMgr = this;
}

CHouseSiteMgr::~CHouseSiteMgr()
{
    // A manager made later may have taken the global over already, and then it must stay.
    if (g_pHouseSiteMgr == this)
        g_pHouseSiteMgr = nullptr;
}

void CHouseSiteMgr::StartPreview(int tableId, const Vector3& position, int itemSlot)
{
    // Counts on from one preview to the next, so that two in a row don't share a sid.
    static uint16_t lastPreviewSid = 0;

    m_mode = Mode::Placing;
    const HouseTableRow* row = HouseTable::Find(tableId);
    if (!row)
        return;

    m_preview = std::make_unique<CHouseEntity>();
    m_preview->Create({.sid = ++lastPreviewSid, .tid = tableId, .position = position});
    m_preview->SetAlpha(1);
    const ItemInstance* deed = g_pMyPlayer->GetInvenItem(itemSlot);
    m_deedSlot = itemSlot;
    m_deedId = deed ? deed->itemId : 0;
    Build(position, row->kind);
}

void CHouseSiteMgr::EndPreview()
{
    // The markers stay in m_sites until the next Build. Render skips them because the mode is Off.
    m_preview.reset();
    m_mode = Mode::Off;
}

// Sites

void CHouseSiteMgr::Build(const Vector3& position, int houseKind)
{
    // Far outside any zone, the sums of cells must still fit.
    const Point centre = CellOf(position);
    m_centre = {std::clamp<int>(centre.x, INT16_MIN, INT16_MAX),
                std::clamp<int>(centre.y, INT16_MIN, INT16_MAX)};

    // Everything is emptied first, as the visit below only fills cells and would leave markers of
    // the last preview standing.
    std::ranges::fill(m_sites, std::nullopt);
    ForEachSite([&](Point cell, std::optional<Marker>& site) {
        if (!TakesHouse(cell, houseKind))
            return;
        // TakesHouse has found a tile here, so there is a terrain. Each corner gets its own
        // height, which lets the marker follow a slope, and the lift keeps it from sinking into
        // the ground under the depth test.
        site = g_pTerrain->BuildTileQuad(cell.x, cell.y, kMarkerColour);
        for (gfx::ColorVertex& corner : *site)
            corner.position.y = GetSiteHeight(corner.position) + kMarkerLift;
    });
    BlockOccupiedCells();
}

void CHouseSiteMgr::BlockOccupiedCells()
{
    if (!g_pLifeEntityMgr)
        return;

    const CLifeEntityMgr::Characters& all = g_pLifeEntityMgr->All();
    // The characters are ordered by sid, so the walk starts at the first that can be a house.
    // Those without a row in the house table are passed over.
    for (auto entry = all.lower_bound(kFirstHouseSid); entry != all.end(); ++entry)
    {
        const HouseTableRow* row = HouseTable::Find(entry->second->GetTID());
        if (!row)
            continue;

        const Point house = CellOf(entry->second->GetPosition());
        const int half = HalfFootprint(*row);
        // A house in column 10 with a half footprint of 2 closes columns 8 to 12, and rows
        // likewise. Only its own cells are closed here. The size of the new house comes in with
        // IsFootprintAllowed.
        ForEachSite([&](Point cell, std::optional<Marker>& site) {
            if (house.x >= cell.x - half && house.x <= cell.x + half && house.y >= cell.y - half &&
                house.y <= cell.y + half)
                site.reset();
        });
    }
}

// Visits a diamond and not the full square, since IndexOf gives nothing for the corners. The
// visitor may fill or clear the site that it is handed.
template <class Visit>
void CHouseSiteMgr::ForEachSite(const Visit& visit)
{
    for (int z = -kRadius; z <= kRadius; ++z)
        for (int x = -kRadius; x <= kRadius; ++x)
            if (const Point cell = m_centre + Point{x, z}; const std::optional<size_t> index = IndexOf(cell))
                visit(cell, m_sites[*index]);
}

std::optional<size_t> CHouseSiteMgr::IndexOf(Point cell) const
{
    // Any cell may be asked for, even one far from the centre, so the differences are taken in 64
    // bits where they can't overflow.
    const int64_t x = int64_t{cell.x} - m_centre.x;
    const int64_t z = int64_t{cell.y} - m_centre.y;
    if (std::abs(x) + std::abs(z) > kRadius)
        return {};
    // Row by row from the lowest z: the centre has index 16 * 33 + 16 = 544.
    return static_cast<size_t>((z + kRadius) * kSide + x + kRadius);
}

const CHouseSiteMgr::Marker* CHouseSiteMgr::FindSite(Point cell) const
{
    const std::optional<size_t> index = IndexOf(cell);
    return index && m_sites[*index] ? &*m_sites[*index] : nullptr;
}

// Each cell under the house must be a site, so a footprint that sticks out over the edge of the
// diamond is refused too. Without a table row only the middle cell is tested. Needs a preview.
bool CHouseSiteMgr::IsFootprintAllowed(Point cell) const
{
    const int half = m_preview->GetRow() ? HalfFootprint(*m_preview->GetRow()) : 0;
    for (int z = -half; z <= half; ++z)
        for (int x = -half; x <= half; ++x)
            if (!FindSite(cell + Point{x, z}))
                return false;
    return true;
}

// The mouse

void CHouseSiteMgr::OnMouse(CLocalInput& input)
{
    if (!m_preview)
        return;
    if (g_pMyPlayer && g_pMyPlayer->IsDyingOrDead())
        return EndPreview();

    // Each phase takes a press of its own, or one long click would both place and build.
    const bool pressed = input.GetMouseFlags() & mouse::kLeftPress;
    // The wheel is taken only in Turning, and is left alone while the house is still being placed.
    if (m_mode == Mode::Placing)
        Place(input.MousePos(), pressed);
    else if (m_mode == Mode::Turning)
        Turn(input.TakeWheel(), pressed);
}

// The preview follows the mouse over forbidden ground as well, but a click there changes nothing.
// When the mouse points at no ground, the house stays where it was and the click is lost.
void CHouseSiteMgr::Place(Point mouse, bool pressed)
{
    const std::optional<Vector3> picked = PickGround(mouse);
    if (!picked)
        return;

    Vector3 point{Snapped(picked->x), picked->y, Snapped(picked->z)};
    point.y = GetSiteHeight(point);
    if (const Point cell = CellOf(point); pressed && IsFootprintAllowed(cell))
    {
        m_mode = Mode::Turning;
        // The footprint includes this cell, so its marker is there. The house then stands at the
        // mean height of the four corners: 1, 1, 2 and 2 give 1.5.
        const Marker& marker = *FindSite(cell);
        point.y = 0;
        for (const gfx::ColorVertex& corner : marker)
            point.y += corner.position.y / static_cast<float>(marker.size());
    }
    m_preview->SetPosition(point);
}

void CHouseSiteMgr::Turn(float wheel, bool pressed)
{
    // One step for each call, however far the wheel went. Only its direction counts.
    if (wheel != 0)
        m_preview->SetYaw(m_preview->GetYaw() + std::copysign(kTurnStep, wheel), true);
    if (!pressed)
        return;

    // The request reads place and angle from the preview, so it must go out before the preview is
    // dropped.
    RequestBuilding();
    EndPreview();
}

// The player may have moved it while looking for a place.
int CHouseSiteMgr::FindDeed() const
{
    const ItemInstance* item = g_pMyPlayer->GetInvenItem(m_deedSlot);
    // The slot first used is tried first, so that among several deeds of the same id the chosen
    // one is spent.
    return item && item->itemId == m_deedId ? m_deedSlot : FindInBag(m_deedId);
}

void CHouseSiteMgr::RequestBuilding() const
{
    const int slot = FindDeed();
    // Without the deed nothing is sent, though Turn still ends the preview.
    if (slot == item_slot::kNone)
        return;
    const float angle = m_preview->GetYaw();
    const Vector3& at = m_preview->GetPosition();
    Send(Request(Command::House, HouseSub::Build).I32(slot).F32(angle).F32(at.x).F32(at.y).F32(at.z));

    g_pMsgMgr->Trace(
        fmt::format("Send : SUB_HOUSE_BUILD : inven({}), fAngle({:.3f}), pos({:.3f}, {:.3f}, {:.3f})", slot,
                    angle, at.x, at.y, at.z));
}

// Drawing

void CHouseSiteMgr::Render() const
{
    if (!IsActive() || !g_pD3DDevice)
        return;

    gfx::Device& device = *g_pD3DDevice;
    const gfx::StateScope scope(device);
    device.SetWorld(Matrix44::Identity());
    device.SetBlend(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    device.SetAlphaTest(false);
    device.SetDepthTest(true);
    // The markers are seen through, so they are tested against the depth of the scene but must not
    // hide what is drawn after them.
    device.SetDepthWrite(false);
    device.SetLighting(false);
    device.SetCull(gfx::Cull::None);
    device.SetTexture(0, nullptr);
    device.SetTextureFactor(kMarkerOpacity);
    // Colour comes from the corners and opacity from the factor alone, so the alpha in
    // kMarkerColour has no effect.
    device.SetColorOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Diffuse);
    device.SetAlphaOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Factor);
    device.DisableStage(1);

    for (const std::optional<Marker>& site : m_sites)
        if (site)
            device.Draw(gfx::Primitive::TriangleFan, *site);
}

void CHouseSiteMgr::RenderPreview()
{
    if (!m_preview)
        return;

    // No manager poses this body.
    m_preview->Model().Tick();
    m_preview->Render();
}
