/*
 * Declares a window that adds nothing to its unbuilt base.
 */
#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMSNLogMessage : public CUIUnbuiltWindow
{};
