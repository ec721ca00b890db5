#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIDonation : public CUIUnbuiltWindow
{};
