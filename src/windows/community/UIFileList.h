#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIFileList : public CUIUnbuiltWindow
{};
