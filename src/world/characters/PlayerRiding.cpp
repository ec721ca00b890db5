/*
 * Puts a player on a pet and takes it off again, and keeps the mount in step with its rider.
 * RefreshPet builds the mount and starts the mounting action, for which MountStart, MountHold and
 * MountJump play the clips. StartDismount starts the way back, DismountJump clears the riding
 * flag, and Dismount destroys the mount. m_bRiding and m_pMount are separate: a mount that fades
 * out still exists after its rider has got off.
 */
#include "base/Clock.h"
#include "base/Log.h"
#include "data/TableMgr.h"
#include "settings/OptionMgr.h"
#include "world/OwnPet.h"
#include "world/items/ItemSlots.h"
#include "world/movement/MoveController.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

namespace
{
constexpr int kMountStartClip = 141;
constexpr int kMountJumpClip = 142;
constexpr int kMountHoldClip = 143;
constexpr int kDismountJumpClip = 144;

constexpr float kMountShadowDistance = 15;
}  // namespace

void CPlayer::RefreshPet()
{
    const ItemInstance* item =
        IsMyPlayer() ? g_pMyPlayer->GetInvenItem(item_slot::kPet) : m_outfit.FindEquipRecord(item_slot::kPet);
    const PetTableRow* pet = item ? PetTable::Find(item->itemId) : nullptr;
    // A mount that fades out does not count, so getting on the same pet again during the fade
    // builds a new one.
    const bool isOnIt =
        IsRiding() && m_pMount && pet && m_pMount->GetTID() == pet->id && !m_pMount->IsFadingOut();
    if (!pet || pet->petType != PetType::Basic || isOnIt)
        return;

    MountPet({.tid = pet->id,
              .hp = pet->look[0],
              .mp = pet->look[1],
              .destination = GetPosition(),
              .position = GetPosition()});
    m_bRiding = true;

    if (IsMyPlayer())
    {
        g_pMyPlayer->m_casting.CancelCasting(false);
        SetRunLevel(RunLevel::None, false);
        for (const StateButton pace : {StateButton::Run, StateButton::LightStep})
            g_pMyPlayer->m_stateLights.Set(pace, false);
        g_OwnPet.barMode = PetBarMode::Hidden;
    }

    SetAction({ActionType::Mount});
    UpdateMotion();
    m_pMount->SetYaw(GetYaw(), true);
}

void CPlayer::MountPet(const AppearInfo& pet)
{
    m_pMount = std::make_unique<CHumanEntity>(EntityKind::Pet);
    m_pMount->CreatePetModel(pet, false);
    m_pMount->Model().GetOptions().noDistanceCull = true;  // it fades with its rider
    // Taken before ScaleMount, which multiplies this stored scale and not the current one, so
    // repeated calls do not add up.
    m_vMountBaseScale = m_pMount->Model().GetScale();

    if (IsMyPlayer())
        g_pMyPlayer->DressMount();
    m_pMount->BeginFadeIn();
    ScaleMount();
    m_pMount->SetAction({ActionType::Stand});
}

void CPlayer::StartDismount()
{
    if (!IsRiding())
        return;

    if (m_pMount)
        m_pMount->SetFadeState(FadeState::StartFadeOut);
    SetAction({ActionType::Dismount});
    UpdateMotion();
}

void CPlayer::Dismount(bool keepRiding)
{
    if (!m_pMount)
        return;

    // Whoever has got off walks on while the mount fades.
    const bool isOff = m_pMount->IsFadingOut();
    m_pMount.reset();
    if (!keepRiding)
        m_bRiding = false;
    if (!IsMyPlayer() || isOff)
        return;

    // Losing a mount that was not fading stops the local player where it stands. One who was
    // walking keeps walking; any other mode takes the learned level, so level 5 gives Middle and
    // Run, and no movement art gives None and Walk.
    const RunLevel level = m_moveMode == MoveMode::Walk ? RunLevel::None : GetLearnedRunLevel();
    SetRunLevel(level, level != RunLevel::None);
    Mover().MoveTo(MoveRecord::StandAt(GetPosition()), GetElapsedTime());
}

