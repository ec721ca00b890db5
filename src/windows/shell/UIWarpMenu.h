#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "ui/Question.h"

class CJ8UIButton;
class CJ8UIString;

// The argument of the warp request.
enum class WarpKind : uint8_t
{
    None = 0,
    SavePoint = 1,
    ByItem = 2,
    ByMoney = 4,
    AutoHunting = 6,
};

// The ways back into play after a fall. It appears a second after it is asked to, its buttons wait for
// fifteen more, and it closes when the player lives again or leaves a portal's area.
class CUIWarpMenu : public CJ8UIBase
{
public:
    void SetReady(bool offerItemRevive, uint8_t countdown);
    // The server's question about the last request. The menu stays until the player lives.
    void AskToConfirm(int64_t cost);
    // Another way can be chosen.
    void OnRefused();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    void Warp(WarpKind kind);
    void ChooseReturn();
    void ChooseItem();
    void ChooseMoney();
    void ChooseForAutoHunting();
    void Confirm(bool accepted);

    void Activate();
    void ActivateAtOnce();
    void Deactivate();
    void RefreshButtons();
    void Wait();
    void ShowCountdown(int value);

    CJ8UIButton* m_return = nullptr;
    CJ8UIButton* m_byItem = nullptr;
    CJ8UIButton* m_byMoney = nullptr;
    CJ8UIString* m_ready = nullptr;

    std::optional<TimePoint> m_showRequestedAt;
    TimePoint m_waitStart;
    int m_countdown = 0;
    bool m_active = false;
    bool m_inReportedArea = false;
    WarpKind m_lastWarp = WarpKind::None;
    Question m_price;            // the server awaits the answer
    bool m_huntRefused = false;  // the hunter is not revived, and the hunt ends
};
