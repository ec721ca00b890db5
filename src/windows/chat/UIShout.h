#pragma once

#include "ui/J8UIBase.h"

class CJ8UIString;

// A banner across the top of the screen with something that everybody is to read. It blinks before it goes.
class CUIShout : public CJ8UIBase
{
public:
    // Leaves it hidden.
    bool Load(LoadContext& file) override;
    void Tick() override;

    // The text's first bracketed part is the sender; without one there is nothing to read.
    void ShowShout(std::string_view text);
    void ShowShoutFrom(std::string_view name, std::string_view text);

private:
    void Show(std::string_view name, std::string_view text);
    void ShowTexts(bool show);

    CJ8UIBase* m_background = nullptr;
    int m_backgroundHeight = 0;  // around a text of one line
    CJ8UIString* m_name = nullptr;
    CJ8UIString* m_text = nullptr;
    int64_t m_shownAt = 0;  // in milliseconds
};
