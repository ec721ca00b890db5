#pragma once

#include "input/Hotkey.h"
#include "input/HotkeyFile.h"

#include <array>
#include <string_view>
#include <vector>

inline constexpr std::string_view kDefaultHotkeyFile = "InitHotkey.ini";
inline constexpr std::string_view kUserHotkeyFile = "hotkey.ini";  // in the account's folder

// Turns the local input into the game's hotkeys, and keeps the table that says how.
class CHotkeyMgr
{
public:
    // Once a frame, after the local input's Tick.
    void Update();

    // All three are false for a hotkey that the table lacks.
    bool IsPushed(Hotkey hotkey) const;
    bool IsDown(Hotkey hotkey) const;
    // Takes the latch of each of the hotkey's keys; true when one was set.
    bool TakeKeyFlag(Hotkey hotkey);

    // While suspended, no hotkey is pushed or down.
    void SetSuspend(bool suspended);

    int GetCount() const { return static_cast<int>(m_table.entries.size()); }
    // An empty entry for an index outside the table, which SetEntry ignores.
    const HotkeyEntry& GetEntry(int index) const;
    void SetEntry(int index, HotkeyEntry entry);

    const std::vector<KeyCode>& ModifierKeys() const { return m_table.modifiers; }
    bool IsModifier(KeyCode code) const;
    bool IsReserved(KeyCode code) const;

    // Reads a file into the list, or without one into the manager. A file that is missing or has any
    // fault changes nothing and gives false.
    bool LoadFile(std::string_view path, std::vector<HotkeyEntry>* list = nullptr);
    // Of a damaged file, what can be read.
    void LoadSoundPart(std::string_view path);
    bool SaveFile(std::string_view path) const;
    void ClearBindings();

private:
    struct State
    {
        bool down;
        bool pushed;
    };

    bool Has(int index) const { return index >= 0 && index < GetCount(); }
    State StateOf(Hotkey hotkey) const;
    bool IsOutbid(const HotkeyEntry& entry) const;

    HotkeyFile m_table;
    std::array<State, kHotkeyCount> m_states{};
    bool m_suspended = false;
};

inline CHotkeyMgr g_HotkeyMgr;
