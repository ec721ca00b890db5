#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItem_Teleport : public CUIUnbuiltWindow
{};
