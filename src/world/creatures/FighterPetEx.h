#pragma once

#include "world/creatures/FighterPet.h"

// A fighter for the battlefields. Whatever its mode, it goes only for an NPC of one of the warring sides
// that its owner has selected, and answers no attack.
class CFighterPetEx : public CFighterPet
{
public:
    void AddThreat(int /*sid*/, int /*amount*/) override {}

private:
    void UpdateTrace() override;
};
