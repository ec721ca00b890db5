#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIHouse : public CUIUnbuiltWindow
{};
