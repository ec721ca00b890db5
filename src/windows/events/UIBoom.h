#pragma once

#include "windows/shell/UIUnbuiltWindow.h"
#include "world/items/ItemInstance.h"

struct Vector3;

// The picture that a firework draws in the sky.
struct FireworkDesign
{
    uint8_t burst = 0;
    std::array<uint16_t, 16> rowMasks{};
    std::array<uint32_t, 26> colourWords{};
};

class CUIBoom : public CUIUnbuiltWindow
{
public:
    void ClearCanvas() { UNBUILT(); }
    void LoadPreset() { UNBUILT(); }
    void SendPicture() { UNBUILT(); }

    ItemInstance item;  // the firework that is being used
    void ShowFireworkPicture(const FireworkDesign&, const Vector3& /*start*/, const Vector3& /*direction*/,
                             float /*degrees*/)
    {
        UNBUILT();
    }
};
