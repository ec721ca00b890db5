#pragma once

#include "engine/fx/FXEmitterRecord.h"
#include "engine/fx/J8FXPart.h"
#include "engine/fx/J8FXParticle.h"
#include "engine/fx/J8FXShape.h"

#include <memory>
#include <vector>

// Releases bursts of camera-facing quads. It owns a fixed number of particles, each either live or free,
// so nothing is allocated while it plays.
class CJ8FXParticlePart final : public CJ8FXPart, public Pooled<CJ8FXParticlePart, 100>
{
public:
    CJ8FXParticlePart();

    bool Load(LoadContext& file) override;
    bool Save(ByteWriter& file) override;
    void CopyFrom(const CJ8FXPart& source) override;

    void Reset() override;
    void Play() override;
    bool Tick() override;
    void Render() override;

    std::optional<Vector3> GetPosition() override { return EmitterPosition(); }

private:
    // Even one whose time is over within a single long frame gives its first burst.
    bool IsFinished() const override { return !m_owesBurst && m_live.empty(); }

    void CreateParticles();
    void CreatePath();
    Vector3 EmitterPosition() const { return m_position * OwnerRotation() + m_worldPosition; }
    Vector3 PathScale() const { return m_path ? m_path->GetScale() : Vector3{1, 1, 1}; }
    void MoveAlongPath();

    void EmitWhenDue();
    void Emit();
    void EmitCone(CJ8FXParticle& particle) const;
    void EmitToTarget(CJ8FXParticle& particle) const;
    Vector3 RandomOffset() const;

    void UpdateParticles();
    bool IsDead(const CJ8FXParticle& particle) const;
    Color ColorOf(const CJ8FXParticle& particle) const;
    void BuildQuad(CJ8FXParticle& particle) const;
    void RecycleParticle(CJ8FXParticle& particle);

    FXEmitterRecord m_record;
    std::vector<CJ8FXParticle> m_particles;
    std::vector<CJ8FXParticle*> m_live;  // oldest first
    std::vector<CJ8FXParticle*> m_free;  // the next to be emitted first
    float m_unspentTime = 0;             // not yet enough for a frame
    float m_sinceLastBurst = 0;
    bool m_owesBurst = false;  // its first, since it began to play
    Vector3 m_boxScale{1, 1, 1};

    ResourceRef<CJ8FXShape> m_pathTemplate;
    std::unique_ptr<CJ8FXShape> m_path;
    Vector3 m_pathOffset;
};
