#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMemorial : public CUIUnbuiltWindow
{
public:
    // The row being worked on. Every row but the first, the birthday, has a name.
    static constexpr uint8_t kBirthdayRow = 1;
    uint8_t row = 0;
    uint8_t month = 0;
    uint8_t day = 0;
    std::string name;
};
