#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIAlramMsgNotice : public CUIUnbuiltWindow
{};
