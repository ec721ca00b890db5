#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIHunterStatus : public CUIUnbuiltWindow
{};
