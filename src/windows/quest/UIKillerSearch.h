#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIKillerSearch : public CUIUnbuiltWindow
{};
