#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpa_Create : public CUIUnbuiltWindow
{};
