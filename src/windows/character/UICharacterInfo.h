#pragma once

#include "base/Color.h"
#include "base/TimePoint.h"
#include "ui/EditableText.h"
#include "ui/Pending.h"
#include "windows/character/CharacterPage.h"
#include "windows/character/CharacterValues.h"
#include "windows/character/EquipAreas.h"
#include "windows/character/PetValues.h"
#include "windows/character/StatGroups.h"

#include <optional>

class CJ8UIButton;
class CJ8UIImage;
class CUIChr_View;
class CUIItemIcon;

// The local player's own window: what it and its pet wear, a figure of either, and their values. It looks at
// the player in each frame. The icons are the player's and are only placed here.
class CUICharacterInfo : public CJ8UIBase
{
public:
    CUICharacterInfo() : CJ8UIBase(Escape::Closes) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

    // The page is the figure's.
    CharacterPage GetPage() const;
    void SetPage(CharacterPage page);
    CUIChr_View* GetChrView() const { return m_view; }
    // How many days it is since a day of the calendar.
    void SetCalendarText(int days, bool show);
    // Of the window that shares the layout.
    static void HideLookToggles(const ChildBinder& bind);

    // ---- Equipment (UICharacterInfoEquipment.cpp)

    // Does nothing while the window is hidden.
    void RefreshEquipSlots();
    // Marks where the item belongs. Null clears the mark.
    void ShowEquipTarget(CUIItemIcon* icon);

private:
    // What decides how the player and its pet look.
    struct Look
    {
        struct Piece
        {
            int32_t itemId = 0;
            int32_t appearanceId = 0;
            int upgrades = 0;

            bool operator==(const Piece&) const = default;
        };

        static Look OfMyPlayer();
        bool operator==(const Look&) const = default;

        std::array<Piece, EquipAreas::kCount> pieces{};
        std::array<int32_t, 2> headAndFace{};
        int weaponSlot = 0;
        uint8_t costumeMask = 0;
        bool showsHat = false;
        bool showsMask = false;
        bool combatStance = false;
    };

    struct Target
    {
        CJ8UIBase* area;
        Color color;
    };

    static constexpr size_t kLookCount = 7;

    void OnButton(int button);
    void TogglePage();
    void ShowPage();
    void ShowValuesOfPage();
    void FollowLook();
    void ToggleJewels();

    void ShowLookToggles(bool show);
    void SetLookToggles();
    void OnLookToggle(size_t toggle);

    void StartPointEdit(int stat);
    void ConfirmPoints(const std::string& text) const;
    void EndPointEditOutside(Point point);
    void BlinkRaisedValues();

    bool CanChangeEquipment() const;
    void OnIconPress(CUIItemIcon* icon);
    void OnIconRightPress(CUIItemIcon& icon);
    void PickUpEquipped(CUIItemIcon& icon);
    void DropOnSlot(int slot);
    bool MayWear(const CUIItemIcon& icon, int slot) const;
    void AskToStartPicked(int slot);
    void SwapWith(const CUIItemIcon& worn);
    void PutOn(int slot);
    void ShowGhost(const CUIItemIcon& icon, const CJ8UIBase& area);

    CharacterTitles m_titles{};
    CJ8UIString* m_calendarText = nullptr;
    std::array<CJ8UIButton*, 6> m_buttons{};
    std::array<CJ8UIButton*, kLookCount> m_lookToggles{};
    Pending m_lookRequest;  // while it is out, they show what was asked for
    CJ8UIImage* m_weaponFrame = nullptr;
    CUIChr_View* m_view = nullptr;
    EquipAreas m_areas;
    StatGroups m_groups;

    // What is on show.
    std::optional<CharacterValues> m_values;
    std::optional<PetValues> m_pet;
    std::optional<Look> m_look;
    std::optional<int> m_framedSlot;

    EditableText m_pointEdit;
    int m_editedStat = 0;
    std::optional<int> m_hoveredStat;
    TimePoint m_hoveredSince;

    std::optional<int> m_slotUnderItem;
    std::optional<Target> m_target;
    UIPtr<CJ8UIBase> m_ghost;  // the dragged item, where it belongs
};
