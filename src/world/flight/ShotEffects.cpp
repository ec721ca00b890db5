/*
 * Helpers shared by the projectile classes: whose effects are shown, and how a flying effect is
 * started, steered and faded.
 */
#include "world/flight/ShotEffects.h"

#include "engine/fx/J8FXManager.h"
#include "settings/OptionMgr.h"
#include "world/player/MyPlayer.h"

bool IsMyPlayerSid(int sid)
{
    // Without a player no id matches, so ShowsEffectsOf then goes by the setting alone.
    return g_pMyPlayer && g_pMyPlayer->GetSID() == sid;
}

bool ShowsEffectsOf(int sid)
{
    return IsMyPlayerSid(sid) || g_pOptionMgr->effects;
}

FXRef StartEffect(int32_t number, const Vector3& position, const Vector3& direction)
{
    return g_pFXManager->TriggerFX(number, position, &direction);
}

void SteerEffect(FXRef effect, const Vector3& position, const Vector3& direction)
{
    if (CJ8FXBundle* bundle = effect.Get())
    {
        bundle->SetPosition(position);
        bundle->SetDirection(direction);
        bundle->SetRotation(Matrix44::RotationFromDirection(direction));
    }
}

void EndPose(CLifeEntity& caster)
{
    // A caster that has gone on to another action keeps its flag as it is.
    if (caster.GetActionState() == ActionState::Skill)
        caster.m_bAdvanceNow = true;
}

void FadeEffect(FXRef effect)
{
    effect.Stop();
}
