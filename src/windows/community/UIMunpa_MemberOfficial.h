#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpa_MemberOfficial : public CUIUnbuiltWindow
{};
