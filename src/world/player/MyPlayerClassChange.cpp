// The presentation of a promotion: a close-up behind a cover, in phases of three motions each. The
// frame's clock ends a phase that has a sound; Escape ends them all.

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
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIChr_View.h"
#include "windows/character/UISingong.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatNotice.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIMyStateButton.h"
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
// A phase takes its first clip at 479 plus three times its number, so kOpening has 479 to 481 and
// kClosing, phase 6, has 497 to 499.
constexpr int kFirstTier1Clip = 479;
// The second tier plays one phase, so it needs just 722 to 724.
constexpr int kFirstTier2Clip = 722;

// The numbers are the order of play: ClassActionTier1 counts m_iTransformKind up through them.
// They also index kPhaseSounds and are multiplied into the clip number, so a phase put in the
// middle moves the sounds and clips of those after it.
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

constexpr int kAuraEffect = 5;
constexpr int kOrbEffect = 6;
constexpr int kDescentEffect = 7;
constexpr int kWeaponEffect = 8;
constexpr int kCrownEffect = 10;
constexpr int kRingEffect = 12;
constexpr float kOrbDistance = 4;
constexpr Vector3 kDescentDrop{0, 7, 0};
constexpr Vector3 kCrownDrop{0, 4, 0};

// The places in m_apTransformFx.
constexpr size_t kLasting = 0;
// In the first tier the effect in this place is stopped when its phase ends, while the one in
// kLasting goes on from kGathering to the end of kRing.
constexpr size_t kOfPhase = 1;

void StopSound(int& handle)
{
    if (g_pSoundMgr)
        g_pSoundMgr->StopSound(handle);
}

// The old sound is stopped before the handle is overwritten, as nothing could reach it afterwards.
// Without a sound manager the handle keeps its value.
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

// LeavePresentation shows the HUD and the chat notice again; the skill slots and the windows
// closed here are not put back by it.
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
    // The shop may not exist, and a view may be null; those are passed over and the rest are still
    // rebuilt.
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

// Sets up the whole state before the ClassChange action is given, since the motions of that action
// come back through StepClassChange and read the class and the phase. The body and m_pClassRow
// stay those of the old class until LeavePresentation.
void CMyPlayer::StartClassChange(int classCode)
{
    if (m_moveMode == MoveMode::Run)
        g_pUIHandler->GetUIMyStateButton()->SetButtonState(StateButton::Run, false);
    // StepClassChange takes the tier from this code, so it must be set before the first motion
    // runs.
    m_iClass = classCode;
    m_bTransformed = true;
    m_iTransformKind = kOpening;
    // Zero means that no timed phase has begun. kOpening has no sound, so StartPhase leaves it at
    // zero until kGathering; the second tier sets the time itself.
    m_fTransformStart = 0;

    CGameEng& engine = *g_pGameEng;
    // The turn towards the eye comes before SetFocus, which is given the direction the player has
    // after it.
    LookAtPos(engine.GetCamera().GetEye(), true);
    engine.SetFocus(GetMidPos(), GetDirection());
    engine.ResetCameras();
    engine.SetCameraMode(CameraMode::CloseUp);

    ClearScreen();
    g_pLifeEntityMgr->SelectTarget(kNoSid);
    StopAllStateFX();
    ShowCover();

    SetSelectMark(false, MarkMode::Hover);
    SetAction({ActionType::ClassChange});
    g_pUIHandler->m_conversationMusic = true;
    ReplaceSound(m_hTransformSound, kPresentationSound);
    RebuildPreviews();
}

// ---- The cover

void CMyPlayer::ShowCover()
{
    CJ8UIBase& cover = *(m_pCoverWnd = MakeUI<CJ8UIBase>());
    cover.Init(g_pJ8UIManager);
    cover.LoadFromFile(kCoverLayout);
    cover.SetAnchor(UIAnchor::Middle);
    cover.Rescale(CJ8UIBase::kUIScale, CJ8UIBase::kUIScale);
    CJ8UIManager::PlaceOver(cover, Rect::At({0, 0}, g_UIScreen.size));
    cover.SetVisible(true);

    const ChildBinder bind(cover, "CMyPlayer");
    // These point to texts inside the cover, so they are of use just as long as m_pCoverWnd holds
    // it.
    std::ranges::copy(bind.Texts<kCoverLineCount>("Text_String_%d"), m_aiCover.begin());
    // The image starts hidden and fully transparent; StartPhase makes it visible in kClosing.
    bind.Control(kFadeImage).Hide()->SetAlpha(0);
}

