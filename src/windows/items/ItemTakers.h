#pragma once

#include "ui/WindowId.h"

class CUIItemIcon;

// The open window that a right press on a bag item hands the item to; WindowId::None without one.
WindowId GetOpenItemTakerWindow();
// Whether the window took it.
bool PutIntoItemWindow(WindowId window, CUIItemIcon& icon);
