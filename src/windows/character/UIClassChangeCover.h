#pragma once

#include "ui/J8UIBase.h"

#include <array>
#include <optional>

class CJ8UIString;

// What frames the scene while the local player is promoted, with a few lines of text. At the end a picture
// closes over it.
class CUIClassChangeCover : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void Tick() override;

private:
    static constexpr size_t kLineCount = 5;

    void ShowText(std::string_view text);

    std::array<CJ8UIString*, kLineCount> m_lines{};
    CJ8UIBase* m_fade = nullptr;
    std::optional<std::string> m_shownText;  // none while the layout's own stands
};
