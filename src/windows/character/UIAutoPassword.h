#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIAutoPassword : public CUIUnbuiltWindow
{};
