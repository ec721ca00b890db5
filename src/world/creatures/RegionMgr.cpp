/*
 * Creates and deletes animals as a point moves over a grid of cells. Build sorts the ids of all
 * animal positions into their cells and fills the first window; it must run before Update can find
 * anything. Update then compares the old and new window centres and touches just the cells that
 * differ.
 */
#include "world/creatures/RegionMgr.h"

#include "data/TableMgr.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/AnimalEntity.h"

#include <algorithm>
#include <utility>

namespace
{
std::vector<GridCell> WindowAround(GridCell centre)
{
    std::vector<GridCell> cells;
    for (int z = -1; z <= 1; ++z)
    {
        for (int x = -1; x <= 1; ++x)
            cells.push_back(centre + GridCell{x, z});
    }
    return cells;
}

// The cells of the window around `centre` that the one around `other` lacks.
std::vector<GridCell> CellsOnlyAround(GridCell centre, GridCell other)
{
    // After a diagonal step five cells are new. From (0,0) to (1,1) they are (2,2), (0,2), (1,2),
    // (2,1) and (2,0), the same ones the general way below finds, but in another order.
    const int dx = centre.x - other.x;
    const int dz = centre.z - other.z;
    if (std::abs(dx) == 1 && std::abs(dz) == 1)
    {
        return {centre + GridCell{dx, dz}, centre + GridCell{-dx, dz}, centre + GridCell{0, dz},
                centre + GridCell{dx, 0}, centre + GridCell{dx, -dz}};
    }

    std::vector<GridCell> cells = WindowAround(centre);
    // Drops what both windows share. A step from (5,5) to (6,5) leaves the three cells with x = 7;
    // a jump of three cells or more leaves all nine.
    std::erase_if(cells, [&](GridCell cell) {
        return std::abs(cell.x - other.x) <= 1 && std::abs(cell.z - other.z) <= 1;
    });
    return cells;
}
}  // namespace

CRegionMgr::CRegionMgr()
{
    g_pRegionMgr = this;
}

CRegionMgr::~CRegionMgr()
{
    g_pRegionMgr = nullptr;
}

void CRegionMgr::Build(int width, int depth, const Vector3& point)
{
    // Only whole cells count: a width of 100 gives 3 columns, and places from 96 on belong to no
    // cell. A negative extent becomes 0, which keeps the cell count and the clamp bounds valid.
    m_columns = std::max(width / kCellSize, 0);
    m_rows = std::max(depth / kCellSize, 0);
    m_cells.assign(static_cast<size_t>(m_columns) * m_rows, {});

    for (const AnimalPositionRow& place : g_pTableMgr->animalPositions)
    {
        if (CRegionCell* cell = Find(GridCell::Of({place.x, 0, place.z}, kCellSize)))
            cell->insert(static_cast<uint16_t>(place.id));
    }

    m_centre = WindowCentreAt(point);
    for (const GridCell cell : WindowAround(m_centre))
        EnterCell(cell);
}

void CRegionMgr::Update(const Vector3& point)
{
    const GridCell previous = std::exchange(m_centre, WindowCentreAt(point));
    if (m_centre == previous)
        return;

    for (const GridCell cell : CellsOnlyAround(m_centre, previous))
        EnterCell(cell);
    for (const GridCell cell : CellsOnlyAround(previous, m_centre))
        LeaveCell(cell);
}

GridCell CRegionMgr::WindowCentreAt(const Vector3& point) const
{
    // Farther out the window is just as empty, and the sums stay small.
    const GridCell cell = GridCell::Of(point, kCellSize);
    // At -2 the window spans -3 to -1, and at m_columns + 1 it begins at m_columns, so both lie
    // wholly outside.
    return {std::clamp(cell.x, -2, m_columns + 1), std::clamp(cell.z, -2, m_rows + 1)};
}

CRegionMgr::CRegionCell* CRegionMgr::Find(GridCell cell)
{
    if (cell.x < 0 || cell.z < 0 || cell.x >= m_columns || cell.z >= m_rows)
        return nullptr;
    return &m_cells[static_cast<size_t>(cell.z) * m_columns + cell.x];
}

void CRegionMgr::EnterCell(GridCell cell)
{
    const CRegionCell* ids = Find(cell);
    if (!ids)
        return;

    for (const int id : *ids)
    {
        const AnimalPositionRow* place = g_pTableMgr->animalPositions.Find(id);
        auto animal = std::make_unique<CAnimalEntity>();
        // A place whose animal cannot be created is passed over, and the others still appear.
        if (place && animal->Create(*place))
            g_pLifeEntityMgr->Add(std::move(animal));
    }
}

void CRegionMgr::LeaveCell(GridCell cell)
{
    if (const CRegionCell* ids = Find(cell))
    {
        for (const int id : *ids)
            g_pLifeEntityMgr->Delete(id);
    }
}
