#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIAlramMsg : public CUIUnbuiltWindow
{};
