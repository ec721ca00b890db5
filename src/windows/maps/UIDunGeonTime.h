#pragma once

#include "ui/J8UIBase.h"

class CJ8UIString;

// The time that is left for a dungeon.
class CUIDunGeonTime : public CJ8UIBase
{
public:
    // As minutes and seconds; empty while none is counted.
    static std::string FormatTimeLeft();
    int GetTextWidth() const;

    bool Load(LoadContext& file) override;
    void Tick() override;

private:
    CJ8UIString* m_text = nullptr;
};
