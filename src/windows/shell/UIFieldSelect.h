#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIFieldSelect : public CUIUnbuiltWindow
{};
