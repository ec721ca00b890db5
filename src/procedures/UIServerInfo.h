/*
 * Declares a window type that adds nothing to its base class.
 */
#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIServerInfo : public CUIUnbuiltWindow
{};
