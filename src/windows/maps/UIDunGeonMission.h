#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;
class CJ8UIString;
class CUIItemIcon;
struct DungeonRow;

// What is to be done in the dungeon, how far that has got, and the reward. While a mission is under way, an
// alarm button stands in for the hidden window.
class CUIDunGeonMission : public CJ8UIBase
{
public:
    CUIDunGeonMission();
    ~CUIDunGeonMission() override;

    // Does nothing while there is a mission.
    void SetMission(int32_t missionId);
    // Begins or ends the mission; either also shows or hides the window.
    void SetActive(bool active);
    void SetTargetProgress(int count) { m_target.count = count; }
    void SetCountProgress(int count) { m_count.count = count; }
    // The dead cannot give up.
    void SetButtonState(bool disabled);

    void Release() override;
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    struct Progress
    {
        int count = 0;
        int goal = 0;
    };

    void Reset();
    void ShowReward(const DungeonRow& mission);
    void UpdateTexts();

    CJ8UIButton* m_giveUp = nullptr;
    std::array<CJ8UIString*, 3> m_goals{};  // the target, the count and the time
    CJ8UIString* m_experience = nullptr;
    CJ8UIBase* m_rewardCell = nullptr;
    UIPtr<CUIItemIcon> m_reward;

    int32_t m_missionId = 0;
    std::string m_targetName;
    Progress m_target;
    Progress m_count;
};
