#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "world/Dungeon.h"

#include <array>

class ChildBinder;
class CJ8UIButton;
class CJ8UIEdit;
class CJ8UIString;
class J8UIProgress;

// The local player's name, level and four bars. A right press opens the menu of its dungeon room below.
class CUIMyStateNew : public CJ8UIBase
{
public:
    // Shrinks the window on the small screen.
    void LayoutForScreen();
    // Of the frame around the bars, without the menu.
    int GetFrameHeight() const;

    // The room menu, or its field for a name.
    bool IsMenuOpen() const { return m_bMenuOpen || m_pImageParty->IsVisible(); }
    // Closes the room menu.
    void Clear();

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

private:
    enum Bar : size_t
    {
        kHealth,
        kMana,
        kPotency,
        kFury,
        kBarCount,
    };

    // What a health or mana bar shows.
    struct Points
    {
        int value = -1;
        int maximum = 0;
        int extra = 0;

        bool operator==(const Points&) const = default;
    };

    struct Shown
    {
        std::string name;
        int level = 0;
        int characterClass = 0;
        std::array<Points, 2> points;
        int potency = -1;
        std::optional<int> fury;  // none while it is loose
    };

    void UpdateName();
    void UpdateLevel();
    void UpdateValues();
    void UpdatePoints(Bar bar, const Points& points);
    void UpdatePotency();
    void UpdateFury();
    void ShowLooseFury();
    void ShowAllValueTexts(bool on);
    void SetValueTextVisible(size_t bar, bool show);

    // UIMyStateNewMenu.cpp
    void BindMenu(const ChildBinder& bind);
    bool OnMenuPress(Point point);
    void OpenMenu();
    void CloseOutdatedMenu();
    void ShowMainButtons(const std::vector<std::string>& captions);
    void OnMainButton(size_t index);
    void ShowChoices(int32_t firstCaption, int count, int current);
    void OnChoice(int index);
    void OpenNameEntry();
    void ShowNameEntry(bool show);
    void Invite();
    void SetBottom(int bottom);

    CJ8UIString* m_pTextLevel = nullptr;
    CJ8UIString* m_pTextName = nullptr;
    CJ8UIBase* m_pImageBG = nullptr;
    J8UIProgress* m_pFuryOnBar = nullptr;
    std::array<J8UIProgress*, kBarCount> m_pProgress{};
    std::array<CJ8UIString*, kBarCount> m_pTextValue{};
    std::array<CJ8UIString*, 2> m_pTextTitle{};  // of the last two bars

    std::array<CJ8UIButton*, 4> m_pBtnMain{};
    std::array<CJ8UIButton*, 5> m_pBtnSub{};
    CJ8UIEdit* m_pEditName = nullptr;
    CJ8UIButton* m_okButton = nullptr;
    CJ8UIButton* m_cancelButton = nullptr;
    CJ8UIBase* m_pImageParty = nullptr;
    bool m_bMenuOpen = false;
    DungeonRoom m_menuFor;

    Shown m_shown;
    bool m_showsValues = false;  // by the settings
    std::array<bool, kBarCount> m_bPinned{};
    std::optional<size_t> m_iHovered;
};
