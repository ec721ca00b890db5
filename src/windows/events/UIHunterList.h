#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIHunterList : public CUIUnbuiltWindow
{};
