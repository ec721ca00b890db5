#pragma once

#include "base/Geometry.h"
#include "base/Unbuilt.h"
#include <string>

class ByteReader;
class CUIChatNotice;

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
    void SendChat(uint8_t /*mode*/, std::string /*text*/) { UNBUILT(); }
    void OnChatPacket(ByteReader&) { UNBUILT(); }
    void SetGameMaster(bool) { UNBUILT(); }
    CUIChatNotice* GetChatNotice() const
    {
        UNBUILT();
        return nullptr;
    }
    void AddCombatLine(int, int, int, bool, bool, int) { UNBUILT(); }
};
