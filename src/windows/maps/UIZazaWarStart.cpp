/*
 * Shows the three texts of a beginning war, each in three lines with a scroll bar of its own.
 * SetAims stores the texts, and WrapSection breaks them anew from the first line asked for, once
 * at the start and again when a bar is scrolled. The sections keep the whole text for that.
 */
#include "windows/maps/UIZazaWarStart.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "ui/TextWrap.h"
#include "windows/maps/UIZazaHome.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIHandler.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextFirstSection = 334;
// Of the string table, by the server's result.
constexpr std::pair<uint8_t, int32_t> kResultTexts[] = {{2, 330}, {4, 329}};

constexpr Color kSectionColours[] = {kWhite, kWhite, 0xFFFF0000};
}  // namespace

CUIZazaWarStart::CUIZazaWarStart() : QuestionWnd(Escape::Closes) {}

bool CUIZazaWarStart::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIZazaWarStart");
    m_yes = bind.Button("Button_Ok").Caption(GetUIString(kTextOk)).OnClick([] {
        g_pUIHandler->GetUIZazaHome()->DestroyStartWindow();
    });
    for (size_t i = 0; i < kSectionCount; ++i)
    {
        const auto number = static_cast<int32_t>(i);
        Section& section = m_sections[i];
        bind.Text(fmt::format("String_{}", i)).Caption(GetUIString(kTextFirstSection + number));
        // Section 0 has String_Text0 to 2, section 1 has 3 to 5 and section 2 has 6 to 8, which
        // leaves 9 for the result.
        section.lines = bind.Texts<kLineCount>("String_Text%d", number * 3);
        for (CJ8UIString* line : section.lines)
            line->SetString("");
        section.scrollBar = bind.ScrollBar(fmt::format("Scroll_Bar{}", i)).On(UIMessage::Scrolled, [this, i] {
            WrapSection(i, m_sections[i].scrollBar->GetCurrentPos());
        });
    }
    m_result = bind.Text("String_Text9").Caption("");
    return true;
}

void CUIZazaWarStart::SetAims(const WarAims& aims)
{
    for (size_t i = 0; i < kSectionCount; ++i)
    {
        m_sections[i].text = aims.texts[i];
        WrapSection(i, 0);
    }
    // A result other than 2 and 4 leaves the line as it is, which after Load is empty.
    for (const auto& [result, text] : kResultTexts)
        if (result == aims.result)
            m_result->SetString(GetTableString(text));
}

// The bar reaches one line further than what is shown, as long as there is more.
void CUIZazaWarStart::WrapSection(size_t index, int firstLine)
{
    const Section& section = m_sections.at(index);
    // Font and width of the very first line serve all sections, so their lines must be alike in
    // both.
    const CJ8UIString& pattern = *m_sections[0].lines[0];
    std::vector<std::string_view> lines =
        BreakLines(pattern.GetFont(), section.text, pattern.GetWidth(), {.breaks = "|"});
    // Two "|" in a row therefore give no blank line.
    std::erase_if(lines, &std::string_view::empty);
    if (lines.empty())
        return;

    const auto first = static_cast<size_t>(firstLine);
    for (size_t i = 0; i < kLineCount; ++i)
    {
        section.lines[i]->SetString(first + i < lines.size() ? lines[first + i] : "");
        section.lines[i]->SetColor(kSectionColours[index]);
    }
    // With five lines and the first on top, known is 3 and the bar ends at 1; scrolled to 1 it
    // ends at 2, and from 2 on at 3.
    const int known = static_cast<int>(std::min(lines.size(), first + kLineCount));
    section.scrollBar->SetRange(0, std::max(known - 2, 0));
    section.scrollBar->SetCurrentPos(firstLine);
}
