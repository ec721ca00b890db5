#pragma once

#include "ui/Blink.h"
#include "ui/J8UIBase.h"
#include "windows/shell/InfoButton.h"

#include <array>

// Five buttons beside the quick slots, each held down while its window is open. A button of the other
// panel is ignored by every operation.
class CUIInfoPanel : public CJ8UIBase
{
public:
    // Switches a button, and with it its window.
    virtual void SetInfo(InfoButton button, bool on);
    // The two halves of that. Applying InfoButton::All clears the buttons and leaves the windows alone.
    void StoreToggle(InfoButton button, bool on);
    void ApplyButton(InfoButton button);
    bool IsOn(InfoButton button) const;

    // The button blinks until it is next applied.
    void StartAlert(InfoButton button);
    Point GetButtonPos(InfoButton button) const;
    void SetButtonTooltip(InfoButton button, std::string_view text);

    bool Load(LoadContext& file) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    void Tick() override;

protected:
    // `firstLabel` is the UI string of the first button; the others follow it.
    CUIInfoPanel(std::string_view className, InfoButton first, int32_t firstLabel);

    virtual CJ8UIBase& WindowOf(InfoButton button) const = 0;
    virtual void ShowWindow(InfoButton button, bool on) { WindowOf(button).SetVisible(on); }

private:
    static constexpr size_t kButtonCount = 5;

    struct Entry
    {
        CJ8UIBase* button = nullptr;
        CJ8UIBase* alertImage = nullptr;
        bool on = false;
        Blink alert{};
    };

    std::optional<size_t> IndexOf(InfoButton button) const;

    std::string_view m_className;
    InfoButton m_first;
    int32_t m_firstLabel;
    std::array<Entry, kButtonCount> m_entries;
};
