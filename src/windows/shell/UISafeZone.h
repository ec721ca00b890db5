#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUISafeZone : public CUIUnbuiltWindow
{};
