/*
 * Writes a tooltip from the top down through a running index: Line and Icon each fill the line at
 * the index and move it on by one, and the other writing methods end in Line. A suffix is a child
 * control of its line, which CentreSuffixedLines later places beside it.
 */
#include "windows/items/tooltip/TooltipWriter.h"

#include "ui/J8UITooltip.h"
#include "windows/items/tooltip/TooltipTexts.h"

#include <fmt/format.h>

namespace
{
constexpr int kTitleFontHeight = 13;
}

void TooltipWriter::Line(std::string_view text, Color colour)
{
    m_tooltip.SetLine(m_lineIndex++, text, colour);
}

void TooltipWriter::Number(const char* format, std::string_view label, double value, Color colour)
{
    Line(fmt::format(fmt::runtime(format), label, value), colour);
}

void TooltipWriter::LineIfKnown(int32_t textId, Color colour)
{
    if (HasTableString(textId))
        Line(GetTableString(textId), colour);
}

void TooltipWriter::Icon(std::string_view layoutFile)
{
    m_tooltip.SetLine(m_lineIndex++, layoutFile, kWhite, true);
}

void TooltipWriter::Title(std::string_view text, Color colour)
{
    // Fetched before Line moves the index on; afterwards the same call would return the line below
    // the title.
    if (CJ8UIString* line = m_tooltip.GetLine(m_lineIndex))
        line->SetFontHeight(kTitleFontHeight);
    Line(text, colour);
}

void TooltipWriter::Blank()
{
    Line("     ");
}

void TooltipWriter::EndSection(int start)
{
    // With `start` at 3 and Count() still 3 nothing was written, so no blank follows.
    if (m_lineIndex > start)
        Blank();
}

void TooltipWriter::AddSuffixedLine(std::string_view text, Color colour, std::string_view suffix,
                                    Color suffixColour)
{
    CJ8UIString* line = m_tooltip.GetLine(m_lineIndex);
    Line(text, colour);
    if (!line)
        return;

    CJ8UIString& second = line->CreateChild<CJ8UIString>();
    second.SetFont(line->GetFont());
    second.SetStyle(line->GetStyle());
    second.SetString(suffix);
    second.SetColor(suffixColour);
}

void TooltipWriter::CentreSuffixedLines()
{
    const Rect& frame = m_tooltip.GetRegion();
    for (int index = 0; index < m_tooltip.GetLineCount(); ++index)
    {
        CJ8UIString& line = *m_tooltip.GetLine(index);
        auto* suffix =
            line.GetChildren().empty() ? nullptr : dynamic_cast<CJ8UIString*>(line.GetChildren()[0]);
        // Only a line whose first child is a text has a suffix; the others keep their place.
        if (!suffix)
            continue;

        const int width = line.GetTextSize().width;
        const int suffixWidth = suffix->GetTextSize().width;
        // In a frame from 100 with a width of 200, texts of 80 and 40 leave 80 free: the line
        // starts at 140 and its suffix at 220.
        const Point corner{frame.left + (frame.Width() - width - suffixWidth) / 2, line.GetPos().y};
        line.SetRegion(Rect::At(corner, {width, line.GetHeight()}));
        suffix->SetRegion(Rect::At({corner.x + width, corner.y}, {suffixWidth, line.GetHeight()}));
    }
}
