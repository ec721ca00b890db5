#pragma once

#include "world/characters/LifeEntity.h"

struct AnimalPositionRow;

// A creature that is only scenery: it wanders about its place, and the server knows nothing of it.
class CAnimalEntity : public CLifeEntity
{
public:
    CAnimalEntity() : CLifeEntity(EntityKind::Animal) {}

    // False when the animal table lacks its row.
    bool Create(const AnimalPositionRow& place);

    void Tick() override;
    bool IsLifeNormal() const override { return false; }
    int GetStandClip() const override;
    int GetWalkClip() const override;

private:
    void ProcessMotion() override;
    void StartMove(bool interrupt) override;
    void MoveUpdate() override;
    void Wander();

    Vector3 m_wanderCentre;
    int m_wanderRadius = 0;
};
