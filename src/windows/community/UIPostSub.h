#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPostSub : public CUIUnbuiltWindow
{};
