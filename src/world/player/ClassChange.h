#pragma once

#include "base/TimePoint.h"
#include "engine/fx/FXRef.h"
#include "world/characters/Action.h"

#include <array>
#include <optional>
#include <string>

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

    void Tick();
    // The player has come to one of the three motions.
    void StepClassChange(Motion motion);
    // Without a trace, when the player goes.
    void Abandon();

    bool presenting = false;
    std::optional<TimePoint> phaseStart;  // of a phase that is timed

    // What the cover says, in lines parted by '|', and how far a picture has closed over the scene, up to
    // 255.
    std::optional<std::string> coverText;
    std::optional<float> coverFade;

private:
    static constexpr int kFinished = 7;

    void TickPhase();
    void QueuePhaseClip(int firstClip, Motion motion);
    void ClassActionTier1(Motion motion);
    void ClassActionTier2(Motion motion);
    void StartPhase();
    void ShowPhaseEffect();
    void StartAuraAndOrb();
    // False when the class has no row.
    bool LeavePresentation();

    CMyPlayer& m_me;
    int m_phase = kFinished;
    int m_music = -1;
    int m_phaseSound = -1;
    std::array<FXRef, 2> m_effects;
    bool m_coverMayClose = false;
};
