#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUICustomize : public CUIUnbuiltWindow
{};
