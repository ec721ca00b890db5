#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestNotice : public CUIUnbuiltWindow
{};
