#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIRest : public CUIUnbuiltWindow
{};
