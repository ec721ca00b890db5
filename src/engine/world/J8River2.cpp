/*
 * Loads a square grid of water heights and colours, answers how high the water stands, and draws
 * the water tiles near the terrain's focus. The tile map decides which tiles are water. Render
 * searches it once per map and files the tiles in blocks with bounds, then culls block by block
 * and collects the visible tiles into shared buffers that Flush draws and empties. SetTerrain must
 * come after Load, since loading releases the terrain.
 */
#include "engine/world/J8River2.h"

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "engine/core/MeshReader.h"
#include "engine/world/GroundMaterial.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "engine/world/NoHeight.h"
#include "platform/Desktop.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr int32_t kVersion = 1;
constexpr float kFramesPerSecond = 15;
// One picture spans five tiles.
constexpr float kRepeatsPerTile = 0.2f;
constexpr int kBlockTiles = 8;

constexpr Point kTileCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
// Both triangles share the diagonal from corner (0, 0) to corner (1, 1).
constexpr uint16_t kTileIndices[] = {0, 1, 2, 0, 2, 3};
}  // namespace

void CJ8River2::Release()
{
    m_cells = {};
    m_size = 0;
    m_caustics = {};
    // This also forgets the searched map, so the old blocks are rebuilt before they are used
    // again.
    SetTerrain(nullptr);
}

bool CJ8River2::Load(LoadContext& file)
{
    Release();

    const int32_t version = file.I32();
    if (file.Failed())
        return false;
    if (version != kVersion)
    {
        platform::ShowSystemMessage("Version",
                                    fmt::format("Old File Format,(Latest:{}, This:{})", kVersion, version));
        return false;
    }

    // A negative size counts as 0 and gives an empty river.
    const int32_t size = std::max(file.I32(), 0);
    std::vector<RiverCell> cells = file.Array<RiverCell>(int64_t{size} * size);
    // A height that is not finite would spoil the bounds that whole blocks are culled by.
    const auto hasHeight = [](const RiverCell& cell) { return std::isfinite(cell.height); };
    if (file.Failed() || !std::all_of(cells.begin(), cells.end(), hasHeight))
        return false;

    // Nothing is kept until all checks have passed, so a failed load leaves the river empty.
    m_cells = std::move(cells);
    m_size = size;
    LoadCaustics(file.Option());
    return true;
}

void CJ8River2::LoadCaustics(uint32_t option)
{
    ResourceRef<J8Texture> firstFound;
    for (size_t frame = 0; frame < kCausticsFrames; ++frame)
    {
        const ResourceRef<J8Texture> own =
            CJ8Mng<J8Texture>::Of(GetResourceSet())
                .GetOrLoad(fmt::format("WORLD\\ENV\\caust{:02}.dxt", frame), option);
        // A missing frame shows the first one found. If frame 2 is the first, frames 0 and 1 stay
        // empty and each logs a failure, while later gaps are filled with frame 2.
        if (!firstFound)
            firstFound = own;
        m_caustics[frame] = own ? own : firstFound;
        if (!firstFound)
            WriteLog("CJ8River2::texture load failed");
    }
}

bool CJ8River2::Save(ByteWriter& file)
{
    // The order must match what Load reads: version, size, cells.
    file.I32(kVersion).I32(m_size).Array(m_cells);
    return true;
}

void CJ8River2::SetTerrain(const CJ8Terrain* terrain)
{
    m_terrain = terrain;
    // Setting the same terrain again therefore makes the next Render search its tiles anew.
    m_searchedMap = nullptr;
}

float CJ8River2::GetHeight(float x, float z) const
{
    const CJ8TileMap* tileMap = m_terrain ? m_terrain->GetTileMap() : nullptr;
    const Tile* tile = tileMap ? tileMap->GetTileAtWorldPos(x, z) : nullptr;
    const Point corner{ToInt(x / kTileSize), ToInt(z / kTileSize)};
    // The river's grid may be smaller than the tile map, so a water tile can lie beyond it.
    const bool wet = tile && tile->value == tile_value::kWater && corner.x < m_size && corner.y < m_size;
    // The height at the tile's first corner stands for the whole tile; there is no interpolation.
    return wet ? CornerAt(corner.x, corner.y).position.y : kNoHeight;
}

