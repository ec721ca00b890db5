#pragma once

#include "base/ByteWriter.h"
#include "sandbox/builder/ZoneLand.h"

// What stands in a zone: the parts of its `place` and `forest` lines, with their collision triangles.
class ZoneObjects
{
public:
    struct Part
    {
        const Node* kind;
        Vector3 position;
        float yaw;
        float scale;
        size_t firstVertex;  // of its collision triangles
    };

    // Also marks the land's tiles that are built on.
    ZoneObjects(const Node& zone, ZoneLand& land);

    const std::vector<Part>& Parts() const { return m_parts; }
    ByteWriter WriteFile() const;

private:
    struct Roof
    {
        float ridge;
        float height;
        float eaves;  // how far they stand out
    };

    const Node& KindOf(const Node& line) const;
    void Plant(const Node& forest);
    void Place(const Node& kind, Vector3 position, float yaw, float scale);
    static std::array<Vector3, 4> CornersOf(const Vector3& size, float y);
    void AddBox(const Vector3& size, const Matrix44& world);
    void AddRoof(const Vector3& box, const Roof& roof, const Matrix44& world);
    void AddDeck(const Vector3& size, const Matrix44& world);
    void AddQuad(const std::array<Vector3, 4>& corners, const Matrix44& world);
    template <class Change>
    void ChangeTilesUnder(const Vector3& size, const Matrix44& world, Change change);
    void WriteCells(ByteWriter& out) const;

    const Node& m_zone;
    ZoneLand& m_land;
    std::vector<Part> m_parts;
    std::vector<Vector3> m_collision;
};