void CMyPlayer::TakeFadeWindow()
{
    m_pFadeWnd = m_pCoverWnd ? m_pCoverWnd->GetChildByID(kFadeImage) : nullptr;
}

// Breaks the text to the width of the cover's first line, in that line's font, and spreads the
// pieces over the lines. An empty text blanks them all, which is how kGathering clears the cover.
void CMyPlayer::FillCoverText(std::string_view text)
{
    const CJ8UIString* first = m_aiCover.front();
    // The measured size is thrown away; the call serves to find out whether the font can measure
    // at all before WrapText relies on it.
    if (Size size; !first || !first->GetFont().GetTextExtent(text, text.size(), size))
        return WriteLog("no device context");

    std::vector<std::string> lines = WrapText(first->GetFont(), text, first->GetWidth(), "|");
    // Empty pieces go first, so that two breaks in a row do not use up a line of the cover.
    std::erase(lines, "");
    if (lines.empty() && !text.empty() && first->GetWidth() <= kNarrowestLine)
        WriteLog("너무 좁아서 한글자도 찍을 수가 없다.");

    // This both fills up and cuts off: missing lines become empty strings, which wipe what stood
    // there before, and lines beyond kCoverLineCount are dropped.
    lines.resize(kCoverLineCount);
    for (size_t i = 0; i < kCoverLineCount; ++i)
        m_aiCover[i]->SetString(lines[i]);
}

// ---- The phases

void CMyPlayer::StepClassChange(Motion motion)
{
    // Escape may have ended it while its motions were still to come.
    if (m_iTransformKind == kTransformFinished)
        return;

    // The first tier goes through all seven phases. The second has one, so its steps count while
    // the kind is still kOpening. For another tier nothing happens here.
    if (GetClassTier(m_iClass) == 1)
        ClassActionTier1(motion);
    else if (GetClassTier(m_iClass) == 2 && m_iTransformKind == kOpening)
        ClassActionTier2(motion);
}

// The distance of the motion from ClassChangeStart is added to the phase's first clip. For
// kDescent the first tier passes 479 + 2 * 3 = 485, and the start motion plays exactly that one.
void CMyPlayer::QueuePhaseClip(int firstClip, Motion motion)
{
    // A clip that the body lacks would never end.
    const int clip = firstClip + static_cast<int>(motion) - static_cast<int>(Motion::ClassChangeStart);
    if (m_chr.GetAnimClip(clip))
        QueueClip({clip});
    else
        m_bAdvanceNow = true;
}

// Runs once for each of a phase's three motions: the first starts sound and clock, the second
// shows the effect, and the third cleans up and either moves to the next phase or completes the
// change.
void CMyPlayer::ClassActionTier1(Motion motion)
{
    const int phase = m_iTransformKind;
    QueuePhaseClip(kFirstTier1Clip + phase * kClipsPerPhase, motion);
    if (motion == Motion::ClassChangeStart)
        return StartPhase();
    if (motion == Motion::ClassChangeEffect)
        return ShowPhaseEffect();

    m_apTransformFx[kOfPhase].Stop();
    if (phase == kRing)
        m_apTransformFx[kLasting].Stop();
    if (phase == kClosing)
        return CompleteClassChange();
    // The count goes up before the action is given again, so that the new start motion already
    // finds the next phase.
    ++m_iTransformKind;
    SetAction({ActionType::ClassChange});
}

void CMyPlayer::StartPhase()
{
    // A phase without a sound leaves m_fTransformStart as the phase before it set it.
    if (const int sound = kPhaseSounds[m_iTransformKind]; sound != 0)
    {
        ReplaceSound(m_hPhaseSound, sound);
        m_fTransformStart = GetElapsedTime();
    }

    if (m_iTransformKind == kGathering)
        FillCoverText("");
    else if (m_iTransformKind == kDescent && g_pSoundMgr)
        g_pSoundMgr->PlaySoundByID(kDescentSound, &GetPosition());
    else if (m_iTransformKind == kClosing)
    {
        // kClosing has no sound of its own to replace the one of kCrown, so that one is stopped by
        // hand.
        StopSound(m_hPhaseSound);
        TakeFadeWindow();
        if (m_pFadeWnd)
            m_pFadeWnd->SetVisible(true);
    }
}

