/*
 * Fades a picture over the whole screen in and out to a looping sound. Start stores the time at
 * which a phase begins, which also marks the effect as running; Tick derives the alpha from it and
 * reverses at the end of a phase. Stop clears it, and both Load and Release stop the effect first.
 */
#include "windows/items/UIHurtEffect.h"

#include "base/Clock.h"
#include "ui/ChildBinder.h"
#include "ui/UIScreen.h"

namespace
{
constexpr int32_t kSoundHeartbeat = 10283;
constexpr float kPhaseSeconds = 0.4f;
constexpr float kStrongestAlpha = 127.5f;
}  // namespace

CUIHurtEffect::~CUIHurtEffect()
{
    StopSound();
}

bool CUIHurtEffect::Load(LoadContext& file)
{
    Stop();
    if (!CJ8UIBase::Load(file))
        return false;
    m_picture = ChildBinder(*this, "CUIHurtEffect").Optional().Image("hurt_effect");
    return true;
}

void CUIHurtEffect::Release()
{
    Stop();
    m_picture = nullptr;
    CJ8UIBase::Release();
}

void CUIHurtEffect::Start()
{
    // A second Start would restart the phase and overwrite the handle of the looping sound.
    if (m_phaseStart)
        return;

    m_phaseStart = GetElapsedTime();
    // The first phase falls: alpha 127 at its start, 63 after 0.2 seconds, 0 after 0.4.
    m_rising = false;
    OnScreenResized();
    if (g_pSoundMgr)
    {
        m_sound = g_pSoundMgr->PlaySoundByID(kSoundHeartbeat);
        g_pSoundMgr->SetSoundLoopCount(m_sound, true);
    }
    SetVisible(true);
}

void CUIHurtEffect::Stop()
{
    m_phaseStart.reset();
    SetVisible(false);
    StopSound();
}

void CUIHurtEffect::StopSound()
{
    if (g_pSoundMgr)
        g_pSoundMgr->StopSound(m_sound);
}

void CUIHurtEffect::OnScreenResized()
{
    if (m_picture)
        m_picture->SetRegion(Rect::At({0, 0}, g_UIScreen.size));
}

void CUIHurtEffect::Tick()
{
    if (!m_phaseStart)
        return;

    const TimePoint now = GetElapsedTime();
    const float elapsed = now - *m_phaseStart;
    const float share = std::min(elapsed / kPhaseSeconds, 1.0f);
    m_picture->SetAlpha(static_cast<uint8_t>(kStrongestAlpha * (m_rising ? share : 1 - share)));
    if (elapsed > kPhaseSeconds)
    {
        m_rising = !m_rising;
        // The excess carries over: a tick at 0.5 seconds dates the next phase 0.1 back.
        m_phaseStart = now - (elapsed - kPhaseSeconds);
    }
}
