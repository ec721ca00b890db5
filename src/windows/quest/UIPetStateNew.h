#pragma once

#include "windows/character/UICharacterStatus2.h"
#include "world/OwnPet.h"

class CJ8UIString;
class J8UIProgress;

// The health and the loyalty of the local player's pet, with its status effects on the right. The pointer
// shows a bar's numbers, and a press pins them.
class CUIPetStateNew : public CJ8UIBase
{
public:
    void Release() override;
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

private:
    static constexpr size_t kBarCount = 2;

    // All that the bars show.
    struct Shown
    {
        ItemInstance item;
        PetGauge health;
        bool isOut = false;

        bool operator==(const Shown&) const = default;
    };

    void ShowPet();
    void ShowBar(size_t bar, int value, int maximum);
    void ShowValueTexts(bool on);
    void ShowValueText(size_t bar, bool show);
    void RefreshStatusStrip();

    std::array<J8UIProgress*, kBarCount> m_bars{};
    std::array<CJ8UIString*, kBarCount> m_values{};
    std::array<bool, kBarCount> m_pinned{};
    bool m_showsValues = false;  // by the settings
    std::optional<size_t> m_hovered;
    Shown m_shown;
    UIPtr<CUICharacterStatus2> m_strip;
};