RunLevel CPlayer::GetLearnedRunLevel()
{
    if (!g_SkillBook.MovementArt())
        return RunLevel::None;

    const int level = g_SkillBook.GetMovementLevel();
    if (level <= 4)
        return RunLevel::Low;
    return level <= 8 ? RunLevel::Middle : RunLevel::High;
}

void CPlayer::SetRunLevel(RunLevel level, bool running)
{
    m_runLevel = level;
    m_moveMode = running ? MoveMode::Run : MoveMode::Walk;
}

void CPlayer::SetPosition(const Vector3& position)
{
    CHumanEntity::SetPosition(position);
    PlaceStall();
    if (!IsRiding())
        return;

    if (m_pMount)
        m_pMount->SetPosition(position);
    else
    {
        // The flag without a mount is cleared here, or the same message would be logged at each
        // move.
        m_bRiding = false;
        WriteLog("팻을 타고 있는데 팻 클래스가 존재하지 않는다.! \n");
    }
}

void CPlayer::SetLeaving(bool leaving)
{
    CHumanEntity::SetLeaving(leaving);
    if (m_pMount)
        m_pMount->SetLeaving(leaving);
}

// ---- Getting on and off

void CPlayer::MountStart()
{
    if (!m_pMount)
        return;

    LookAt(m_pMount.get(), true);
    m_pMount->LookAt(this, true);
    QueueClip({kMountStartClip});
}

void CPlayer::MountHold()
{
    SetActionState(ActionState::Mounting);  // or an order that waits would come before the jump
    QueueClip({kMountHoldClip});
}

void CPlayer::MountJump()
{
    StartMountingJump(kMountJumpClip);
}

void CPlayer::DismountJump()
{
    if (!StartMountingJump(kDismountJumpClip))
        return;

    // Reached only when the jump has started, which also proves that the mount exists.
    // StartDismount may already have begun the fade, and it must not start over.
    m_bRiding = false;
    if (!m_pMount->IsFadingOut())
        m_pMount->SetFadeState(FadeState::StartFadeOut);
}

bool CPlayer::StartMountingJump(int clip)
{
    // Checked before anything changes, so a jump that cannot start leaves the action and the
    // stored move as they were.
    if (!m_pMount || !m_chr.GetAnimClip(clip))
        return false;

    BeginAction(ActionState::Mounting);
    m_vMoveStart = GetPosition();
    m_vJumpTarget = m_action.point;
    m_fMoveStart = GetElapsedTime();
    QueueClip({clip});
    return true;
}

// ---- The mount follows its rider

void CPlayer::PlayMountClip()
{
    // Needs a mount, as the pointer is used unchecked. In Motion::Move or Motion::Approach with a
    // mode other than the three below, no new clip is started.
    const auto play = [this](int clip) { m_pMount->PlayClip({.clip = clip, .interrupt = true}); };
    switch (GetMotion())
    {
    case Motion::Move:
    case Motion::Approach:
        if (m_moveMode == MoveMode::Walk || m_moveMode == MoveMode::Run || m_moveMode == MoveMode::LightStep)
            play(m_pMount->GetRunClip());
        break;
    case Motion::MeleeAttack: play(m_pMount->GetAttackClip()); break;
    case Motion::Hit: play(m_pMount->GetHitClip()); break;
    case Motion::Guard: play(m_pMount->GetGuardClip()); break;
    case Motion::ReadyAttack: play(m_pMount->GetReadyClip()); break;
    default: play(m_pMount->GetStandClip()); break;
    }
}

void CPlayer::RenderMount()
{
    const bool isNear =
        g_pMyPlayer && m_pMount->GetPosition().Distance(g_pMyPlayer->GetPosition()) <= kMountShadowDistance;
    m_pMount->Model().GetOptions().castShadow = g_pOptionMgr->characterShadows && isNear;

    // The view test is on the rider's model, not on the mount's. While the local player's class
    // change is being presented, no mount is drawn.
    if (IsInView(m_chr) && !(g_pMyPlayer && g_pMyPlayer->m_classChange.presenting))
        m_pMount->Render();
}
