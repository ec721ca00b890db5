#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "ui/Question.h"
#include "windows/events/Spinner.h"

// The mixing game. The server grants a try and says what has come of it; the player spins the bowl and stops
// it, normally or for money.
class CUIChamhap : public CJ8UIBase
{
public:
    CUIChamhap() : CJ8UIBase(Escape::Closes) {}

    // A try waits for the player.
    void OnGranted();
    // The same without a word: it has been won.
    void OnFurtherTry();
    // The player wants to use it, and may have to choose how.
    void AskMode();
    // Whether the bag could take what may be won.
    static bool HasRoomForPrize();
    // Shown when the bowl has come to rest.
    void SetResultText(const std::string& text);
    void OnLost() { m_endsWithSound = false; }

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Close() override;
    void Tick() override;

private:
    static constexpr size_t kFrameCount = 25;

    enum class Mode : uint8_t
    {
        None = 0,
        Normal = 1,
        Paid = 2,
    };

    // What the player would win, which decides how much room the bag needs.
    enum class Tier
    {
        None = 0,
        First = 1,
        Second = 2,
        Third = 3,
    };

    enum class State
    {
        AtRest,
        SpeedingUp,
        Spinning,
        SlowingDown,
        Closing,
    };

    enum class Phase
    {
        Idle,
        Mixing,
        Stopping,
        Shown,
    };

    static Tier CurrentTier();
    void ShowRound();
    void Open(Mode mode);
    void StartMix();
    void Spin();
    void RequestStop();
    void Finish();
    void HuntingStep();

    size_t FirstFrame() const;
    size_t FrameEnd() const;
    void Turn();
    void TurnSpinning();
    void TurnClosing();
    void ComeToRest();
    void TickAtRest();
    void PlaySpinSound();

    CJ8UIString* m_name = nullptr;
    Spinner m_bowl;

    Mode m_mode = Mode::None;
    Tier m_tier = Tier::None;
    State m_state = State::AtRest;
    Phase m_phase = Phase::Idle;
    int m_tries = 0;          // each until the server is asked what has come of it
    bool m_spinning = false;  // until the window closes
    Question m_question;      // how to play
    bool m_plays = false;     // by itself, while the player hunts so
    bool m_endsWithSound = true;
    std::string m_result;
    TimePoint m_stoppedAt;
    TimePoint m_soundAt;
    TimePoint m_steppedAt;
};
