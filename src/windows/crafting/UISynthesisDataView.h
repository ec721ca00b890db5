#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUISynthesisDataView : public CUIUnbuiltWindow
{};
