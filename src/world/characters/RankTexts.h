#pragma once

#include "base/Color.h"

#include <string>

constexpr int kHighestRank = 1;
constexpr int kHighestRankEffect = 0;  // among a model's own effects

// A level as players see it: a prefix for each hundred passed, then tens and units.
std::string FormatLevelText(int level);

// The title of a PK rank. `index` gets its place among the ranks, from 0 for the worst to 12.
std::string GetPKRankText(int rankValue, int classCode, int* index = nullptr);

Color GetTitleColour(int pkState);
