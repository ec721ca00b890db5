/*
 * Shows an icon's tooltip and reads the global tooltip back as plain strings, so that a test can
 * compare wording and colours together.
 */
#include "tests/support/TooltipLines.h"

#include "base/Text.h"
#include "ui/J8UITooltip.h"
#include "windows/items/UIItemIcon.h"

#include <fmt/format.h>

namespace
{
std::string ColourName(Color colour)
{
    switch (colour)
    {
    case kWhite: return "";
    case 0xFFFF0000: return "red ";
    case 0xFF00FF00: return "green ";
    case 0xFFFFFF00: return "yellow ";
    case 0xFF808080: return "grey ";
    // Other colours appear as six hex digits without the alpha: 0xFF804020 gives "804020 ".
    default: return fmt::format("{:06X} ", colour & 0xFFFFFF);
    }
}
}  // namespace

std::vector<std::string> TooltipLines(CUIItemIcon& icon)
{
    icon.ShowTooltip();
    std::vector<std::string> lines;
    for (int index = 0; index < g_pUITooltip->GetLineCount(); ++index)
    {
        const CJ8UIString& line = *g_pUITooltip->GetLine(index);
        if (Trim(line.GetString()).empty())
            continue;

        lines.push_back(ColourName(line.GetColor()) + line.GetString());
        // The cast is unchecked: a line's children must all be strings.
        for (const CJ8UIBase* suffix : line.GetChildren())
            lines.back() += "|" + static_cast<const CJ8UIString*>(suffix)->GetString();
    }
    return lines;
}
