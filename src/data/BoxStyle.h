#pragma once

#include <functional>

// The buttons of the shared message box.
enum class BoxStyle
{
    Ok = 0,
    OkCancel = 1,
    // The same, where somebody awaits the No as well. Nothing takes the place of such a question.
    Awaited = 2,
    ThreeButtons = 3,
    // As Ok, when the program ends with it. It takes the place of all that is open, and keeps it.
    Last = 4,
    Waiting = 1031,  // stays until the program takes it down
};

enum class BoxAnswer
{
    Ok = 1,
    Cancel = 2,
    Third = 7,
};

using AnswerCallback = std::function<void(BoxAnswer)>;
