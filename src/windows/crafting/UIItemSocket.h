#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemSocket : public CUIUnbuiltWindow
{};
