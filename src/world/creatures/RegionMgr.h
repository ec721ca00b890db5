#pragma once

#include "world/movement/GridCell.h"

#include <set>
#include <vector>

// Keeps the zone's animals alive in the three by three cells of 32 units around a point.
class CRegionMgr
{
public:
    static constexpr int kCellSize = 32;

    CRegionMgr();
    CRegionMgr(const CRegionMgr&) = delete;
    CRegionMgr& operator=(const CRegionMgr&) = delete;
    ~CRegionMgr();

    // For a new zone of this extent in world units. The animals of the last one are not removed here.
    void Build(int width, int depth, const Vector3& point);
    void Update(const Vector3& point);

private:
    using CRegionCell = std::set<uint16_t>;  // the ids of its animals

    GridCell WindowCentreAt(const Vector3& point) const;
    // Null outside the zone.
    CRegionCell* Find(GridCell cell);
    void EnterCell(GridCell cell);
    void LeaveCell(GridCell cell);

    std::vector<CRegionCell> m_cells;  // row by row
    int m_columns = 0;
    int m_rows = 0;
    GridCell m_centre;
};

inline CRegionMgr* g_pRegionMgr = nullptr;
