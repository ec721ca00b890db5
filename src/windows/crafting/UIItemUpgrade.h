#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemUpgrade : public CUIUnbuiltWindow
{};
