/*
 * Lets the player pick a hotkey from a scrolling list and press new keys for it. A selected list
 * item means that capture is on: Tick then takes the next bindable press and hands it to Bind,
 * which changes the copy in m_entries and notes the index in m_changed. SaveHotkeys carries the
 * noted entries to the hotkey manager, the file and the labels around the interface, while
 * RevertChanges fetches them back from the manager. One number serves as Hotkey value, manager
 * index, index in m_entries and list item, so the order of the entries must not change.
 */
#include "windows/character/UIHotkeyOption.h"

#include "base/Changed.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "input/HotkeyMgr.h"
#include "input/LocalInput.h"
#include "settings/Account.h"
#include "ui/Attention.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIEdit.h"
#include "ui/Wheel.h"
#include "windows/character/UIFuryNew.h"
#include "windows/character/UIInfoMainLeft.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/character/UIOption.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIMyStateButton.h"
#include "windows/shell/UIQuickSlot.h"

namespace
{
constexpr int32_t kTextTitle = 117;
constexpr int32_t kTableTextReleased = 464;

constexpr Color kFreeColor = 0xFF00D2FF;
constexpr Color kLockedColor = 0xFFFFFF00;

// ---- Where the player sees a hotkey's keys

struct StateKey
{
    Hotkey hotkey;
    StateButton button;
    int32_t label;
};
constexpr StateKey kStateKeys[] = {{Hotkey::ToggleRun, StateButton::Run, 535},
                                   {Hotkey::MoveMode, StateButton::LightStep, 536},
                                   {Hotkey::AttackKind, StateButton::AttackRepeat, 537}};

struct InfoKey
{
    Hotkey hotkey;
    InfoButton button;
    int32_t label;
};
constexpr InfoKey kInfoKeys[] = {
    {Hotkey::Techniques, InfoButton::Singong, 531},   {Hotkey::Quests, InfoButton::Quest, 532},
    {Hotkey::Friends, InfoButton::Friends, 94},       {Hotkey::Cancel, InfoButton::SystemMenu, 207},
    {Hotkey::AutoHunt, InfoButton::AutoHunting, 658}, {Hotkey::Guild, InfoButton::Guild, 533},
    {Hotkey::Master, InfoButton::Master, 217},        {Hotkey::Inventory, InfoButton::Inventory, 530},
    {Hotkey::Character, InfoButton::Character, 529}};

// The text "Run" with the keys "R" gives "Run [R]"; without keys the text stands alone, with no
// empty brackets.
std::string MakeKeyLabel(int32_t text, const std::string& keys)
{
    return keys.empty() ? GetUIString(text) : GetUIString(text) + " [" + keys + "]";
}

// The hotkey's place in a run that begins with `first`; nothing when it is not in there.
std::optional<int> PlaceIn(Hotkey first, Hotkey last, Hotkey hotkey)
{
    // Counts on the run being consecutive in the enum: the first hotkey gives 0, the next one 1.
    return hotkey >= first && hotkey <= last
               ? std::optional(static_cast<int>(hotkey) - static_cast<int>(first))
               : std::nullopt;
}

// Runs for every hotkey at load and for the changed ones on saving. The windows it writes to must
// exist by then, as they are used without a null check.
void ApplyKeyLabel(Hotkey hotkey, const std::string& keys)
{
    CUIHandler& ui = *g_pUIHandler;
    for (const StateKey& key : kStateKeys)
        if (key.hotkey == hotkey)
            ui.GetUIMyStateButton()->SetTooltip(key.button, MakeKeyLabel(key.label, keys));
    for (const InfoKey& key : kInfoKeys)
    {
        if (key.hotkey != hotkey)
            continue;
        // The panel that lacks the button ignores it.
        ui.GetUIInfoMainRight()->SetButtonTooltip(key.button, MakeKeyLabel(key.label, keys));
        ui.GetUIInfoMainLeft()->SetButtonTooltip(key.button, MakeKeyLabel(key.label, keys));
    }

    if (hotkey == Hotkey::PetAction)
        ui.GetUIPetStateButton()->SetCallTooltip(keys);
    if (const auto slot = PlaceIn(Hotkey::FuryFirst, Hotkey::FuryLast, hotkey))
        ui.GetUIFuryNew()->SetHotkeyText(*slot, keys);
    if (const auto slot = PlaceIn(Hotkey::MainSlotFirst, Hotkey::MainSlotLast, hotkey))
        ui.GetUIQuickSlot()->SetKeyLabel(*slot, keys);
    // The extra slots are numbered after the first page, so the first of them gets the number
    // kSlotsPerPage.
    if (const auto slot = PlaceIn(Hotkey::ExtraSlotFirst, Hotkey::ExtraSlotLast, hotkey))
        ui.GetUIQuickSlot()->SetKeyLabel(CUIQuickSlot::kSlotsPerPage + *slot, keys);
}

// ---- What the player presses

bool IsBindable(KeyCode code)
{
    return !g_HotkeyMgr.IsModifier(code) && !g_HotkeyMgr.IsReserved(code);
}

// The key is used up. The wheel still scrolls the list.
std::optional<KeyCode> TakePressedCode()
{
    // The first bindable key wins. Modifiers and reserved keys are passed over and not cleared, so
    // holding Ctrl alone binds nothing.
    for (const Key key : g_pLocalInput->PressedKeys())
    {
        const KeyCode code = ToKeyCode(key);
        if (!IsBindable(code))
            continue;
        g_pLocalInput->ClearKey(key);
        return code;
    }

    // 0 stands for no press. The wheel goes before the middle button when both come at once.
    KeyCode code = 0;
    if (g_pLocalInput->Wheel() != 0)
        code = g_pLocalInput->Wheel() < 0 ? kCodeWheelDown : kCodeWheelUp;
    else if (g_pLocalInput->GetMouseFlags() & mouse::kMiddlePress)
        code = kCodeMiddleButton;
    return code != 0 && IsBindable(code) ? std::optional(code) : std::nullopt;
}

// The code, with the modifiers that are held.
std::vector<KeyCode> CombinationWith(KeyCode code)
{
    std::vector<KeyCode> keys;
    // A modifier's code is cast to a Key only after it has proved to be a keyboard code.
    for (const KeyCode modifier : g_HotkeyMgr.ModifierKeys())
        if (IsKeyboardCode(modifier) && g_pLocalInput->IsKeyDown(static_cast<Key>(modifier)))
            keys.push_back(modifier);
    // The pressed code comes last and the modifiers in the manager's order, so a combination gives
    // the same list in whatever order its modifiers went down.
    keys.push_back(code);
    return keys;
}

// The name and group stay. An empty list of keys leaves the hotkey unbound, which is how
// CaptureKey releases a holder.
HotkeyEntry WithKeys(const HotkeyEntry& entry, std::vector<KeyCode> keys)
{
    return {entry.Name(), std::move(keys), entry.Group(), false};
}
}  // namespace

