#pragma once

#include <string>
#include <vector>

class CUIItemIcon;
class TooltipWriter;
struct SkillTableRow;

// Writes what an inner art does at the learned level, and then in red at the next.
void BuildShinkungTooltip(TooltipWriter& out, const CUIItemIcon& icon);

// How long it lasts and what it does, a line each.
std::vector<std::string> DescribeFurySkill(const SkillTableRow& skill);
