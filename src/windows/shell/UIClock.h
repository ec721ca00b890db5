#pragma once

#include "ui/J8UIBase.h"

class CJ8UIString;

// Shows the server's time of day, in grey when no report of it has come for long.
class CUIClock : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void Tick() override;

private:
    CJ8UIString* m_hour = nullptr;
    CJ8UIString* m_minute = nullptr;
    CJ8UIString* m_separator = nullptr;
};
