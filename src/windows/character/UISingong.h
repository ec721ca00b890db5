#pragma once

#include "ui/J8UIBase.h"
#include "world/player/SkillBook.h"

class ChildBinder;
class CJ8UIButton;
class CJ8UIString;
class CUINewChosicInfo;
class CUISkillItem;
enum class IconKind;

// A skill book's window: seven techniques, each with a panel of skills, and six inner arts. It follows the
// book, also while it is hidden.
class CUISingong : public CJ8UIBase
{
public:
    static constexpr const char* kLayoutFile = "UI\\__ui_newmugonginfo.uif";

    // Shows the local player's book.
    CUISingong();
    // Shows another character's and sends nothing. `onClose` answers its close button.
    CUISingong(SkillBook book, std::function<void()> onClose);
    ~CUISingong() override;

    // Each is null when there is none.
    CUISkillItem* GetRowIcon(int row) const;
    CUINewChosicInfo* GetPanel(int row) const;

    // Leaves the open bag in sight, and takes the open panel along.
    void MakeRoomForBag();

    void Release() override;
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    struct Row
    {
        UIPtr<CUISkillItem> icon;
        UIPtr<CUINewChosicInfo> panel;
        CJ8UIBase* area = nullptr;
        CJ8UIBase* passiveMark = nullptr;
        CJ8UIButton* panelButton = nullptr;
        CJ8UIButton* removeButton = nullptr;
        std::array<CJ8UIButton*, TechniquePoints::kKindCount> pointButtons{};
        std::array<CJ8UIString*, TechniquePoints::kKindCount + 1> pointTexts{};  // the last: what is left
        std::vector<CJ8UIBase*> pointControls;                                   // all that shows points
    };

    struct Slot
    {
        UIPtr<CUISkillItem> icon;
        CJ8UIBase* area = nullptr;
        CJ8UIButton* removeButton = nullptr;
    };

    struct ArtSlot : Slot
    {
        CJ8UIButton* raiseButton = nullptr;
        CJ8UIButton* lowerButton = nullptr;
        CJ8UIString* levelText = nullptr;
    };

    void BindRow(const ChildBinder& bind, int row);
    void BindSlots(const ChildBinder& bind);
    void BindLabels(const ChildBinder& bind);
    void BindRequests();
    bool IsOwn() const { return &m_book == &g_SkillBook; }

    void FollowBook();
    void Refresh();
    void RefreshRow(int row);
    void RefreshSlots();
    void ShowPoints();
    void UpdateRow(int row);
    void UpdateArt(Slot& slot, int code, const LearnedSkill& art);
    UIPtr<CUISkillItem> CreateIcon(IconKind kind, int slot, const LearnedSkill& entry, CJ8UIBase& area);

    void OpenPanel(int row);
    void PlacePanel();
    void RequestPoint(int row, int kind);
    void RequestSlotLevel(int slot, bool raise);
    void AskRemoveRow(int row);
    void AskRemoveSlot(int code, int32_t id);

    const SkillBook m_otherBook;
    const SkillBook& m_book;
    std::optional<SkillBook> m_shown;  // what flashes has changed since
    std::function<void()> m_onClose;

    std::array<Row, SkillBook::kTechniqueCount> m_rows;
    std::array<ArtSlot, SkillBook::kSlotCount> m_artSlots;
    std::array<Slot, SkillBook::kSlotCount> m_furySlots;
    std::array<std::array<CJ8UIBase*, 2>, 2> m_lockImages{};  // by the lock level that lifts them
    CJ8UIString* m_totalPoints = nullptr;
    CJ8UIString* m_addedPoints = nullptr;
    CJ8UIString* m_pointLevel = nullptr;
    UIRef<> m_openPanel;
};
