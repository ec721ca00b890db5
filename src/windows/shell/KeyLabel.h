#pragma once

#include <string>
#include <string_view>

// A hotkey's text, short enough for the corner of a slot: "Ctrl+Shift+1" becomes "C+S+1".
inline std::string ShortenKeyText(std::string_view keys)
{
    std::string text(keys);
    for (const std::string_view word : {"Shift", "Ctrl", "Alt"})
        if (const size_t at = text.find(word); at != std::string::npos)
            text.erase(at + 1, word.size() - 1);
    return text;
}
