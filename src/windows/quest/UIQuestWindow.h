#pragma once

#include "base/Color.h"
#include "ui/J8UIBase.h"
#include "ui/ScrolledPane.h"

#include <array>

class CJ8UIButton;
class CJ8UIString;
class CUIRequest;
class CUIReward;
struct MsInfo;

// The quest book: the quests of one group on the left, and the chosen one's story, tasks and reward on the
// right.
class CUIQuestWindow : public CJ8UIBase
{
public:
    CUIQuestWindow();

    // The group of quests that the tab's caption names.
    void SetTab(int tab);
    // What the server keeps for one has changed, or its kind too.
    void OnQuestsChanged();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr int kNone = -1;

    struct Row
    {
        int32_t questId = 0;
        CJ8UIString* label = nullptr;
        Color color{};
    };

    void AddRow(const MsInfo& quest, int y);
    void Select(int row);
    void ShowQuest(const MsInfo* quest);
    void Follow(int32_t questId, const CJ8UIButton& check);
    void GiveUp();
    const MsInfo* SelectedQuest() const;

    std::array<CJ8UIButton*, 3> m_tabs{};
    int m_tab = 0;

    CJ8UIString* m_rowPattern = nullptr;
    CJ8UIButton* m_checkPattern = nullptr;
    std::vector<Row> m_rows;
    int m_selected = kNone;
    ScrolledPane m_list;

    CJ8UIBase* m_finishedMark = nullptr;
    std::array<CJ8UIString*, 3> m_headings{};
    CJ8UIString* m_title = nullptr;
    CJ8UIString* m_scenario = nullptr;
    CUIRequest* m_requests = nullptr;
    CUIReward* m_rewards = nullptr;
    ScrolledPane m_details;
};
