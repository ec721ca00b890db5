#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;
struct CharacterSheet;
struct SkillBook;

class CUIInitiate : public CUIUnbuiltWindow
{
public:
    // Each is null while no character is viewed.
    const CharacterSheet* GetViewedSheet() const
    {
        UNBUILT();
        return nullptr;
    }
    const SkillBook* GetViewedSkills() const
    {
        UNBUILT();
        return nullptr;
    }
    CUIItemIcon* GetViewedItem(int /*slot*/) const
    {
        UNBUILT();
        return nullptr;
    }
};
