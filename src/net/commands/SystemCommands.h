#pragma once

#include <cstdint>

// The second byte of Command::System.
enum class SystemSub : uint8_t
{
    Channel = 1,
    SightDistance = 2,
    Message = 3,
    Question = 5,
    QuestionResult = 6,
    Firework = 9,
    Sound = 10,
    BattleFieldOptions = 13,
    TimeCheck = 14,
    SecondQuestion = 16,
    SecondQuestionResult = 17,
};

// The second byte of Command::YesNo.
enum class YesNoSub : uint8_t
{
    Question = 1,
    Answer = 2,  // and, from the server, what has become of a summons
};
