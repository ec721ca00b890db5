/*
 * Reads a zone's placed things from its file and prepares them for the frame. Load clears the old
 * zone, reads the grid, events and records in file order, and creates parts, objects and
 * characters only once the reading has succeeded. They are created in record order because cells
 * and events refer to them by index. Last, indices that fit nothing are dropped and the always
 * drawn parts are grouped into districts; both steps need the finished populations.
 */
#include "base/Clock.h"
#include "base/Log.h"
#include "engine/character/CharacterCaches.h"
#include "engine/character/J8Chr.h"
#include "engine/character/J8Shape.h"
#include "engine/character/J8ShapePart.h"
#include "engine/core/MeshReader.h"
#include "engine/world/J8ShapeMgr.h"

#include <algorithm>
#include <map>

namespace
{
constexpr float kMaxMapSize = CJ8ShapeMgr::kMaxCells * ZoneCell::kSize;

constexpr uint32_t kEventCountMask = 0x00FFFFFF;
constexpr size_t kEventSizeWithoutSway = 20;
constexpr size_t kSmallestRecord = 44;

constexpr int32_t kAlwaysDrawnGroup = -1;
constexpr int32_t kAlwaysDrawnFlag = 1;
constexpr float kFirstClipBlendTime = 0.25f;

constexpr int64_t kProgressInterval = 500;
constexpr size_t kProgressBefore = 40;
constexpr size_t kProgressOfParts = 25;

constexpr float kDistrictSize = 64;
constexpr float kSwayMargin = 2;

struct Placement
{
    void ApplyTo(CJ8Transform& transform) const
    {
        transform.PosSet(position);
        transform.RotSet(rotation);
        transform.ScaleSet(scale);
        transform.ReCalcMatrix();
    }

    Vector3 position;
    Vector3 scale;
    Quaternion rotation;
};

// Each record type brings its own ReadOwnFields, whose data lies between the placement and the
// file name; even a type without such fields needs the method.
template <class Record>
std::vector<Record> ReadRecords(LoadContext& file)
{
    std::vector<Record> records(file.Count32(kSmallestRecord));
    for (Record& record : records)
    {
        record.placement = file.Finite<Placement>();
        record.ReadOwnFields(file);
        record.fileName = file.ReadName();
    }
    return records;
}

int CellsToCover(float size)
{
    return std::max(ToInt(std::ceil(size / ZoneCell::kSize)), 0);
}

// A leading flag tells whether the cell is there at all. Sub-cells are stored with x running
// fastest, hence z in the outer loop. Triangles with a corner outside the collision vertices go at
// once, but the indices of parts, objects and characters must wait for DropInvalidIndices, as
// those counts are not known yet.
std::unique_ptr<ZoneCell> ReadCell(LoadContext& file, size_t vertexCount)
{
    if (!file.Bool32())
        return nullptr;

    auto cell = std::make_unique<ZoneCell>();
    for (std::vector<uint16_t>* indices : {&cell->parts, &cell->objects, &cell->characters})
        *indices = file.Array<uint16_t>(file.U16());

    for (int z = 0; z < ZoneCell::kSubCellsPerSide; ++z)
    {
        for (int x = 0; x < ZoneCell::kSubCellsPerSide; ++x)
        {
            std::vector<ZoneSubCell::Triangle>& triangles = cell->subCells[x][z].triangles;
            triangles = file.Array<ZoneSubCell::Triangle>(std::max(file.I32(), 0));
            std::erase_if(triangles, [vertexCount](const ZoneSubCell::Triangle& triangle) {
                return std::ranges::max(triangle) >= vertexCount;
            });
        }
    }
    return cell;
}

bool DropIndicesFrom(std::vector<uint16_t>& indices, size_t count)
{
    return std::erase_if(indices, [count](uint16_t index) { return index >= count; }) > 0;
}
}  // namespace

struct CJ8ShapeMgr::ZonePartRecord
{
    void ReadOwnFields(LoadContext& file)
    {
        values = file.Read<CJ8ShapePart::ZoneValues>();
        // The integer is read before the group is looked at, so it is consumed in either case and
        // the file name is found where it should be.
        alwaysDrawn = file.I32() == kAlwaysDrawnFlag || values.group == kAlwaysDrawnGroup;
    }

    Placement placement;
    CJ8ShapePart::ZoneValues values;
    bool alwaysDrawn = false;
    std::string fileName;
};

struct CJ8ShapeMgr::ZoneObjectRecord
{
    void ReadOwnFields(LoadContext& file) { alwaysDrawn = file.I32() == kAlwaysDrawnFlag; }

    Placement placement;
    bool alwaysDrawn = false;
    std::string fileName;
};

