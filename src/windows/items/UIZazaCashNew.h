#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIZazaCashNew : public CUIUnbuiltWindow
{};
