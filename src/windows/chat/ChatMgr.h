#pragma once

#include "base/Geometry.h"
#include "base/Unbuilt.h"
#include <string>

// Sends what is typed and shows what is said.
class CChatMgr
{
public:
    void CreateWindows() { UNBUILT(); }
    // Hiding also ends typing.
    void SetVisible(bool) { UNBUILT(); }
    bool IsTyping() const
    {
        UNBUILT();
        return false;
    }
    Point GetFirstListPos() const
    {
        UNBUILT();
        return {};
    }
    void AddItemLink(const std::string&) { UNBUILT(); }
    void TraceSent(const std::string& /*line*/) { UNBUILT(); }
    void OpenWithSlash() { UNBUILT(); }
    void HideListSettings() { UNBUILT(); }
    void SetWhisperTarget(const std::string& /*name*/) { UNBUILT(); }
    void SetInputActive(bool) { UNBUILT(); }
};
