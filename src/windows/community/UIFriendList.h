#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIFriendList : public CUIUnbuiltWindow
{};
