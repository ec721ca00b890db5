#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemDelete : public CUIUnbuiltWindow
{};
