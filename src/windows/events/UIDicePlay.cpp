/*
 * Plays a game of dice against the computer, in which the server decides the result while the dice
 * roll on the screen. Run starts the roll; Stop, pressed or brought on by the time limit, sends
 * the request and lets the dice slow down. SetResult and SetPrize keep what the server answers,
 * and TickResult shows it once the dice have stopped. Tick drives this through Turn for as long as
 * m_spinning holds, which is until Reset.
 */
#include "windows/events/UIDicePlay.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/GameCommands.h"
#include "ui/ChildBinder.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr size_t kFrameCount = 10;
constexpr float kFirstInterval = 0.03f;
constexpr float kMostSpinSeconds = 15;
constexpr float kSpinSoundSeconds = 2.5f;

constexpr int32_t kSoundResult = 11;
constexpr int32_t kSoundSpin = 12;
constexpr int32_t kTextComputer = 428;
constexpr int32_t kTextPlayer = 429;
constexpr int32_t kTextRun = 430;
constexpr int32_t kTextStop = 431;
// The value of the outcome is the index, so the ids must keep the order of Outcome.
constexpr int32_t kTextsOfOutcomes[] = {432, 433, 440};

constexpr Color kGainColour = 0xFFB09979;

void ShowFace(std::span<CJ8UIImage* const> faces, int die)
{
    // Faces count from 1, so a die of 0 hides them all.
    for (int face = 1; CJ8UIImage * image : faces)
        image->SetVisible(face++ == die);
}
}  // namespace

bool CUIDicePlay::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIDicePlay");
    m_computerFaces = bind.Images<kFaceCount>("Image_cpu_%d");
    m_playerFaces = bind.Images<kFaceCount>("Image_user_%d");
    m_spinner.Bind(bind.Images<kFrameCount>("Image_Chamhap_%d"), bind.Images<6>("Image_Bound_%d"));
    m_resultText = bind.Text("ResultText");
    m_info = bind.Text("uiText_2");
    bind.Text("uiText_0").Caption(GetUIString(kTextComputer));
    bind.Text("uiText_1").Caption(GetUIString(kTextPlayer));
    bind.Button("Button_Run").Caption(GetUIString(kTextRun)).OnClick([this] { Run(); });
    bind.Button("Button_Stop").Caption(GetUIString(kTextStop)).OnClick([this] { Stop(); });
    bind.Button("Button_Close").OnClick([this] { Close(); });
    Reset();
    return true;
}

void CUIDicePlay::SetDice(const ItemInstance& dice)
{
    // The copy serves RequestRoll when m_dice no longer finds the item.
    m_item = dice;
    m_dice.Follow(*this, dice);
}

void CUIDicePlay::Begin()
{
    Reset();
    m_info->SetString(g_pMyPlayer->GetName());
    SetVisible(true);
}

void CUIDicePlay::Reset()
{
    m_spinner.Start(0, kFirstInterval);
    m_spinner.Show(false);
    ShowFace(m_computerFaces, 0);
    ShowFace(m_playerFaces, 0);
    m_resultText->SetString("");
    m_prizeName.clear();
    m_result.reset();
    // With m_spinning false Turn does not run, so this is only a resting value. It must be one
    // that Close accepts, which Spinning is not.
    m_state = State::SlowingDown;
    m_phase = Phase::Idle;
    m_spinning = false;
    m_asked = false;
    m_soundDue = true;
}

// ---- Buttons

void CUIDicePlay::Run()
{
    if (m_phase != Phase::Idle)
        return;
    // A draw makes the phase Idle again and leaves its result on show, which is wiped here. After
    // another outcome the phase stays Requested, and Run does nothing until Close or Begin has
    // reset the game.
    if (m_result)
        Reset();
    m_phase = Phase::Running;
    m_state = State::SpeedingUp;
    m_spinning = true;
}

void CUIDicePlay::Stop()
{
    if (m_phase != Phase::Running)
        return;
    m_phase = Phase::Requested;
    m_state = State::SlowingDown;
    RequestRoll();
}

void CUIDicePlay::Close()
{
    // The player cannot leave a roll that has not been asked for yet. After Stop the window may
    // close, even before the answer.
    if (m_state == State::Spinning || m_phase == Phase::Running)
        return;
    SetVisible(false);
    Reset();
}

