#pragma once

#include "ui/J8UIBase.h"

class CJ8UIString;

// What is left of a boss's health and of the time to beat it.
class CUIBossNPC_HP : public CJ8UIBase
{
public:
    void SetHP(uint32_t maximum, uint32_t current);
    void SetTime(uint32_t seconds) { m_left.minutes = seconds / 60; }

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    struct Remainder
    {
        int64_t percent = 100;
        uint32_t minutes = 10;
    };

    CJ8UIString* BindText(std::string_view id, std::string_view utf8Complaint);

    CJ8UIString* m_hp = nullptr;
    CJ8UIString* m_time = nullptr;
    Remainder m_left;
};
