/*
 * Declares a window with a fixed number of rows, whose zone and guild texts share an index, so
 * that entry i of SetZones fills row i.
 */
#pragma once

#include "ui/J8UIBase.h"

#include <array>
#include <span>

class CJ8UIString;

// Which guild holds each zone of the endless war.
class CUIMuhanWarView : public CJ8UIBase
{
public:
    static constexpr size_t kRowCount = 5;

    struct Zone
    {
        uint8_t zoneId = 0;
        std::string guild{};
    };

    void SetZones(std::span<const Zone, kRowCount> zones);

    bool Load(LoadContext& file) override;

private:
    std::array<CJ8UIString*, kRowCount> m_zones{};
    std::array<CJ8UIString*, kRowCount> m_guilds{};
};
