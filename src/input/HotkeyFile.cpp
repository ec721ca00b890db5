#include "input/HotkeyFile.h"

#include "base/Log.h"
#include "base/Text.h"
#include "input/Hotkey.h"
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
    while (!text.empty())
    {
        const auto code = ParseNumber<KeyCode>(TakeField(text, ','));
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
    return HotkeyEntry(std::string(Trim(text)), *keys, *group, *locked != 0);
}

std::string FormatCodes(const std::vector<KeyCode>& codes)
{
    return fmt::format("{}", fmt::join(codes, ","));
}

}  // namespace

std::optional<HotkeyFile> HotkeyFile::Load(std::string_view path)
{
    CIniFile ini;
    if (!ini.SetFile(path))
        return std::nullopt;

    const auto modifiers = ParseCodes(ini.FindString(kKeysSection, kModifiersKey).value_or(""));
    const auto reserved = ParseCodes(ini.FindString(kKeysSection, kReservedKey).value_or(""));
    if (!modifiers || !reserved)
    {
        WriteLog("Hotkey file {}: a list of keys is damaged", path);
        return std::nullopt;
    }

    HotkeyFile file{.entries = {}, .modifiers = *modifiers, .reserved = *reserved};
    for (int index = 0; index < kHotkeyCount; ++index)
    {
        auto entry = ParseEntry(ini.FindString(kHotkeysSection, std::to_string(index)).value_or(""));
        if (!entry)
        {
            WriteLog("Hotkey file {}: hotkey {} is missing or damaged", path, index);
            return std::nullopt;
        }
        file.entries.push_back(std::move(*entry));
    }
    return file;
}

bool HotkeyFile::Save(std::string_view path) const
{
    CIniFile ini(path);
    ini.SetString(kKeysSection, kModifiersKey, FormatCodes(modifiers));
    ini.SetString(kKeysSection, kReservedKey, FormatCodes(reserved));
    for (size_t index = 0; index < entries.size(); ++index)
    {
        const HotkeyEntry& entry = entries[index];
        ini.SetString(kHotkeysSection, std::to_string(index),
                      fmt::format("{} | {} | {:d} | {}", FormatCodes(entry.Keys()), entry.Group(),
                                  entry.IsLocked(), entry.Name()));
    }
    return ini.Flush();
}
