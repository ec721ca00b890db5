#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUILockInven2 : public CUIUnbuiltWindow
{};
