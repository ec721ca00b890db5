#pragma once

#include "engine/fx/FXColorTable.h"
#include "engine/fx/J8FXPart.h"
#include "engine/fx/J8FXShape.h"

#include <memory>

// Shows an effect shape that moves, spins, grows and scrolls its textures.
class CJ8FXModelPart final : public CJ8FXPart
{
public:
    CJ8FXModelPart();

    // A shape that cannot be loaded is no failure: the part then shows nothing.
    bool Load(LoadContext& file) override;
    bool Save(ByteWriter& file) override;
    void CopyFrom(const CJ8FXPart& source) override;

    void Reset() override;
    void Play() override;
    bool Tick() override;
    void Render() override;

    std::optional<Vector3> GetPosition() override { return m_shape->GetPlacement().GetPos(); }

private:
    struct Record
    {
        std::string shapeFile;
        bool scrollsUv = false;
        Vector2 uvSpeed;
        bool loopsTextures = false;
        float frameRate = 30;
        Vector3 scale{1, 1, 1};
        Vector3 scaleVelocity;
        Vector3 scaleAcceleration;
        FXColorTable colors;
    };

    void ReadRecord(LoadContext& file);
    Vector3 TemplateScale() const;
    void CreateShape();
    float ShapeFrame() const;
    Matrix44 NextPlacement();

    Record m_record;
    ResourceRef<CJ8FXShape> m_template;
    std::unique_ptr<CJ8FXShape> m_shape = std::make_unique<CJ8FXShape>();
    Vector3 m_scaleVelocity;
};
