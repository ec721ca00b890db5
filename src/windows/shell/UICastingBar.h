#pragma once

#include "ui/J8UIBase.h"

// Shows how far the local player's cast has come.
class CUICastingBar : public CJ8UIBase
{};
