#pragma once

#include "engine/character/J8TransformCollision.h"
#include "engine/fx/J8FXShapePart.h"

#include <span>
#include <vector>

// The solid geometry of an effect, or the path of a particle emitter. Templates come from
// CJ8Mng<CJ8FXShape> and are never played: each user ticks and draws a copy.
class CJ8FXShape : public CJ8TransformCollision, public Pooled<CJ8FXShape, 100>
{
public:
    static constexpr size_t kMaxParts = 16;

    CJ8FXShape() { AddType(ObjectType::ShapePart); }

    void Release() override;
    bool Load(LoadContext& file) override;
    bool Save(ByteWriter& file) override;
    // A template with more than kMaxParts parts gives a copy without any.
    void CopyFrom(const CJ8FXShape& source);

    // kAdvanceFrame goes on by the frame time, and starts over at the end.
    void SetFrameTime(float frame);
    // Follows the shape's own placement.
    const Matrix44& GetPlacement() const { return m_placement; }
    void SetPlacement(const Matrix44& placement) { m_placement = placement; }
    void SetRenderSwitches(const FXRenderSwitches& switches);

    // Shows the frame that SetFrameTime chose, whatever the argument.
    void Tick(float = kAdvanceFrame) override;
    void Render() const;

    // Unlike the base's box, this one is placed in the world.
    void CalcBoundingBox() override;
    Vector3 GetCentre();

    std::span<CJ8FXShapePart> Parts() { return m_parts; }

private:
    std::string KeySetFileName(std::string storedName) const override;
    std::string SecondMeshNameToSave() const;

    std::vector<CJ8FXShapePart> m_parts;
    Matrix44 m_placement;
    Matrix44 m_world;
    FXRenderSwitches m_switches;
};
