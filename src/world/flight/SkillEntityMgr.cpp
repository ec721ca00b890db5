#include "world/flight/SkillEntityMgr.h"

#include <algorithm>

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
    const bool isFirst = std::ranges::none_of(m_entities, [&](const CSkillEntity& other) {
        return other.IsCastBy(caster) && other.GetSkillId() == shot.skillId;
    });
    m_entities.emplace_back(caster, shot, isFirst);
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
