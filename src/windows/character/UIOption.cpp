/*
 * Runs a menu whose buttons lead to four option windows, and gives those windows their shared way
 * out. A click first runs the handler bound in Load, then ReceiveMessage hides the menu. Going
 * back from a window only shows the menu, whose SetVisible in turn hides the windows.
 */
#include "windows/character/UIOption.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/character/UIDisplayOption.h"
#include "windows/character/UIGameOption.h"
#include "windows/character/UIGraphicOption.h"
#include "windows/character/UIHotkeyOption.h"
#include "windows/shell/UIHandler.h"

namespace
{
constexpr int32_t kTextTitle = 115;

struct Entry
{
    int32_t caption;
    // A function and not a pointer, so that the window is asked for only at the click and the
    // table can be constant.
    CJ8UIBase* (*getWindow)();
};
// The position is the number of the button: entry 0 belongs to Button_0.
constexpr std::array<Entry, 4> kEntries = {{
    {116, []() -> CJ8UIBase* { return g_pUIHandler->GetUIGraphicOption(); }},
    {117, []() -> CJ8UIBase* { return g_pUIHandler->GetUIHotkeyOption(); }},
    {172, []() -> CJ8UIBase* { return g_pUIHandler->GetUIGameOption(); }},
    {639, []() -> CJ8UIBase* { return g_pUIHandler->GetUIDisplayOption(); }},
}};
}  // namespace

bool CUIOption::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIOption");
    bind.Text("uitext_0").Caption(GetUIString(kTextTitle));
    // Needs no handler, since ReceiveMessage hides the menu after a click anyway.
    bind.Button("Button_Close").Caption(GetUIString(option_text::kClose));
    bind.Button("Button_Back").Caption(GetUIString(option_text::kBack)).OnClick([] {
        g_pUIHandler->SetInfo(InfoButton::SystemMenu, true);
    });

    const auto entries = bind.Optional().Buttons<kEntries.size()>("Button_%d").OnClick([](int index) {
        kEntries[static_cast<size_t>(index)].getWindow()->SetVisible(true);
    });
    for (size_t i = 0; i < kEntries.size(); ++i)
        entries[i]->SetText(GetUIString(kEntries[i].caption));
    return true;
}

void CUIOption::SetVisible(bool visible)
{
    if (visible)
        g_pUIHandler->HideVisible<CUIGraphicOption, CUIHotkeyOption, CUIGameOption, CUIDisplayOption>();
    CJ8UIBase::SetVisible(visible);
}

bool CUIOption::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // The handlers have to run before the menu hides. Hiding leaves the window just opened alone,
    // as SetVisible closes the others only when the menu is shown.
    CJ8UIBase::ReceiveMessage(sender, message);
    if (message == UIMessage::Click)
        SetVisible(false);
    return true;
}

void BindWayOut(CJ8UIBase& window, CJ8UIButton& close, CJ8UIButton& back)
{
    close.SetText(GetUIString(option_text::kClose));
    window.Listen(close, UIMessage::Click, [&window] { window.SetVisible(false); });
    back.SetText(GetUIString(option_text::kBack));
    // Doesn't hide the window itself: showing the menu does that, provided the window is one of
    // the four in CUIOption::SetVisible.
    window.Listen(back, UIMessage::Click, [] { g_pUIHandler->GetUIOption()->SetVisible(true); });
}
