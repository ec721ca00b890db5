#include "world/player/ClassChange.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "engine/sound/J8SoundMgr.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "ui/J8UIString.h"
#include "ui/TextWrap.h"
#include "ui/UIScreen.h"
#include "ui/WindowId.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIChr_View.h"
#include "windows/character/UISingong.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatNotice.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/GameEng.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr const char* kCoverLayout = "UI\\ui_changecover.uif";
constexpr const char* kFadeImage = "Image_Back";
constexpr int kNarrowestLine = 15;

constexpr int kPresentationSound = 20000;
constexpr int kDescentSound = 20007;

// The three motions of a phase have consecutive clips.
constexpr int kClipsPerPhase = 3;
constexpr int kFirstTier1Clip = 479;
constexpr int kFirstTier2Clip = 722;

enum Phase
{
    kOpening = 0,
    kGathering = 1,
    kDescent = 2,
    kRing = 3,
    kWeapon = 4,
    kCrown = 5,
    kClosing = 6,
};

// By phase; 0 for one that is not timed.
constexpr int kPhaseSounds[] = {0, 907, 909, 910, 911, 912, 0};

constexpr float kPhaseSeconds[] = {10, 18, 21, 19, 12, 18};
constexpr int kCirclingTier = 2;  // whose single phase circles the player
constexpr float kCoverFadeStart = 8;
constexpr float kCoverFadeRate = 210;  // of 255, a second

constexpr int kAuraEffect = 5;
constexpr int kOrbEffect = 6;
constexpr int kDescentEffect = 7;
constexpr int kWeaponEffect = 8;
constexpr int kCrownEffect = 10;
constexpr int kRingEffect = 12;
constexpr float kOrbDistance = 4;
constexpr Vector3 kDescentDrop{0, 7, 0};
constexpr Vector3 kCrownDrop{0, 4, 0};

// The places in m_effects.
constexpr size_t kLasting = 0;
constexpr size_t kOfPhase = 1;

void StopSound(int& handle)
{
    if (g_pSoundMgr)
        g_pSoundMgr->StopSound(handle);
}

void ReplaceSound(int& handle, int soundId)
{
    StopSound(handle);
    if (g_pSoundMgr)
        handle = g_pSoundMgr->PlaySoundByID(soundId);
}

void ShowChatNotice(bool show)
{
    if (CUIChatNotice* notice = g_pUIHandler->GetChatMgr()->GetChatNotice())
        notice->SetVisible(show);
}

void ClearScreen()
{
    CUIHandler& ui = *g_pUIHandler;
    ui.ShowHUD(false);
    ui.GetChatMgr()->SetChatVisible(false);
    ShowChatNotice(false);
    ui.HideExisting<CUISingong, CUINPCConver, CUINPC_HP, CUIAlramMsg, CUIAlramMsgNotice>();
    ui.GetUIQuickSlot()->RemoveSkillSlots();
}

void RebuildPreviews()
{
    CUIHandler& ui = *g_pUIHandler;
    CUIZazaCashNew* shop = ui.GetUIZazaCashNew();
    for (CUIChr_View* view :
         {ui.GetUICharacterInfo()->GetChrView(), ui.GetUIChr_View(), shop ? shop->GetChrView() : nullptr})
    {
        if (!view)
            continue;
        view->DeleteCharacter();
        view->ShowMyCharacter();
    }
}
}  // namespace

void CClassChange::StartClassChange(int classCode)
{
    if (m_me.m_moveMode == MoveMode::Run)
        m_me.m_stateLights.Set(StateButton::Run, false);
    m_me.m_iClass = classCode;
    presenting = true;
    m_phase = kOpening;
    phaseStart = 0;

    CGameEng& engine = *g_pGameEng;
    m_me.LookAtPos(engine.GetCamera().GetEye(), true);
    engine.SetFocus(m_me.GetMidPos(), m_me.GetDirection());
    engine.ResetCameras();
    engine.SetCameraMode(CameraMode::CloseUp);

    ClearScreen();
    g_pLifeEntityMgr->SelectTarget(kNoSid);
    m_me.StopAllStateFX();
    ShowCover();

    m_me.SetSelectMark(false, MarkMode::Hover);
    m_me.SetAction({ActionType::ClassChange});
    g_pUIHandler->m_conversationMusic = true;
    ReplaceSound(m_music, kPresentationSound);
    RebuildPreviews();
}

