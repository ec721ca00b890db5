#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIUnlockInven2 : public CUIUnbuiltWindow
{};
