/*
 * Feeds clicks and key presses into the same handlers of a derived number pad, which keeps the
 * number itself and calls Append to add a digit. A digit too many resets the pad and raises
 * m_overLimit; the next MouseProc turns that flag into a message box. Until the box is gone, keys
 * and mouse flags are ignored, so the rest of a number that was too great isn't taken for a new
 * one.
 */
#include "windows/shell/Keypad.h"

#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "input/HotkeyMgr.h"
#include "input/LocalInput.h"
#include "ui/Attention.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIEdit.h"
#include "ui/Question.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UIHotkeyOption.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIHandler.h"

#include <fmt/format.h>

namespace
{
constexpr int kDigitCount = 10;
// The order matters: OnKey takes the index modulo 10 as the digit, so Keypad7 at index 17 gives 7.
constexpr Key kDigitKeys[] = {Key::Digit0,  Key::Digit1,  Key::Digit2,  Key::Digit3,  Key::Digit4,
                              Key::Digit5,  Key::Digit6,  Key::Digit7,  Key::Digit8,  Key::Digit9,
                              Key::Keypad0, Key::Keypad1, Key::Keypad2, Key::Keypad3, Key::Keypad4,
                              Key::Keypad5, Key::Keypad6, Key::Keypad7, Key::Keypad8, Key::Keypad9};

constexpr int32_t kTextClear = 78;
constexpr int32_t kTableTextLimit = 168;

// A key that has opened the keypad is not typed into it.
void ForgetEarlierKeys()
{
    // Modifiers are left alone; the other keys now down have their press used up, so ReadKeys
    // won't see it.
    for (const Key key : g_pLocalInput->PressedKeys())
        if (!g_HotkeyMgr.IsModifier(ToKeyCode(key)))
            g_pLocalInput->TakeKeyDown(key);
}
}  // namespace

void Keypad::BindButtons(const ChildBinder& bind)
{
    bind.Buttons<kDigitCount>("Button_%d").OnEachClick([this](int digit) { TypeDigit(digit); });
    bind.Button("Button_Ok").Caption(GetUIString(kTextOk)).OnClick([this] { Confirm(); });
    bind.Button("Button_CE").Caption(GetUIString(kTextClear)).OnClick([this] { Reset(); });
    bind.Button("Button_Close").Caption(GetUIString(kTextCancel)).OnClick([this] { Cancel(); });
}

void Keypad::SetVisible(bool visible)
{
    if (visible)
    {
        // Enter would agree to that instead.
        EndLastQuestion();
        // What was being typed elsewhere would otherwise take the digits too.
        CJ8UIEdit::ReleaseAllFocus();
        if (auto* hotkeys = g_pUIHandler->IfVisible<CUIHotkeyOption>())
            hotkeys->EndCapture();
        Reset();
        ForgetEarlierKeys();
    }
    CJ8UIBase::SetVisible(visible);
}

bool Keypad::Append(int64_t& number, int digit)
{
    // Tested before multiplying, so the number can't overflow. With the limit of 50,000,000,000
    // and 5,000,000,000 typed, a 0 still fits, but for a 1 the quotient is 4,999,999,999 and the
    // digit is refused.
    if (number > (Limit() - digit) / 10)
    {
        m_overLimit = true;
        Reset();
        return false;
    }
    number = number * 10 + digit;
    return true;
}

MouseResult Keypad::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // The exchange clears the flag, so one refusal brings one box. From then on the box's number,
    // kept in m_limitNotice, holds input back.
    if (std::exchange(m_overLimit, false))
    {
        const std::string& words = GetTableString(kTableTextLimit);
        g_pMsgMgr->ShowString(DisplayKind::Box,
                              fmt::format("{} {}{}", words.empty() ? " " : words, Limit(), m_limitEnding));
        m_limitNotice = CUIMsgBox::LastNumber();
    }
    return CJ8UIBase::MouseProc(IsPastLimit() ? 0 : flags, point, previous);
}

bool Keypad::IsPastLimit() const
{
    // The flag covers the time until the box is opened, the notice number the time while it is up.
    return m_overLimit || (g_pMsgBox && g_pMsgBox->Holds(m_limitNotice));
}

// As the keys go down: quick fingers lift them in another order.
void Keypad::ReadKeys()
{
    const PlayerActs keys;
    // Visibility and limit are tested again for each key, as the key before it may have closed the
    // pad or passed the limit.
    for (const Key key : g_pLocalInput->PressedKeys())
        if (IsVisible() && !IsPastLimit() && g_pLocalInput->WasKeyPressed(key))
            OnKey(key);
}

void Keypad::OnKey(Key key)
{
    const auto* digit = std::ranges::find(kDigitKeys, key);
    if (digit != std::end(kDigitKeys))
        return TypeDigit(static_cast<int>(digit - kDigitKeys) % kDigitCount);

    if (key == Key::Backspace)
        return Backspace();
    if (key != Key::Enter && key != Key::KeypadEnter && key != Key::Escape)
        return;
    // It comes up when the keypad has gone, and would open the chat.
    g_pLocalInput->ClearKey(key);
    key == Key::Escape ? Cancel() : Confirm();
}

void Keypad::Tick()
{
    if (!IsVisible())
        return;
    ReadKeys();
    // Runs even when a key has just closed the pad, so an override can't count on the pad being
    // visible.
    AfterKeys();
    CJ8UIBase::Tick();
}
