#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPartyInvite : public CUIUnbuiltWindow
{};
