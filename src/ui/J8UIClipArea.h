#pragma once

#include "ui/J8UIBase.h"

// The area in which a window shows content of its own. It behaves as a plain container.
class CJ8UIClipArea : public CJ8UIBase
{
public:
    CJ8UIClipArea() : CJ8UIBase(UIType::ClipArea) {}
};
