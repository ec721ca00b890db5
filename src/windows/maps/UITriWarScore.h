#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIString;

// The score of a war between three guilds.
class CUITriWarScore : public CJ8UIBase
{
public:
    static constexpr size_t kGuildCount = 3;

    struct Score
    {
        int32_t guildId = 0;
        int32_t score = 0;
    };
    using Scores = std::array<Score, kGuildCount>;

    // A guild keeps its line for as long as it takes part.
    void SetScores(const Scores& scores);
    void SetTime(uint32_t seconds);

    bool Load(LoadContext& file) override;

private:
    struct Line
    {
        int32_t guildId = 0;  // 0 for a free line
        bool asked = false;   // for its name
        CJ8UIString* name = nullptr;
        CJ8UIString* score = nullptr;
    };

    std::array<Line, kGuildCount> m_lines;
    CJ8UIString* m_time = nullptr;
};
