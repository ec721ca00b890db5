#pragma once

#include "base/Color.h"

#include <string>

constexpr int kHighestRank = 1;
constexpr int kHighestRankEffect = 0;  // among a model's own effects

// A level as players see it: a prefix for each hundred passed, then tens and units.
std::string FormatLevelText(int level);

// The place of a PK state among the ranks, from 0 for the worst to 12.
int GetPKRank(int pkState);
std::string GetPKRankText(int pkState, int classCode);

Color GetTitleColour(int pkState);
