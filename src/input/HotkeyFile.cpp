/*
 * Turns a hotkey file into a table and back. Read parses the two key lists and then one numbered
 * line for each hotkey, filling gaps with empty entries so that an entry's position stays its
 * hotkey number. It also tells whether the whole was sound: Load throws the table away if not,
 * while LoadSoundPart keeps it. Save writes the layout that ParseEntry reads.
 */
#include "input/HotkeyFile.h"

#include "base/Log.h"
#include "base/Text.h"
#include "input/Hotkey.h"
#include "platform/Files.h"
#include "settings/IniFile.h"

#include <fmt/format.h>

#include <algorithm>

namespace
{

constexpr std::string_view kKeysSection = "KEYS";
constexpr std::string_view kHotkeysSection = "HOTKEYS";
constexpr std::string_view kModifiersKey = "MODIFIERS";
constexpr std::string_view kReservedKey = "RESERVED";

std::optional<std::vector<KeyCode>> ParseCodes(std::string_view text)
{
    std::vector<KeyCode> codes;
    // TakeField shortens the text until nothing is left. Empty text gives an empty list, not a
    // failure.
    while (!text.empty())
    {
        const auto code = ParseNumber<KeyCode>(TakeField(text, ','));
        // One bad code spoils the whole list: "256,261" fails because 260 is the highest, and
        // "256,256" because of the duplicate.
        if (!code || *code == 0 || *code > kCodeWheelDown || std::ranges::count(codes, *code) != 0)
            return std::nullopt;
        codes.push_back(*code);
    }
    return codes;
}

std::optional<HotkeyEntry> ParseEntry(std::string_view text)
{
    const auto keys = ParseCodes(TakeField(text, '|'));
    const auto group = ParseNumber<uint8_t>(TakeField(text, '|'));
    const auto locked = ParseNumber<uint8_t>(TakeField(text, '|'));
    if (!keys || !group || !locked)
        return std::nullopt;
    // What remains after three fields is the name, which may therefore contain a "|" itself.
    return HotkeyEntry(std::string(Trim(text)), *keys, *group, *locked != 0);
}

std::string FormatCodes(const std::vector<KeyCode>& codes)
{
    return fmt::format("{}", fmt::join(codes, ","));
}

}  // namespace

std::optional<HotkeyFile> HotkeyFile::Load(std::string_view path)
{
    HotkeyFile file;
    return file.Read(path) ? std::optional(std::move(file)) : std::nullopt;
}

HotkeyFile HotkeyFile::LoadSoundPart(std::string_view path)
{
    HotkeyFile file;
    file.Read(path);
    return file;
}

bool HotkeyFile::Read(std::string_view path)
{
    const CIniFile ini(path);
    bool sound = platform::FileExists(path);
    const auto readCodes = [&](std::string_view key) {
        const auto codes = ParseCodes(ini.FindString(kKeysSection, key).value_or(""));
        if (!codes)
            WriteLog("Hotkey file {}: the list {} is damaged", path, key);
        sound &= codes.has_value();
        return codes.value_or(std::vector<KeyCode>());
    };
    modifiers = readCodes(kModifiersKey);
    reserved = readCodes(kReservedKey);

    for (int index = 0; index < kHotkeyCount; ++index)
    {
        auto entry = ParseEntry(ini.FindString(kHotkeysSection, std::to_string(index)).value_or(""));
        // Only the first fault among the hotkeys is logged, and none if the file is missing or a
        // key list was damaged.
        if (!entry && sound)
            WriteLog("Hotkey file {}: hotkey {} is missing or damaged", path, index);
        sound &= entry.has_value();
        entries.push_back(std::move(entry).value_or(HotkeyEntry()));
    }
    return sound;
}

bool HotkeyFile::Save(std::string_view path) const
{
    CIniFile ini(path);
    ini.SetString(kKeysSection, kModifiersKey, FormatCodes(modifiers));
    ini.SetString(kKeysSection, kReservedKey, FormatCodes(reserved));
    for (size_t index = 0; index < entries.size(); ++index)
    {
        const HotkeyEntry& entry = entries[index];
        // An unlocked entry "Run" in group 1 with the codes 256 and 260 becomes "256,260 | 1 | 0 |
        // Run".
        ini.SetString(kHotkeysSection, std::to_string(index),
                      fmt::format("{} | {} | {:d} | {}", FormatCodes(entry.Keys()), entry.Group(),
                                  entry.IsLocked(), entry.Name()));
    }
    return ini.Flush();
}
