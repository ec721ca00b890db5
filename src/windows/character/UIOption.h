#pragma once

#include "ui/J8UIBase.h"

class CJ8UIButton;

// The menu between the system menu and the four windows of options.
class CUIOption : public CJ8UIBase
{
public:
    CUIOption() : CJ8UIBase(Escape::Closes) {}

    bool Load(LoadContext& file) override;
    // Only one of the menu and its windows is open at a time.
    void SetVisible(bool visible) override;
    // Whatever is clicked, the menu closes.
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
};

// What the buttons of the four windows say.
namespace option_text
{
inline constexpr int32_t kApply = 17;
inline constexpr int32_t kClose = 18;
inline constexpr int32_t kDefaults = 78;
inline constexpr int32_t kBack = 118;
}  // namespace option_text

// The buttons with which each of the windows is left: to the game, or back to the menu.
void BindWayOut(CJ8UIBase& window, CJ8UIButton& close, CJ8UIButton& back);
