#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemSearch : public CUIUnbuiltWindow
{};
