/*
 * Loads a zone's tufts into one array ordered by cell, picks those in a window of tiles and in the
 * camera's view, and queues them in batches. UpdateWindow or UpdatePatchWindow fills m_inView, and
 * Render turns that into sorted entries, vertices and alpha primitives. m_inView points into
 * m_tufts, so the tufts must not move after loading. The queued primitives point into m_vertices,
 * so they must be drawn before the next Render.
 */
#include "engine/world/J8GrassMng.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "engine/core/CameraState.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "engine/world/GroundMaterial.h"
#include "engine/world/OptionalFile.h"

namespace
{
// Versions count downwards.
constexpr int32_t kOldestVersion = 0;
constexpr int32_t kVersionWithSway = -1;
constexpr int32_t kVersionWithSpareWord = -2;

constexpr size_t kNameSize = 80;
constexpr size_t kKindValuesSize = 16;
constexpr int kTilesPerBlock = 8;

// Wider rings put more tufts into one draw, but make the order from back to front coarser.
constexpr float kRingWidth = 2;
constexpr size_t kMaxTuftsPerDraw = 1024;

// The list for a full batch is built on the first call, and a smaller batch takes the front of it.
// The count must not exceed kMaxTuftsPerDraw.
std::span<const uint16_t> IndicesOfTufts(size_t count)
{
    static const std::vector<uint16_t> indices = [] {
        std::vector<uint16_t> all;
        for (size_t tuft = 0; tuft < kMaxTuftsPerDraw; ++tuft)
        {
            // Indices count from the batch's own first vertex, so one list serves all batches.
            // They fit 16 bits only while kMaxTuftsPerDraw times kVertexCount is at most 65536.
            for (const uint16_t index : GrassTuft::kIndices)
                all.push_back(static_cast<uint16_t>(tuft * GrassTuft::kVertexCount + index));
        }
        return all;
    }();
    return std::span(indices).first(count * GrassTuft::kIndices.size());
}
}  // namespace

CJ8GrassMng::CJ8GrassMng()
{
    g_pGrassMng = this;
}

CJ8GrassMng::~CJ8GrassMng()
{
    if (g_pGrassMng == this)
        g_pGrassMng = nullptr;
}

void CJ8GrassMng::Release()
{
    m_nMapSize = 0;
    m_window = {};
    // These point into m_tufts and have to go with it. m_vertices is left alone, so primitives
    // already queued still point at valid memory.
    m_inView.clear();
    m_kinds.clear();
    m_tufts = {};
    m_cellStarts = {};
}

bool CJ8GrassMng::LoadFromFile(std::string_view fileName, uint32_t)
{
    Release();
    SetFileName(fileName);
    return LoadOptionalFile(fileName, [this](LoadContext& file) { return Load(file); });
}

bool CJ8GrassMng::Load(LoadContext& file)
{
    Release();

    const int32_t first = file.I32();
    // The oldest files have no version word and begin with the map size. A first word of 256 gives
    // version 0 and size 256; a first word of -1 is the version, and the size follows it.
    const int32_t version = std::min(first, kOldestVersion);
    m_nMapSize = version == kOldestVersion ? first : file.I32();
    file.Skip(sizeof(int32_t));
    ReadKinds(file, version);
    if (version <= kVersionWithSpareWord)
        file.Skip(sizeof(int32_t));

    // A size of 0 is logged but still loads, as a map without cells. Only a negative size fails.
    if (m_nMapSize < 1)
        WriteLog("m_nMapSize isn't correct.");
    if (m_nMapSize < 0)
        file.Fail();
    ReadCells(file, version);

    if (file.Failed())
        Release();
    return !file.Failed();
}

void CJ8GrassMng::ReadKinds(LoadContext& file, int32_t version)
{
    // Each kind has a second name-sized field that is skipped, and 16 more bytes from version -1
    // downwards. A record is thus 164 or 180 bytes long.
    const size_t unusedSize = kNameSize + (version <= kVersionWithSway ? kKindValuesSize : 0);
    m_kinds.resize(file.Count32(sizeof(int32_t) + kNameSize + unusedSize));
    for (GrassKind& kind : m_kinds)
    {
        kind.id = file.I32();
        kind.texture = CJ8Mng<J8Texture>::Of(GetResourceSet())
                           .GetOrLoad("WORLD\\ENV\\" + file.FixedText(kNameSize), file.Option());
        file.Skip(unusedSize);
    }
}

void CJ8GrassMng::ReadCells(LoadContext& file, int32_t version)
{
    // The product is taken in 64 bits because a large size from the file would overflow an int.
    const size_t cellCount = file.CheckCount(int64_t{m_nMapSize} * m_nMapSize, sizeof(int32_t));
    m_cellStarts.reserve(cellCount + 1);
    // What is left after one count word per cell, divided by the smallest tuft, is the most tufts
    // the file can hold, so the array need not grow while reading.
    m_tufts.reserve((file.Remaining() - cellCount * sizeof(int32_t)) / GrassTuft::kMinFileSize);

    // Cells of 3, 0 and 2 tufts give the starts 0, 3, 3, 5. A cell's end is the next cell's start,
    // and the last entry closes the last cell.
    m_cellStarts.push_back(0);
    for (size_t cell = 0; cell < cellCount; ++cell)
    {
        for (size_t left = file.Count32(GrassTuft::kMinFileSize); left > 0; --left)
        {
            GrassTuft& tuft = m_tufts.emplace_back();
            tuft.Read(file, version <= kVersionWithSway);
            tuft.Build();
        }
        m_cellStarts.push_back(static_cast<uint32_t>(m_tufts.size()));
    }
}

