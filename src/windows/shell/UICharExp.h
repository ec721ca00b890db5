#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUICharExp : public CUIUnbuiltWindow
{};
