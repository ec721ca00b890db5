#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemRags : public CUIUnbuiltWindow
{};
