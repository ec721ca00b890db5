#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteReader;

class CUIPKSystem : public CUIUnbuiltWindow
{
public:
    void OnRequestAnswer(ByteReader&) { UNBUILT(); }
    void SetList(ByteReader&) { UNBUILT(); }
    void UpdateEntry(ByteReader&) { UNBUILT(); }
};
