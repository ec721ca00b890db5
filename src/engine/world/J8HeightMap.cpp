/*
 * Reads a square grid of heights and finds the ground height between its vertices. Locate turns a
 * world position into a cell and a place within it, and one of two functions then interpolates
 * over the triangle that holds the place, depending on which diagonal splits the cell. Rows are
 * stored with the highest z first, and At and GetVertexHeight both turn k around to match.
 */
#include "engine/world/J8HeightMap.h"

#include "engine/core/MeshReader.h"

namespace
{
constexpr std::string_view kCellSizeMarker = "Kestrel-20060509";
constexpr size_t kMarkerSize = 32;

// A pick walks the ground unit by unit, so its extent must have a limit.
constexpr float kMaxCellSize = 1000;

bool SkipCellSizeMarker(ByteReader& in)
{
    // The marker is tried on a copy, so a file without it leaves the reader in place for whatever
    // comes next.
    ByteReader ahead = in;
    if (ahead.FixedText(kMarkerSize) != kCellSizeMarker)
        return false;
    in = ahead;
    return true;
}

float ReadCellSize(ByteReader& in)
{
    const float size = in.FiniteF32();
    // Locate divides by the cell size, so zero must not get through.
    if (size <= 0 || size > kMaxCellSize)
        in.Fail();
    return size;
}
}  // namespace

bool CJ8HeightMap::Read(ByteReader& in)
{
    const int32_t width = in.I32();
    const int32_t height = in.I32();
    in.Skip(sizeof(int32_t));
    if (width <= 0 || width != height)
        in.Fail();

    const std::vector<float> samples = ReadFiniteArray<float>(in, int64_t{width} * width);
    const bool hasCellSize = SkipCellSizeMarker(in);
    const float cellSizeX = hasCellSize ? ReadCellSize(in) : kDefaultCellSize;
    const float cellSizeZ = hasCellSize ? ReadCellSize(in) : kDefaultCellSize;
    // The members change only below this point, so a failed read keeps the grid that was there.
    if (in.Failed())
        return false;

    m_heights.clear();
    m_heights.reserve(samples.size());
    // The file's rows run from the lowest z up and are copied last row first. With a width of 3,
    // samples 6 to 8 come first, then 3 to 5, then 0 to 2.
    for (auto rowEnd = samples.end(); rowEnd != samples.begin(); rowEnd -= width)
        m_heights.insert(m_heights.end(), rowEnd - width, rowEnd);
    m_size = width;
    m_cellSizeX = cellSizeX;
    m_cellSizeZ = cellSizeZ;
    return true;
}

Vector3 CJ8HeightMap::PositionAt(int i, int k) const
{
    return {static_cast<float>(i) * m_cellSizeX, At(i, k), static_cast<float>(k) * m_cellSizeZ};
}

float CJ8HeightMap::GetVertexHeight(int i, int k) const
{
    // In a grid of 4, i = 4 and k = 1 give index 12, which is vertex (0, 0).
    const int64_t index = i + (int64_t{m_size} - 1 - k) * m_size;
    return index >= 0 && index < std::ssize(m_heights) ? m_heights[static_cast<size_t>(index)] : 0;
}

float CJ8HeightMap::GetHeight(float x, float z) const
{
    const std::optional<Spot> spot = Locate(x, z, x, z);
    return spot ? HeightOverRisingDiagonal(*spot) : kNoHeight;
}

float CJ8HeightMap::GetHeightAlternating(float x, float z) const
{
    const std::optional<Spot> spot = Locate(std::trunc(x), std::trunc(z), x, z);
    if (!spot)
        return kNoHeight;
    // The diagonals alternate like a chessboard: cell (0, 0) rises and cell (1, 0) falls.
    return (spot->i + spot->k) % 2 == 0 ? HeightOverRisingDiagonal(*spot) : HeightOverFallingDiagonal(*spot);
}

bool CJ8HeightMap::IsInside(float x, float z) const
{
    return x >= 0 && z >= 0 && x < GetExtentX() && z < GetExtentZ();
}

std::optional<CJ8HeightMap::Spot> CJ8HeightMap::Locate(float cellX, float cellZ, float x, float z) const
{
    const float column = cellX / m_cellSizeX;
    const float row = cellZ / m_cellSizeZ;
    const auto cells = static_cast<float>(m_size - 1);
    // Written as a negation so that a NaN is turned away too. The upper limit keeps vertex i + 1
    // on the grid, and an empty grid has no position that passes.
    if (!(column > -1 && row > -1 && column < cells && row < cells))
        return std::nullopt;

    const auto i = static_cast<int>(column);
    const auto k = static_cast<int>(row);
    return Spot{i, k, (x - static_cast<float>(i) * m_cellSizeX) / m_cellSizeX,
                (z - static_cast<float>(k) * m_cellSizeZ) / m_cellSizeZ};
}

// The cell is split from (i, k) to (i + 1, k + 1).
float CJ8HeightMap::HeightOverRisingDiagonal(const Spot& spot) const
{
    const auto [i, k, u, v] = spot;
    const float low = At(i, k);
    const float high = At(i + 1, k + 1);
    // This is the triangle with corner (i, k + 1). With heights 10, 12 there and 16 opposite, u =
    // 0.25 and v = 0.5 give 10 + 1 + 1 = 12.
    if (u < v)
        return low + v * (At(i, k + 1) - low) + u * (high - At(i, k + 1));
    return u == 0 ? low : low + u * (At(i + 1, k) - low) + v * (high - At(i + 1, k));
}

// The cell is split from (i, k + 1) to (i + 1, k).
float CJ8HeightMap::HeightOverFallingDiagonal(const Spot& spot) const
{
    const auto [i, k, u, v] = spot;
    const float alongX = At(i + 1, k);
    const float alongZ = At(i, k + 1);
    // Beyond the diagonal the height is measured from (i + 1, k). With alongX 12, alongZ 14 and
    // high 20, u = 0.75 and v = 0.5 give 12 + 4 - 1.5 = 14.5.
    if (u + v > 1)
    {
        const float high = At(i + 1, k + 1);
        return v == 0 ? alongX : alongX + v * (high - alongX) + (1 - u) * (alongZ - high);
    }
    const float low = At(i, k);
    return u == 1 ? alongX : low + u * (alongX - low) + v * (alongZ - low);
}
