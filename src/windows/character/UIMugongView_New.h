#pragma once

#include "windows/character/UISingong.h"

// The skill book of an initiation's partner.
class CUIMugongView_New : public CUISingong
{
public:
    CUIMugongView_New() : CUISingong([this] { SetVisible(false); }) {}
};
