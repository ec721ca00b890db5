/*
 * Takes one floating number or word through its phases and queues it as quads that face the
 * camera. Tick measures the time since the phase began and sets m_size, m_rise and m_alpha; Draw
 * only reads them. Draw brings the numeral close to the eye and hands each digit or word to
 * Submit. Sizes and times are read from the shared tuning at each use, not stored here.
 */
#include "world/flight/DamageNumeral.h"

#include "base/Clock.h"
#include "engine/core/CameraState.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "world/GameEng.h"

#include <algorithm>
#include <fmt/format.h>

namespace
{
constexpr float kMaxDistance = 60;
// From this far away, a numeral has the size of its quads.
constexpr float kReferenceDistance = 16;

// Seven digits at most; the first is a 9 for anything larger.
constexpr int kHighestPlace = 1'000'000;
constexpr float kDigitAdvance = 0.03f;
constexpr float kDigitSetBack = 0.001f;
constexpr float kCentringPerDigit = 0.01f;
constexpr float kSuffixAdvance = 0.04f;

constexpr float kOpaque = 255;
// Lost over the second half of the fade, which so ends near 255 - 200 = 55 and not at 0.
constexpr float kAlphaLostInFade = 200;

const DamageTuning& Tuning()
{
    return DamageFonts::Shared().Tuning();
}

Matrix44 Scaled(float scale, const Matrix44& world)
{
    return Matrix44::Scaling({scale, scale, scale}) * world;
}
}  // namespace

CDamageNumeral::CDamageNumeral(const Content& content)
    : m_content(content), m_phaseStart(Clock::Milliseconds())
{
    if (m_content.style == -1)
        m_content.style = 0;
}

// A word comes first: it takes the text look even when the hit is critical.
const DamageTuning::Look& CDamageNumeral::GetLook() const
{
    if (IsText())
        return Tuning().text;
    return m_content.critical ? Tuning().critical : Tuning().normal;
}

void CDamageNumeral::Tick()
{
    const auto elapsed = static_cast<float>(Clock::Milliseconds() - m_phaseStart);
    switch (m_phase)
    {
    case Phase::Grow:
        Grow(elapsed);
        if (elapsed > Tuning().growTime)
            BeginPhase(Phase::Hold);
        break;
    case Phase::Hold:
        Hold();
        if (elapsed > Tuning().holdTime)
            BeginPhase(Phase::Fade);
        break;
    case Phase::Fade:
        // Tested before Fade is called, so the share stays within 0 to 1 and a fadeTime of 0 is
        // never a divisor.
        if (elapsed > Tuning().fadeTime)
            BeginPhase(Phase::Finished);
        else if (Tuning().fadeTime > 0)
            Fade(elapsed);
        break;
    case Phase::Finished:
        m_alpha = 0;
        m_size = 0;
        break;
    }
}

void CDamageNumeral::BeginPhase(Phase phase)
{
    m_phase = phase;
    m_phaseStart = Clock::Milliseconds();
}

void CDamageNumeral::Grow(float elapsed)
{
    // With the defaults this is elapsed / 250 / 0.1, so a peak of 1.5 is reached after 37.5 ms and
    // kept for the rest of growTime.
    const float size = elapsed / Tuning().growTime / (Tuning().growDivisor / 10);
    const float peak = GetLook().peakSize;
    m_size = m_grownSize = IsUsable(peak) ? std::min(peak, size) : Tuning().fallbackPeakSize;
}

void CDamageNumeral::Hold()
{
    const float peak = GetLook().peakSize;
    m_size = IsUsable(peak) ? peak : Tuning().fallbackPeakSize;
}

void CDamageNumeral::Fade(float elapsed)
{
    const float share = elapsed / Tuning().fadeTime;
    // Starts from the size that the last Grow left. With the default sizes and divisor, 1.5 - 10 *
    // share is down to the end size of 0.5 after a tenth of the fade.
    const float size = m_grownSize - share / (Tuning().shrinkDivisor / 10);
    const float end = GetLook().endSize;

    m_size = IsUsable(end) ? std::max(end, size) : Tuning().fallbackEndSize;
    m_rise = Tuning().riseDivisor != 0 ? share / (10 * Tuning().riseDivisor) : 0;
    // It thins out over the second half.
    m_alpha = ToInt<uint8_t>(kOpaque - kAlphaLostInFade * std::max(2 * share - 1, 0.0f));
}

