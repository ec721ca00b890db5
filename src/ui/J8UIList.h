#pragma once

#include "ui/J8UIBase.h"

// The area in which a window lays out a list. It behaves as a plain container.
class CJ8UIList : public CJ8UIBase
{
public:
    CJ8UIList() : CJ8UIBase(UIType::List) {}
};
