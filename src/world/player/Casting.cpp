/*
 * Times the local player's casts, which are skills, appraisals and harvests, and carries out what
 * each leads to. BeginCast starts the clock; Tick adds the time, gives up a cast whose conditions
 * have failed, and calls the method for its kind once the time is over. CancelCasting breaks a
 * cast off and can tell the server. The ending methods read the slot, target and skill, so Clear
 * comes after them.
 */
#include "world/player/Casting.h"

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "engine/sound/J8SoundMgr.h"
#include "net/EntryWait.h"
#include "net/PacketFields.h"
#include "net/commands/CombatCommands.h"
#include "net/commands/HouseCommands.h"
#include "net/commands/ItemCommands.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/SkillArea.h"
#include "world/items/ItemHooks.h"
#include "world/items/ItemRules.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int kMsgAppraisalCancelled = 879;

constexpr float kAppraisalSeconds = 3.5f;
constexpr float kHarvestSeconds = 3;

constexpr int kAppraisalEffect = 1177;
constexpr int kAppraisalSound = 11052;

// Then whoever was there when the cast began may leave the spot, or die.
bool IsCastAtSpot(int skillId)
{
    const SkillTableRow* skill = SkillTable::Find(skillId);
    // An unknown skill does not count as aimed at the ground, so Tick asks for its target.
    return skill && IsAimedAtGround(*skill);
}

// Whoever does anything else has given it up, but a blow from somebody is no such thing.
bool IsHarvesting(ActionType action)
{
    using enum ActionType;
    return IsOneOf(action, Harvest, SecondHarvest, Hit, Guard);
}
}  // namespace

CCasting::CCasting(CMyPlayer& me) : m_me(me) {}

void CCasting::BeginCast(CastKind newKind, float seconds)
{
    // Only the kind and the clock are set here. What the cast is aimed at is left to the caller.
    kind = newKind;
    total = seconds;
    elapsed = 0;
    countedAt = GetElapsedTime();
    running = true;
}

void CCasting::Clear()
{
    slot = 0;
    targetSid = skillId = 0;
    // A total of 0 is what keeps Tick from going on. The kind is left as it was, and means nothing
    // without a running cast.
    total = elapsed = 0;
    running = done = false;
}

void CCasting::OnAppraiseConfirmed()
{
    if (m_me.m_llMoney < offeredCost)
    {
        g_pMsgMgr->ShowWarning(kMessageCannotPay);
        return;
    }

    // This has to come before the slot is set, because Clear sets it to 0.
    CancelCasting(false);
    slot = offeredSlot;
    const ItemInstance* item = m_me.GetInvenItem(slot);
    // The copy lets SendAppraisal see whether the slot still holds the same item when the time is
    // over.
    m_appraised = item ? *item : ItemInstance{};
    BeginCast(CastKind::Appraisal, kAppraisalSeconds);
    m_me.GiveAction({ActionType::Cheer});
}

void CCasting::StartHarvest(int houseSid, Motion motion)
{
    targetSid = houseSid;
    m_harvest = motion;
    BeginCast(CastKind::Harvest, kHarvestSeconds);
}

bool CCasting::CancelCasting(bool silent)
{
    // Both answers are taken now, because Clear wipes what they are read from. The server hears of
    // it only if a cast was running and the caller did not ask for silence.
    const bool tellsServer = running && !silent;
    const bool wasAppraising = IsAppraising();
    // A leap or a blow that has come since goes on.
    if (running && m_me.GivesWayTo(ActionType::Stand))
        m_me.SetActionState(ActionState::Standing);
    if (tellsServer)
    {
        Send(Request(Command::Casting, CastingSub::Cancel));
        m_me.GiveAction({ActionType::Stand});
    }

    Clear();
    m_me.m_cast.effectId = 0;
    if (wasAppraising)
    {
        m_me.SetAction({ActionType::Stand});
        g_pMsgMgr->ShowWarning(kMsgAppraisalCancelled);
    }
    return tellsServer;
}

// ---- The end of a cast

void CCasting::Tick()
{
    if (!(total > 0))
        return;

    const TimePoint now = GetElapsedTime();
    // The exchange gives the last count and stores the new one: from 10.0 to 10.2 it adds 0.2
    // seconds.
    elapsed += now - std::exchange(countedAt, now);
    // A skill aimed at somebody is given up when its target can no longer be found.
    if (kind == CastKind::Skill && !IsCastAtSpot(skillId) && !FindCombatant(targetSid))
    {
        CancelCasting(false);
        return;
    }
    if (kind == CastKind::Harvest && !IsHarvesting(m_me.m_action.type))
    {
        // The server is told directly here. CancelCasting would also order the player to stand,
        // and so disturb the action that ended the harvest.
        SendCommand(Request(Command::Casting, CastingSub::Cancel));
        return Clear();
    }
    if (elapsed <= total)
        return;

    switch (kind)
    {
    case CastKind::Skill: ReleaseCastSkill(); break;
    case CastKind::Appraisal: SendAppraisal(); break;
    case CastKind::Harvest: SendHarvest(); break;
    }
    Clear();
}

void CCasting::ReleaseCastSkill()
{
    m_me.ClearClipQueue();
    m_me.m_bAdvanceNow = true;
    m_me.SetActionState(ActionState::Standing);
    // Set for the skill that is released below; Clear takes it back when Tick ends the cast.
    done = true;

    // The server, and whoever sees the caster, must not go on waiting for a skill that came to nothing.
    const bool atSpot = IsCastAtSpot(skillId);
    // Tick has just found this target, and the direct use of the pointer depends on that.
    const Vector3 aim = atSpot ? spot : FindCombatant(targetSid)->GetPosition();
    // The cast still counts as running here, which CancelCasting needs in order to tell the
    // server.
    if (m_me.ExecuteSkill(skillId, &aim, atSpot ? kNoSid : targetSid, true) != SkillResult::Sent)
        CancelCasting(false);
}

void CCasting::SendHarvest() const
{
    const int motion = static_cast<int>(m_harvest);
    SendCommand(Request(Command::House, HouseSub::Harvest).I32(targetSid).I32(motion));
    g_pMsgMgr->Trace(fmt::format("Send : SUB_HOUSE_HARVEST dwSocketID({}), dwAction({})", targetSid, motion));
}

void CCasting::SendAppraisal()
{
    const ItemInstance* item = m_me.GetInvenItem(slot);
    // An item that was moved, used up or replaced during the cast ends it without a request.
    if (!item || !IsSameItem(m_appraised, *item))
    {
        CancelCasting(false);
        return;
    }
    SendCommand(Request(Command::ItemAction, ItemSub::Appraise).U16(slot));
    if (g_ItemHooks.appraised)
        g_ItemHooks.appraised(slot);

    m_me.StartEffect(kAppraisalEffect, m_me.GetPosition());
    if (g_pSoundMgr)
        g_pSoundMgr->PlaySoundByID(kAppraisalSound, &m_me.GetPosition());
}