bool CUIHotkeyOption::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIHotkeyOption");
    bind.Text("uitext_0").Caption(GetUIString(kTextTitle));
    const auto buttons = bind.Buttons<4>("Ctrl%d");
    buttons[0]->SetText(GetUIString(option_text::kDefaults));
    Listen(*buttons[0], UIMessage::Click, [this] { LoadDefaults(); });
    buttons[1]->SetText(GetUIString(option_text::kApply));
    Listen(*buttons[1], UIMessage::Click, [this] { SaveHotkeys(); });
    BindWayOut(*this, *buttons[2], *buttons[3]);

    m_keys = bind.Texts<kRowCount>("str%d");
    m_names = bind.Texts<kRowCount>("string%d");
    m_rowMark = bind.Control("Mask").Hide();
    m_list.Attach(*this, *bind.ScrollBar("ScrollBar"), kRowCount,
                  [this](int row, auto item) { ShowRow(row, item); });

    // Copies every entry for editing and writes the current keys onto the interface, so the labels
    // are right before the window is ever shown.
    for (int i = 0; i < g_HotkeyMgr.GetCount(); ++i)
    {
        m_entries.push_back(g_HotkeyMgr.GetEntry(i));
        ApplyKeyLabel(static_cast<Hotkey>(i), m_entries.back().KeyText());
    }
    m_list.Reset(static_cast<int>(m_entries.size()));
    return true;
}

