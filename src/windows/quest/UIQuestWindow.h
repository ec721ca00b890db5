#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestWindow : public CUIUnbuiltWindow
{};
