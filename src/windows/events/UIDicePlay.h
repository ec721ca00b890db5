#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIDicePlay : public CUIUnbuiltWindow
{};
