#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

// Somebody who has killed the local player.
struct KillerEntry
{
    uint32_t dwID = 0;
    std::string strName;
    // These five are 0 until the killer has been located.
    uint32_t dwLevel = 0;
    uint32_t dwChannel = 0;
    uint8_t byZone = 0;
    float fPosX = 0;
    float fPosZ = 0;
    // When it happened
    uint8_t byMonth = 0;
    uint8_t byDay = 0;
    uint8_t byHour = 0;
    uint8_t byMinute = 0;
    int32_t dwCount = 0;  // raises the fee for locating
};

class CUIKillerSearch : public CUIUnbuiltWindow
{
public:
    const KillerEntry* FindEntry(uint32_t /*id*/) const
    {
        UNBUILT();
        return nullptr;
    }
    void SetEntry(const KillerEntry&) { UNBUILT(); }
    void RemoveEntry(uint32_t /*id*/) { UNBUILT(); }
    void ClearEntries() { UNBUILT(); }
    void Refresh() { UNBUILT(); }
};
