#pragma once

#include "base/ByteReader.h"
#include "base/TimePoint.h"
#include "world/characters/Action.h"

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

class CHumanEntity;
class CLifeEntity;
class CPlayer;
struct AppearInfo;
struct ItemInstance;
struct PlayerAppearInfo;

// What a floating damage number is about, which decides its look.
enum class DamageCode
{
    None = 0,
    PlayerSkill = 1,
    NpcAttack = 2,
    NpcSkill = 3,
    PetAttack = 4,
    PetSkill = 5,
    OverTime = 6,
};

enum class TargetSearch
{
    Enemy = 0,
    OwnSide = 3,
    Any = 5,
};

// Owns the players, NPCs, houses and animals in view, and lists the local player among them. Pets and
// companions have their own managers.
class CLifeEntityMgr
{
public:
    using Characters = std::map<int, CLifeEntity*>;

    CLifeEntityMgr();
    CLifeEntityMgr(const CLifeEntityMgr&) = delete;
    CLifeEntityMgr& operator=(const CLifeEntityMgr&) = delete;
    ~CLifeEntityMgr();

    // Looking up

    CLifeEntity* Find(int sid) const;
    // Null also when the character is of another class.
    CHumanEntity* FindHuman(int sid) const;
    CPlayer* FindPlayer(int sid) const;
    // By rising SID.
    const Characters& All() const { return m_characters; }
    // Walks from the start: to visit them all, use All.
    CLifeEntity* GetAt(int index) const;
    // Of another player.
    int FindSIDByTID(int tid) const;
    CPlayer* FindPlayerByTID(int tid) const;
    ShopState GetShopStateOf(int sid) const;
    void CollectInRange(const Vector3& centre, float radius, std::set<int>& sids) const;
    // The cone opens against the direction.
    void CollectInCone(const Vector3& direction, const Vector3& origin, float radius,
                       std::set<int>& sids) const;

    // Membership. Nothing here deletes or drops the local player, and nothing takes its SID.

    // Replaces whatever had the SID. Null when that is the local player.
    CLifeEntity* Add(std::unique_ptr<CLifeEntity> character);
    void Delete(int sid);
    void Clear();
    // Lists the local player under the new SID, which becomes its own.
    void ChangeMySID(int oldSid, int newSid);
    // Lists the local player under the SID that it has, and under no other.
    void AddMyPlayer();
    void RemoveMyPlayer();
    bool AddOrUpdateNpc(const AppearInfo& info);
    bool AddOrUpdatePlayer(PlayerAppearInfo info);
    // What the record says that the player is at. False when that is nothing but standing.
    bool StartReportedAction(CPlayer& player, const PlayerAppearInfo& info);

    // Each frame (LifeEntityMgrFrame.cpp)

    void Tick();
    void UpdateFades();
    void Render();
    // The local player has entered this 32-unit cell. False for one outside the terrain.
    bool SetVisibleCells(int cellX, int cellZ);

    // Costly work waits here, and one record is served each frame.

    struct RawPacket
    {
        Bytes body;  // from its command on
        void (*receive)(ByteReader& in);
    };
    // What brings the player into view or takes it away.
    static void QueueRaw(int sid, RawPacket packet);
    // Whether such a packet of the player's still waits. What is told of the player meanwhile waits with it.
    static bool IsQueued(int sid);
    static void QueueNews(int sid, RawPacket news);
    static void QueueDeferred(int sid, uint8_t level, const ItemInstance& item);
    static bool RemoveDeferred(int sid);
    static void ClearRawQueue();
    static void ClearDeferredQueue();

    // Picking and the target (LifeEntityMgrTarget.cpp)

    CLifeEntity* Pick(int x, int y);
    int GetTargetSID() const { return m_targetSid; }
    // Null also when the target is a pet or a companion.
    CLifeEntity* GetTarget() const { return Find(m_targetSid); }
    // kNoSid selects nothing.
    void SelectTarget(int sid);
    bool SelectNearestTarget(TargetSearch search);
    // Gives the index of the colour, from 0 for far above the local player to 6 for far below.
    int SetNameColourByLevel(CLifeEntity& character, int level) const;
    void ShowDebugNameTags(GMMode mode);

    // Acting on one character (LifeEntityMgrServices.cpp)

    bool SetActionOf(int sid, const Action& action, bool toMount = false);
    // False when the struck one is absent, or holds a hit result for the attacker.
    bool ReactToHit(int attackerSid, int struckSid);
    // Starts or ends meditation; `alternate` skips sitting down.
    void SetStance(int sid, bool on, bool alternate);
    void ShowDamageOf(int sid, int value);
    void ShowDamageValue(int sid, int value);
    void SetPKStateOf(int sid, int state, uint8_t titleClass);
    void SetShopStateOf(int sid, ShopState state, const std::string& title);
    void RefreshEquipment(int sid);
    void ApplyEquipment(int sid, const ItemInstance& item, int equipmentKind, int level, bool deferred);
    // False when it does not show.
    bool OnLevelUp(int sid);
    // The state is the gate's MP. Without hit points (`standing`) it counts as broken down.
    void SetGateState(CLifeEntity& gate, int state, bool standing, bool quiet);
    // -1 is a plain attack, and -2 damage over time.
    static DamageCode RelationCode(int attackerSid, int skillId);

    bool m_bShowNames;

private:
    void ServeQueues();
    void FollowMyOptionsAndSide();
    void ShowHoverMark(CLifeEntity& character) const;
    void UpdateMissedMark(CLifeEntity& character) const;
    void MarkPicked(CLifeEntity& character) const;
    bool IsMySid(int sid) const;
    void Erase(int sid);

    Characters m_characters;
    std::map<int, std::unique_ptr<CLifeEntity>> m_owned;  // all but the local player
    int m_targetSid = kNoSid;
    std::optional<TimePoint> m_lastServed;
    bool m_shownEffects = true;  // whether the others' effects are on
    int m_myCamp = kNoCamp;      // by which the others were last judged
};

inline CLifeEntityMgr* g_pLifeEntityMgr = nullptr;

// A pet, or else a character of the manager: what can be attacked. Null when absent.
CLifeEntity* FindCombatant(int sid);
// The same, with companions.
CLifeEntity* FindEntity(int sid);

// The cone opens against the direction.
bool IsInCone(const Vector3& point, const Vector3& direction, const Vector3& origin, float radius);

// Tells the server that the local player's blow or skill of this number has been shown. Nobody else's is
// reported, nor one without a number.
void SendHitSync(int attackerSid, std::optional<uint8_t> hitNumber);
