#pragma once

#include "engine/sound/J8SoundMgr.h"
#include "ui/Blink.h"
#include "ui/J8UIBase.h"
#include "ui/Pager.h"

#include <array>

class ChildBinder;
class CJ8UIButton;
class CJ8UIImage;
class CJ8UIString;
class CUIItemIcon;

// What an NPC says, along the bottom of the screen. The text is written out; then the answers appear, four
// at a time, or an arrow that leads to the next page. It also shows a quest's reward.
class CUIQuestIllustration : public CJ8UIBase
{
public:
    CUIQuestIllustration();
    ~CUIQuestIllustration() override;

    // By ids of the NPC table and of the script table. Without both rows the old page stays, and with them
    // the answers and the reward go.
    void SetDialogue(int32_t npcId, int32_t scriptId);
    // False for an answer that is not offered, whose place the next one takes.
    bool SetButton(int32_t menuId, int32_t value, int index);
    // False when the NPC has said all, and wants to know nothing.
    bool GoesOn() const;

    // UIQuestIllustrationReward.cpp
    void SetRewardMoney(int64_t money, uint32_t experience);
    void SetRewardItem(int slot, int32_t itemId, int count);
    void ArrangeRewards();

    // The NPC's, while it speaks. Hiding the window ends it.
    int voice = kNoSound;
    // Its last words, from the sound table, when the window closes; 0 for none. The next dialogue ends them.
    int farewell = kNoSound;
    int32_t farewellId = 0;

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Close() override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void OnScreenResized() override;

private:
    static constexpr size_t kAnswerCount = 12;
    static constexpr int kAnswersPerPage = 4;
    static constexpr size_t kRewardItems = 4;
    static constexpr size_t kRewardLooks = 6;

    // A plate with a small picture on it, and the amount behind that.
    struct Amount
    {
        std::array<CJ8UIImage*, 2> images{};
        CJ8UIString* text = nullptr;

        void Bind(const ChildBinder& bind, std::string_view images, std::string_view text);
        void Show(const std::string& amount);
        void Hide();
        bool IsShown() const;
        void SetPos(int x, int y);
    };

    struct RewardItem
    {
        CJ8UIBase* area = nullptr;
        CJ8UIString* name = nullptr;
        std::array<CJ8UIImage*, kRewardLooks> looks{};
        UIPtr<CUIItemIcon> icon;

        void Clear();
        void SetPos(int x, int y);
    };

    void Arrange();
    // Begins a page. False without its rows.
    bool ShowPage(int32_t npcId, int32_t scriptId);
    void WriteOn();
    void FinishText();
    // Shows the whole text, or the next page.
    void GoOn();
    void ShowButtons();
    void TurnPage();
    void ShowArrow();
    void BindRewards(const ChildBinder& bind);
    void ClearRewards();

    CJ8UIBase* m_body = nullptr;
    CJ8UIImage* m_portrait = nullptr;
    CJ8UIString* m_name = nullptr;
    CJ8UIString* m_words = nullptr;
    std::array<CJ8UIButton*, kAnswerCount> m_buttons{};
    CJ8UIButton* m_nextButton = nullptr;
    std::array<CJ8UIImage*, 3> m_arrowFrames{};

    Amount m_money;
    Amount m_experience;
    std::array<RewardItem, kRewardItems> m_items;
    CJ8UIBase* m_rewardTitle = nullptr;

    int32_t m_npcId = 0;
    int32_t m_nextScriptId = 0;
    std::string m_text;
    size_t m_written = 0;  // bytes of the text that are shown
    float m_charactersDue = 0;
    bool m_isWritten = false;
    std::array<int32_t, kAnswerCount> m_values{};  // what each answer sends; 0: none
    Pager m_pages{kAnswersPerPage};
    Blink m_arrow;
    int m_typingSound = kNoSound;
    int m_openSound = kNoSound;
};
