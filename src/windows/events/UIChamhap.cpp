/*
 * Runs a spinning bowl whose outcome the server decides. OnGranted and OnFurtherTry count up
 * m_tries; AskMode, or ShowRound during an automatic hunt, settles the mode and opens the window;
 * StartMix sets the bowl going, and Tick moves it on through Turn. m_state says what the bowl is
 * doing and m_phase what the player may do, so a stop is only noted in m_phase until the round is
 * complete. ComeToRest asks the server and spends a try, and TickAtRest shows the text that
 * SetResultText has kept.
 */
#include "windows/events/UIChamhap.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int64_t kPrice = 150'000;
constexpr int kNeededSlots = 6;
constexpr uint8_t kSubOutcome = 4;

// The frames of both modes, each with a blur over it as it slows down, and those in which the bowl closes.
constexpr size_t kPaidFrames = 7;
// Frames 0 to 5 turn in normal mode and 7 to 17 in paid mode; 6 and 18 are their blurs, and 19 to
// 24 close the bowl.
constexpr size_t kClosingFrames = 19;
constexpr size_t kNormalBlur = 6;
constexpr size_t kPaidBlur = 18;

constexpr float kFirstInterval = 0.04f;
constexpr float kSpinSoundSeconds = 2.5f;
constexpr float kSecondsBeforeClosing = 0.3f;
constexpr float kResultSeconds = 2.5f;

constexpr int32_t kSoundSpin = 12;
constexpr int32_t kSoundGranted = 15;
constexpr int32_t kSoundResult = 16;

constexpr int32_t kTextMix = 195;
constexpr int32_t kTextStop = 196;
constexpr int32_t kTableTextPaid = 3004;
constexpr int32_t kTableTextNormal = 3005;
constexpr int32_t kMessageGranted = 31000;
constexpr int32_t kMessageAskMode = 31012;

void PlayHere(int32_t soundId)
{
    g_pMsgMgr->PlaySound(soundId, &g_pMyPlayer->GetPosition());
}

bool HasRoom()
{
    return CountEmptyBagSlots() >= kNeededSlots;
}

bool CanPay()
{
    return g_pMyPlayer->m_llMoney >= kPrice;
}
}  // namespace

bool CUIChamhap::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIChamhap");
    m_name = bind.Text("Text_Name").Caption("");
    bind.Button("Button_Stop").Caption(GetUIString(kTextStop)).OnClick([this] { RequestStop(); });
    bind.Button("Button_Mix").Caption(GetUIString(kTextMix)).OnClick([this] { StartMix(); });
    bind.Button("Button_Close").Caption(GetUIString(kTextClose)).OnClick([this] { Finish(); });
    m_bowl.Bind(bind.Images<kFrameCount>("Image_%d"), bind.Images<6>("Image_Bound_%d"));
    return true;
}

void CUIChamhap::SetVisible(bool visible)
{
    if (visible)
    {
        // m_mode must be set before the window is shown, since FirstFrame depends on it. Hiding
        // the window clears it.
        m_bowl.frame = FirstFrame();
        m_bowl.Show(false);
    }
    else
        m_mode = Mode::None;
    const bool changes = visible != IsVisible();
    CJ8UIBase::SetVisible(visible);
    // The alarm stands for tries that wait while the window is hidden.
    if (changes)
        g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::MixGame, !visible && m_tries > 0);
}

// ---- A try

CUIChamhap::Tier CUIChamhap::CurrentTier()
{
    constexpr int kTopValue = 1050;
    // Below 1050 the last two digits decide: 975 gives First and 1049 gives Second, while 1050
    // gives Third. The remainder keeps the sign, so -30 gives None.
    const int value = g_pMyPlayer->m_iMixGameValue;
    if (value >= kTopValue)
        return Tier::Third;
    if (value % 100 < 0)
        return Tier::None;
    return value % 100 < 50 ? Tier::Second : Tier::First;
}

bool CUIChamhap::HasRoomForPrize()
{
    // First is the only tier that needs no empty slots; the others need six.
    return CurrentTier() == Tier::First || HasRoom();
}

