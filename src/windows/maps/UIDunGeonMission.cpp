/*
 * Runs the dungeon mission window: SetMission looks up the mission's row and fills in the goals
 * and the reward, the progress setters store bare numbers, and Tick turns these into text while
 * the window is visible. SetActive(false) goes through Reset, which clears m_missionId and so lets
 * the next SetMission through. SetVisible keeps the alarm button in step with the window by way of
 * g_Dungeon.onMission.
 */
#include "windows/maps/UIDunGeonMission.h"

#include "base/Math.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/DungeonCommands.h"
#include "ui/Attention.h"
#include "ui/ChildBinder.h"
#include "windows/items/ItemCell.h"
#include "windows/items/UIItemIcon.h"
#include "windows/maps/UIDunGeonTime.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WindowTable.h"
#include "world/Dungeon.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextGiveUp = 13;
constexpr int32_t kTextExperience = 701;
constexpr int32_t kTextTitle = 719;
constexpr int32_t kTextFirstGoal = 720;
constexpr int32_t kTextReward = 723;

// Indexes m_goals, so the order must match the numbering of the layout's sz_goal texts.
enum Goal : size_t
{
    kTarget,
    kCount,
    kTime,
};

// What the player has gained since the last level, or nothing when the table lacks that level.
std::optional<int64_t> ExperienceOfLevel()
{
    // Experience is a running total, so the table's value for the level before is taken off: 1500
    // now and 1000 in that row leave 500. Level 1 has no level before it and counts from zero.
    const int level = g_pMyPlayer->GetLevel();
    if (level <= 1)
        return g_SkillBook.experience;
    const ExpTableRow* last = ExpTable::Find(level - 1);
    return last ? std::optional(g_SkillBook.experience - last->experience) : std::nullopt;
}
}  // namespace

CUIDunGeonMission::CUIDunGeonMission() : CJ8UIBase(Escape::Closes) {}

CUIDunGeonMission::~CUIDunGeonMission() = default;

void CUIDunGeonMission::Release()
{
    // The icon sits in a cell of this window, so it goes before the window itself is released.
    m_reward.reset();
    CJ8UIBase::Release();
}

bool CUIDunGeonMission::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIDunGeonMission");
    bind.Text("sz_main").Caption(GetUIString(kTextTitle));
    const auto labels = bind.Texts<3>("sz_mission_%d");
    // The three labels take consecutive texts, 720 to 722, so these must stay together in the text
    // table.
    for (int32_t text = kTextFirstGoal; CJ8UIString * label : labels)
        label->SetString(GetUIString(text++));
    m_goals = bind.Texts<3>("sz_goal_%d");
    bind.Text("sz_recompense").Caption(GetUIString(kTextReward));
    m_experience = bind.Text("sz_exp");
    m_rewardCell = bind.Control("bg_item");

    // Giving up just hides the window and sends a request; the mission's data stays until
    // SetActive(false) is called.
    m_giveUp = bind.Button("btn_0").Caption(GetUIString(kTextGiveUp)).OnClick([this] {
        SetVisible(false);
        SendCommand(Request(Command::Dungeon, DungeonSub::GiveUp));
    });
    bind.Button("btn_1").Caption(GetUIString(kTextClose)).OnClick([this] { SetVisible(false); });
    bind.Button("btn_2").OnClick([this] { SetVisible(false); });
    return true;
}

void CUIDunGeonMission::SetVisible(bool visible)
{
    g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::DungeonMission, g_Dungeon.onMission && !visible);
    CJ8UIBase::SetVisible(visible);
    if (visible)
        g_Attention.Renew(*this);
}

void CUIDunGeonMission::SetActive(bool active)
{
    // Set before SetVisible, which reads it for the alarm: at the end of a mission the window
    // hides with onMission already false, so no alarm is lit.
    g_Dungeon.onMission = active;
    if (!active)
        Reset();
    SetLayer(kHudLayer);  // the player's own click brings it forward
    SetVisible(active);
}

void CUIDunGeonMission::SetButtonState(bool disabled)
{
    m_giveUp->SetUsable(!disabled);
}

void CUIDunGeonMission::Reset()
{
    m_missionId = 0;
    m_targetName.clear();
    m_target = {};
    m_count = {};
    m_reward.reset();
    m_experience->SetString("");
    for (CJ8UIString* goal : m_goals)
        goal->SetString("");
    SetButtonState(false);
}

void CUIDunGeonMission::SetMission(int32_t missionId)
{
    if (m_missionId != 0)
        return;

    // Runs before the lookup, so an unknown id leaves the window empty and m_missionId at 0, and a
    // later call can still succeed. Progress stored before this point is lost.
    Reset();
    const DungeonRow* mission = g_pTableMgr->dungeons.Find(missionId);
    if (!mission)
        return;

    m_missionId = missionId;
    m_count.goal = mission->goalCount;
    // Without a row for the target its name stays empty, and UpdateTexts shows a dash.
    if (const NpcTableRow* target = NpcTable::Find(mission->targetNpcId))
    {
        m_targetName = target->name;
        m_target.goal = 1;
    }
    ShowReward(*mission);
}

void CUIDunGeonMission::ShowReward(const DungeonRow& mission)
{
    if (ItemTable::Find(mission.rewardItemId))
        m_reward = ShowItemIn(*m_rewardCell, {.itemId = mission.rewardItemId, .count = 1});
    // A gain of 500 at a factor of 0.5 shows as 250. Without a gain the text stays blank from
    // Reset.
    if (const std::optional<int64_t> gained = ExperienceOfLevel())
        m_experience->SetString(fmt::format(
            "{} {}", ToInt<int64_t>(double{mission.experienceFactor} * static_cast<double>(*gained)),
            GetUIString(kTextExperience)));
}

void CUIDunGeonMission::Tick()
{
    if (!IsVisible())
        return;
    UpdateTexts();
    CJ8UIBase::Tick();
}

void CUIDunGeonMission::UpdateTexts()
{
    const std::string time = CUIDunGeonTime::FormatTimeLeft();
    m_goals[kTime]->SetString(time.empty() ? "0" : time);
    m_goals[kCount]->SetString(fmt::format("{} / {}", m_count.count, m_count.goal));
    m_goals[kTarget]->SetString(
        m_targetName.empty() ? " - "
                             : fmt::format("{} ( {} / {} )", m_targetName, m_target.count, m_target.goal));
}
