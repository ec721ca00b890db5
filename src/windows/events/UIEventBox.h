#pragma once

#include "base/TimePoint.h"
#include "ui/Blink.h"
#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;
class CJ8UIString;

// One running event in the list of them.
class CUIEventBox : public CJ8UIBase
{
public:
    enum class Kind : uint8_t
    {
        FirstBonus = 0,  // three bonuses, with a rate and an end
        LastBonus = 2,
        Bidding = 3,
        Standing = 4,  // described by the event table
    };

    // Of a bonus the value is its seconds, of the bidding whether it runs, and otherwise the table's row.
    void SetEvent(Kind kind, float rate, uint32_t value);
    Kind GetKind() const { return m_kind; }
    bool IsBonus() const { return m_kind <= Kind::LastBonus; }
    // The bidding's button draws attention to itself.
    void StartBlinking() { m_blink.Start(); }
    // False when the event is over.
    bool Update();

    bool Load(LoadContext& file) override;

    bool seen = false;  // in the open list

private:
    void ShowStandingEvent();
    void OpenBidding();

    std::array<CJ8UIBase*, 3> m_background{};
    std::array<CJ8UIBase*, 3> m_pictures{};
    std::array<CJ8UIString*, 2> m_texts{};
    CJ8UIButton* m_bidding = nullptr;

    Kind m_kind{};
    float m_rate = 0;
    uint32_t m_value = 0;
    TimePoint m_startedAt;
    Blink m_blink;
};
