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
    m_apProgress = {bind.Progress("Progress_cast"), bind.Progress("Progress_judgement")};
    m_pLight = bind.Control("light");

    // These are drawn in front of the bar of an appraisal, and come and go with it.
    J8UIProgress& appraisal = Bar(Mode::Appraisal);
    for (CJ8UIBase* ornament : {appraisal.GetChildByID("n"), GetChildByID("Progress_back")})
    {
        if (ornament)
            ornament->SetParent(&appraisal);
    }
    m_pLight->SetParent(m_pLight->GetParent());
    return true;
}

void CUICastingBar::Start(float seconds, Mode mode)
{
    m_byMode = mode;
    Bar(mode).SetRange(0, ToHundredths(seconds));
    Bar(mode).SetValues(0);
    if (seconds != 0)
        SetVisible(true);

    Bar(Mode::Cast).SetVisible(mode == Mode::Cast);
    Bar(Mode::Appraisal).SetVisible(mode == Mode::Appraisal);
    m_pLight->SetVisible(mode == Mode::Appraisal);
    PlaceLight();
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
    if (!IsVisible() || !g_pMyPlayer)
        return;
    if (!g_pMyPlayer->m_casting.running)
        return SetVisible(false);

    Bar(m_byMode).SetValues(ToHundredths(g_pMyPlayer->m_casting.elapsed));
    CJ8UIBase::Tick();
    PlaceLight();
}

void CUICastingBar::PlaceLight()
{
    const J8UIProgress& bar = Bar(Mode::Appraisal);
    const int filled = ToInt<int>(bar.GetFill() * static_cast<float>(bar.GetWidth()));
    m_pLight->SetCenter(bar.GetPos().x + filled, bar.GetPos().y + bar.GetHeight() / 2);
}

void CUICastingBar::StopSound()
{
    if (g_pSoundMgr)
        g_pSoundMgr->StopSound(m_hCastSound);
}
