/*
 * Holds one key combination. AddKey checks each new key against those already there and against
 * the global manager's reserved keys, while the constructor takes its list unchecked.
 */
#include "input/HotkeyEntry.h"

#include "input/HotkeyMgr.h"

#include <algorithm>

HotkeyEntry::HotkeyEntry(std::string name, std::vector<KeyCode> keys, uint8_t group, bool locked)
    : m_name(std::move(name)), m_keys(std::move(keys)), m_group(group), m_locked(locked)
{}

bool HotkeyEntry::AddKey(KeyCode code)
{
    if (code == 0 || HasKey(code) || g_HotkeyMgr.IsReserved(code))
        return false;

    m_keys.push_back(code);
    return true;
}

bool HotkeyEntry::HasKey(KeyCode code) const
{
    return std::ranges::count(m_keys, code) != 0;
}

std::string HotkeyEntry::KeyText() const
{
    std::string text;
    for (const KeyCode code : m_keys)
        text += (text.empty() ? "" : "+") + KeyName(code);
    return text;
}

bool HotkeyEntry::operator==(const HotkeyEntry& other) const
{
    // Ctrl+1 equals 1+Ctrl; the name and the lock do not count.
    return m_group == other.m_group && std::ranges::is_permutation(m_keys, other.m_keys);
}
