#pragma once

#include "base/Math.h"
#include "engine/fx/FXRef.h"

#include <optional>

class CLifeEntity;
struct SkillTableRow;

struct SkillShot
{
    int32_t skillId = -1;
    int32_t flightEffect = 0;
    int targetSid = -1;
    Vector3 start{};
    Vector3 aim{};                       // only gives the first direction
    std::optional<uint8_t> hitNumber{};  // which hit of the local player it reports to the server
};

// The flying part of a projectile skill.
class CSkillEntity
{
public:
    // It is inactive from the start when the skill does not fly or its effect cannot start.
    CSkillEntity(const CLifeEntity& caster, const SkillShot& shot);
    CSkillEntity(const CSkillEntity&) = delete;
    CSkillEntity& operator=(const CSkillEntity&) = delete;
    ~CSkillEntity() { m_effect.Stop(true); }

    bool IsActive() const { return m_active; }
    bool IsCastBy(const CLifeEntity& character) const { return m_caster == &character; }

    void Tick();
    // Tells the server of the local player's hit, if this entity is one that reports.
    void Report() const;

private:
    // False when the flight is over.
    bool Update();
    void Arrive(const SkillTableRow& skill, const CLifeEntity& caster, CLifeEntity& target,
                const Vector3& aim);

    const CLifeEntity* m_caster;  // only compared: a mount or a preview may have the caster's id
    int m_casterSid;
    int m_targetSid;
    int32_t m_skillId;
    Vector3 m_position;
    FXRef m_effect;
    bool m_active = false;
    std::optional<uint8_t> m_hitNumber;
};
