#pragma once

#include "windows/character/CharacterPage.h"
#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIChr_View;

class CUICharacterInfo : public CUIUnbuiltWindow
{
public:
    bool SelectWeaponSide(int /*side*/)
    {
        UNBUILT();
        return false;
    }
    // 0 or 1: which of the two weapon slots is in use.
    int GetWeaponSide() const
    {
        UNBUILT();
        return 0;
    }
    void RefreshEquipSlots() { UNBUILT(); }
    // Null clears the highlight.
    void HighlightEquipPos(CUIItemIcon*) { UNBUILT(); }
    void SetPage(CharacterPage) { UNBUILT(); }

    bool levelGapExempt = false;  // the pet fights at its full level
    void RefreshChrView() { UNBUILT(); }
    void UpdateSecondPageTexts() { UNBUILT(); }
    CUIChr_View* GetChrView()
    {
        UNBUILT();
        return nullptr;
    }
    void UpdateStatTexts(bool /*full*/) { UNBUILT(); }
    void SetLookTooltipFlag(uint8_t /*costumeMask*/) { UNBUILT(); }

    uint8_t petHighlight = 0;  // not 0: a charm helps the pet
    float armourPercent = 0;
    CharacterPage GetPage() const
    {
        UNBUILT();
        return CharacterPage::Character;
    }
    bool HoldsEnterKey() const
    {
        UNBUILT();
        return false;
    }
    void UpdateStatTexts() { UNBUILT(); }
    bool IsOnFirstPage() const
    {
        UNBUILT();
        return true;
    }
    void RefreshTitle() { UNBUILT(); }
    // How many days it is until the one chosen in the calendar.
    void SetCalendarText(int /*days*/, bool /*shown*/) { UNBUILT(); }
};
