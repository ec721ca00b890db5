#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMapMax : public CUIUnbuiltWindow
{};
