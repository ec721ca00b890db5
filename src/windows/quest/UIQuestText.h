#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;
class CJ8UIImage;
class CJ8UIScrollBar;
class CJ8UIString;
class CUIItemIcon;

// What an NPC says, in a window of its own with the replies below the text, the first at the bottom. A
// quest's reward goes between the two.
class CUIQuestText : public CJ8UIBase
{
public:
    CUIQuestText();
    ~CUIQuestText() override;

    // By ids of the NPC table and of the script table. Without both rows nothing changes; with them the
    // replies and the reward go, and LayoutForReplies is due.
    void SetQuest(int32_t npcId, int32_t scriptId);
    // False for a reply that is not offered, whose place the next one takes.
    bool AddReply(int32_t menuId, int32_t value, int index);
    // Gives the text the room above the replies.
    void LayoutForReplies(int received);
    // False when the NPC wants to know nothing.
    bool AwaitsReply() const;

    // After the dialogue that it belongs to.
    void SetReward(int64_t money, uint32_t experience);
    void AddRewardItem(int index, int32_t itemId, int count);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr size_t kReplyCount = 13;
    static constexpr size_t kRewardItems = 4;

    struct RewardLine
    {
        CJ8UIImage* image = nullptr;
        CJ8UIString* text = nullptr;

        void SetVisible(bool visible);
        void MoveTo(int y);
    };

    void SetTextBottom(int bottom);
    void CreateLines();
    void FitScrollBar();
    void ScrollTo(int first);
    int GetRepliesTop() const;

    CJ8UIString* m_title = nullptr;
    CJ8UIString* m_area = nullptr;  // where the lines go; it has no text itself
    std::array<CJ8UIButton*, kReplyCount> m_buttons{};
    std::array<int32_t, kReplyCount> m_values{};  // what each reply sends
    CJ8UIBase* m_background = nullptr;
    CJ8UIScrollBar* m_scrollBar = nullptr;
    std::array<CJ8UIBase*, 3> m_scrollFrame{};

    std::string m_text;
    std::vector<std::string> m_lines;
    std::vector<CJ8UIString*> m_rows;

    RewardLine m_money;
    RewardLine m_experience;
    RewardLine m_rewardTitle;
    std::array<CJ8UIBase*, kRewardItems> m_areas{};
    std::array<UIPtr<CUIItemIcon>, kRewardItems> m_icons;
};
