#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIHurtEffect : public CUIUnbuiltWindow
{};
