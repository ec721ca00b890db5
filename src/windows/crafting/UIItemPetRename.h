#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemPetRename : public CUIUnbuiltWindow
{};
