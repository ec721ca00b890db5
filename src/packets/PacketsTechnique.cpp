// The techniques that the local player knows and has in use.

#include "base/CodeSet.h"
#include "engine/fx/J8FXManager.h"
#include "net/commands/TechniqueCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

namespace
{
// Brings the local player's skill book in line with what the server reports about techniques,
// their skills and the inner arts. Each of the two entry handlers reads a sub-code first. Reports
// such as a learned technique, the lock level or a stance are then read directly, while the other
// replies must first pass ReadResult. The skill book is the state that nearly all handlers share;
// losing a technique also clears the quick slots.
constexpr int32_t kEffectSkillRaised = 402;

void RecvLearned(ByteReader& in)
{
    const int row = in.U8();
    const int32_t techniqueId = in.I32();
    const TechniquePoints points{.pointA = in.U8(), .pointB = in.U8(), .pointC = in.U8()};
    // All skills are read into this array before the book is touched, so a packet that is cut
    // short cannot leave a row half filled.
    std::array<std::pair<int32_t, uint8_t>, kSkillsPerUkung> skills;
    for (auto& [id, level] : skills)
    {
        id = in.I32();
        level = in.U8();
    }
    if (in.Failed())
        return;

    g_SkillBook.SetRow(row, techniqueId);
    for (int cell = 0; const auto& [id, level] : skills)
        g_SkillBook.SetRowItem(row, cell++, id, level);
    g_SkillBook.SetRowPoints(row, points, SkillBook::AllowanceOf(g_pMyPlayer->m_iClass));
}

void RecvSkillLevel(ByteReader& in, bool lowered)
{
    const int row = in.U8();
    const int cell = in.U8();
    const int32_t skillId = in.I32();
    const int level = in.U8();
    TechniquePoints points;
    // Only a lowered skill brings points along, and in the order B, C, A, unlike the A, B, C of a
    // learned technique.
    if (lowered)
        for (uint8_t* point : {&points.pointB, &points.pointC, &points.pointA})
            *point = in.U8();
    const LearnedSkill* skill = g_SkillBook.FindSkill(skillId);
    if (in.Failed() || !skill)
        return;

    // The comparison has to come before SetSkillLevel, while the book still holds the old level.
    // From 3 to 4 the effect plays; from 4 to 3, or from 4 to 4, it does not.
    if (level > skill->level)
    {
        const Vector3 direction = g_pMyPlayer->GetDirection();
        g_pFXManager->TriggerFX(kEffectSkillRaised, g_pMyPlayer->GetPosition(), &direction);
    }
    g_SkillBook.SetSkillLevel(row, cell, level);
    if (lowered)
        g_SkillBook.SetRowPoints(row, points, SkillBook::AllowanceOf(g_pMyPlayer->m_iClass));
}

void RecvPoint(ByteReader& in)
{
    const int row = in.U8();
    const int kind = in.U8();
    const int32_t techniqueId = in.I32();
    const uint8_t value = in.U8();
    if (!in.Failed())
        g_SkillBook.SetRowPoint(row, techniqueId, kind, value);
}

// The callers do the reading, as their packets order the two values differently. The reader is
// passed only so that a failure of those reads is tested here, before anything is removed.
void RecvRemoved(int row, int32_t techniqueId, const ByteReader& in)
{
    if (in.Failed())
        return;
    g_SkillBook.RemoveRow(row, techniqueId);
    g_pUIHandler->GetUIQuickSlot()->RemoveForgottenSkills();
}

void RecvTechnique(ByteReader& in)
{
    const auto sub = in.Read<TechniqueSub>();
    if (sub == TechniqueSub::Learned)
        return RecvLearned(in);
    // Has to be handled before ReadResult, which would otherwise take the level for a result.
    if (sub == TechniqueSub::Lock)
    {
        const uint8_t level = in.U8();
        // Both branches are made void so that the conditional can be returned; the level is
        // assigned only after a successful read.
        return in.Failed() ? void() : void(g_SkillBook.lockLevel = level);
    }
    if (!ReadResult(in))
        return;

    switch (sub)
    {
    case TechniqueSub::RaiseSkill: return RecvSkillLevel(in, false);
    case TechniqueSub::LowerSkill: return RecvSkillLevel(in, true);
    case TechniqueSub::SpendPoint: return RecvPoint(in);
    case TechniqueSub::Removed:
    {
        // Here the id comes before the row, in the Remove reply after it. One of the two is always
        // read in a statement of its own, because the order in which call arguments are evaluated
        // is not fixed.
        const int32_t techniqueId = in.I32();
        return RecvRemoved(in.U8(), techniqueId, in);
    }
    case TechniqueSub::Remove:
    {
        const int row = in.U8();
        return RecvRemoved(row, in.I32(), in);
    }
    default: return;
    }
}

// ---- The inner arts

void RecvStance(ByteReader& in)
{
    const int sid = in.U16();
    const bool on = in.U8() != 0;
    // The player sits down, or rises, as it asks to. By now it may be about something else.
    const bool isDone = sid == g_pMyPlayer->GetSID() && (on || !g_pMyPlayer->m_bMeditating);
    // For the player's own sid a report of sitting down is always skipped, and one of rising is
    // applied only while he still meditates. For other characters both are applied.
    if (!in.Failed() && !isDone)
        g_pLifeEntityMgr->SetStance(sid, on, false);
}

void RecvTechniqueEquip(ByteReader& in)
{
    const auto sub = in.Read<TechniqueEquipSub>();
    if (sub == TechniqueEquipSub::Stance)
        return RecvStance(in);
    if (sub != TechniqueEquipSub::Added && !ReadResult(in))
        return;

    if (sub == TechniqueEquipSub::Added)
    {
        const int code = in.U8();
        const int32_t artId = in.I32();
        if (!in.Failed())
            g_SkillBook.AddArt(code, artId);
    }
    else if (IsOneOf(sub, TechniqueEquipSub::Raise, TechniqueEquipSub::Lower))
    {
        const int code = in.U8();
        const int level = in.U8();
        if (!in.Failed())
            g_SkillBook.SetArtLevel(code, level);
    }
    else if (sub == TechniqueEquipSub::Remove)
    {
        // The id comes first here, whereas an added art sends its code first.
        const int32_t artId = in.I32();
        const int code = in.U8();
        if (!in.Failed())
            g_SkillBook.RemoveArt(code, artId);
    }
}
}  // namespace

PacketRows TechniquePackets()
{
    // Of the sub-codes of TechniqueEquip only Stance names a character, and its sid follows the
    // sub-code, hence the offset of 1.
    static constexpr PacketRow kRows[] = {
        {Command::Technique, RecvTechnique},
        {Command::TechniqueEquip, RecvTechniqueEquip, SubjectAt<1, TechniqueEquipSub::Stance>},
    };
    return kRows;
}
