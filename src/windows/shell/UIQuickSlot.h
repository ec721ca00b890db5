#pragma once

#include "base/TimePoint.h"
#include "windows/items/UIItemIcon.h"

#include <array>
#include <vector>

enum class QuickSlotSub : uint8_t;

// Four pages of shortcuts to skills and to items of the bag. The main bar shows any page; up to three
// rows above it show the second to the fourth. The server keeps what is in the slots.
class CUIQuickSlot : public CJ8UIBase
{
public:
    static constexpr int kSlotsPerPage = 10;
    static constexpr int kPageCount = 4;
    static constexpr int kSlotCount = kSlotsPerPage * kPageCount;

    CUIQuickSlot();
    ~CUIQuickSlot() override;

    // ---- Pages, rows and the screen (UIQuickSlot.cpp)

    void SetPage(int page);
    void SetLock(bool locked);
    void SetKeyLabel(int index, std::string_view text);
    // Places the bar, and the windows that stand around it.
    void LayoutHUD();
    // Null for an empty or unknown slot.
    CUIItemIcon* GetSlotIcon(int index) const;

    void Release() override;
    bool Load(LoadContext& file) override;
    void Tick() override;

    // ---- What the slots hold (UIQuickSlotContents.cpp)

    // Reads the forty records; a short packet changes nothing.
    void LoadFromServer(ByteReader& in);
    // False when nothing is sent: there is nothing to save before something has been received or arranged.
    bool SendSlots(QuickSlotSub sub);
    void RemoveForgottenSkills();

    // ---- Following the bag (UIQuickSlotBag.cpp). A slot stands for one stack, and shows the sum of all.

    // Takes what the bag holds now. A slot whose item has run out is emptied.
    void FollowBag();
    // Two slots of the player's have exchanged what they hold.
    void OnItemsMoved(int from, int to);
    void OnBagSorted();
    // Of the stacks that can be used; null when there is none.
    static const ItemInstance* FindFirstStack(int32_t itemId);
    // It shows no count, as its option bytes hold what is left.
    static bool IsCharged(const CUIItemIcon& icon);

    // ---- Using (UIQuickSlotUse.cpp)

    // The first ten are those of the main bar, whichever page it shows.
    void UseByHotkey(int index);
    bool IsOnLock(Point point) const;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

    // ---- Cool-downs, in seconds (UIQuickSlotDelays.cpp)

    // For all skills; 0 ends what runs.
    void StartGlobalDelay(uint32_t seconds);
    // 0 stands for the skill's own delay.
    void StartSkillDelay(int32_t skillId, float seconds);
    // For the potions that share one.
    void StartSharedDelay(float seconds);
    void SyncSkillDelays();

private:
    struct Row
    {
        CJ8UIBase* background = nullptr;
        CJ8UIBase* area = nullptr;
        std::array<CJ8UIBase*, kSlotsPerPage> cells{};
    };

    static bool IsSlot(int index) { return index >= 0 && index < kSlotCount; }
    // The slot that a cell on the screen shows.
    int SlotOfCell(int cell) const { return cell < kSlotsPerPage ? m_byPage * kSlotsPerPage + cell : cell; }

    void SetExtraBars(int count);
    void ApplyBars();
    void ShowBar(int row, bool show);
    void FitToBars();
    void RefreshPage();
    UIPtr<CUIItemIcon> CopyIcon(const CUIItemIcon& source, int cell);

    static bool FitsOnBar(const CUIItemIcon& icon);
    void LoadSkill(int index, int32_t id);
    void LoadSlot(int index, IconKind kind, int bagSlot, int32_t id);
    bool PlaceIcon(const CUIItemIcon& source, int index);
    void EmptySlot(int index);

    std::vector<CUIItemIcon*> IconsOf(IconKind kind, int32_t id) const;

    std::optional<int> CellAt(int row, Point point) const;
    void ClickBar(int row, Point point);
    bool DropOn(int index);
    void PickUpFrom(int index);
    void SwapWithPicked(int index);
    void UseInBar(int row, Point point);
    void UseCell(int cell);

    void ApplyGlobalDelay(CUIItemIcon& icon) const;

    std::array<UIPtr<CUIItemIcon>, kSlotCount> m_pSlot;  // those of the first page are never drawn
    std::array<UIPtr<CUIItemIcon>, kSlotsPerPage> m_pPageCopy;

    std::array<Row, kPageCount> m_rows;
    std::array<CJ8UIString*, kSlotCount> m_keyLabels{};
    std::array<CJ8UIImage*, 2> m_lockImages{};
    CJ8UIBase* m_lockArea = nullptr;
    CJ8UIString* m_pageNumber = nullptr;  // of the page on the main bar

    bool m_isKnown = false;  // what is to be in the slots
    int m_byPage = 0;
    int m_iExtraBars = 0;
    bool m_bLocked = false;
    // Until the pointer moves on, no tooltip hides the fight.
    std::optional<Point> m_pressedAt;
    TimePoint m_globalDelayStart;
    float m_globalDelayLength = 0;  // 0 while none runs
};
