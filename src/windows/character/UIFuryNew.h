#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIFuryNew : public CUIUnbuiltWindow
{};
