#pragma once

#include "ui/J8UIBase.h"

#include <array>
#include <span>

class CJ8UIString;

// Something that guilds fight for without end, and the guild that holds it.
struct UnlimitedWarRow
{
    int32_t npcId = 0;
    std::string guild{};
};

// Who holds what in the guilds' endless war.
class CUIMunpaUnLimitWar : public CJ8UIBase
{
public:
    static constexpr size_t kRowCount = 5;

    void SetRows(std::span<const UnlimitedWarRow> rows);
    void SetGuildName(int32_t npcId, const std::string& guild);
    void SetTime(int32_t time);

    bool Load(LoadContext& file) override;

private:
    void ShowGuild(size_t row, const std::string& guild);

    std::array<CJ8UIString*, kRowCount> m_guilds{};
    std::array<CJ8UIString*, kRowCount> m_npcs{};
    CJ8UIString* m_time = nullptr;
    std::array<int32_t, kRowCount> m_npcIds{};
};
