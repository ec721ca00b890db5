#pragma once

#include "world/flight/SkillEntity.h"

#include <list>

// The skill projectiles in flight.
class CSkillEntityMgr
{
public:
    CSkillEntityMgr();
    CSkillEntityMgr(const CSkillEntityMgr&) = delete;
    CSkillEntityMgr& operator=(const CSkillEntityMgr&) = delete;
    ~CSkillEntityMgr();

    // Once for each target.
    void Add(const CLifeEntity& caster, const SkillShot& shot);
    void Tick();
    // Drops a character's projectiles without a hit or a report. Safe from its destructor.
    void RemoveCaster(const CLifeEntity& caster);
    size_t GetCount() const { return m_entities.size(); }

private:
    std::list<CSkillEntity> m_entities;  // the oldest first
};

// Null outside a zone; characters outlive it.
inline CSkillEntityMgr* g_pSkillEntityMgr = nullptr;
