#pragma once

#include "ui/Blink.h"
#include "ui/J8UIBase.h"
#include "windows/shell/InfoButton.h"

#include <array>

// Five buttons beside the quick slots, each held down while its window is open, however that was opened. The
// window table says whose they are. A button of the other panel is ignored by every operation.
class CUIInfoPanel : public CJ8UIBase
{
public:
    // The button blinks until it is next used.
    void StartAlert(InfoButton button);
    void StopAlert(InfoButton button);
    void StopAlerts();
    Point GetButtonPos(InfoButton button) const;
    void SetButtonTooltip(InfoButton button, std::string_view text);

    bool Load(LoadContext& file) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    void Tick() override;

protected:
    // `firstLabel` is the UI string of the first button; the others follow it.
    CUIInfoPanel(std::string_view className, InfoButton first, int32_t firstLabel);

private:
    static constexpr size_t kButtonCount = 5;

    struct Entry
    {
        CJ8UIBase* button = nullptr;
        CJ8UIBase* alertImage = nullptr;
        Blink alert{};
    };

    std::optional<size_t> IndexOf(InfoButton button) const;
    InfoButton ButtonAt(size_t index) const
    {
        return static_cast<InfoButton>(static_cast<size_t>(m_first) + index);
    }

    std::string_view m_className;
    InfoButton m_first;
    int32_t m_firstLabel;
    std::array<Entry, kButtonCount> m_entries;
};
