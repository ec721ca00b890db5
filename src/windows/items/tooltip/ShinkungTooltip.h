#pragma once

class CUIItemIcon;
class TooltipWriter;

// Writes what an inner art does at the learned level, and then in red at the next.
void BuildShinkungTooltip(TooltipWriter& out, const CUIItemIcon& icon);