void CMyPlayer::ShowPhaseEffect()
{
    FXRef& effect = m_apTransformFx[kOfPhase];
    switch (m_iTransformKind)
    {
    case kGathering: StartAuraAndOrb(); break;
    // The effect starts 7 units below the top of the body: with the top at height 20 it is placed
    // at 13.
    case kDescent: effect = StartEffect(kDescentEffect, GetTopPos() - kDescentDrop); break;
    case kRing: effect = StartEffect(kRingEffect, GetPosition()); break;
    case kWeapon:
    {
        const Vector3 joint = GetClassJointPos(m_iClass);
        // A zero vector is taken to mean that the class has no such joint, and the middle of the
        // body serves instead.
        effect = StartEffect(kWeaponEffect, joint == Vector3{} ? GetMidPos() : joint);
        break;
    }
    case kCrown: effect = StartEffect(kCrownEffect, GetTopPos() - kCrownDrop); break;
    default:
        // The first phase and the last have no effect, and end by themselves.
        ClearMotionQueue();
        QueueMotion(Motion::ClassChangeEnd, m_iTransformKind == kOpening);
    }
}

// Both tiers use this. In the second nothing stops the two effects before LeavePresentation does.
void CMyPlayer::StartAuraAndOrb()
{
    m_apTransformFx[kLasting] = StartEffect(kAuraEffect, GetPosition());
    m_apTransformFx[kOfPhase] = StartEffect(kOrbEffect, GetMidPos() + GetDirection() * kOrbDistance);
}

// The whole presentation of the second tier in one phase: m_iTransformKind stays at kOpening until
// LeavePresentation marks it finished.
void CMyPlayer::ClassActionTier2(Motion motion)
{
    QueuePhaseClip(kFirstTier2Clip, motion);
    if (motion == Motion::ClassChangeStart)
    {
        m_bTransformed = true;
        m_fTransformStart = GetElapsedTime();
        StartAuraAndOrb();
        if (const PlayerTableRow* row = PlayerTable::Find(m_iClass))
            FillCoverText(row->name);
    }
    else if (motion == Motion::ClassChangeEffect)
    {
        m_bAdvanceNow = true;
        TakeFadeWindow();
    }
    else
        CompleteClassChange();
}

// ---- The end

void CMyPlayer::CompleteClassChange()
{
    LeavePresentation();
    g_pUIHandler->GetUISingong()->RemoveAll();
}

// Breaks the presentation off at whatever phase it has reached. The queue is emptied first, and
// the finished mark makes StepClassChange ignore a motion that still arrives. The result tells
// whether the new class has a table row.
bool CMyPlayer::EndClassChange()
{
    ClearMotionQueue();
    const bool hasRow = LeavePresentation();
    g_pUIHandler->CloseAllExcept(WindowId::Map);
    return hasRow;
}

// The common end of both ways out, whether played through or broken off, so it has to undo
// everything from StartClassChange on, whatever phase was reached.
bool CMyPlayer::LeavePresentation()
{
    StopSound(m_hTransformSound);
    StopSound(m_hPhaseSound);
    for (FXRef& effect : m_apTransformFx)
        effect.Stop();
    m_iTransformKind = kTransformFinished;
    m_bTransformed = false;

    // Without a row for the new class the old m_pClassRow and the old body stay, but the screen,
    // camera and sounds are restored all the same.
    const PlayerTableRow* row = PlayerTable::Find(m_iClass);
    if (row)
        m_pClassRow = row;
    if (row && !IsTransformed())
        RebuildBody();
    PlayClip({GetStandClip()});

    m_pCoverWnd.reset();
    m_wFadeAlpha = 0;
    g_pGameEng->SetCameraMode(CameraMode::Returning);
    g_pGameEng->ToggleViewFlag();
    g_pUIHandler->ShowHUD(true);
    ShowChatNotice(true);
    g_pUIHandler->m_conversationMusic = false;

    RefreshScale();
    SetSelectMark(true, MarkMode::Hover);
    UpdateLevelAura(*this);
    return row != nullptr;
}
