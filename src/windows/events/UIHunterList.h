#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIString;

// A treasure hunter of the player's house, as the server has told of it.
struct HunterEntry
{
    enum class State : uint8_t
    {
        Idle = 0,
        Away = 1,
        Back = 2,  // with something to collect
    };

    bool IsBusy() const { return state == State::Away || state == State::Back; }

    State state{};
    uint32_t adventures = 0;
    std::string time{};
};

// The twelve treasure hunters. Their numbers start at 1.
class CUIHunterList : public CJ8UIBase
{
public:
    static constexpr size_t kHunterCount = 12;

    CUIHunterList();

    // A number that no hunter has is ignored.
    void SetEntry(uint32_t number, const HunterEntry& entry);
    // The portrait of a hunter at home is only there while the window beside shows him.
    void HidePortrait(uint32_t number);
    int CountBusy() const;

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

private:
    void SelectHunter(size_t index);

    std::array<HunterEntry, kHunterCount> m_entries;
    std::array<CJ8UIBase*, kHunterCount> m_portraits{};
    std::array<CJ8UIBase*, kHunterCount> m_textBacks{};
    std::array<CJ8UIString*, kHunterCount> m_texts{};
};
