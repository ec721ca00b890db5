#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIBFOption : public CUIUnbuiltWindow
{};
