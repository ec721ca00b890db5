/*
 * Lets the player pick a faction by clicking one half of the screen and confirming a question.
 * m_byState leads through it: Waiting takes the mouse, a yes starts Sliding, Tick moves the halves
 * until they are Apart, and the Tick after that sends the choice and ends in Finished. Load must
 * come first, then FitToScreen, because Layout uses the positions computed there. Showing the
 * window again starts over from Waiting.
 */
#include "procedures/select/UISelectFaction.h"

#include "base/Clock.h"
#include "data/MsgMgr.h"
#include "procedures/GameProcCharacterSelect.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"

namespace
{

// The size that the loaded positions are meant for; FitToScreen scales from it to the real screen.
constexpr Size kLayoutSize{1024, 552};
constexpr int kLayoutMiddle = kLayoutSize.width / 2;
constexpr float kSlideSeconds = 0.5f;

constexpr int32_t kMessageChoose = 53181;
constexpr int32_t kMessageAskJustice = 53182;
constexpr int32_t kMessageAskEvil = 53183;
constexpr int kSoundSlide = 9029;
constexpr int kSoundHover = 9030;

int HalfScreen()
{
    return g_UIScreen.size.width / 2;
}

void Replay(int& handle, int soundId)
{
    // Stops the earlier playback under this handle first, so that a sound does not overlap itself
    // when it is started again quickly.
    g_pSoundMgr->StopSound(handle);
    handle = g_pSoundMgr->PlaySoundByID(soundId);
}

void SetLeft(CJ8UIBase& control, int x)
{
    control.SetPos(x, control.GetPos().y);
}

}  // namespace

bool CUISelectFaction::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUISelectFaction");
    m_pJustice = bind.Control("Justice");
    m_pEvil = bind.Control("Evil");
    m_pJusticeUp = bind.Control("Justice_Up");
    m_pEvilUp = bind.Control("Evil_Up");
    return true;
}

void CUISelectFaction::FitToScreen()
{
    const float scaleX = static_cast<float>(g_UIScreen.size.width) / kLayoutSize.width;
    const float scaleY = static_cast<float>(g_UIScreen.size.height) / kLayoutSize.height;
    // Both offsets are read before Rescale, while the controls still have layout positions. The
    // evil one is taken from the middle: on a screen 1920 wide the scale is 1.875, so x = 592
    // becomes (592 - 512) * 1.875 = 150. A second call would scale the scaled positions again.
    m_iJusticeUpX = ToInt(static_cast<float>(m_pJusticeUp->GetPos().x) * scaleX);
    m_iEvilUpX = ToInt(static_cast<float>(m_pEvilUp->GetPos().x - kLayoutMiddle) * scaleX);
    Rescale(scaleX, scaleY);
}

void CUISelectFaction::SetVisible(bool visible)
{
    // Read before the base class changes the visibility, so the prompt appears when the window
    // opens and not when it is shown twice.
    const bool appears = visible && !IsVisible();
    if (visible)
    {
        Layout(0);
        m_byState = State::Waiting;
        SetHover(faction::kNone);
        m_byChosenFaction = faction::kNone;
    }
    CJ8UIBase::SetVisible(visible);
    if (appears)
        g_pMsgMgr->ShowWarning(kMessageChoose);
}

MouseResult CUISelectFaction::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // Once the slide has begun no click can change the choice.
    if (m_byState != State::Waiting || !TakesMouse())
        return kMouseIgnored;

    const uint8_t kind = m_pJustice->IsIn(point) ? faction::kJustice
                         : m_pEvil->IsIn(point)  ? faction::kEvil
                                                 : faction::kNone;
    // A point outside both halves keeps the last highlight.
    if (kind != faction::kNone)
    {
        // The question gives way to one about the other side.
        const bool asks = (flags & mouse::kLeftPress) != 0;
        // While a question is open, moving the mouse leaves the highlight on the side that it asks
        // about; only a press moves it.
        if (asks || !IsMessageShown())
            SetHover(kind);
        if (asks)
            Ask(kind);
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUISelectFaction::Tick()
{
    if (!IsVisible())
        return;

    // Tested before Sliding, so the fully open position is laid out one Tick before the choice is
    // sent. Leaving Apart at once makes sure that it is sent a single time.
    if (m_byState == State::Apart)
    {
        m_byState = State::Finished;
        CGameProcCharacterSelect::SendFaction(m_byChosenFaction);
    }
    else if (m_byState == State::Sliding)
    {
        // Halfway through, after 0.25 seconds, the share is 0.5, and on a screen 1920 wide each
        // half has moved 480. A late frame can go past 1, hence the limit below.
        const float share = (GetElapsedTime() - m_fSlideStart) / kSlideSeconds;
        if (share > 1)
            m_byState = State::Apart;
        Layout(ToInt(std::min(share, 1.0f) * static_cast<float>(HalfScreen())));
    }
}

void CUISelectFaction::Layout(int offset)
{
    // Offset 0 puts the left edges at 0 and at the middle. At the full offset of 960 on a screen
    // 1920 wide they are at -960 and 1920.
    SetLeft(*m_pJustice, -offset);
    SetLeft(*m_pJusticeUp, m_iJusticeUpX - offset);
    SetLeft(*m_pEvil, HalfScreen() + offset);
    SetLeft(*m_pEvilUp, HalfScreen() + offset + m_iEvilUpX);
}

void CUISelectFaction::SetHover(uint8_t kind)
{
    m_pJusticeUp->SetVisible(kind == faction::kJustice);
    m_pEvilUp->SetVisible(kind == faction::kEvil);
    // Sounds when the highlight changes to a side, not on each mouse move over the same one, and
    // not when it is cleared.
    if (std::exchange(m_byHoverFaction, kind) != kind && kind != faction::kNone)
        Replay(m_iHoverSound, kSoundHover);
}

void CUISelectFaction::Ask(uint8_t kind)
{
    // The answer comes later, so kind is captured by value.
    AskYesNo(*this, kind == faction::kJustice ? kMessageAskJustice : kMessageAskEvil, {},
             [this, kind] { OnFactionAnswer(kind); });
}

void CUISelectFaction::OnFactionAnswer(uint8_t kind)
{
    m_byChosenFaction = kind;
    StartSlide();
}

void CUISelectFaction::StartSlide()
{
    m_byState = State::Sliding;
    m_fSlideStart = GetElapsedTime();
    Replay(m_iSlideSound, kSoundSlide);
}
