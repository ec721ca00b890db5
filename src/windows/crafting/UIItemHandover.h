#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemHandover : public CUIUnbuiltWindow
{};
