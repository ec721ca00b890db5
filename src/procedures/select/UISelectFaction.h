#pragma once

#include "base/TimePoint.h"
#include "engine/sound/J8SoundMgr.h"
#include "settings/Account.h"
#include "ui/J8UIBase.h"

// Fills the screen with one half for each faction. Once one is chosen they slide apart.
class CUISelectFaction : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

    // Once, after loading.
    void FitToScreen();

private:
    enum class State
    {
        Waiting,
        Sliding,
        Apart,
        Finished,  // the choice has been sent
    };

    // Places the halves that far from the middle.
    void Layout(int offset);
    void SetHover(uint8_t kind);
    void Ask(uint8_t kind);
    void OnFactionAnswer(uint8_t kind);
    void StartSlide();

    CJ8UIBase* m_pJustice = nullptr;
    CJ8UIBase* m_pEvil = nullptr;
    CJ8UIBase* m_pJusticeUp = nullptr;
    CJ8UIBase* m_pEvilUp = nullptr;
    // Of the highlights, each within its half.
    int m_iJusticeUpX = 0;
    int m_iEvilUpX = 0;

    State m_byState = State::Waiting;
    uint8_t m_byHoverFaction = faction::kNone;
    uint8_t m_byChosenFaction = faction::kNone;
    TimePoint m_fSlideStart;
    int m_iHoverSound = kNoSound;
    int m_iSlideSound = kNoSound;
};
