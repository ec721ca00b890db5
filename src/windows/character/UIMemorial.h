#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMemorial : public CUIUnbuiltWindow
{};
