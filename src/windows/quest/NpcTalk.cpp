/*
 * Looks up what an NPC says and which answers it offers, and sends the player's choice to the
 * server. The talk partner comes from the player's interaction state, while names, speeches and
 * answers come from the tables. SendAnswer and OnSaid share one pending answer, so OnSaid has to
 * be called whenever the NPC speaks again.
 */
#include "windows/quest/NpcTalk.h"

#include "base/CodeSet.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/NpcServiceCommands.h"
#include "ui/Pending.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/quests/QuestMark.h"

namespace
{
constexpr int32_t kTableTextNobody = 20;

// The one answer whose offer depends on the partner's quest mark; see FindAnswer.
constexpr int32_t kMenuQuest = 10;

// Its text holds a mark that was never filled in.
constexpr int32_t kScriptWithMark = 11202;
constexpr size_t kMarkSize = 3;
constexpr std::string_view kCommonPortrait = "ui\\dxt\\NPC1.tga";

Pending s_answer{1.5f};  // not every answer leads to another page

int PartnerSid()
{
    return g_pMyPlayer->m_interaction.talkPartnerSid;
}

std::string TextOf(const NpcScriptRow& script)
{
    std::string text = script.text;
    // Other scripts keep their brackets. In this one the three bytes from the first '[' go, so "to
    // [x] now" would become "to  now".
    const size_t mark = script.id == kScriptWithMark ? text.find('[') : std::string::npos;
    if (mark != std::string::npos)
        text.erase(mark, kMarkSize);
    return text;
}
}  // namespace

std::optional<float> npc_talk::Distance()
{
    const CLifeEntity* partner = FindEntity(PartnerSid());
    if (!partner)
        return std::nullopt;
    // The empty result above keeps a missing partner apart from one at distance 0.
    return partner->GetPosition().Distance(g_pMyPlayer->GetPosition());
}

std::optional<npc_talk::Speech> npc_talk::FindSpeech(int32_t npcId, int32_t scriptId)
{
    // Both rows must exist. An empty name and the portrait "null" are no failure; they get a
    // common text and a common picture.
    const NpcTableRow* npc = NpcTable::Find(npcId);
    const NpcScriptRow* script = g_pTableMgr->npcScripts.Find(scriptId);
    if (!npc || !script)
        return std::nullopt;
    // Without its next page a speech comes to its answers.
    const bool goesOn = g_pTableMgr->npcScripts.Find(script->nextId) != nullptr;
    return Speech{npc->name.empty() ? GetTableString(kTableTextNobody) : npc->name,
                  npc->portraitImage == "null" ? std::string(kCommonPortrait) : npc->portraitImage,
                  TextOf(*script), goesOn ? script->nextId : 0};
}

const std::string* npc_talk::FindAnswer(int32_t menuId)
{
    const CHumanEntity* partner = g_pLifeEntityMgr->FindHuman(PartnerSid());
    // The quest answer is withheld only when the partner is found and its mark is none of these
    // three. Other answers skip this test.
    if (menuId == kMenuQuest && partner &&
        !IsOneOf(QuestMark{partner->GetQuestMark()}, QuestMark::UnderWay, QuestMark::Ready, QuestMark::ToDo))
        return nullptr;
    // The result points into the table's row, so callers must not keep it beyond the table's life.
    const NpcMenuRow* row = g_pTableMgr->npcMenus.Find(menuId);
    return row ? &row->text : nullptr;
}

void npc_talk::SendAnswer(int32_t value)
{
    // The talk timer restarts only if the answer was really sent, not when a press is held back.
    if (s_answer.SendCommand(Request(Command::NpcService, NpcServiceSub::Answer).I32(value)))
        g_pMyPlayer->m_interaction.talk.Restart();
}

void npc_talk::OnSaid()
{
    s_answer.End();
}
