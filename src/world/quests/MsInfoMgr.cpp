/*
 * Keeps the loaded quests and the marks of NPCs. Load has LoadOne run a quest's script, then walks
 * back along the quests that it follows and marks them finished. The list holds pointers, so an
 * MsInfo keeps its address while others are added or removed.
 */
#include "world/quests/MsInfoMgr.h"

#include "base/CodeSet.h"
#include "platform/Files.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/quests/QuestScript.h"

#include <fmt/format.h>

#include <algorithm>

CMsInfoMgr::CMsInfoMgr()
{
    g_pMsInfoMgr = this;
}

CMsInfoMgr::~CMsInfoMgr()
{
    g_pMsInfoMgr = nullptr;
}

MsInfo* CMsInfoMgr::Load(int32_t questId, const QuestValues* values)
{
    // A quest can be repeated while the one that follows it is under way.
    const MsInfo* known = Find(questId);
    const bool goesOn = known && known->IsRunning();
    MsInfo* const quest = LoadOne(questId, values);
    // Walks back until a quest was known already, has no usable script or follows none. If 12
    // follows 11 and 11 follows 10, with neither loaded, both are loaded and finished; if 11 is
    // known, 10 is not looked at. Stopping at known quests also ends a circle of scripts that name
    // each other.
    for (const MsInfo* later = goesOn ? nullptr : quest; later && later->previous != 0;)
    {
        MsInfo* earlier = Find(later->previous);
        const bool isNew = !earlier;
        if (isNew)
            earlier = LoadOne(later->previous, nullptr);
        if (earlier && earlier->kind != QuestKind::Offered)
            earlier->kind = QuestKind::Finished;
        later = isNew ? earlier : nullptr;
    }
    return quest;
}

MsInfo* CMsInfoMgr::LoadOne(int32_t questId, const QuestValues* values)
{
    const auto source = platform::ReadTextFile(fmt::format("quest\\msinfo_{}.lua", questId));
    if (!source)
        return nullptr;
    // The file has to run before m_quests is touched, so that a failure leaves the list as it was.
    QuestScript script(questId);
    if (!script.Run(*source))
        return nullptr;

    MsInfo* quest = Find(questId);
    if (!quest)
    {
        quest = m_quests.insert(m_quests.begin(), std::make_unique<MsInfo>())->get();
        quest->id = questId;
    }
    // Declare appends to both lists, so a second load would double them.
    quest->requests.clear();
    quest->rewards.clear();
    // Must come before Declare, as the script can read the values through getdata. Null keeps
    // those from before.
    if (values)
        quest->values = *values;
    script.Declare(*quest);
    return quest;
}

MsInfo* CMsInfoMgr::Find(int32_t questId) const
{
    const auto quest = std::ranges::find(m_quests, questId, [](const auto& entry) { return entry->id; });
    return quest != m_quests.end() ? quest->get() : nullptr;
}

const MsInfo* CMsInfoMgr::GetAt(size_t index) const
{
    return index < m_quests.size() ? m_quests[index].get() : nullptr;
}

void CMsInfoMgr::Remove(int32_t questId)
{
    std::erase_if(m_quests, [=](const auto& quest) { return quest->id == questId; });
}

void CMsInfoMgr::SetQuestState(int npcSid, int npcTid, uint8_t mark)
{
    // Mark 2 takes one away, but is itself kept for an NPC that had none.
    const auto entry = m_marks.find({npcSid, npcTid});
    if (entry == m_marks.end())
    {
        if (mark != 0)
            m_marks[{npcSid, npcTid}] = mark;
    }
    else if (IsOneOf(mark, 0, 2))
        m_marks.erase(entry);
    else
        entry->second = mark;

    if (CHumanEntity* npc = g_pLifeEntityMgr->FindHuman(npcSid))
        npc->SetQuestMark(mark);
}

uint8_t CMsInfoMgr::GetQuestMark(int npcSid, int npcTid) const
{
    const auto entry = m_marks.find({npcSid, npcTid});
    return entry != m_marks.end() ? entry->second : 0;
}
