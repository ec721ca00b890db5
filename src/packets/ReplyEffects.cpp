/*
 * Carries out the effects that packet handlers have in common: actions of characters, lines about
 * gains and losses, changes to the bag, sounds and warps. The functions keep no state of their own
 * and work on the global managers. Terrain and regions may be absent, and the functions that use
 * them test for that.
 */
#include "packets/ReplyEffects.h"

#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "engine/world/J8Terrain.h"
#include "settings/OptionMgr.h"
#include "windows/shell/Money.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/creatures/RegionMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessageGotMoney = 10028;
constexpr int32_t kEffectWarp = 908;
constexpr int32_t kSoundWarp = 79;
constexpr int kFullMotionBlur = 2;
}  // namespace

bool GiveAction(int sid, const Action& action)
{
    // The SID decides who carries out the action: pets and ordinary characters go through their
    // managers, while a companion is looked up and driven directly, and refuses unless it is in
    // its normal living state.
    if (IsPetSid(sid))
        return g_pPetMgr->SetAction(sid, action);
    if (!IsCompanionSid(sid))
        return g_pLifeEntityMgr->SetActionOf(sid, action);

    CLifeEntity* companion = FindEntity(sid);
    if (!companion || !companion->IsLifeNormal())
        return false;
    companion->SetAction(action);
    companion->UpdateMotion();
    return true;
}

void ShowChange(int64_t change, int32_t gainMessage, int32_t lossMessage)
{
    // A change of -50 picks the loss message and shows 50; zero shows nothing.
    if (change != 0)
        g_pMsgMgr->ShowMessage(change > 0 ? gainMessage : lossMessage, std::abs(change), kGainColour);
}

void ShowMoneyGain(int64_t gain)
{
    g_pMsgMgr->ShowMessage(kMessageGotMoney, FormatMoney(gain), kGainColour);
}

void ApplyListedItem(const ItemInstance& item)
{
    // The pet's slot keeps its icon even without a count.
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    // An item is deleted only with a zero count and a known row outside the pet's slot; everything
    // else is an update.
    if (item.count == 0 && row && row->equipPos != item_slot::kPet)
        g_pMyPlayer->DeleteInvenItem(item.slot);
    else
        g_pMyPlayer->UpdateInvenItem(item);
}

bool ShowsAllAfterimages()
{
    return g_pOptionMgr->motionBlurLevel == kFullMotionBlur;
}

Vector3 OnTerrain(Vector3 point)
{
    if (g_pTerrain && g_pTerrain->IsInside(point.x, point.z))
        point.y = g_pTerrain->GetHeight(point.x, point.z);
    return point;
}

void PlayOwnSound(int32_t soundId)
{
    g_pMsgMgr->PlaySound(soundId, &g_pMyPlayer->GetPosition());
}

void ShowWarp(const Vector3& position)
{
    g_pFXManager->TriggerFX(kEffectWarp, position);
    g_pMsgMgr->PlaySound(kSoundWarp, &position);
}

void SpawnAnimals(const Vector3& position)
{
    if (!g_pRegionMgr || !g_pTerrain)
        return;

    // The region is built as a square, with the terrain's extent for both sides.
    const int side = ToInt(g_pTerrain->GetExtent());
    g_pRegionMgr->Build(side, side, position);
}
