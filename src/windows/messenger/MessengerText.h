#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class CJ8UIBase;
class CJ8UIString;

// Messages that several windows of the messenger show.
inline constexpr int32_t kMessageNotConnected = 50016;
inline constexpr int32_t kMessageTalk = 50019;
inline constexpr int32_t kMessageUngrouped = 50023;

// A name of more than `most` bytes as its first `kept`, or one less where a character would be parted, and
// "...".
std::string ShortenName(std::string_view name, size_t most, size_t kept);

// "[NAME]", with a longer name shortened within the brackets.
std::string BracketName(std::string_view name, size_t most, size_t kept);

// A tooltip's text, which is never empty.
std::string TipText(const std::string& text);

// As many rows of text as fit into the area, in its font, from the top down; `gap` pixels lie between two
// lines of text, and a row takes `filled` of them. None when the font cannot be measured.
std::vector<CJ8UIString*> CreateTextRows(CJ8UIBase& window, const CJ8UIString& area, int gap, int filled);

// This frame's turn of the wheel in lines, of which a notch is twelve. It scrolls towards the end when
// positive.
int TakeWheelLines();
