#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIChamhap : public CUIUnbuiltWindow
{};
