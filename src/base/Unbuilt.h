#pragma once

void LogUnbuilt(const char* operation);

// The body of an operation that is declared and called but not written yet. Logs its name once.
#define UNBUILT()                                                                                            \
    do                                                                                                       \
    {                                                                                                        \
        [[maybe_unused]] static const bool logged = (LogUnbuilt(__PRETTY_FUNCTION__), true);                 \
    } while (false)
