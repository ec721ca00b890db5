#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIOccupation : public CUIUnbuiltWindow
{};
