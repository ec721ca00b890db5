#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPartyInfo : public CUIUnbuiltWindow
{};
