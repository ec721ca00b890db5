#pragma once

#include "windows/character/UISingong.h"

// The skill book of an initiation's partner.
class CUIMugongView_New : public CUISingong
{
public:
    explicit CUIMugongView_New(SkillBook book) : CUISingong(std::move(book), [this] { SetVisible(false); }) {}
};
