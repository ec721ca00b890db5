#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIString;

// Which side a notice of the war for ore concerns, and what the guild that holds the ore has of it. An alarm
// button stands in for the hidden window, and asks for the notice again.
class CUIZazaWarNotice : public CJ8UIBase
{
public:
    CUIZazaWarNotice();

    // The side is 1 or 2, and 0 for none. Without a guild the last one stays.
    void SetNotice(int32_t side, const std::string& guild);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Close() override;

private:
    std::array<CJ8UIString*, 4> m_lines{};
    std::array<CJ8UIBase*, 2> m_sideImages{};
    CJ8UIString* m_guild = nullptr;
    CJ8UIString* m_noSide = nullptr;
};
