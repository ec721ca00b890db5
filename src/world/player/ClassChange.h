#pragma once

#include "engine/fx/FXRef.h"
#include "ui/UIPtr.h"
#include "world/characters/Action.h"

#include <array>
#include <string_view>

class CJ8UIBase;
class CJ8UIString;
class CMyPlayer;

// The presentation of the local player's promotion: a close-up behind a cover, in phases of three motions
// each. The frame's clock ends a phase that has a sound; Escape ends them all.
class CClassChange
{
public:
    explicit CClassChange(CMyPlayer& me) : m_me(me) {}

    void StartClassChange(int classCode);
    // False when the class has no row, so that the old model stays.
    bool EndClassChange();
    // Lines are parted by '|'.
    void FillCoverText(std::string_view text);

    void Tick();
    // The player has come to one of the three motions.
    void StepClassChange(Motion motion);
    // Without a trace, when the player goes.
    void Abandon();

    bool presenting = false;
    float phaseStart = 0;  // seconds of the program clock; 0 while the phase is not timed

private:
    static constexpr int kFinished = 7;
    static constexpr size_t kCoverLineCount = 5;

    void ShowCover();
    void TakeFadeWindow();
    void TickPhase();
    void TickCoverFade();
    void QueuePhaseClip(int firstClip, Motion motion);
    void ClassActionTier1(Motion motion);
    void ClassActionTier2(Motion motion);
    void StartPhase();
    void ShowPhaseEffect();
    void StartAuraAndOrb();
    void CompleteClassChange();
    bool LeavePresentation();

    CMyPlayer& m_me;
    int m_phase = kFinished;
    int m_music = -1;
    int m_phaseSound = -1;
    std::array<FXRef, 2> m_effects;

    UIPtr<CJ8UIBase> m_cover;
    UIRef<> m_fadeWindow;
    std::array<UIRef<CJ8UIString>, kCoverLineCount> m_coverLines;
    float m_fadeAlpha = 0;  // up to 255
};
