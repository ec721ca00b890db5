#pragma once

#include <cstdint>
#include <memory>
#include <optional>

// Answers the game server's tick notices, once for each interval.
class CTickEcho
{
public:
    // The sub-command of Command::System in both directions.
    static constexpr uint8_t kSubCommand = 14;

    void Reset() { m_windowStart.reset(); }
    void OnTick(uint32_t value, uint16_t interval);

private:
    std::optional<uint32_t> m_windowStart;
};

inline std::unique_ptr<CTickEcho> pGameTime;