void CUIDicePlay::RequestRoll()
{
    // The server may have taken the last one when the game began.
    if (const ItemInstance* dice = m_dice.Item())
        m_item = *dice;
    // If nothing could be sent, m_asked stays false and Tick tries again.
    m_asked = SendCommand(Request(Command::Dice, DiceSub::Roll).I32(m_item.itemId).U16(m_item.slot));
    m_roll = m_asked;
}

// ---- The answer

void CUIDicePlay::SetResult(const Result& result)
{
    m_result = result;
    if (result.outcome == Outcome::Draw)
        m_phase = Phase::Idle;
}

// The bag gets it at once: while the dice still roll, its slot may change for other reasons.
void CUIDicePlay::SetPrize(const ItemInstance& prize)
{
    const ItemTableRow* row = ItemTable::Find(prize.itemId);
    if (!row)
        return;
    m_prizeName = row->name;
    g_pMyPlayer->UpdateInvenItem(prize);
}

void CUIDicePlay::ShowResult()
{
    const auto isFace = [](int die) { return die >= 1 && die <= int{kFaceCount}; };
    // Both dice must be from 1 to kFaceCount, or neither is drawn; the text appears all the same.
    if (isFace(m_result->computerDie) && isFace(m_result->playerDie))
    {
        ShowFace(m_computerFaces, m_result->computerDie);
        ShowFace(m_playerFaces, m_result->playerDie);
    }
    m_resultText->SetString(GetUIString(kTextsOfOutcomes[static_cast<size_t>(m_result->outcome)]));
}

// ---- The dice

void CUIDicePlay::PlaySpinSound()
{
    g_pMsgMgr->PlaySound(kSoundSpin, &g_pMyPlayer->GetPosition());
    m_soundAt = GetElapsedTime();
}

void CUIDicePlay::Turn()
{
    switch (m_state)
    {
    case State::SpeedingUp:
        // Renewed until the dice are up to speed, so the 15 seconds count from the end of this
        // state.
        m_spinStart = GetElapsedTime();
        if (!m_spinner.Turn(-0.002f) || m_spinner.frame < kFrameCount)
            return;
        m_spinner.frame = 0;
        m_state = State::Spinning;
        return PlaySpinSound();
    case State::Spinning: return TurnSpinning();
    case State::SlowingDown: return TurnSlowingDown();
    case State::Result: return TickResult();
    }
}

void CUIDicePlay::TurnSpinning()
{
    if (GetElapsedTime() - m_spinStart > kMostSpinSeconds)
        return Stop();
    if (!m_spinner.Turn(0))
        return;
    m_spinner.frame %= kFrameCount;
    if (GetElapsedTime() - m_soundAt > kSpinSoundSeconds)
        PlaySpinSound();
}

void CUIDicePlay::TurnSlowingDown()
{
    constexpr float kSlower = 0.001f;
    if (!m_spinner.Turn(kSlower) || m_spinner.frame < kFrameCount)
        return;
    // Each full round of 10 frames slows the spinner once more, and the rounds go on until the
    // last spin sound began more than 2.5 seconds ago.
    m_spinner.frame = 0;
    m_spinner.SlowDown(kSlower);
    if (GetElapsedTime() - m_soundAt > kSpinSoundSeconds)
        m_state = State::Result;
}

void CUIDicePlay::TickResult()
{
    m_spinner.frame = 0;
    // The answer may still be on its way. This runs on every tick, so the faces appear when it
    // comes.
    if (m_result)
        ShowResult();
    if (std::exchange(m_soundDue, false))
    {
        g_pMsgMgr->PlaySound(kSoundResult, &g_pMyPlayer->GetPosition());
        if (!m_prizeName.empty())
            g_pMsgMgr->ShowMessage(kMessageGotItem, m_prizeName, kGainColour);
    }
}

void CUIDicePlay::Tick()
{
    if (!IsVisible())
        return;
    if (g_pMyPlayer->IsDyingOrDead())
    {
        // Close is no use here, as it would refuse while the dice roll.
        m_roll.End();
        SetVisible(false);
        return Reset();
    }
    CJ8UIBase::Tick();
    if (!m_spinning)
        return;
    // On the way to another place nothing could be asked.
    if (m_phase == Phase::Requested && !m_asked)
        RequestRoll();
    Turn();
    m_spinner.Show(m_state == State::SpeedingUp || m_state == State::Spinning);
}
