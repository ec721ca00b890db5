#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUITriWarScore : public CUIUnbuiltWindow
{};
