#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIDisplayOption : public CUIUnbuiltWindow
{};
