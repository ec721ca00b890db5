#pragma once

#include "ui/EditableText.h"
#include "ui/RowList.h"
#include "ui/ScrolledPane.h"
#include "windows/items/UIItemIcon.h"
#include "world/AutoHunt.h"
#include "world/player/SkillBook.h"

#include <array>
#include <set>
#include <vector>

class ByteReader;
class ChildBinder;
class CJ8UIButton;
class CJ8UIImage;
class CJ8UIString;

// Where the player chooses how its character hunts by itself, and starts and ends the hunt. The window edits
// a draft of the options in g_AutoHunt, which take effect when they are saved or a hunt starts.
class CUIAuto2 : public CJ8UIBase
{
public:
    CUIAuto2();

    // Which items the player may look for by their names, and until when (UIAuto2Looting.cpp).
    void SetLootingSlots(ByteReader& in);

    // ---- What has been chosen (UIAuto2Choices.cpp)

    // The bag has changed.
    void RefreshSlots();
    // The item search has found it.
    void SetSearchedItem(int32_t itemId, const std::string& name);
    // What it unfolds to choose from. False when there was nothing.
    bool CloseLists();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr size_t kAreaCount = 3;
    static constexpr size_t kLootingSlotCount = 5;
    static constexpr int kChooserColumns = 3;
    static constexpr int kChooserRows = 4;
    static constexpr size_t kChoiceCount = AutoHuntOptions::kChoiceCount;

    struct Place
    {
        CJ8UIBase* cell = nullptr;
        CJ8UIString* value = nullptr;
        CJ8UIButton* open = nullptr;
        UIPtr<CUIItemIcon> icon{};
    };

    struct Check
    {
        CJ8UIButton* button;
        bool* flag;  // in the draft
    };

    struct LootingSlot
    {
        CJ8UIString* name = nullptr;
        CJ8UIButton* button = nullptr;
        CJ8UIImage* image = nullptr;
        CJ8UIString* until = nullptr;
        std::optional<int64_t> expiry{};  // minutes of the calendar
    };

    void BindSkills(const ChildBinder& bind);
    void BindFight(const ChildBinder& bind);
    void BindLooting(const ChildBinder& bind);
    void BindItems(const ChildBinder& bind);
    void BindPlace(const ChildBinder& bind, int choice, std::string_view cell, std::string_view value,
                   std::string_view open, std::string_view clear);
    void BindCheck(const ChildBinder& bind, std::string_view id, bool& flag);
    void BindChooser(const ChildBinder& bind);
    void FillAreas(const ChildBinder& bind);

    void ApplyOptions();
    void ShowOptions();
    void SaveOptions();
    void ResetOptions();
    void OnStart();
    void ShowReaction(AutoHuntOptions::Reaction reaction);
    void ChooseReaction(AutoHuntOptions::Reaction reaction);
    void OpenReactions();
    void CloseReactions();
    void ChooseMixing(size_t button);
    void ShowTimeLeft();
    bool IsOnCheck(Point point) const;

    void BeginEdit(int choice);
    void TakeEdit(const std::string& text);
    void CommitEdit();
    void ShowValue(int choice);

    bool IsLootingSlotExpiring() const;
    void OnLootingButton(size_t slot);
    void EndItemSearch();
    void ShowLootingItem(size_t slot);

    void ShowIcon(int choice);
    void Forget(int choice);
    void OpenChooser(int choice);
    void PlaceChooser();
    void CloseChooser();
    void FillChooserRow(int row, std::optional<int> item);
    void Choose(size_t cell);
    bool TakeChooserMouse(MouseFlags flags, Point point);

    AutoHuntOptions m_draft;
    std::set<int> m_forgotten;           // choices that the player has emptied in it
    std::optional<SkillBook> m_learned;  // when the choices were last looked at
    std::array<Place, kChoiceCount> m_places;
    std::vector<Check> m_checks;
    std::array<ScrolledPane, kAreaCount> m_panes;
    CJ8UIButton* m_start = nullptr;
    std::optional<bool> m_startStops;
    std::vector<const CJ8UIBase*> m_alwaysUsable;  // during a hunt too
    CJ8UIString* m_timeLeft = nullptr;
    std::optional<uint32_t> m_minutesShown;

    // The values of the first area have one field, and all others the second.
    std::array<CJ8UIEdit*, 2> m_edits{};
    std::array<EditableText, 2> m_typing;
    int m_edited = 0;

    CJ8UIBase* m_reactions = nullptr;
    CJ8UIString* m_reaction = nullptr;
    std::array<CJ8UIString*, 4> m_reactionTexts{};
    std::array<CJ8UIButton*, 3> m_mixing{};

    std::array<LootingSlot, kLootingSlotCount> m_looting;
    std::optional<size_t> m_searchingFor;  // a looting slot

    CJ8UIBase* m_chooser = nullptr;
    std::array<CJ8UIBase*, kChooserColumns * kChooserRows> m_chooserCells{};
    std::array<UIPtr<CUIItemIcon>, kChooserColumns * kChooserRows> m_chooserIcons;
    std::vector<ItemInstance> m_offered;
    RowList m_offeredRows;
    int m_choosing = 0;
};
