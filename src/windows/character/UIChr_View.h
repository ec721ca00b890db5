#pragma once

#include "windows/character/CharacterPage.h"
#include "windows/shell/UIUnbuiltWindow.h"

class CUIChr_View : public CUIUnbuiltWindow
{
public:
    void SetArea(const Rect&) { UNBUILT(); }
    void SetBackgroundFill(bool) { UNBUILT(); }
    void SetPage(CharacterPage) { UNBUILT(); }
    void ShowMyCharacter() { UNBUILT(); }
    void TryOnItem(int32_t /*itemId*/, int /*optionCount*/, int32_t /*appearanceId*/) { UNBUILT(); }
    void SetPet(int32_t /*petItemId*/) { UNBUILT(); }
    void TryOnPetItem(int32_t /*itemId*/, int /*grade*/, int32_t /*appearanceId*/) { UNBUILT(); }
    void ShowForm(uint8_t /*formClass*/) { UNBUILT(); }
    void DeleteCharacter() { UNBUILT(); }
    void RefreshMyLook() { UNBUILT(); }
    void UpdatePet() { UNBUILT(); }
};
