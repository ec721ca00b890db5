#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPost : public CUIUnbuiltWindow
{};
