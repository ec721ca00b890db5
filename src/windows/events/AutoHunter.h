#pragma once

#include "base/Math.h"
#include "base/TimePoint.h"
#include "ui/Pending.h"
#include "world/characters/ServerId.h"
#include "world/items/ItemInstance.h"
#include "world/player/SkillInHand.h"

#include <optional>
#include <utility>
#include <vector>

class CLifeEntity;

// Plays in the player's place while g_AutoHunt.running: every half a second it uses what the body needs,
// picks up loot, chooses a target, and strikes or walks on. It goes by the options in g_AutoHunt.
class CAutoHunter
{
public:
    // As a share of the gauge that fights fill and that ends the hunt when it is empty.
    static int GaugePercent();

    CAutoHunter();
    CAutoHunter(const CAutoHunter&) = delete;
    CAutoHunter& operator=(const CAutoHunter&) = delete;
    ~CAutoHunter();

    // ---- The hunt as a whole (AutoHunterOrders.cpp)

    // Asks the server to begin or end it. False, after saying why, when there can be none here or now.
    static bool SendStartStop(bool on);
    // It has begun or ended.
    void OnAutoHuntingState(bool on);
    // The character, which may be null, has struck the player, who has no target.
    static void CheckTarget(const CLifeEntity* attacker);

    // Once a frame.
    void Tick();
    void AutoHuntStep();

    // ---- Skills (AutoHunterSkills.cpp)

    // The server has taken a skill of the player's. A waiting click is dropped unless it is kept.
    void ResetAutoFailures(bool keepClick);
    void OnSkillUsed(int32_t skillId);
    // The server has refused the last one, which is not tried again in this hunt.
    void BlockLastAutoSkill();

private:
    struct AutoSkill
    {
        int32_t id;
        size_t choice;  // its number in the options
        TimePoint readyTime;
    };

    void Start();
    void Stop();
    void Hunt();
    void RequestStop();
    void StrikeBack();
    void PickUpLoot();
    bool LeaveIfStuck(TimePoint now);
    bool FindTarget();
    // Whether the player wants to leave so weak a player alone.
    static bool Spares(const CLifeEntity& player);
    // The player's orders and target are void.
    void StartOver();
    static void WalkOn();
    static void WalkHome();

    // False when the target has not come nearer for a while. Monsters are given the time they need.
    bool CheckChase(const CLifeEntity& target);
    // False when it has not lost any health for a minute: perhaps the server knows nothing of it.
    bool CheckFight(const CLifeEntity& monster);

    // AutoHunterItems.cpp
    // False when the player should go on resting.
    bool AutoUseItems(TimePoint now);
    // What the body or the pet needs most; null when nothing can be used.
    const ItemInstance* ChooseItem(TimePoint now);
    const ItemInstance* ChoosePetItem(TimePoint now) const;
    // True when the server has been asked.
    bool Use(const ItemInstance& item, TimePoint now);
    // The player's item as it is now. Null when it is gone, or was refused a moment ago.
    const ItemInstance* FindReady(const ItemInstance& chosen, TimePoint now) const;
    const ItemInstance* FindUsable(size_t item, TimePoint now) const;
    bool IsTimeShort();
    bool IsTimedItemDue(TimePoint now);
    void GoHomeWhenFull(TimePoint now);

    // AutoHunterSkills.cpp
    void ListSkills();
    bool AutoSkillStep();
    bool UseFuryAutoSkill();
    std::optional<bool> TrySkill(size_t index);
    bool IsAutoSkillBlocked(size_t index) const;
    bool AdvanceAutoSkill();
    int GetNextAutoSkill() const;
    // False when it is given up.
    bool OnAutoFailure(SkillResult result);

    TimePoint m_nextStep;
    bool m_awaitsBlow = false;
    Pending m_stopRequest;
    int m_savedAttackRepeat = 0;
    bool m_lootPaused = false;

    // Where the player stood a minute ago.
    Vector3 m_checkPosition;
    TimePoint m_checkTime;

    int m_chasedSid = kNoSid;
    float m_chaseDistance = 0;
    TimePoint m_chaseTime;

    std::pair<int, int> m_fought{kNoSid, 0};  // a monster's SID and its health
    TimePoint m_foughtSince;

    std::vector<AutoSkill> m_skills;
    size_t m_cursor = 0;
    std::optional<size_t> m_lastSkill;  // an index in m_skills, as are the blocked ones
    std::vector<size_t> m_blockedSkills;
    int m_reachFailures = 0;
    int m_actFailures = 0;
    std::optional<TimePoint> m_furySentAt;

    struct Try
    {
        ItemInstance item;  // as it was; an item that is used changes
        TimePoint time;
    };
    std::vector<Try> m_tries;
    TimePoint m_lastTry;

    std::optional<TimePoint> m_timedUse;
    uint32_t m_secondsAtUse = 0;  // how much time was left when more was last taken
    std::optional<TimePoint> m_homeAskedAt;
};
inline CAutoHunter* g_pAutoHunter = nullptr;
