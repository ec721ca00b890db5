#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUINPC_HP : public CUIUnbuiltWindow
{};
