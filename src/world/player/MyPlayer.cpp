// The local player's set-up, and the small services that packets and windows ask of it.

#include "world/player/MyPlayer.h"

#include "base/Clock.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "world/OwnPet.h"
#include "world/characters/CharacterHooks.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/items/DropedItemMgr.h"
#include "world/movement/MoveController.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayerRequests.h"
#include "world/player/SkillBook.h"

#include <algorithm>

namespace
{
constexpr int kMsgNotYourItem = 1036;
constexpr size_t kSecondPetSlot = 1;

constexpr int kCostumedSlots[] = {item_slot::kHead, item_slot::kFace, item_slot::kClothes, item_slot::kBoots};
}  // namespace

CMyPlayer::CMyPlayer()
{
    m_kind = EntityKind::MyPlayer;
    m_iAttackRepeat = kRepeatingAttack;
    m_info.nextLevelExperience = 100;
    g_pMyPlayer = this;
}

CMyPlayer::~CMyPlayer()
{
    // The class change works on this player by reference, so it is dropped while the body is whole
    // and g_pMyPlayer still leads to it.
    m_classChange.Abandon();
    g_pMyPlayer = nullptr;
}

bool CMyPlayer::ApplyOwnCharacterInfo(const CharacterInfo& info)
{
    // When the common part is refused, nothing that belongs only to the local player is touched.
    if (!ApplyCharacterInfo(info, false))
        return false;

    m_autoMove.SetUp();
    m_duel.End();

    std::ranges::copy(info.attributeBonuses, m_attributeBonuses.begin());
    m_llMoney = info.money;
    m_byFaction = info.faction;
    // Destination and mover are both set to the new place, or a walk from before would still have
    // its old goal.
    m_move.destination = info.position;
    Mover().MoveTo(MoveRecord::StandAt(info.position), GetElapsedTime());

    if (g_pLifeEntityMgr)
        SetPKState(info.pkState, info.titleClass);
    // A plate shows the faction here only for a player without a guild.
    if (m_iMunpaId == kNoGuild && GetPlate())
        GetPlate()->SetFaction(m_byFaction);
    ApplySizeState(m_iFuryState);
    return true;
}

// ---- Looks

void CMyPlayer::SetWeaponPartsStyle(uint8_t costumeMask)
{
    m_byCostumeMask = costumeMask;
    for (const int slot : kCostumedSlots)
        m_outfit.LoadEquipPart(slot);
}

void CMyPlayer::OnHudHidden(bool hidden)
{
    if (IsRiding() && GetMount())
        GetMount()->SetHidden(hidden);
}

// ---- Values that windows show

void CMyPlayer::SetPetSlotFlag(size_t index, bool on)
{
    if (index >= g_OwnPet.slotFlags.size())
        return;

    g_OwnPet.slotFlags[index] = on;
    // Only index 1 also reaches a pet in the world, if it is out. For any other index just the
    // stored flag changes.
    if (CPet* pet = index == kSecondPetSlot && g_pPetMgr ? g_pPetMgr->FindBySlot(kSecondPetSlot) : nullptr)
        pet->m_bShown = on;
}

// ---- Items

void CMyPlayer::RequestPickUp()
{
    // Ground items are looked up by 16 bits, so the wider sid of the action is cut to fit.
    const auto groundId = static_cast<uint16_t>(m_action.targetSid);
    const CDropedItem* dropped = g_pDropedItemMgr ? g_pDropedItemMgr->Find(groundId) : nullptr;
    if (!dropped)
        return;

    // A negative owner means that anyone may take it.
    if (dropped->GetOwner() >= 0 && dropped->GetOwner() != GetSID())
        g_pMsgMgr->ShowWarning(kMsgNotYourItem);
    else
        CDropedItemMgr::RequestPickUp(dropped->GetItem());
}

void CMyPlayer::MarkPickUpSent()
{
    m_interaction.pickUp.Restart();
}

void CMyPlayer::StartSkillFromItem(int skillId)
{
    m_skillInHand.id = skillId;
    // The target chosen for the item is used up here, so the next item can't strike it by mistake.
    // Without one the skill starts with kNoSid.
    m_skillInHand.targetSid = std::exchange(m_skillInHand.itemTargetSid, kNoSid);
    m_skillInHand.point = GetPosition();
    m_skillInHand.needsOtherWeapon = false;

    // The player gets up before the skill goes out, and the end of the meditation is given as an
    // action of its own.
    if (m_bMeditating)
    {
        StandUpFromMeditation();
        GiveAction({ActionType::EndMeditation});
    }
    BreakOffMove();
    m_move.purpose = MovePurpose::Plain;
    // Another skill may be about to hit those that it has named.
    const auto named = std::exchange(m_hitTargets, {static_cast<uint16_t>(m_skillInHand.targetSid)});
    SendSkill();
    // Put back only after SendSkill, so that during the call the item's target is the only one
    // named.
    m_hitTargets = named;
    // A skill from an item is not followed by repeated blows.
    m_attack.repeats = false;
}
