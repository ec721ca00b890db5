#pragma once

#include "ui/J8UIBase.h"

// A group of pictures and texts that reports a click on it.
class CJ8UIStatic : public CJ8UIBase
{
public:
    CJ8UIStatic() : CJ8UIBase(UIType::Static) {}

    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
};
