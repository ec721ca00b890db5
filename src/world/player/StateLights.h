#pragma once

#include <array>
#include <cstddef>

// The buttons with which the player switches how its character moves and attacks.
enum class StateButton
{
    Run = 0,
    LightStep = 1,
    AttackRepeat = 2,
    Meditation = 3,  // only shows
};

// Which of them are lit.
class StateLights
{
public:
    static constexpr size_t kCount = 4;

    void Set(StateButton button, bool on) { m_on.at(static_cast<size_t>(button)) = on; }
    bool IsOn(StateButton button) const { return m_on.at(static_cast<size_t>(button)); }
    bool operator==(const StateLights&) const = default;

private:
    std::array<bool, kCount> m_on{};
};
