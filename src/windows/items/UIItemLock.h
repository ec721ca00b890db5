#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemLock : public CUIUnbuiltWindow
{};
