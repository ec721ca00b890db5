#pragma once

#include "ui/QuestionWnd.h"

#include <array>

class CJ8UIScrollBar;
class CJ8UIString;

// What a war that begins is about. "|" starts a new line.
struct WarAims
{
    uint8_t result = 0;
    std::array<std::string, 3> texts;
};

// The aims of a war that begins: three texts of three visible lines each.
class CUIZazaWarStart : public QuestionWnd
{
public:
    CUIZazaWarStart();

    void SetAims(const WarAims& aims);

    bool Load(LoadContext& file) override;
    bool IsAskedByOthers() const override { return true; }
    bool IsNotice() const override { return true; }

private:
    static constexpr size_t kSectionCount = 3;
    static constexpr size_t kLineCount = 3;

    struct Section
    {
        std::string text;
        std::array<CJ8UIString*, kLineCount> lines{};
        CJ8UIScrollBar* scrollBar = nullptr;
    };

    void WrapSection(size_t index, int firstLine);

    std::array<Section, kSectionCount> m_sections;
    CJ8UIString* m_result = nullptr;
};
