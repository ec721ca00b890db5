#pragma once

#include "world/creatures/Creature.h"

// A creature that keeps a player company. It never walks: each appear record puts it in its next place.
class CCompanion : public CCreature
{
public:
    CCompanion();

    void Apply(const AppearInfo& info, const PetTableRow& row, bool refresh) override;
    void Tick() override;

private:
    void DrawOverheads() override { DrawPlate(); }
    void DrawPlate();
};