void CUIChamhap::OnGranted()
{
    PlayHere(kSoundGranted);
    g_pMsgMgr->ShowWarning(kMessageGranted);
    OnFurtherTry();
    const auto mode = static_cast<Mode>(g_AutoHunt.options.mixing);
    if (!g_AutoHunt.running || (mode != Mode::Normal && mode != Mode::Paid))
        return;

    // One that has waited since before the hunt is played too. A bowl that turns comes to its end first.
    m_plays = true;
    // m_mode is left alone until then, because the frames of the turning bowl depend on it.
    if (m_phase != Phase::Idle)
        return;
    m_mode = mode;
    ShowRound();
}

void CUIChamhap::OnFurtherTry()
{
    ++m_tries;
    if (!IsVisible())
        g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::MixGame, true);
}

void CUIChamhap::AskMode()
{
    if (m_question.IsOpen())
        return;
    // Without the money there is no choice to offer.
    if (!CanPay())
        return Open(Mode::Normal);

    const auto open = [this](Mode mode) { return [this, mode] { Open(mode); }; };
    m_question = AskYesNo(Asker::Player, kMessageAskMode, {}, open(Mode::Paid), open(Mode::Normal));
    m_question.WithButtons(GetTableString(kTableTextPaid), GetTableString(kTableTextNormal));
}

void CUIChamhap::Open(Mode mode)
{
    m_mode = mode;
    m_tier = CurrentTier();
    SetVisible(true);
}

void CUIChamhap::ShowRound()
{
    if (m_mode == Mode::Paid && !CanPay())
        m_mode = Mode::Normal;
    m_tier = CurrentTier();
    // Without room m_plays turns false, which ends the automatic play until OnGranted or Close
    // sets it again. Hiding the window then clears the mode as well.
    m_plays = HasRoomForPrize();
    if (!m_plays)
    {
        Refuse(kMessageBagTooFull);
        SetVisible(false);
    }
    else
        SetVisible(true);
}

void CUIChamhap::StartMix()
{
    if (m_tier == Tier::None || m_phase != Phase::Idle)
        return;
    if (!HasRoomForPrize())
    {
        Refuse(kMessageBagTooFull);
        return;
    }
    Spin();
}

void CUIChamhap::Spin()
{
    m_result.clear();
    m_spinning = m_endsWithSound = true;
    m_state = State::SpeedingUp;
    m_phase = Phase::Mixing;
    m_bowl.Start(FirstFrame(), kFirstInterval);
}

void CUIChamhap::RequestStop()
{
    // A press while the bowl still speeds up has no effect. HuntingStep asks again a second later,
    // until the request is taken.
    if (m_spinning && m_state == State::Spinning)
        m_phase = Phase::Stopping;
}

void CUIChamhap::SetResultText(const std::string& text)
{
    // The first text of a spin stands; Spin and Close make way for the next.
    if (!m_result.empty() || text.empty())
        return;
    m_result = text;
    const bool fits = m_name->GetFont().GetTextWidth(text) < m_name->GetWidth();
    const uint32_t style = m_name->GetStyle() & ~(text_style::kSingleLine | text_style::kWrap);
    m_name->SetStyle(style | (fits ? text_style::kSingleLine : text_style::kWrap));
}

void CUIChamhap::Finish()
{
    // The player cannot leave while the bowl turns. Close itself has no such check, so Tick can
    // end the game at any point when the player dies.
    if (m_phase == Phase::Idle || m_phase == Phase::Shown)
        Close();
}

void CUIChamhap::Close()
{
    m_tier = Tier::None;
    m_state = State::AtRest;
    m_phase = Phase::Idle;
    m_spinning = false;
    m_plays = m_tries > 0;
    m_result.clear();
    m_name->SetString("");
    m_bowl.frame = 0;
    m_bowl.Show(false);
    SetVisible(false);
}

// ---- The bowl

size_t CUIChamhap::FirstFrame() const
{
    return m_mode == Mode::Paid ? kPaidFrames : 0;
}

size_t CUIChamhap::FrameEnd() const
{
    return m_mode == Mode::Paid ? kPaidBlur : kNormalBlur;
}

void CUIChamhap::PlaySpinSound()
{
    PlayHere(kSoundSpin);
    m_soundAt = GetElapsedTime();
}