void CDamageNumeral::Draw(float x, float lift, float z) const
{
    const Vector3 point{x, m_content.height + lift, z};
    const float distance = g_CameraState.eye.Distance(point);
    // Zero would be a divisor below; put this way round, the test also turns away a NaN.
    if (!(distance > 0 && distance <= CGameEng::ReachFromEye(kMaxDistance)))
        return;

    const Matrix44 place = PlaceBeforeEye(point, distance);
    // The numeral is drawn one unit from the eye, so perspective no longer shrinks it and the
    // scale must: a size of 1.5 gives 1.5 at 16 units and 0.75 at 32.
    const float scale = m_size * kReferenceDistance / distance;
    if (IsText())
        Submit(DamageFonts::Shared().GetText(m_content.text), Scaled(scale, place));
    else if (m_content.value > 0)
        DrawDigits(place, scale);
}

// One unit from the eye, in the direction of the point, so that no scenery hides it.
Matrix44 CDamageNumeral::PlaceBeforeEye(const Vector3& point, float distance) const
{
    const CameraState& camera = g_CameraState;
    Matrix44 place = camera.billboard;
    Vector3 position = point + (camera.eye - point).Normalized() * (distance - 1);

    // Words move one way and critical numbers the other, while plain numbers stay; a negative
    // setting counts as 0.
    const Vector3 shift = place.Row(0) * std::max(Tuning().sidewaysShift, 0.0f);
    if (IsText())
    {
        position -= shift;
    }
    else
    {
        // Moves the start back as the number gets longer: one digit stays, four digits move by
        // 0.03.
        const Vector3 side = camera.up.Cross(camera.lookAt - camera.eye).Normalized();
        const auto length = static_cast<float>(fmt::formatted_size("{}", m_content.value));
        position += side * ((1 - length) * kCentringPerDigit);
        if (m_content.critical)
            position += shift;
    }

    position.y += m_rise;
    if (m_phase == Phase::Fade)
        position += camera.up.Normalized() * (kReferenceDistance / distance * m_rise);

    place.SetPos(position);
    return place;
}

void CDamageNumeral::DrawDigits(const Matrix44& place, float scale) const
{
    const DamageFonts& fonts = DamageFonts::Shared();
    Matrix44 world;
    float column = 0;
    int rest = m_content.value;
    // Leading zeros are skipped by comparing the whole value, so inner ones stay: 205 gives 2, 0,
    // 5. For 12345678 the first place holds 12, shown as 9, and the rest follows as 345678.
    for (int unit = kHighestPlace; unit > 0; rest %= unit, unit /= 10)
    {
        if (m_content.value < unit)
            continue;

        // The matrix scales the quad but not this offset, so the advance is scaled by hand.
        const Vector3 offset{column * kDigitAdvance * scale, 0, column * kDigitSetBack};
        world = Scaled(scale, Matrix44::Translation(offset) * place);
        Submit(fonts.GetDigit(std::min(rest / unit, 9), m_content.style), world);
        ++column;
    }

    // Here world is still that of the last digit, and the suffix follows it at a distance that
    // scales along. Draw lets only values above 0 through, so there is such a digit.
    if (m_content.critical)
        Submit(fonts.GetText(DamageFonts::kCriticalText),
               Matrix44::Translation({kSuffixAdvance, 0, 0}) * world);
}

void CDamageNumeral::Submit(const DamageFonts::Quad* quad, const Matrix44& world) const
{
    const gfx::Texture* texture = DamageFonts::Shared().GetTexture(m_content.font);
    AlphaPrimitive* entry = quad && texture ? CJ8AlphaPrimitiveMgr::Add() : nullptr;
    if (!entry)
        return;

    entry->depth = 0;  // drawn last, as nothing is to hide it
    // So near the eye, its clear corners would cut holes into the next digit and into effects.
    entry->flags = render_flag::kNoDepthWrite;
    entry->primitive = gfx::Primitive::TriangleFan;
    entry->vertices = *quad;
    entry->texture = texture;
    entry->factorAlpha = m_alpha;
    entry->world = world;
}
