#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteReader;

class CUIPKSystem : public CUIUnbuiltWindow
{
public:
    // Also shows the window.
    void SetMode(bool /*listOnly*/) { UNBUILT(); }
    void OnRequestAnswer(ByteReader&) { UNBUILT(); }
    void SetList(ByteReader&) { UNBUILT(); }
    void UpdateEntry(ByteReader&) { UNBUILT(); }
    void MarkRequestSent() { UNBUILT(); }

    std::string requestName;
    uint8_t requestTab = 0;
    uint8_t option = 0;
};