void CUIHotkeyOption::SetVisible(bool visible)
{
    // Hiding a hidden window does nothing here. Otherwise unsaved changes go, capture ends and the
    // list returns to its top.
    if (!visible && IsVisible())
    {
        RevertChanges();
        Select({});
        m_list.ScrollTo(0);
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIHotkeyOption::RevertChanges()
{
    // The exchange empties m_changed and leaves the loop with the old set to walk.
    for (const int hotkey : std::exchange(m_changed, {}))
        m_entries[static_cast<size_t>(hotkey)] = g_HotkeyMgr.GetEntry(hotkey);
}

void CUIHotkeyOption::ShowRow(int row, std::optional<int> item)
{
    // A row past the end of the list gets an empty entry, which clears its texts.
    const HotkeyEntry entry = item ? m_entries[static_cast<size_t>(*item)] : HotkeyEntry();
    m_names[row]->SetString(entry.Name());
    m_keys[row]->SetString(entry.KeyText());
    m_keys[row]->SetColor(entry.IsLocked() ? kLockedColor : kFreeColor);
    // The mark is a single control, so it is moved to whichever row shows the selection.
    if (item && item == m_list.GetSelection())
        m_rowMark->SetPos(m_keys[row]->GetPos());
}

void CUIHotkeyOption::Select(std::optional<int> hotkey)
{
    // What was being typed elsewhere would otherwise take the keys.
    if (hotkey)
        CJ8UIEdit::ReleaseAllFocus();
    m_list.Select(hotkey);
    m_rowMark->SetVisible(hotkey.has_value());
}

MouseResult CUIHotkeyOption::MouseProc(MouseFlags flags, Point point, Point previous)
{
    for (int row = 0; TakesMouse() && (flags & mouse::kLeftPress) && row < kRowCount; ++row)
    {
        const std::optional<int> hotkey = m_list.ItemInRow(row);
        if (!hotkey || !m_keys[row]->IsIn(point))
            continue;
        // Clicking the selected hotkey again ends the capture without a change.
        Select(hotkey == m_list.GetSelection() ? std::nullopt : hotkey);
        return kMouseTaken;
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIHotkeyOption::Tick()
{
    if (!IsVisible())
        return;

    // Checked before any key is taken, so Escape ends the capture and is not bound, and typing in
    // an edit field does not end up as a hotkey.
    const bool turnsAway = g_pFocusedEdit || g_pLocalInput->WasKeyPressed(Key::Escape);
    if (m_list.GetSelection() && turnsAway)
        Select({});
    if (const std::optional<int> selection = m_list.GetSelection())
        CaptureKey(*selection);
    // Comes after CaptureKey, which looks at the wheel without using it up; a turn of the wheel
    // can therefore be bound and still scroll.
    if (const int step = TakeWheelStep())
        m_list.ScrollTo(m_list.GetFirstItem() + step);
    // Changed stands first so that m_firstShown keeps up even while nothing is selected. Otherwise
    // earlier scrolling would drop the selection as soon as one was made.
    if (Changed(m_firstShown, m_list.GetFirstItem()) && m_list.GetSelection())
        Select({});
    CJ8UIBase::Tick();
}

void CUIHotkeyOption::CaptureKey(int hotkey)
{
    const PlayerActs keys;
    // Taken before the lock is checked, so a key pressed for a locked hotkey is used up all the
    // same.
    const std::optional<KeyCode> code = TakePressedCode();
    const HotkeyEntry& old = m_entries[static_cast<size_t>(hotkey)];
    if (!code || old.IsLocked())
        return;

    const HotkeyEntry entry = WithKeys(old, CombinationWith(*code));
    const auto holder = std::ranges::find(m_entries, entry);
    // Pressing the keys that the hotkey already has finds the hotkey itself, and then nothing is
    // released.
    if (holder != m_entries.end() && &*holder != &old)
    {
        // A locked hotkey keeps its keys. The selection stays, so the player can try others at
        // once.
        if (holder->IsLocked())
            return;
        const std::string& notice = GetTableString(kTableTextReleased);
        g_pMsgMgr->ShowString(DisplayKind::Box, holder->Name() + (notice.empty() ? " is released." : notice));
        // The holder loses its whole combination, so no two hotkeys share one after this. It is
        // noted as changed too, and is saved or reverted together with the new binding.
        Bind(static_cast<int>(holder - m_entries.begin()), WithKeys(*holder, {}));
    }
    Bind(hotkey, entry);
    Select({});
}

// Edits go through here so that m_changed knows of them; an entry changed without it would be
// neither saved nor reverted.
void CUIHotkeyOption::Bind(int hotkey, HotkeyEntry entry)
{
    m_entries[static_cast<size_t>(hotkey)] = std::move(entry);
    m_changed.insert(hotkey);
}

void CUIHotkeyOption::SaveHotkeys()
{
    for (const int hotkey : std::exchange(m_changed, {}))
    {
        const HotkeyEntry& entry = m_entries[static_cast<size_t>(hotkey)];
        // The manager gets the entries first, because it is the manager that writes the file
        // below.
        g_HotkeyMgr.SetEntry(hotkey, entry);
        ApplyKeyLabel(static_cast<Hotkey>(hotkey), entry.KeyText());
    }
    g_HotkeyMgr.SaveFile(UserFilePath(kUserHotkeyFile));
}

void CUIHotkeyOption::LoadDefaults()
{
    std::vector<HotkeyEntry> defaults;
    // The defaults are read into a list of their own, so the manager keeps its keys until "Apply".
    // If the file cannot be loaded, the entries stay as they are.
    if (!g_HotkeyMgr.LoadFile(kDefaultHotkeyFile, &defaults))
        return;

    // With 50 defaults for 60 entries, the last 10 keep their keys; defaults beyond the entries
    // are ignored. Entries that already match are noted as changed as well.
    for (size_t i = 0; i < std::min(defaults.size(), m_entries.size()); ++i)
        Bind(static_cast<int>(i), defaults[i]);
    Select({});
}
