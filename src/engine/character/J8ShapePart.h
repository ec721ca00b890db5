#pragma once

#include "engine/character/J8ShapePartMesh.h"
#include "engine/character/J8TransformCollision.h"

#include <span>
#include <vector>

// A piece of scenery, which stands on its own or belongs to a shape. A copy shares meshes and textures.
class CJ8ShapePart : public CJ8TransformCollision
{
public:
    // As files store them; the zone gives them their meaning.
    struct ZoneValues
    {
        int32_t group = 0;
        int32_t pickValue = 0;
        int32_t hiddenUntilShown = 0;
        int32_t valueA = 0;
        int32_t valueB = 0;
    };

    CJ8ShapePart() { AddType(ObjectType::ShapePart); }

    void Release() override;
    bool Load(LoadContext& file) override;

    // The shape that carries this part and outlives it, or null.
    void SetOwner(const CJ8Transform* owner) { m_owner = owner; }
    std::span<const CJ8ShapePartMesh> Meshes() const { return m_meshes; }

    // Whoever moves the part calls this; a tick does so only for keys and sway.
    void ReCalcMatrix() override;
    void CalcBoundingBox() override;
    // The sphere around a part that stands on its own.
    Vector3 GetWorldCenter() const { return m_box.Center() * m_matrix; }
    float GetWorldRadius() const;
    // Makes a box around each mesh the collision mesh. False when there is no mesh.
    bool BuildCollisionBoxes();
    // The index of the first mesh that is hit, not of the nearest, or kMissed.
    int Pick(bool skipBoxTest, int x, int y, Vector3* hit = nullptr, Vector3* normal = nullptr) override;
    int PickRay(bool skipBoxTest, const Vector3& origin, const Vector3& direction, Vector3* hit,
                Vector3* normal) const;

    // A part is drawn only after a tick has found it in view.
    void Tick(float frame = kAdvanceFrame) override;
    void TickInShape(float frame);
    void Render() const;
    // With the part's alpha, which a tick raises to 1 within a second.
    void RenderAlpha() const;

    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled) { m_enabled = enabled; }
    bool IsCulled() const { return m_culled; }
    void SetCulled(bool culled) { m_culled = culled; }
    // Set by a tick that does not cull the part, and cleared only by the zone.
    bool IsInView() const { return m_inView; }
    void SetInView(bool inView) { m_inView = inView; }
    float GetAlpha() const { return m_alpha; }
    void SetAlpha(float alpha) { m_alpha = alpha; }

    // This near to the eye, a part that covers the middle of the screen turns half transparent, and so does
    // one that covers what stands that high below it.
    void SetViewBlockDistance(float distance, float height = 0)
    {
        m_viewBlockDistance = distance;
        m_viewBlockHeight = height;
    }
    bool IsBlocking() const { return m_blocking; }

    const ZoneValues& GetZoneValues() const { return m_zoneValues; }
    void SetZoneValues(const ZoneValues& values) { m_zoneValues = values; }
    bool IsAlwaysDrawn() const { return m_alwaysDrawn; }
    void SetAlwaysDrawn(bool always) { m_alwaysDrawn = always; }

private:
    bool IsOutOfSight(float distance, float scale) const;
    bool HidesPlayer() const;

    const CJ8Transform* m_owner = nullptr;
    std::vector<CJ8ShapePartMesh> m_meshes;
    ZoneValues m_zoneValues;
    float m_viewBlockDistance = 0;
    float m_viewBlockHeight = 0;
    float m_alpha = 0;
    bool m_enabled = true;
    bool m_culled = false;
    bool m_inView = false;
    bool m_blocking = false;
    bool m_alwaysDrawn = false;
};