void CUIChamhap::Turn()
{
    switch (m_state)
    {
    case State::SpeedingUp:
        if (!m_bowl.Turn(-0.002f) || m_bowl.frame < FrameEnd())
            return;
        m_state = State::Spinning;
        m_bowl.frame = FirstFrame();
        return PlaySpinSound();
    case State::Spinning: return TurnSpinning();
    case State::SlowingDown:
        if (!m_bowl.Turn(0.003f) || m_bowl.frame < FrameEnd())
            return;
        m_state = State::Closing;
        m_bowl.frame = kClosingFrames;
        m_stoppedAt = GetElapsedTime();
        return;
    case State::Closing: return TurnClosing();
    case State::AtRest: return TickAtRest();
    }
}

void CUIChamhap::TurnSpinning()
{
    if (!m_bowl.Turn(0) || m_bowl.frame < FrameEnd())
        return;
    m_bowl.frame = FirstFrame();
    // A stop takes effect here, at the end of a round, so SlowingDown starts from the first frame.
    if (m_phase == Phase::Stopping)
        m_state = State::SlowingDown;
    if (GetElapsedTime() - m_soundAt > kSpinSoundSeconds)
        PlaySpinSound();
}

void CUIChamhap::TurnClosing()
{
    // The wait is tested first, so the bowl does not move during those 0.3 seconds. Frame 25 is
    // one past the last, and ComeToRest sets it back to 24.
    if (GetElapsedTime() - m_stoppedAt > kSecondsBeforeClosing && m_bowl.Turn(-0.008f) &&
        m_bowl.frame == kFrameCount)
        ComeToRest();
}

// Only now the server is asked what has come of it.
void CUIChamhap::ComeToRest()
{
    m_bowl.frame = kFrameCount - 1;
    m_state = State::AtRest;
    m_stoppedAt = GetElapsedTime();
    if (m_tries == 0)
        return;

    // The money may have gone while the bowl turned. It then spins anew in normal mode and needs
    // another stop, and no try has been spent.
    if (m_mode == Mode::Paid && !CanPay())
    {
        m_mode = Mode::Normal;
        return Spin();
    }
    // On the way to another place nothing is asked, and the try is kept.
    if (SendCommand(Request(Command::Chamhap, static_cast<int>(m_mode) - 1).U8(kSubOutcome)))
        --m_tries;
}

void CUIChamhap::TickAtRest()
{
    // Sounds once for each spin, unless OnLost has called it off before.
    if (std::exchange(m_endsWithSound, false))
        PlayHere(kSoundResult);
    // Set on each tick, because the answer may come after the bowl has stopped.
    m_name->SetString(m_result);
    m_phase = Phase::Shown;
    if (GetElapsedTime() - m_stoppedAt > kResultSeconds)
        Finish();
}

void CUIChamhap::HuntingStep()
{
    if (GetElapsedTime() - m_steppedAt < 1)
        return;
    m_steppedAt = GetElapsedTime();
    // The bag may have been filled since the bowl was opened, which is put away then.
    if (m_phase == Phase::Idle)
        HasRoomForPrize() ? StartMix() : ShowRound();
    else if (m_phase == Phase::Mixing)
        RequestStop();
    else if (m_phase == Phase::Shown && m_tries > 0)
    {
        // Close clears m_mode by way of SetVisible, so it is kept here for the next round.
        const Mode mode = m_mode;
        Close();
        m_mode = mode;
        ShowRound();
    }
}

void CUIChamhap::Tick()
{
    if (!IsVisible())
        return;
    if (g_pMyPlayer->IsDyingOrDead())
        return Close();
    if (m_plays && g_AutoHunt.running)
        HuntingStep();
    CJ8UIBase::Tick();
    if (!m_spinning)
        return;

    Turn();
    // TickAtRest may have closed the window during Turn, and the bowl must not be shown again
    // then.
    if (!m_spinning)
        return;
    m_bowl.Show(m_state != State::AtRest && m_state != State::Closing);
    if (m_state == State::SlowingDown)
        m_bowl.ShowToo(FrameEnd());
}
