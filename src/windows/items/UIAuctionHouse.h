#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIAuctionHouse : public CUIUnbuiltWindow
{};
