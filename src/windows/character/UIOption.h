#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIOption : public CUIUnbuiltWindow
{};
