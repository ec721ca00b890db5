#pragma once

#include "ui/J8UIBase.h"
#include "ui/ScrolledPane.h"
#include "world/items/ItemInstance.h"
#include "world/player/PlayStats.h"

#include <map>

class ChildBinder;
class CJ8UIString;

// What the player has done and won since he last reset it: in fights, while auto-hunting, in items, and for
// game masters by skill.
class CUISynthesisDataView : public CJ8UIBase
{
public:
    CUISynthesisDataView();

    // From now on the skills can be seen too.
    void ShowGMMark();
    // The list then shows the item as it is, with its options.
    void AddObtainedItem(const ItemInstance& item);

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    enum class Tab
    {
        Combat,
        AutoHunting,
        Items,
        Skills,
    };
    static constexpr size_t kTabCount = 4;
    static constexpr size_t kCombatValues = 32;
    static constexpr size_t kHuntValues = 13;
    static constexpr size_t kItemValues = 5;

    // A line of a list, with the texts in it that change. What has no row in its table has no line.
    struct Row
    {
        int32_t id = 0;
        std::vector<CJ8UIString*> values{};
    };

    void BindPages(const ChildBinder& bind);
    void SelectTab(Tab tab);
    void OnTabPress(Tab tab);
    void Reset(Tab tab);
    void ShowNextSet();
    void ShowOtherSkills();

    void RefreshCombatTab();
    void RefreshHuntTab();
    void RefreshItemTab();
    void RefreshSkillTab();
    Row CreateItemRow(int row, int32_t itemId);
    Row CreateSkillRow(int row, int32_t skillId);

    std::array<CJ8UIBase*, kTabCount> m_tabs{};
    std::array<CJ8UIBase*, kTabCount> m_pages{};
    CJ8UIBase* m_tabMark = nullptr;
    CJ8UIBase* m_gmText = nullptr;
    CJ8UIBase* m_gmMark = nullptr;
    CJ8UIString* m_setTitle = nullptr;
    CJ8UIString* m_skillTitle = nullptr;
    std::array<CJ8UIString*, kCombatValues> m_combat{};
    std::array<CJ8UIString*, kHuntValues> m_hunt{};
    std::array<CJ8UIString*, kItemValues> m_items{};
    ScrolledPane m_itemPane{ScrolledPane::Bar::Always};
    ScrolledPane m_skillPane{ScrolledPane::Bar::Always};

    Tab m_tab = Tab::Combat;
    CPlayStats::Group m_set = CPlayStats::Group::AllFights;
    size_t m_skillSide = CPlayStats::kOwnSide;
    bool m_isGM = false;
    CPlayStats::RecordSet m_combatShown;
    CPlayStats::RecordSet m_huntShown;
    std::vector<Row> m_itemRows;
    std::vector<Row> m_skillRows;
    std::map<int32_t, ItemInstance> m_obtained;  // the latest of each
};
