#pragma once

#include "engine/fx/J8FXPart.h"

#include <memory>

// Null for a code that names no kind.
std::unique_ptr<CJ8FXPart> CreateFXPart(FXPartKind kind);
