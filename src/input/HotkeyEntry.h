#pragma once

#include "input/KeyCode.h"

#include <string>
#include <vector>

// One hotkey: the keys that must be down together, and what the option window shows of it.
class HotkeyEntry
{
public:
    HotkeyEntry() = default;
    // As a hotkey file gives it, which may also bind reserved keys.
    HotkeyEntry(std::string name, std::vector<KeyCode> keys, uint8_t group, bool locked);

    // Refuses 0, a key that it already has and one that the hotkey manager reserves.
    bool AddKey(KeyCode code);
    bool HasKey(KeyCode code) const;
    const std::vector<KeyCode>& Keys() const { return m_keys; }
    // Such as "Ctrl+1"; empty for a hotkey without keys.
    std::string KeyText() const;

    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }

    // Hotkeys of different groups may have the same keys.
    uint8_t Group() const { return m_group; }
    bool IsLocked() const { return m_locked; }

    // The same keys, in any order, in the same group.
    bool operator==(const HotkeyEntry& other) const;

private:
    std::string m_name;
    std::vector<KeyCode> m_keys;
    uint8_t m_group = 0;
    bool m_locked = false;
};
