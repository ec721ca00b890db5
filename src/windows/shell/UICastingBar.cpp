#include "windows/shell/UICastingBar.h"

#include "engine/sound/J8SoundMgr.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIProgress.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr const char* kCastingSound = "Snd\\Casting.wav";

int64_t ToHundredths(float seconds)
{
    return ToInt<int32_t>(seconds * 100);
}
}  // namespace

CUICastingBar::~CUICastingBar()
{
    StopSound();
}

bool CUICastingBar::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUICastingBar");
    m_cast = bind.Progress("Progress_cast");
    m_appraisal = bind.Progress("Progress_judgement");
    m_pLight = bind.Control("light");

    // These are drawn in front of the bar of an appraisal, and come and go with it.
    for (CJ8UIBase* ornament : {m_appraisal->GetChildByID("n"), GetChildByID("Progress_back")})
    {
        if (ornament)
            ornament->SetParent(m_appraisal);
    }
    m_pLight->SetParent(m_pLight->GetParent());
    return true;
}

void CUICastingBar::SetVisible(bool visible)
{
    if (!visible)
        StopSound();
    else if (!IsVisible() && g_pSoundMgr && g_pMyPlayer && g_pMyPlayer->m_casting.kind != CastKind::Harvest)
    {
        m_hCastSound = g_pSoundMgr->PlaySound(kCastingSound, &g_pMyPlayer->GetPosition());
        g_pSoundMgr->SetSoundLoopCount(m_hCastSound, true);
    }
    CJ8UIBase::SetVisible(visible);
}

void CUICastingBar::Tick()
{
    const bool casting = g_pMyPlayer && g_pMyPlayer->m_casting.IsCastingBarShown();
    if (casting != IsVisible())
        SetVisible(casting);
    if (!casting)
        return;

    ShowProgress();
    CJ8UIBase::Tick();
    PlaceLight();
}

void CUICastingBar::ShowProgress()
{
    const CCasting& cast = g_pMyPlayer->m_casting;
    const bool appraising = cast.IsAppraising();
    m_cast->SetVisible(!appraising);
    m_appraisal->SetVisible(appraising);
    m_pLight->SetVisible(appraising);

    J8UIProgress& bar = appraising ? *m_appraisal : *m_cast;
    bar.SetRange(0, ToHundredths(cast.total));
    bar.SetValues(ToHundredths(cast.elapsed));
}

void CUICastingBar::PlaceLight()
{
    const Rect& bar = m_appraisal->GetRegion();
    const int filled = ToInt<int>(m_appraisal->GetFill() * static_cast<float>(bar.Width()));
    m_pLight->SetCenter(bar.left + filled, bar.top + bar.Height() / 2);
}

void CUICastingBar::StopSound()
{
    if (g_pSoundMgr)
        g_pSoundMgr->StopSound(m_hCastSound);
}
