/*
 * Works out once a frame which hotkeys are down, from what g_pLocalInput reports and the table
 * that a hotkey file fills. Update writes the results to m_states, and IsPushed and IsDown only
 * read them back, so they show the input as it was at the last Update. The table has either no
 * entries or exactly kHotkeyCount, which keeps every index that Has accepts inside m_states too.
 * Whatever replaces a binding clears the states derived from it.
 */
#include "input/HotkeyMgr.h"

#include "input/LocalInput.h"

#include <algorithm>

namespace
{

bool WentDown(KeyCode code)
{
    const CLocalInput& input = *g_pLocalInput;
    switch (code)
    {
    case kCodeLeftButton: return input.GetMouseFlags() & mouse::kLeftPress;
    case kCodeRightButton: return input.GetMouseFlags() & mouse::kRightPress;
    case kCodeMiddleButton: return input.GetMouseFlags() & mouse::kMiddlePress;
    case kCodeWheelUp: return input.Wheel() > 0.0f;
    case kCodeWheelDown: return input.Wheel() < 0.0f;
    default: return IsKeyboardCode(code) && input.WasKeyPressed(static_cast<Key>(code));
    }
}

// The wheel has no held state, so a hotkey with a wheel code is down only in a frame in which the
// wheel turned.
bool StaysDown(KeyCode code)
{
    const CLocalInput& input = *g_pLocalInput;
    switch (code)
    {
    case kCodeLeftButton: return input.GetMouseFlags() & mouse::kLeftHeld;
    case kCodeRightButton: return input.GetMouseFlags() & mouse::kRightHeld;
    case kCodeMiddleButton: return input.GetMouseFlags() & mouse::kMiddleHeld;
    default: return IsKeyboardCode(code) && input.IsKeyDown(static_cast<Key>(code));
    }
}

// A tap that began and ended within one frame counts too.
bool AllKeysDown(const HotkeyEntry& entry)
{
    // all_of is true for an empty list, so without this test an unbound hotkey would count as
    // down.
    return !entry.Keys().empty() &&
           std::ranges::all_of(entry.Keys(), [](KeyCode code) { return StaysDown(code) || WentDown(code); });
}

}  // namespace

void CHotkeyMgr::Update()
{
    m_states = {};
    if (m_suspended || !g_pLocalInput)
        return;

    for (size_t index = 0; index < m_table.entries.size(); ++index)
    {
        const HotkeyEntry& entry = m_table.entries[index];
        // One fresh key is enough: with Ctrl held, pressing 1 pushes Ctrl+1 in that frame, and
        // later frames report it only as down.
        if (AllKeysDown(entry) && !IsOutbid(entry))
            m_states[index] = {.down = true, .pushed = std::ranges::any_of(entry.Keys(), WentDown)};
    }
}

// Ctrl+1 must not also fire 1. A hotkey that is only a modifier stays down under any combination.
bool CHotkeyMgr::IsOutbid(const HotkeyEntry& entry) const
{
    if (std::ranges::all_of(entry.Keys(), [this](KeyCode code) { return IsModifier(code); }))
        return false;

    return std::ranges::any_of(m_table.entries, [&entry](const HotkeyEntry& longer) {
        // Strictly longer, so that an entry never outbids itself or another with the same keys.
        return longer.Keys().size() > entry.Keys().size() && AllKeysDown(longer) &&
               std::ranges::all_of(entry.Keys(), [&longer](KeyCode code) { return longer.HasKey(code); });
    });
}

CHotkeyMgr::State CHotkeyMgr::StateOf(Hotkey hotkey) const
{
    const int index = static_cast<int>(hotkey);
    // Suspension is tested here as well, so that it takes effect at once and not at the next
    // Update.
    return Has(index) && !m_suspended ? m_states[index] : State{};
}

bool CHotkeyMgr::IsPushed(Hotkey hotkey) const
{
    return StateOf(hotkey).pushed;
}

bool CHotkeyMgr::IsDown(Hotkey hotkey) const
{
    return StateOf(hotkey).down;
}

bool CHotkeyMgr::TakeKeyFlag(Hotkey hotkey)
{
    bool latched = false;
    for (const KeyCode code : GetEntry(static_cast<int>(hotkey)).Keys())
    {
        if (g_pLocalInput && IsKeyboardCode(code))
            latched |= g_pLocalInput->TakeKeyLatch(static_cast<Key>(code));
    }
    return latched;
}

void CHotkeyMgr::SetSuspend(bool suspended)
{
    m_suspended = suspended;
}

const HotkeyEntry& CHotkeyMgr::GetEntry(int index) const
{
    static const HotkeyEntry none;
    return Has(index) ? m_table.entries[index] : none;
}

void CHotkeyMgr::SetEntry(int index, HotkeyEntry entry)
{
    if (!Has(index))
        return;

    m_table.entries[index] = std::move(entry);
    m_states[index] = {};
}

bool CHotkeyMgr::IsModifier(KeyCode code) const
{
    return std::ranges::count(m_table.modifiers, code) != 0;
}

bool CHotkeyMgr::IsReserved(KeyCode code) const
{
    return std::ranges::count(m_table.reserved, code) != 0;
}

bool CHotkeyMgr::LoadFile(std::string_view path, std::vector<HotkeyEntry>* list)
{
    std::optional<HotkeyFile> file = HotkeyFile::Load(path);
    if (!file)
        return false;

    // The list gets the entries alone; the file's modifiers and reserved keys are dropped.
    if (list)
    {
        *list = std::move(file->entries);
        return true;
    }

    m_table = std::move(*file);
    m_states = {};
    return true;
}

void CHotkeyMgr::LoadSoundPart(std::string_view path)
{
    m_table = HotkeyFile::LoadSoundPart(path);
    m_states = {};
}

bool CHotkeyMgr::SaveFile(std::string_view path) const
{
    return m_table.Save(path);
}

void CHotkeyMgr::ClearBindings()
{
    // The modifiers and reserved keys go too, so IsReserved then refuses nothing.
    m_table = {};
    m_states = {};
}
