#pragma once

#include "world/flight/DamageFonts.h"

// One floating number, or a word such as a miss. It grows and holds all but unseen, and shows as it fades.
class CDamageNumeral
{
public:
    static constexpr int kNoText = -1;

    struct Content
    {
        int value = 0;
        int text = kNoText;  // shown in place of the value
        int style = 0;       // the row of digits; -1 takes the first
        bool critical = false;
        DamageFont font = DamageFont::Player;
        float height = 0;  // in the world; it stays, while x and z follow the owner
    };

    // Starts at once.
    explicit CDamageNumeral(const Content& content);

    void Tick();
    bool IsFinished() const { return m_phase == Phase::Finished; }
    // A tick after it has finished.
    bool IsGone() const { return m_alpha == 0; }
    void SetCritical(bool critical) { m_content.critical = critical; }

    float GetBaseHeight() const { return GetLook().baseHeight; }
    // Queues its quads among the frame's translucent primitives.
    void Draw(float x, float lift, float z) const;

private:
    enum class Phase
    {
        Grow,
        Hold,
        Fade,
        Finished,
    };

    bool IsText() const { return m_content.text != kNoText; }
    bool IsCriticalNumber() const { return m_content.critical && !IsText(); }
    const DamageTuning::Look& GetLook() const;
    // Whether a size of the look counts, rather than the tuning's fallback.
    bool IsUsable(float size) const { return size > 0 || IsCriticalNumber(); }

    void BeginPhase(Phase phase);
    void Grow(float elapsed);
    void Hold();
    void Fade(float elapsed);

    Matrix44 PlaceBeforeEye(const Vector3& point, float distance) const;
    void DrawDigits(const Matrix44& place, float scale) const;
    void Submit(const DamageFonts::Quad* quad, const Matrix44& world) const;

    Content m_content;
    Phase m_phase = Phase::Grow;
    int64_t m_phaseStart;  // milliseconds
    float m_size = 1;
    float m_grownSize = 0;
    float m_rise = 0;
    uint8_t m_alpha = 1;
};
