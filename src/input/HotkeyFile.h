#pragma once

#include "input/HotkeyEntry.h"

#include <optional>
#include <string_view>
#include <vector>

// What a hotkey file holds; docs/formats.md has the syntax.
struct HotkeyFile
{
    // Nothing for a missing file, and nothing, with a log line, for one that has any fault.
    static std::optional<HotkeyFile> Load(std::string_view path);
    // For when there is no better file: a hotkey that cannot be read has no key.
    static HotkeyFile LoadSoundPart(std::string_view path);
    bool Save(std::string_view path) const;

    std::vector<HotkeyEntry> entries;
    std::vector<KeyCode> modifiers;
    std::vector<KeyCode> reserved;

private:
    // Whether there was no fault.
    bool Read(std::string_view path);
};
