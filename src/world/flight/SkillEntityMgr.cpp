/*
 * Owns the skill projectiles and is reachable through the global pointer while it lives. One that
 * ends its flight in a Tick is reported and erased in the next, and so is one that was inactive
 * from the start.
 */
#include "world/flight/SkillEntityMgr.h"

CSkillEntityMgr::CSkillEntityMgr()
{
    g_pSkillEntityMgr = this;
}

CSkillEntityMgr::~CSkillEntityMgr()
{
    g_pSkillEntityMgr = nullptr;
}

void CSkillEntityMgr::Add(const CLifeEntity& caster, const SkillShot& shot)
{
    m_entities.emplace_back(caster, shot);
}

void CSkillEntityMgr::Tick()
{
    for (auto entity = m_entities.begin(); entity != m_entities.end();)
    {
        if (entity->IsActive())
        {
            entity->Tick();
            ++entity;
        }
        else
        {
            entity->Report();
            entity = m_entities.erase(entity);
        }
    }
}

void CSkillEntityMgr::RemoveCaster(const CLifeEntity& caster)
{
    m_entities.remove_if([&](const CSkillEntity& entity) { return entity.IsCastBy(caster); });
}
