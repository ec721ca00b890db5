#pragma once

#include "base/Math.h"
#include "engine/core/J8FileObject.h"
#include "engine/world/NoHeight.h"
#include "engine/world/ZoneCell.h"

#include <functional>
#include <memory>
#include <span>

class CJ8Chr;
class CJ8Shape;
class CJ8ShapePart;

struct ZonePickResult
{
    static constexpr int kNoPart = -1;

    bool bFound = false;
    int iPart = kNoPart;  // a triangle may belong to no part
    Vector3 vPoint;
    int iValue = 0;  // the part's pick value
};

// Everything that a zone places on its terrain: parts, shapes ("objects") and decorative characters,
// filed in a grid of cells together with the collision triangles.
class CJ8ShapeMgr : public CJ8FileObject
{
public:
    static constexpr int kMaxCells = 256;  // along each side

    CJ8ShapeMgr();
    CJ8ShapeMgr(const CJ8ShapeMgr&) = delete;
    CJ8ShapeMgr& operator=(const CJ8ShapeMgr&) = delete;
    ~CJ8ShapeMgr() override;

    // Loading (J8ShapeMgrFile.cpp)

    void Release() override;
    // A damaged file leaves the zone empty.
    bool Load(LoadContext& file) override;
    // A long load reports the loading screen's percentage to this, twice a second.
    void SetProgressHandler(std::function<void(int percent)> handler) { m_showProgress = std::move(handler); }
    // Lays out an empty grid. False, changing nothing, for a size that a grid cannot have.
    bool SetMapSize(float x, float z);

    // Null for an index out of range.
    CJ8ShapePart* GetPart(int index) const;

    // The frame (J8ShapeMgr.cpp)

    void SetViewRange(float range) { m_fViewRange = range; }
    void SetViewBlockDistance(float distance, float height = 0)
    {
        m_fViewBlockDistance = distance;
        m_viewBlockHeight = height;
    }
    // Events sway away from here. Each update sets it too.
    void SetCenter(const Vector3& center) { m_vCenter = center; }

    // Both tick what lies within the view range of the position, or of the eye for null, and choose what
    // Render draws. Streaming also fades out what reaches the edge, and ticks what is always drawn.
    void UpdateVisible(const Vector3* position);
    void UpdateStreaming(const Vector3* position);
    void Render();
    std::span<CJ8ShapePart* const> GetVisibleParts() const { return m_VisibleParts; }
    std::span<CJ8Shape* const> GetVisibleObjects() const { return m_VisibleObjects; }

    // An event starts its effect and sways its part; `force` restarts a sway that is under way.
    void ActivateNear(const Vector3& position, float radius, bool force);
    // That of the part that was picked or activated last.
    void ActivateEvent(bool force);

    // Probes (J8ShapeMgrProbes.cpp)

    const ZoneSubCell* GetSubCell(float x, float z) const;
    // The sub-cells under a segment, as many as fit. Gives their number.
    size_t CollectSubCells(const Vector3& from, const Vector3& to, std::span<const ZoneSubCell*> out) const;
    // kNoPart when no part owns the collision vertex.
    int PartIndexOfVertex(int64_t vertex) const;

    // Of the floor over or under the position that is nearest to the reference height, or kNoHeight.
    float GetHeight(const Vector3& position, float reference, Vector3* normal = nullptr) const;

    // Whether a move along the unit direction comes within `clearance` of the front of a wall. Only parts
    // that are always drawn are solid. The outputs tell of the nearest wall found, even one too far away;
    // when a normal is asked for, the point stands one unit off the wall.
    bool SweepTest(const Vector3& start, float clearance, const Vector3& direction, float distance,
                   Vector3* point = nullptr, Vector3* normal = nullptr,
                   std::array<Vector3, 3>* triangle = nullptr) const;
    // Moves the position to the target's side of a wall that stands between them.
    bool CheckCollision(Vector3& position, const Vector3& target) const;

