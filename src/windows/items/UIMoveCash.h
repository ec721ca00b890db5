#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMoveCash : public CUIUnbuiltWindow
{};
