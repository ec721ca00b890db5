#pragma once

#include "base/Math.h"
#include "base/TimePoint.h"
#include "ui/Pending.h"
#include "world/characters/Action.h"
#include "world/items/ItemInstance.h"

#include <cstdint>

class CMyPlayer;

enum class CastKind
{
    Skill = 0,
    Appraisal = 1,
    Harvest = 2,
};

// What the local player is casting.
class CCasting
{
public:
    explicit CCasting(CMyPlayer& me);
    CCasting(const CCasting&) = delete;
    CCasting& operator=(const CCasting&) = delete;

    void Tick();

    // There is a bar for it, unless it takes no time.
    bool IsCastingBarShown() const { return running && total != 0; }
    bool IsAppraising() const { return IsCastingBarShown() && kind == CastKind::Appraisal; }

    void BeginCast(CastKind newKind, float seconds);
    // True when the server has been told.
    bool CancelCasting(bool silent);
    void OnAppraiseConfirmed();
    // Starts the cast of a harvest, from 0. The body may be done with the motion earlier.
    void StartHarvest(int houseSid, Motion motion);

    CastKind kind = CastKind::Skill;
    int skillId = 0;
    int targetSid = 0;  // of a harvest, the house
    Vector3 spot;       // where a skill goes that is aimed at the ground
    uint16_t slot = 0;  // of the item that is appraised
    bool running = false;
    bool done = false;  // and its skill may be used
    float total = 0;
    float elapsed = 0;
    TimePoint countedAt;  // when `elapsed` last grew
    Pending request{3};   // to begin one

    // The appraisal that the player has been offered.
    uint16_t offeredSlot = 0;
    int64_t offeredCost = 0;

private:
    void ReleaseCastSkill();
    void SendAppraisal();
    void SendHarvest() const;
    void Clear();

    CMyPlayer& m_me;
    ItemInstance m_appraised;
    Motion m_harvest = Motion::None;
};
