#pragma once

#include "ui/J8UIBase.h"
#include "world/player/SkillBook.h"

class ChildBinder;
class CJ8UIButton;
class CJ8UIString;
class CUINewChosicInfo;
class CUISkillItem;
enum class IconKind;

// The skill book's window: seven techniques, each with a panel of skills, and six inner arts. Every
// change to the book goes through it. A row, cell or code that names no place changes nothing.
class CUISingong : public CJ8UIBase
{
public:
    static constexpr const char* kLayoutFile = "UI\\__ui_newmugonginfo.uif";
    // The points that a technique may be given once the character has been promoted.
    static constexpr uint8_t kPromotedAllowance = 10;

    // The local player's window, over g_SkillBook, which it empties when it goes.
    CUISingong();
    // Shows another character's book and sends nothing. `onClose` answers its close button.
    explicit CUISingong(std::function<void()> onClose);
    ~CUISingong() override;

    const SkillBook& GetBook() const { return m_book; }
    bool IsOwn() const { return &m_book == &g_SkillBook; }

    // ---- Techniques

    void SetRowItemIcon(int row, int32_t techniqueId);
    void SetRowPoints(int row, TechniquePoints points, uint8_t allowance);
    void SetRowPoint(int row, int32_t techniqueId, int kind, uint8_t value);
    void SetRowItem(int row, int cell, int32_t skillId, int level);
    void SetSkillLevel(int row, int cell, int level);
    void RemoveRow(int row, int32_t techniqueId);

    // ---- Inner arts, by their codes in packets

    // To the fury slots for their codes, else to the others.
    void AddSlotIcon(int code, int32_t id, int level = 0);
    void RemoveSlotIcon(int code, int32_t id);
    void AddSlotIconA(int code, int32_t id, int level = 0);
    void AddSlotIconB(int code, int32_t id, int level = 0);
    void RemoveSlotIconA(int code, int32_t id);
    void RemoveSlotIconB(int code, int32_t id);
    void SetSlotLevel(int code, int level);

    // ---- The whole book

    void SetLock(uint8_t lockLevel);
    // Shown with the next SetData.
    void SetLevelCount(int count) { m_book.levelCount = count; }
    void SetData(uint32_t availablePoints, int64_t experience);
    // What a class may spend on each technique.
    static uint8_t AllowanceOf(int classCode);
    void OnPromoted(int classCode);
    // Removes every technique and inner art.
    void RemoveAll();

    // ---- Cool-downs

    // Starts the skill's own re-use delay; returns it in seconds, or nothing for a skill not in the book.
    std::optional<float> StartCoolDown(int32_t skillId);
    // As the server reports one that is running.
    void SetCellCooldown(int row, int cell, uint16_t remainingTenths);

    // ---- Icons; each is null when there is none

    CUISkillItem* FindIcon(int32_t skillId) const;
    CUISkillItem* FindSlotIconA(int32_t id) const;
    CUISkillItem* GetRowIcon(int row) const;
    CUINewChosicInfo* GetPanel(int row) const;
    bool HasSlot8Icon() const { return m_book.MovementArt() != nullptr; }

    void Release() override;
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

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
    UIPtr<CUISkillItem> CreateIcon(IconKind kind, int slot, const LearnedSkill& entry, CJ8UIBase& area);
    bool HasRow(int row) const;
    void RefreshButtons();
    void RefreshRow(int row);
    void RefreshSlots();

    void OpenPanel(int row);
    void RequestPoint(int row, int kind);
    void RequestSlotLevel(int slot, bool raise);
    void AskRemoveRow(int row);
    void AskRemoveSlot(int code, int32_t id);

    SkillBook m_otherBook;
    SkillBook& m_book;
    std::function<void()> m_onClose;

    std::array<Row, SkillBook::kTechniqueCount> m_rows;
    std::array<ArtSlot, SkillBook::kSlotCount> m_artSlots;
    std::array<Slot, SkillBook::kSlotCount> m_furySlots;
    std::array<std::array<CJ8UIBase*, 2>, 2> m_lockImages{};  // by the lock level that lifts them
    CJ8UIString* m_totalPoints = nullptr;
    CJ8UIString* m_addedPoints = nullptr;
    CJ8UIString* m_pointLevel = nullptr;
    UIRef<> m_openPanel;
    int64_t m_experience = 0;
};