// ---- The cover

void CClassChange::ShowCover()
{
    CJ8UIBase& cover = *(m_cover = MakeUI<CJ8UIBase>());
    cover.Init(g_pJ8UIManager);
    cover.LoadFromFile(kCoverLayout);
    cover.SetAnchor(UIAnchor::Middle);
    cover.Rescale(CJ8UIBase::kUIScale, CJ8UIBase::kUIScale);
    CJ8UIManager::PlaceOver(cover, Rect::At({0, 0}, g_UIScreen.size));
    cover.SetVisible(true);

    const ChildBinder bind(cover, "CMyPlayer");
    std::ranges::copy(bind.Texts<kCoverLineCount>("Text_String_%d"), m_coverLines.begin());
    bind.Control(kFadeImage).Hide()->SetAlpha(0);
}

void CClassChange::TakeFadeWindow()
{
    m_fadeWindow = m_cover ? m_cover->GetChildByID(kFadeImage) : nullptr;
}

void CClassChange::FillCoverText(std::string_view text)
{
    const CJ8UIString* first = m_coverLines.front();
    if (Size size; !first || !first->GetFont().GetTextExtent(text, text.size(), size))
        return WriteLog("no device context");

    std::vector<std::string> lines = WrapText(first->GetFont(), text, first->GetWidth(), "|");
    std::erase(lines, "");
    if (lines.empty() && !text.empty() && first->GetWidth() <= kNarrowestLine)
        WriteLog("너무 좁아서 한글자도 찍을 수가 없다.");

    lines.resize(kCoverLineCount);
    for (size_t i = 0; i < kCoverLineCount; ++i)
        m_coverLines[i]->SetString(lines[i]);
}

// ---- The phases

void CClassChange::Tick()
{
    TickPhase();
    TickCoverFade();
}

void CClassChange::TickPhase()
{
    const auto phase = static_cast<size_t>(m_phase);
    if (!presenting || phaseStart == 0 || phase >= std::size(kPhaseSeconds))
        return;
    if (phase == 0 && GetClassTier(m_me.m_iClass) != kCirclingTier)
        return;

    const float elapsed = GetElapsedTime() - phaseStart;
    const bool isOver = phase <= 1 ? elapsed > kPhaseSeconds[phase] : elapsed >= kPhaseSeconds[phase];
    if (isOver)
    {
        m_me.ClearMotionQueue();
        m_me.m_bAdvanceNow = true;
        m_me.QueueMotion(Motion::ClassChangeEnd, true);
        phaseStart = 0;
    }
    else if (phase == 0)
    {
        g_pGameEng->StepTransformation();
        if (elapsed > kCoverFadeStart && m_fadeWindow && !m_fadeWindow->IsVisible())
        {
            m_fadeAlpha = 0;
            m_fadeWindow->SetAlpha(0);
            m_fadeWindow->SetVisible(true);
        }
    }
}

void CClassChange::TickCoverFade()
{
    if (!m_fadeWindow)
        return;
    m_fadeAlpha = std::min(m_fadeAlpha + kCoverFadeRate * g_fFrameTime, 255.0f);
    m_fadeWindow->SetAlpha(ToInt<uint8_t>(m_fadeAlpha));
}

void CClassChange::StepClassChange(Motion motion)
{
    // Escape may have ended it while its motions were still to come.
    if (m_phase == kFinished)
        return;

    if (GetClassTier(m_me.m_iClass) == 1)
        ClassActionTier1(motion);
    else if (GetClassTier(m_me.m_iClass) == 2 && m_phase == kOpening)
        ClassActionTier2(motion);
}

void CClassChange::QueuePhaseClip(int firstClip, Motion motion)
{
    // A clip that the body lacks would never end.
    const int clip = firstClip + static_cast<int>(motion) - static_cast<int>(Motion::ClassChangeStart);
    if (m_me.Model().GetAnimClip(clip))
        m_me.QueueClip({clip});
    else
        m_me.m_bAdvanceNow = true;
}

void CClassChange::ClassActionTier1(Motion motion)
{
    const int phase = m_phase;
    QueuePhaseClip(kFirstTier1Clip + phase * kClipsPerPhase, motion);
    if (motion == Motion::ClassChangeStart)
        return StartPhase();
    if (motion == Motion::ClassChangeEffect)
        return ShowPhaseEffect();

    m_effects[kOfPhase].Stop();
    if (phase == kRing)
        m_effects[kLasting].Stop();
    if (phase == kClosing)
        return CompleteClassChange();
    ++m_phase;
    m_me.SetAction({ActionType::ClassChange});
}

