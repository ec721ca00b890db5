#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIWebPage : public CUIUnbuiltWindow
{
public:
    void OpenEventPage(int /*key*/) { UNBUILT(); }
    void ShowBrowserAgain() { UNBUILT(); }
    void MoveBrowser() { UNBUILT(); }
};
