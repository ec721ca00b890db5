#pragma once

#include <cstdint>

// The second byte of Command::SurveyState.

enum class SurveySub : uint8_t
{
    Ask = 1,
    Vote = 3,
};