const GrassKind* CJ8GrassMng::FindKind(int32_t id) const
{
    const auto found =
        std::find_if(m_kinds.begin(), m_kinds.end(), [id](const GrassKind& kind) { return kind.id == id; });
    return found == m_kinds.end() ? nullptr : &*found;
}

void CJ8GrassMng::UpdateWindow(Point centerTile)
{
    // The end is exclusive: center 100 and radius 10 give tiles 90 to 109. 64 bits keep the sums
    // from overflowing.
    const int64_t radius = m_radius;
    SetWindow(centerTile.x - radius, centerTile.y - radius, centerTile.x + radius, centerTile.y + radius);
}

void CJ8GrassMng::UpdatePatchWindow(Point origin, const Rect& blocks)
{
    // The rectangle counts in blocks from the origin. Origin 4 with offsets -2 and 3 gives tiles
    // 16 to 56, the end exclusive.
    const auto toTile = [](int64_t block, int offset) { return (block + offset) * kTilesPerBlock; };
    SetWindow(toTile(origin.x, blocks.left), toTile(origin.y, blocks.top), toTile(origin.x, blocks.right),
              toTile(origin.y, blocks.bottom));
}

void CJ8GrassMng::SetWindow(int64_t firstX, int64_t firstZ, int64_t endX, int64_t endZ)
{
    if (!m_enabled || m_nMapSize == 0)
        return;

    // An end may equal the map size, since m_cellStarts has one entry more than there are cells.
    const auto onMap = [this](int64_t tile) {
        return static_cast<int>(std::clamp<int64_t>(tile, 0, m_nMapSize));
    };
    m_window = {onMap(firstX), onMap(firstZ), onMap(endX), onMap(endZ)};
    m_inView.clear();
    for (int z = m_window.top; z < m_window.bottom; ++z)
    {
        const size_t row = static_cast<size_t>(z) * m_nMapSize;
        // Cells next to each other in x are stored one after another, so a row of the window is a
        // single run of tufts. On a map of 256, row 2 from 10 to 30 covers cells 522 to 541.
        for (size_t i = m_cellStarts[row + m_window.left]; i < m_cellStarts[row + m_window.right]; ++i)
        {
            if (!m_tufts[i].IsInView(g_CameraState))
                continue;
            // A tuft out of view keeps its pose. Updating the window twice in a frame sways the
            // visible tufts twice.
            m_tufts[i].Sway(g_fFrameTime);
            m_inView.push_back(&m_tufts[i]);
        }
    }
}

void CJ8GrassMng::Render()
{
    CollectDrawn();
    // The buffer gets its full size before Queue takes spans of it, since growing it later could
    // move the vertices away from under them.
    m_vertices.resize(m_drawn.size() * GrassTuft::kVertexCount);
    for (size_t i = 0; i < m_drawn.size(); ++i)
        m_drawn[i].tuft->WriteVertices(
            std::span(m_vertices).subspan(i * GrassTuft::kVertexCount).first<GrassTuft::kVertexCount>());

    size_t first = 0;
    for (size_t end = 1; end <= m_drawn.size(); ++end)
    {
        // The test for the end comes first, so m_drawn is not read beyond its last entry. 1500
        // tufts of one ring and texture become batches of 1024 and 476.
        if (end == m_drawn.size() || end - first == kMaxTuftsPerDraw ||
            m_drawn[end].ring != m_drawn[first].ring || m_drawn[end].texture != m_drawn[first].texture)
        {
            Queue(first, end - first);
            first = end;
        }
    }
}

// Ring by ring and texture by texture, each run from back to front.
void CJ8GrassMng::CollectDrawn()
{
    // The camera may have moved since the window was updated.
    std::erase_if(m_inView, [](const GrassTuft* tuft) { return !tuft->IsInView(g_CameraState); });

    m_drawn.clear();
    const gfx::Texture* texture = nullptr;  // a tuft without one takes that of the tuft before
    for (const GrassTuft* tuft : m_inView)
    {
        if (const GrassKind* kind = FindKind(tuft->GetKindId()); kind && kind->texture)
            texture = kind->texture->Get();
        const float distance = tuft->GetPosition().Distance(g_CameraState.eye);
        // A distance that is not a number would break the ordering that std::sort relies on.
        if (texture && std::isfinite(distance))
            m_drawn.push_back({tuft, texture, distance, ToInt(distance / kRingWidth)});
    }

    std::sort(m_drawn.begin(), m_drawn.end(), [](const Drawn& a, const Drawn& b) {
        if (a.ring != b.ring)
            return a.ring > b.ring;
        // Grouping by texture within a ring lets Render join neighbours into one batch. std::less
        // is used because a plain comparison of unrelated pointers has no guaranteed order.
        return a.texture != b.texture ? std::less{}(a.texture, b.texture) : a.distance > b.distance;
    });
}

void CJ8GrassMng::Queue(size_t first, size_t count) const
{
    // When no entry is to be had, this batch is left out and the others still go in.
    AlphaPrimitive* entry = CJ8AlphaPrimitiveMgr::AddOrLog();
    if (!entry)
        return;

    // The middle tuft stands for the whole batch: of five, the third. The batch is sorted by
    // distance, so this is its median.
    entry->depth = m_drawn[first + count / 2].distance;
    entry->texture = m_drawn[first].texture;
    entry->flags = render_flag::kTwoSided | render_flag::kNoDepthWrite;
    entry->material = kGroundMaterial;
    entry->vertices =
        std::span(m_vertices).subspan(first * GrassTuft::kVertexCount, count * GrassTuft::kVertexCount);
    entry->indices = IndicesOfTufts(count);
}
