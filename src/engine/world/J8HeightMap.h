#pragma once

#include "base/Math.h"
#include "engine/world/NoHeight.h"

#include <optional>
#include <vector>

class ByteReader;

// A square grid of height samples. Vertex (i, k) stands at x = i cells, z = k cells.
class CJ8HeightMap
{
public:
    static constexpr float kDefaultCellSize = 2;

    // Reads the start of a terrain file: the heights and the cell size.
    bool Read(ByteReader& in);

    // Vertices along a side; 0 when empty.
    int GetSize() const { return m_size; }
    float GetCellSizeX() const { return m_cellSizeX; }
    float GetCellSizeZ() const { return m_cellSizeZ; }
    // World units from the first vertex to the last; 0 when empty.
    float GetExtentX() const { return CellsPerSide() * m_cellSizeX; }
    float GetExtentZ() const { return CellsPerSide() * m_cellSizeZ; }

    bool HasVertex(int i, int k) const { return i >= 0 && k >= 0 && i < m_size && k < m_size; }
    // The vertex must exist.
    float At(int i, int k) const { return m_heights[static_cast<size_t>(m_size - 1 - k) * m_size + i]; }
    Vector3 PositionAt(int i, int k) const;

    // An i beyond the side reads on in the next row; 0 beyond the whole grid.
    float GetVertexHeight(int i, int k) const;
    float GetHeight(float x, float z) const;
    float GetHeightAlternating(float x, float z) const;
    bool IsInside(float x, float z) const;

private:
    // A cell, and a place in it from 0 to 1.
    struct Spot
    {
        int i, k;
        float u, v;
    };

    float CellsPerSide() const { return m_size > 0 ? static_cast<float>(m_size - 1) : 0; }
    // The cell under (cellX, cellZ), and where (x, z) lies in it.
    std::optional<Spot> Locate(float cellX, float cellZ, float x, float z) const;
    float HeightOverRisingDiagonal(const Spot& spot) const;
    float HeightOverFallingDiagonal(const Spot& spot) const;

    std::vector<float> m_heights;  // the row of the highest z first
    int m_size = 0;
    float m_cellSizeX = kDefaultCellSize;
    float m_cellSizeZ = kDefaultCellSize;
};
