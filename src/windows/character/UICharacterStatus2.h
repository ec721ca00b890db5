#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUICharacterStatus2 : public CUIUnbuiltWindow
{};