    // The nearest collision triangle under a pixel, within `range` of the eye. `point` gets the hit or,
    // when that is nearer to the eye than the player, the first one found, which lies behind it.
    ZonePickResult Pick(float range, int x, int y, const Vector3& playerPosition, Vector3* point = nullptr);
    // Of the drawn parts whose meshes lie under a pixel, the one that stands nearest to the eye.
    CJ8ShapePart* PickVisiblePart(int x, int y, bool interactiveOnly, Vector3* point = nullptr) const;

private:
    struct ZoneEvent
    {
        int32_t part = ZonePickResult::kNoPart;
        int32_t effect = -1;
        Vector3 position;
        float swayAmplitude = 0;
        float swayRate = 0;
        float swayDamping = 0;
    };

    // Ends are exclusive.
    struct CellWindow
    {
        static CellWindow Around(const Vector3& center, float range);
        // Without the ring in which things fade out.
        CellWindow Inner() const;

        int firstX, endX, firstZ, endZ;
    };

    // The things of one kind, and which of them an update has met.
    template <class T>
    struct Population
    {
        void Add(std::unique_ptr<T> thing);
        // Appends to `found` what has not been met in this update.
        void Gather(std::span<const uint16_t> indices, uint32_t update);

        std::vector<std::unique_ptr<T>> all;
        std::vector<uint32_t> lastUpdate;
        std::vector<T*> found;
    };

    // Neighbours that are always drawn, so that a district out of view costs one test.
    struct District
    {
        Vector3 center;
        float radius = 0;
        std::vector<CJ8ShapePart*> parts;
    };

    struct ZonePartRecord;
    struct ZoneObjectRecord;
    struct ZoneChrRecord;

    void ReadCells(LoadContext& file, float sizeX, float sizeZ);
    void ReadEvents(LoadContext& file);
    void CreateParts(std::span<const ZonePartRecord> records, uint32_t option);
    void CreateObject(const ZoneObjectRecord& record, uint32_t option);
    void CreateCharacter(const ZoneChrRecord& record, uint32_t option);
    void DropInvalidIndices();
    void FormDistricts();

    const ZoneCell* GetCell(int x, int z) const;
    const ZoneSubCell* SubCellAt(int column, int row) const;
    void ForEachCell(const CellWindow& window, const std::function<void(const ZoneCell&)>& visit) const;

    void BeginUpdate(const Vector3* position);
    void Gather(const CellWindow& window);
    void TickAndList(CJ8ShapePart& part);
    void FadeInGathered();
    void FadeOutGathered();
    void TickAlwaysDrawn();

    std::array<Vector3, 3> CornersOf(const ZoneSubCell::Triangle& triangle) const;
    const CJ8ShapePart* PartOf(const ZoneSubCell::Triangle& triangle) const;

    int m_cellsX = 0;
    int m_cellsZ = 0;
    std::vector<std::unique_ptr<ZoneCell>> m_cells;  // row by row; null for an empty one
    std::vector<Vector3> m_collisionVertices;
    std::vector<int32_t> m_partRanges;  // part i owns the vertices from value i up to the next

    Population<CJ8ShapePart> m_parts;
    Population<CJ8Shape> m_objects;
    Population<CJ8Chr> m_characters;
    std::vector<CJ8ShapePart*> m_AlwaysParts;
    std::vector<CJ8Shape*> m_AlwaysObjects;
    std::vector<District> m_districts;
    std::vector<ZoneEvent> m_Events;

    uint32_t m_update = 0;
    std::vector<CJ8ShapePart*> m_VisibleParts;
    std::vector<CJ8ShapePart*> m_alwaysPartsInView;
    std::vector<CJ8Shape*> m_VisibleObjects;

    Vector3 m_vCenter;
    float m_fViewRange = 196;
    float m_fViewBlockDistance = 0;
    float m_viewBlockHeight = 0;
    int m_currentEvent = ZonePickResult::kNoPart;
    std::function<void(int percent)> m_showProgress;
};

// The manager that was made last, while it lives.
inline CJ8ShapeMgr* g_pShapeMgr = nullptr;
