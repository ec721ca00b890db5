#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteReader;

enum class PetBarMode
{
    Basic = 0,
    Full = 1,
    Hidden = 2,
};

class CUIPetStateButton : public CUIUnbuiltWindow
{
public:
    void SetMode(PetBarMode) { UNBUILT(); }
    void SelectAction(int /*index*/, int /*group*/ = 0, bool /*send*/ = true) { UNBUILT(); }
    // Gets on the pet, or off it.
    void ToggleRide() { SelectAction(5, 0, true); }
    void OnPacket(ByteReader&) { UNBUILT(); }
    // The keys that get on the pet.
    void SetCallTooltip(std::string_view /*keys*/) { UNBUILT(); }
};
