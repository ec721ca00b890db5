#pragma once

#include "platform/Image.h"

#include <string_view>
#include <sys/types.h>

// A display of a test's own, which nobody sees, for as long as this lives.
class SpareDisplay
{
public:
    // Throws when there is none to be had.
    SpareDisplay();
    SpareDisplay(const SpareDisplay&) = delete;
    SpareDisplay& operator=(const SpareDisplay&) = delete;
    ~SpareDisplay();

    // All that shows there, also written to build/shots/<name>.png.
    platform::Image Shot(std::string_view name) const;

private:
    pid_t m_server = 0;
};
