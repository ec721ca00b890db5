#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIBottle : public CUIUnbuiltWindow
{};
