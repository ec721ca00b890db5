#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUICharacterInfo : public CUIUnbuiltWindow
{};
