#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPartyMenuSelf : public CUIUnbuiltWindow
{};
