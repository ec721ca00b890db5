#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIZazaWarNotice : public CUIUnbuiltWindow
{};
