#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIWarMap : public CUIUnbuiltWindow
{};
