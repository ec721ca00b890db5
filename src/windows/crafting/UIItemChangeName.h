#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemChangeName : public CUIUnbuiltWindow
{};
