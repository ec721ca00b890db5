#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIBossNPC_HP : public CUIUnbuiltWindow
{};
