#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUISurvey : public CUIUnbuiltWindow
{};
