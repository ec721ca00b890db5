#pragma once

#include "ui/Blink.h"
#include "ui/J8UIBase.h"

#include <array>

class CJ8UIString;

// The names in the party, and what their harmony earns. A new harmony is announced by a tip at the top of the
// screen, even while the window is hidden.
class CUIPartyInfo : public CJ8UIBase
{
public:
    CUIPartyInfo();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    void Tick() override;

    void StopHarmonySound();

private:
    static constexpr size_t kNameCount = 6;
    static constexpr size_t kLineCount = 9;

    void Refresh();
    void ShowNames();
    void ShowBonuses();
    void OpenTip();

    std::array<CJ8UIString*, kNameCount> m_names{};
    std::array<CJ8UIString*, kLineCount> m_lines{};  // the grade, and eight bonuses
    std::array<CJ8UIBase*, 4> m_memberImages{};      // of the third name and those below
    UIPtr<CJ8UIBase> m_tip;
    Blink m_tipBlink;
    int m_sound = -1;
    int m_shownHarmony = 0;
    int m_shownRevision = -1;
};
