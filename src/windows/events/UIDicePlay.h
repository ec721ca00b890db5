#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "ui/Pending.h"
#include "windows/events/Spinner.h"
#include "windows/items/PlacedItem.h"
#include "world/items/ItemInstance.h"

#include <optional>

// A throw of the dice against the house, which costs a dice item. After a draw it is thrown again.
class CUIDicePlay : public CJ8UIBase
{
public:
    enum class Outcome : uint8_t
    {
        First = 0,  // both bring a prize; only their texts tell them apart
        Second = 1,
        Draw = 2,
    };

    struct Result
    {
        Outcome outcome = Outcome::Draw;
        int computerDie = 0;
        int playerDie = 0;
    };

    CUIDicePlay() : CJ8UIBase(Escape::Closes) {}

    // What the game costs. It begins when the server has let the player use that.
    void SetDice(const ItemInstance& dice);
    void Begin();
    // No other game may begin until the answer has come.
    bool AwaitsRoll() const { return m_roll.IsOut(); }
    void StopWaiting() { m_roll.End(); }
    void SetResult(const Result& result);
    // A record without an item is no prize.
    void SetPrize(const ItemInstance& prize);

    bool Load(LoadContext& file) override;
    // Not while the dice roll.
    void Close() override;
    void Tick() override;

private:
    static constexpr size_t kFaceCount = 8;

    enum class State
    {
        SlowingDown,  // or idle
        SpeedingUp,
        Spinning,
        Result,
    };

    enum class Phase
    {
        Idle,
        Running,
        Requested,
    };

    void Reset();
    void Run();
    void Stop();
    void RequestRoll();
    void Turn();
    void TurnSpinning();
    void TurnSlowingDown();
    void TickResult();
    void ShowResult();
    void PlaySpinSound();

    std::array<CJ8UIImage*, kFaceCount> m_computerFaces{};
    std::array<CJ8UIImage*, kFaceCount> m_playerFaces{};
    CJ8UIString* m_resultText = nullptr;
    CJ8UIString* m_info = nullptr;
    Spinner m_spinner;

    PlacedItem m_dice;    // what the game costs
    ItemInstance m_item;  // the same, as it was last seen
    std::string m_prizeName;
    std::optional<Result> m_result;
    State m_state = State::SlowingDown;
    Phase m_phase = Phase::Idle;
    bool m_spinning = false;
    bool m_asked = false;  // for the throw
    Pending m_roll;
    bool m_soundDue = true;
    TimePoint m_spinStart;
    TimePoint m_soundAt;
};
