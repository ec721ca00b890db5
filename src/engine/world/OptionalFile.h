#pragma once

#include "engine/core/LoadContext.h"

#include <functional>
#include <string_view>

// Runs `load` over a file without which the program can go on: a missing or damaged one is only logged.
bool LoadOptionalFile(std::string_view fileName, const std::function<bool(LoadContext&)>& load);
