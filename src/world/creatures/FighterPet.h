#pragma once

#include "base/TimePoint.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetSkill.h"
#include "world/creatures/PetTargetTable.h"
#include "world/creatures/StateMachine.h"
#include "world/creatures/TimedEventTable.h"
#include "world/flight/DamageNumerals.h"
#include "world/movement/GridCell.h"
#include "world/overhead/OverheadLabel.h"

struct SkillPhase;

// A pet that fights. On its owner's client it decides where to go and whom to attack, and asks the server;
// on every client it plays the actions that come back.
class CFighterPet : public CPet, public CStateMachine
{
public:
    CFighterPet();

    // FighterPet.cpp

    void Apply(const AppearInfo& info, const PetTableRow& row, bool refresh) override;
    void Tick() override;
    bool SetMove(const TrackRecord& track) override;
    void PlayClip(const ClipEntry& entry) override;
    void ShowDamage(int sid, int style) override;
    void SetPlateInfo(const std::string& name, uint8_t faction, int guildId) override;

    // FighterPetMind.cpp

    void SetMode(PetMode mode) override;
    void SetCombatFlag(bool on) override;
    void AddThreat(int sid, int amount) override { m_targets.AddThreat(sid, amount); }
    void ForgetTarget(int sid) override { m_targets.RemoveTarget(sid); }
    int GetTargetSID() const { return m_targets.GetTarget(); }

protected:
    virtual void UpdateTrace();
    // Makes the owner's target the pet's, if it may be fought.
    void AdoptTarget(const CLifeEntity& selected);
    // Closes in on the target, or turns to attacking or following.
    void Pursue();

private:
    // Of a skill's row.
    enum Phase
    {
        kCastPhase,
        kChargePhase,
        kFinishPhase,
    };

    // FighterPet.cpp
    void CreateSkills();
    void TakeReportedMove(const AppearInfo& info, bool refresh);
    void FollowOwnersRank();
    bool IsAwake() const;
    void DrawOverheads() override;
    void DrawPlate();

    // FighterPetMind.cpp
    void OnTickBegin() override;
    void UpdateRegionCell();
    void BackToMove();
    bool IsFarFromOwner(float distance) const;
    bool HasStrayed() const;
    void UpdateMove();
    Vector3 GetFollowPoint(const CLifeEntity& owner) const;
    void SendMove(const Vector3& point, float speed);
    void SearchTarget();
    bool CheckTarget();
    bool IsTargetOutOfRange() const;
    std::optional<Vector3> GetApproachPoint(const Vector3& target);
    void UpdateAttack();
    bool IsTargetAttackable();
    void AttackStep();
    void FilterCandidates(std::set<int>& sids, bool friendly) const;
    void SendAttack();
    void SendSkill(const CPetSkill& skill, const std::set<int>& sids);

    // FighterPetActions.cpp
    void ProcessMotion() override;
    void Die() override;
    bool FaceTarget(const Action& action);
    void PlayAttack(bool ready);
    bool StartSkillCast();
    bool StartSkillCharge();
    bool StartSkillFinish();
    bool StartDash(const SkillPhase& phase);
    int GetChargeClip(int rowClip) const;
    void TickActionState();
    void UpdateLocalMove();
    void UpdateAttackHit();
    void UpdateMultiHit();
    void UpdateProjectile();
    int GetProjectileId() const;
    void UpdateDash();
    void UpdateCharge();
    void UpdateSink();
    void ShowSkillHits(const SkillTableRow& skill);
    void ShowSkillHit(const SkillTableRow& skill, CLifeEntity& target);

    // Asked for while the pet is rooted, and so entered when it may go again.
    const CNamedState m_stand{.name = "Stand", .update = [this] { RequestState(m_move); }};
    const CNamedState m_move{.name = "Move", .update = [this] { UpdateMove(); }};
    const CNamedState m_trace{.name = "Trace", .update = [this] { UpdateTrace(); }};
    // Whatever is asked for, an attack ends in tracing.
    const CNamedState m_attack{
        .name = "Attack", .update = [this] { UpdateAttack(); }, .leave = [this] { RequestState(m_trace); }};
    TimePoint m_nextThought;
    CPetTargetTable m_targets;
    CTimedEventTable m_Events;
    std::vector<std::unique_ptr<CPetSkill>> m_Skills;
    GridCell m_regionCell;  // as last reported
    Vector3 m_vMoveTarget;
    int m_unreachableSid = kNoSid;  // it had no way to this one, and looks beyond it
    uint8_t m_byAttackIndex = 0;    // of the human form's last request
    bool m_owesBlow = false;        // it has helped, and strikes before it helps again

    const SkillTableRow* m_pSkill = nullptr;
    float m_skillMoveSpeed = 0;
    bool m_projectileLaunched = false;
    float m_sinkDelay = 0;
    float m_heightAtDeath = 0;

    std::optional<std::pair<int, uint8_t>> m_ownersRank;  // and the class of its title, as shown
    DamageNumerals m_numerals;
    OverheadLabel m_skillLabel{OverheadLabel::Style::SkillName};
    float m_plateHeight = 0;
};
