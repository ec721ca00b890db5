#pragma once

#include "data/BoxStyle.h"
#include "data/MessageArg.h"
#include "ui/UIPtr.h"

#include <string>

// Yes/no questions in the shared message box. The answer comes any time later, or never, so a closure
// carries what was asked about by value, and reaches a window only through WhileAlive:
//
//     AskYesNo(kMessageSell, name, [slot] { SendSell(slot); });
//     AskYesNo(kMessageDiscard, {}, WhileAlive(*this, [this, slot] { Discard(slot); }));

// Asks with a text of the message table.
void AskYesNo(int32_t messageId, const MessageArg& arg, std::function<void()> onYes,
              std::function<void()> onNo = {});
// The same with the caller's text in place of the row's.
void AskYesNoWithText(int32_t messageId, const std::string& text, std::function<void()> onYes);
// Asks with a text that has no row.
void AskYesNo(const std::string& text, std::function<void()> onYes, std::function<void()> onNo = {});

// An action that is skipped once the window has been deleted. Hiding the window does not stop it.
std::function<void()> WhileAlive(CJ8UIBase& window, std::function<void()> action);
