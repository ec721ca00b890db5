#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestInfo : public CUIUnbuiltWindow
{};