struct CJ8ShapeMgr::ZoneChrRecord
{
    static void ReadOwnFields(LoadContext&) {}  // it has none

    Placement placement;
    std::string fileName;
};

// Keeps both lists the same length, as Gather uses one index for the two. Updates count from 1, so
// stamp 0 means not met yet.
template <class T>
void CJ8ShapeMgr::Population<T>::Add(std::unique_ptr<T> thing)
{
    all.push_back(std::move(thing));
    lastUpdate.push_back(0);
}

// The lists of plain pointers go before the populations that own what they point to. The view
// settings, the progress handler and the update number stay.
void CJ8ShapeMgr::Release()
{
    m_VisibleParts.clear();
    m_VisibleObjects.clear();
    m_AlwaysParts.clear();
    m_alwaysPartsInView.clear();
    m_AlwaysObjects.clear();
    m_districts.clear();
    m_parts = {};
    m_objects = {};
    m_characters = {};

    m_cellsX = m_cellsZ = 0;
    m_cells.clear();
    m_collisionVertices.clear();
    m_partRanges.clear();
    m_Events.clear();
    m_currentEvent = ZonePickResult::kNoPart;
    CJ8FileObject::Release();
}

// The comparisons are negated as a whole so that NaN is refused too. A side of 2.5 cells gives a
// grid of 3.
bool CJ8ShapeMgr::SetMapSize(float x, float z)
{
    if (!(x > 0 && x <= kMaxMapSize && z > 0 && z <= kMaxMapSize))
        return false;
    m_cellsX = CellsToCover(x);
    m_cellsZ = CellsToCover(z);
    m_cells.clear();
    m_cells.resize(static_cast<size_t>(m_cellsX) * m_cellsZ);
    return true;
}

bool CJ8ShapeMgr::Load(LoadContext& file)
{
    Release();
    const float sizeX = file.FiniteF32();
    const float sizeZ = file.FiniteF32();
    // The file counts triples of vertices. A count of 1,000,000,000 makes 3,000,000,000, too much
    // for a signed 32-bit integer, so the product is taken in 64 bits.
    m_collisionVertices = ReadFiniteArray<Vector3>(file, int64_t{3} * file.I32());
    ReadCells(file, sizeX, sizeZ);

    m_partRanges = file.Array<int32_t>(file.I32());
    if (!std::ranges::is_sorted(m_partRanges))
        file.Fail();
    ReadEvents(file);

    const auto parts = ReadRecords<ZonePartRecord>(file);
    const auto objects = ReadRecords<ZoneObjectRecord>(file);
    const auto characters = ReadRecords<ZoneChrRecord>(file);
    if (file.Failed())
    {
        Release();
        return false;
    }

    CreateParts(parts, file.Option());
    for (const ZoneObjectRecord& record : objects)
        CreateObject(record, file.Option());
    for (const ZoneChrRecord& record : characters)
        CreateCharacter(record, file.Option());
    DropInvalidIndices();
    FormDistricts();
    return true;
}

void CJ8ShapeMgr::ReadCells(LoadContext& file, float sizeX, float sizeZ)
{
    // A zone without an area has no cells.
    if (sizeX > 0 && sizeZ > 0 && !SetMapSize(sizeX, sizeZ))
        file.Fail();
    for (std::unique_ptr<ZoneCell>& cell : m_cells)
        cell = ReadCell(file, m_collisionVertices.size());
}

// The low 24 bits hold the count, and any higher bit says that sway values follow each position:
// 0x01000003 means three events with sway, 0x00000003 three without. Those without keep zeros.
void CJ8ShapeMgr::ReadEvents(LoadContext& file)
{
    const uint32_t word = file.U32();
    const bool withSway = word > kEventCountMask;
    m_Events.resize(file.CheckCount(word & kEventCountMask, kEventSizeWithoutSway));
    for (ZoneEvent& event : m_Events)
    {
        event.part = file.I32();
        event.effect = file.I32();
        event.position = file.Finite<Vector3>();
        if (!withSway)
            continue;
        event.swayAmplitude = file.FiniteF32();
        event.swayRate = file.FiniteF32();
        event.swayDamping = file.FiniteF32();
    }
}

