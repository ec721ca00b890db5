#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct Vector3;

class CUIWorldMap : public CUIUnbuiltWindow
{
public:
    void CloseByEscape() { UNBUILT(); }
    void SetMyPos(const Vector3&, float /*direction*/) { UNBUILT(); }
    void SetWorldSize(float /*width*/, float /*depth*/) { UNBUILT(); }
    void SetFullMode(bool) { UNBUILT(); }
    bool IsFullMode() const
    {
        UNBUILT();
        return false;
    }
    void OnWarpReply(uint8_t /*zone*/, uint8_t /*flag*/) { UNBUILT(); }
    void SetGameMode(bool /*onCameraPath*/) { UNBUILT(); }
};
