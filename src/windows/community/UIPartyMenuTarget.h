#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPartyMenuTarget : public CUIUnbuiltWindow
{};
