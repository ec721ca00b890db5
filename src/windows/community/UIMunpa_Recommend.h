#pragma once

#include "ui/QuestionWnd.h"

#include <array>
#include <string>

class CJ8UIString;

// Recommends a guild to the player, who may join it.
class CUIMunpa_Recommend : public QuestionWnd
{
public:
    struct Recommendation
    {
        int32_t id = 0;
        std::string guild;
        std::string leader;
        std::string faction;
        uint16_t level = 0;
        uint8_t kind = 0;  // goes back with the answer
    };

    bool Load(LoadContext& file) override;
    void Close() override { Answer(false); }
    bool IsAskedByOthers() const override { return true; }

    // One that is still open is refused.
    void Show(const Recommendation& recommendation);

private:
    void Answer(bool accept);

    std::array<CJ8UIString*, 5> m_texts{};
    int32_t m_id = 0;
    uint8_t m_kind = 0;
};
