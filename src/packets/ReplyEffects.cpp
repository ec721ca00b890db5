#include "packets/ReplyEffects.h"

#include "data/MsgMgr.h"
#include "engine/fx/J8FXManager.h"
#include "settings/OptionMgr.h"
#include "world/LifeEntity.h"
#include "world/LifeEntityMgr.h"
#include "world/PetMgr.h"

namespace
{
constexpr int32_t kEffectWarp = 908;
constexpr int32_t kSoundWarp = 79;
constexpr int kFullMotionBlur = 2;
}  // namespace

bool GiveAction(int sid, const Action& action)
{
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
    if (change != 0)
        g_pMsgMgr->ShowMessage(change > 0 ? gainMessage : lossMessage, std::abs(change), kGainColour);
}

bool ShowsAllAfterimages()
{
    return g_pOptionMgr->motionBlurLevel == kFullMotionBlur;
}

void ShowWarp(const Vector3& position)
{
    g_pFXManager->TriggerFX(kEffectWarp, position);
    g_pMsgMgr->PlaySound(kSoundWarp, &position);
}
