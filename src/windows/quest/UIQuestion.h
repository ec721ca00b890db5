#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestion : public CUIUnbuiltWindow
{};
