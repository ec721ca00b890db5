#pragma once

#include "input/HotkeyEntry.h"
#include "ui/J8UIBase.h"
#include "ui/RowList.h"

#include <array>
#include <set>

class CJ8UIString;

// Binds keys to the hotkeys: the player clicks a hotkey's keys and presses others. All works on a copy until
// "Apply". The main game makes this window at its start, because it also writes the keys on what they work.
class CUIHotkeyOption : public CJ8UIBase
{
public:
    CUIHotkeyOption() : CJ8UIBase(Escape::Closes) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    // Whether a hotkey gets the next keys.
    bool AwaitsKeys() const { return m_list.GetSelection().has_value(); }
    // The next keys are meant for something else.
    void EndCapture() { Select({}); }

private:
    static constexpr int kRowCount = 17;

    void ShowRow(int row, std::optional<int> item);
    // The hotkey that gets the next keys.
    void Select(std::optional<int> hotkey);
    void CaptureKey(int hotkey);
    void Bind(int hotkey, HotkeyEntry entry);
    void SaveHotkeys();
    void LoadDefaults();
    void RevertChanges();

    std::vector<HotkeyEntry> m_entries;
    std::set<int> m_changed;
    RowList m_list;
    int m_firstShown = 0;

    std::array<CJ8UIString*, kRowCount> m_names{};
    std::array<CJ8UIString*, kRowCount> m_keys{};
    CJ8UIBase* m_rowMark = nullptr;
};
