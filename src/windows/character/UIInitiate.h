#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIInitiate : public CUIUnbuiltWindow
{};
