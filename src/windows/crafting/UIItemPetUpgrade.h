#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemPetUpgrade : public CUIUnbuiltWindow
{};
