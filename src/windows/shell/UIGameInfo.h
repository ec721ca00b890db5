#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIGameInfo : public CUIUnbuiltWindow
{};