// A record whose file fails still adds its part, since leaving it out would shift the index of the
// parts after it.
void CJ8ShapeMgr::CreateParts(std::span<const ZonePartRecord> records, uint32_t option)
{
    // Thousands of parts come from a few files, so each is read once. One that fails gives empty parts.
    std::map<std::string_view, CJ8ShapePart> prototypes;
    int64_t lastReport = Clock::Milliseconds();
    for (size_t index = 0; index < records.size(); ++index)
    {
        const ZonePartRecord& record = records[index];
        // The keys only view the names inside the records, which must therefore outlive the map. A
        // file that failed keeps its entry and is not tried again.
        const auto [prototype, isNew] = prototypes.try_emplace(record.fileName);
        if (isNew)
            prototype->second.LoadFromFile(record.fileName, option);

        auto part = std::make_unique<CJ8ShapePart>(prototype->second);
        record.placement.ApplyTo(*part);
        part->SetZoneValues(record.values);
        part->SetAlwaysDrawn(record.alwaysDrawn);
        if (record.values.pickValue > 0)
        {
            part->BuildCollisionBoxes();
            part->SetEnabled(record.values.hiddenUntilShown == 0);
        }
        if (record.alwaysDrawn)
            m_AlwaysParts.push_back(part.get());
        m_parts.Add(std::move(part));

        if (m_showProgress && Clock::Milliseconds() - lastReport > kProgressInterval)
        {
            // Climbs from 40 towards 65: at part 500 of 1000 it is 40 + 25 * 500 / 1000 = 52 in
            // whole numbers.
            m_showProgress(static_cast<int>(kProgressBefore + kProgressOfParts * index / records.size()));
            lastReport = Clock::Milliseconds();
        }
    }
}

void CJ8ShapeMgr::CreateObject(const ZoneObjectRecord& record, uint32_t option)
{
    auto object = std::make_unique<CJ8Shape>();
    object->LoadFromFile(record.fileName, option);
    record.placement.ApplyTo(*object);
    object->CalcWorldBox();
    object->SetAlwaysDrawn(record.alwaysDrawn);
    if (record.alwaysDrawn)
        m_AlwaysObjects.push_back(object.get());
    m_objects.Add(std::move(object));
}

void CJ8ShapeMgr::CreateCharacter(const ZoneChrRecord& record, uint32_t option)
{
    auto character = std::make_unique<CJ8Chr>();
    character->SetResourceSet(ResourceSet::Kept);
    // The cached character is copied, as the placement and options set below are for this one
    // alone.
    if (const ResourceRef<CJ8Chr> cached = g_ChrResManager.GetOrLoad(record.fileName))
        cached->CopyTo(*character);
    else
        character->LoadFromFile(record.fileName, option);

    record.placement.ApplyTo(*character);
    character->UpdateJoints();  // its extents, by which it is culled, follow the scale only now
    character->SetAnimation(0, false, false, kFirstClipBlendTime);
    character->GetOptions().noDistanceCull = true;
    character->GetOptions().castShadow = false;
    m_characters.Add(std::move(character));
}

// Has to run after all three populations are complete, as only then are their sizes known. Gather
// indexes them without a check and would read past the end if a bad index stayed.
void CJ8ShapeMgr::DropInvalidIndices()
{
    for (const std::unique_ptr<ZoneCell>& cell : m_cells)
    {
        if (!cell)
            continue;
        if (DropIndicesFrom(cell->parts, m_parts.all.size()))
            WriteLog("Shape Index is invalid");
        if (DropIndicesFrom(cell->objects, m_objects.all.size()))
            WriteLog("Object index is invalid");
        if (DropIndicesFrom(cell->characters, m_characters.all.size()))
            WriteLog("Chrs index is invalid");
    }
}

// Sorts the always drawn parts into squares 64 units wide, so that a part at x = 130 falls into
// column 2, and encloses the parts of each square in a sphere. Parts with keys share one district
// of radius FLT_MAX instead.
void CJ8ShapeMgr::FormDistricts()
{
    std::map<std::pair<int, int>, District> districts;
    // Keys may carry a part anywhere.
    District everywhere{.center = {}, .radius = FLT_MAX, .parts = {}};
    for (CJ8ShapePart* part : m_AlwaysParts)
    {
        const Vector3 square = part->GetPos() / kDistrictSize;
        District& district = part->GetKeySet() ? everywhere : districts[{ToInt(square.x), ToInt(square.z)}];
        district.parts.push_back(part);
    }

    m_districts.push_back(std::move(everywhere));
    for (auto& [square, district] : districts)
    {
        for (const CJ8ShapePart* part : district.parts)
            district.center += part->GetPos() / static_cast<float>(district.parts.size());
        // This needs a second loop, since the distances are taken from the finished mean. A part
        // 20 units from the centre with a radius of 5 asks for 20 + 5 + 2 = 27.
        for (const CJ8ShapePart* part : district.parts)
        {
            const float reach = district.center.Distance(part->GetWorldCenter()) + part->GetWorldRadius();
            district.radius = std::max(district.radius, reach + kSwayMargin);
        }
        m_districts.push_back(std::move(district));
    }
}