void CJ8River2::Render(bool lit)
{
    const CJ8TileMap* tileMap = m_terrain ? m_terrain->GetTileMap() : nullptr;
    if (!tileMap || !g_pD3DDevice)
        return;
    if (tileMap != m_searchedMap)
        FindWater(*tileMap);

    const float frame = std::fmod(m_frame + g_fFrameTime * kFramesPerSecond, float{kCausticsFrames});
    // At 15 frames a second, 0.1 seconds moves the animation on by 1.5 frames. A negative or NaN
    // result becomes 0, so the index below stays within the array.
    m_frame = frame > 0 ? frame : 0;
    const ResourceRef<J8Texture>& caustics = m_caustics[static_cast<size_t>(m_frame)];

    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    // The vertices are already in world coordinates.
    device.SetWorld(Matrix44::Identity());
    device.SetBlend(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    device.SetLighting(lit);
    device.SetMaterial(kGroundMaterial);
    device.SetModulatedTexture(DeviceTextureOf(caustics));
    device.SetAlphaOp(0, gfx::StageOp::Disable);
    // Texture coordinates grow with the tile's position and soon pass 1, so the picture has to
    // repeat.
    device.SetAddress(0, gfx::Address::Wrap);
    device.DisableStage(1);
    DrawWater(device);
}

void CJ8River2::FindWater(const CJ8TileMap& tileMap)
{
    // A tile needs the corners beyond it too.
    const int tileCount = std::max(std::min(m_size, tileMap.GetSize()) - 1, 0);
    m_searchedMap = &tileMap;
    // Rounded up, so that a partly filled block at the edge counts: 20 tiles need 3 blocks.
    m_blockCount = (tileCount + kBlockTiles - 1) / kBlockTiles;
    m_blocks.assign(static_cast<size_t>(m_blockCount) * m_blockCount, {});

    for (int x = 0; x < tileCount; ++x)
    {
        for (int z = 0; z < tileCount; ++z)
        {
            if (tileMap.GetTile(x, z)->value != tile_value::kWater)
                continue;
            Block& block = m_blocks[static_cast<size_t>(x / kBlockTiles) * m_blockCount + z / kBlockTiles];
            // The bounds start at a real corner. Starting from the default would stretch them to
            // wherever that lies.
            if (block.tiles.empty())
                block.bounds.min = block.bounds.max = CornerAt(x, z).position;
            block.tiles.push_back({x, z});
            // All four corners count, because each has a height of its own.
            for (const Point corner : kTileCorners)
                block.bounds.Include(CornerAt(x + corner.x, z + corner.y).position);
        }
    }
}

// The tiles within sight of the terrain's focus.
Rect CJ8River2::ViewWindow() const
{
    const int reach = ToInt<int16_t>(m_terrain->GetSightDistance() / kTileSize);
    const auto toTile = [this](int vertex) {
        return ToInt<int16_t>(static_cast<float>(vertex) * std::trunc(m_terrain->GetCellSize()) / kTileSize);
    };
    const Point focus = m_terrain->GetFocusVertex();
    // Shrinking by a negative reach grows the single focus tile on every side: a reach of 10 gives
    // 21 by 21 tiles.
    return Rect::At({toTile(focus.x), toTile(focus.y)}, {1, 1}).Shrunk(-reach);
}

void CJ8River2::DrawWater(gfx::Device& device)
{
    const int side = m_blockCount * kBlockTiles;
    // The cut to the grid keeps the block indices below within m_blocks.
    const Rect window = ViewWindow().Intersection({0, 0, side, side});
    for (int x = window.left / kBlockTiles; x * kBlockTiles < window.right; ++x)
    {
        for (int z = window.top / kBlockTiles; z * kBlockTiles < window.bottom; ++z)
        {
            const Block& block = m_blocks[static_cast<size_t>(x) * m_blockCount + z];
            if (block.tiles.empty() ||
                g_CameraState.IsOutOfView(block.bounds.Center(), block.bounds.Radius()))
                continue;
            // Indices have 16 bits, so the buffers are drawn before they could exceed the limit.
            // The whole block is counted, up to 64 tiles and 256 vertices, even if the window
            // takes only some of them.
            if (m_vertices.size() + block.tiles.size() * std::size(kTileCorners) > kMaxMeshVertices)
                Flush(device);
            for (const Point tile : block.tiles)
            {
                // Blocks at the window's edge reach beyond it, so their tiles are tested one by
                // one.
                if (window.Contains(tile))
                    AppendTile(tile);
            }
        }
    }
    Flush(device);
}

void CJ8River2::AppendTile(Point tile)
{
    // The indices must come first, while the vertex count is still the number of the tile's first
    // vertex. With 8 vertices present they are 8, 9, 10, 8, 10, 11.
    for (const uint16_t index : kTileIndices)
        m_indices.push_back(static_cast<uint16_t>(m_vertices.size() + index));
    for (const Point corner : kTileCorners)
        m_vertices.push_back(CornerAt(tile.x + corner.x, tile.y + corner.y));
}

void CJ8River2::Flush(gfx::Device& device)
{
    if (!m_indices.empty())
        device.DrawIndexed(gfx::Primitive::TriangleList, m_vertices, m_indices);
    // Clearing keeps the capacity, so later batches can fill the same memory.
    m_vertices.clear();
    m_indices.clear();
}

gfx::NormalColorUvVertex CJ8River2::CornerAt(int x, int z) const
{
    // Cells run along z first, then x, and both must be below m_size. Corner (10, 5) gets the
    // texture coordinates (2, 1), and tiles that share a corner get the same values there, so the
    // picture has no seams.
    const RiverCell& cell = m_cells[static_cast<size_t>(x) * m_size + z];
    const Vector2 place{static_cast<float>(x), static_cast<float>(z)};
    return {{place.x * kTileSize, cell.height, place.y * kTileSize},
            {0, 1, 1},
            cell.color,
            place * kRepeatsPerTile};
}
