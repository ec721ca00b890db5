#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUISystemMenu : public CUIUnbuiltWindow
{};
