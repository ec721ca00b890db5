#pragma once

#include "ui/J8UIBase.h"

// The place of a web page in a window. It behaves as a plain container.
class CJ8UIWebView : public CJ8UIBase
{
public:
    CJ8UIWebView() : CJ8UIBase(UIType::WebView) {}
};
