/*
 * Keeps a settings file in memory as parsed by SimpleIni and writes it back when something
 * changed. All setters end in SetString, which alone raises m_changed, and Flush writes only when
 * that is set. The getters with a default go through GetString, so reading a missing key is a
 * change too. A file that exists but cannot be read sets m_unreadable, which blocks writing until
 * SetFile names another.
 */
#include "settings/IniFile.h"

#include "base/Log.h"
#include "base/Text.h"
#include "platform/Files.h"

#include <fmt/format.h>

#define SI_NO_CONVERSION
#include <SimpleIni.h>

#include <algorithm>
#include <cmath>
#include <utility>

struct CIniFile::Contents : CSimpleIniA
{
    // Writes key=value without spaces around the sign.
    Contents() { SetSpaces(false); }
};

CIniFile::CIniFile() : m_contents(std::make_unique<Contents>()) {}

CIniFile::CIniFile(std::string_view path) : CIniFile()
{
    SetFile(path);
}

CIniFile::~CIniFile()
{
    // The result is lost here, so a caller that needs to know calls Flush itself.
    Flush();
}

bool CIniFile::SetFile(std::string_view path)
{
    // Has to come before m_path changes, or pending changes would go to the new file.
    Flush();
    m_path = path;
    m_contents = std::make_unique<Contents>();

    std::optional<std::string> text = platform::ReadTextFile(path);
    if (!text)
    {
        // What is in a file that we cannot read must not be replaced by defaults.
        m_unreadable = platform::FileExists(path);
        return false;
    }

    // The parser stops at a zero byte, and the next write would then drop the rest.
    std::erase(*text, '\0');
    // SimpleIni reports errors as negative values.
    m_unreadable = m_contents->LoadData(*text) < 0;
    return !m_unreadable;
}

bool CIniFile::Flush()
{
    // The flag is cleared before the attempt, so the destructor does not repeat a write that
    // failed. Changes without a path count as success.
    if (!std::exchange(m_changed, false) || m_path.empty())
        return true;

    std::string text;
    if (m_unreadable || m_contents->Save(text) < 0)
    {
        WriteLog("The settings in {} could not be changed", m_path);
        return false;
    }
    return platform::SaveFile(m_path, text);
}

std::optional<std::string> CIniFile::FindString(std::string_view section, std::string_view key) const
{
    // SimpleIni wants zero-terminated text, which a string_view does not promise, hence the
    // copies.
    const char* value = m_contents->GetValue(std::string(section).c_str(), std::string(key).c_str());
    return value ? std::optional<std::string>(value) : std::nullopt;
}

std::optional<int64_t> CIniFile::FindInt(std::string_view section, std::string_view key) const
{
    return ParseNumber<int64_t>(FindString(section, key).value_or(""));
}

int CIniFile::GetInt(std::string_view section, std::string_view key, int defaultValue)
{
    // The default is stored only when the key is missing. Text that is not a number also gives the
    // default but stays in the file as it is.
    return ParseNumber<int>(GetString(section, key, std::to_string(defaultValue))).value_or(defaultValue);
}

float CIniFile::GetFloat(std::string_view section, std::string_view key, float defaultValue)
{
    // The # keeps the decimal point, so 1 is stored as 1.0. An infinite or NaN value gives the
    // default.
    const auto value = ParseNumber<float>(GetString(section, key, fmt::format("{:#}", defaultValue)));
    return value && std::isfinite(*value) ? *value : defaultValue;
}

std::string CIniFile::GetString(std::string_view section, std::string_view key, std::string_view defaultValue)
{
    if (std::optional<std::string> value = FindString(section, key))
        return *value;

    SetString(section, key, defaultValue);
    return std::string(defaultValue);
}

void CIniFile::SetInt(std::string_view section, std::string_view key, int value)
{
    SetString(section, key, std::to_string(value));
}

void CIniFile::SetFloat(std::string_view section, std::string_view key, float value)
{
    SetString(section, key, fmt::format("{:#}", value));
}

void CIniFile::SetString(std::string_view section, std::string_view key, std::string_view value)
{
    // A line break would let a value add keys of its own.
    const std::string line(value.substr(0, value.find_first_of("\r\n")));
    // Setting the same value again leaves m_changed alone, so it causes no write.
    if (FindString(section, key) == line)
        return;

    m_contents->SetValue(std::string(section).c_str(), std::string(key).c_str(), line.c_str());
    m_changed = true;
}

void CIniFile::TakeChanges(const CIniFile& before, const CIniFile& now)
{
    CSimpleIniA::TNamesDepend sections;
    now.m_contents->GetAllSections(sections);
    // Goes through the keys of now, so a key that exists only in before is not removed. One that
    // is new in now differs from the empty optional and is copied.
    for (const auto& section : sections)
    {
        CSimpleIniA::TNamesDepend keys;
        now.m_contents->GetAllKeys(section.pItem, keys);
        for (const auto& key : keys)
        {
            const std::optional<std::string> value = now.FindString(section.pItem, key.pItem);
            if (value != before.FindString(section.pItem, key.pItem))
                SetString(section.pItem, key.pItem, *value);
        }
    }
}
