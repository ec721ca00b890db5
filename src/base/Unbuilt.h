#pragma once

#include "base/Log.h"

// The body of an operation that is declared and called but not written yet. Logs its name once.
#define UNBUILT()                                                                                            \
    do                                                                                                       \
    {                                                                                                        \
        [[maybe_unused]] static const bool logged =                                                          \
            (WriteLog("Not built yet: {}", __PRETTY_FUNCTION__), true);                                      \
    } while (false)