void CClassChange::StartPhase()
{
    if (const int sound = kPhaseSounds[m_phase]; sound != 0)
    {
        ReplaceSound(m_phaseSound, sound);
        phaseStart = GetElapsedTime();
    }

    if (m_phase == kGathering)
        FillCoverText("");
    else if (m_phase == kDescent && g_pSoundMgr)
        g_pSoundMgr->PlaySoundByID(kDescentSound, &m_me.GetPosition());
    else if (m_phase == kClosing)
    {
        StopSound(m_phaseSound);
        TakeFadeWindow();
        if (m_fadeWindow)
            m_fadeWindow->SetVisible(true);
    }
}

void CClassChange::ShowPhaseEffect()
{
    FXRef& effect = m_effects[kOfPhase];
    switch (m_phase)
    {
    case kGathering: StartAuraAndOrb(); break;
    case kDescent: effect = m_me.StartEffect(kDescentEffect, m_me.GetTopPos() - kDescentDrop); break;
    case kRing: effect = m_me.StartEffect(kRingEffect, m_me.GetPosition()); break;
    case kWeapon:
    {
        const Vector3 joint = m_me.GetClassJointPos(m_me.m_iClass);
        effect = m_me.StartEffect(kWeaponEffect, joint == Vector3{} ? m_me.GetMidPos() : joint);
        break;
    }
    case kCrown: effect = m_me.StartEffect(kCrownEffect, m_me.GetTopPos() - kCrownDrop); break;
    default:
        // The first phase and the last have no effect, and end by themselves.
        m_me.ClearMotionQueue();
        m_me.QueueMotion(Motion::ClassChangeEnd, m_phase == kOpening);
    }
}

void CClassChange::StartAuraAndOrb()
{
    m_effects[kLasting] = m_me.StartEffect(kAuraEffect, m_me.GetPosition());
    m_effects[kOfPhase] = m_me.StartEffect(kOrbEffect, m_me.GetMidPos() + m_me.GetDirection() * kOrbDistance);
}

void CClassChange::ClassActionTier2(Motion motion)
{
    QueuePhaseClip(kFirstTier2Clip, motion);
    if (motion == Motion::ClassChangeStart)
    {
        presenting = true;
        phaseStart = GetElapsedTime();
        StartAuraAndOrb();
        if (const PlayerTableRow* row = PlayerTable::Find(m_me.m_iClass))
            FillCoverText(row->name);
    }
    else if (motion == Motion::ClassChangeEffect)
    {
        m_me.m_bAdvanceNow = true;
        TakeFadeWindow();
    }
    else
        CompleteClassChange();
}

// ---- The end

void CClassChange::CompleteClassChange()
{
    LeavePresentation();
    g_pUIHandler->GetUISingong()->RemoveAll();
}

bool CClassChange::EndClassChange()
{
    m_me.ClearMotionQueue();
    const bool hasRow = LeavePresentation();
    g_pUIHandler->CloseAllExcept(WindowId::Map);
    return hasRow;
}

void CClassChange::Abandon()
{
    StopSound(m_music);
    StopSound(m_phaseSound);
    for (FXRef& effect : m_effects)
        effect.Stop();
    m_cover.reset();
    m_fadeAlpha = 0;
}

bool CClassChange::LeavePresentation()
{
    Abandon();
    m_phase = kFinished;
    presenting = false;

    const PlayerTableRow* row = PlayerTable::Find(m_me.m_iClass);
    if (row)
        m_me.m_pClassRow = row;
    if (row && !m_me.IsTransformed())
        m_me.RebuildBody();
    m_me.PlayClip({m_me.GetStandClip()});

    g_pGameEng->SetCameraMode(CameraMode::Returning);
    g_pGameEng->ToggleViewFlag();
    g_pUIHandler->ShowHUD(true);
    ShowChatNotice(true);
    g_pUIHandler->m_conversationMusic = false;

    m_me.RefreshScale();
    m_me.SetSelectMark(true, MarkMode::Hover);
    UpdateLevelAura(m_me);
    return row != nullptr;
}
