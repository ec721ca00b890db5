#pragma once

#include "world/creatures/CreatureMgr.h"

// Owns every companion in view. A player has at most one, whose id is its own plus 17500.
class CCompanionMgr : public CCreatureMgr
{
public:
    CCompanionMgr();
    ~CCompanionMgr() override;

    CLifeEntity* Find(int sid) const;
    static bool IsMine(int sid);
    // The local player has entered this 32-unit cell: those outside the cells around it fade out.
    // False for a cell outside the terrain.
    bool CullByCell(int cellX, int cellZ);

private:
    std::unique_ptr<CCreature> Make(int sid, const PetTableRow& row) const override;
    void UpdateMissedMark(CCreature& companion, bool selected) const override;
};

inline CCompanionMgr* g_pCompanionMgr = nullptr;
