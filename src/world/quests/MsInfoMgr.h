#pragma once

#include "world/quests/MsInfo.h"

#include <map>
#include <memory>

// The quests that the player has, is offered or has finished, and the marks that NPCs carry for theirs.
class CMsInfoMgr
{
public:
    // Sets g_pMsInfoMgr.
    CMsInfoMgr();
    CMsInfoMgr(const CMsInfoMgr&) = delete;
    CMsInfoMgr& operator=(const CMsInfoMgr&) = delete;
    ~CMsInfoMgr();

    // Runs the quest's script, also of one that is loaded already. Without a usable script it gives null, and
    // the quest stays as it was. The quest that it follows is loaded too, and counts as finished unless it is
    // offered again.
    MsInfo* Load(int32_t questId, const QuestValues* values = nullptr);
    MsInfo* Find(int32_t questId) const;
    // The newest is 0; null past the last.
    const MsInfo* GetAt(size_t index) const;
    size_t Count() const { return m_quests.size(); }
    void Remove(int32_t questId);

    void SetQuestState(int npcSid, int npcTid, uint8_t mark);
    // 0 for an NPC without one. In another zone the server id belongs to another NPC.
    uint8_t GetQuestMark(int npcSid, int npcTid) const;

private:
    MsInfo* LoadOne(int32_t questId, const QuestValues* values);

    std::vector<std::unique_ptr<MsInfo>> m_quests;   // the newest first
    std::map<std::pair<int, int>, uint8_t> m_marks;  // by the NPC's server id and table id
};

inline CMsInfoMgr* g_pMsInfoMgr = nullptr;
