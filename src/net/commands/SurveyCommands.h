#pragma once

#include <cstdint>

// The second byte of Command::SurveyState.

enum class SurveySub : uint8_t
{
    Open = 2,
    Vote = 3,
    Results = 4,
};
