/*
 * Announces a quest's change of kind and fades the line out over three seconds. Show writes the
 * text and notes the time, and Tick turns the time since then into transparency until it hides the
 * window. A further Show starts the three seconds again.
 */
#include "windows/quest/UIQuestNotice.h"

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "world/quests/MsInfoMgr.h"

namespace
{
constexpr float kSeconds = 3;
constexpr Color kNoticeColor = 0xFF00FF00;

constexpr int32_t kTableTextAccepted = 3042;
constexpr int32_t kTableTextFinished = 3043;
}  // namespace

bool CUIQuestNotice::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    m_text = ChildBinder(*this, "CUIQuestNotice").Optional().Text("string");
    SetEnabled(false);  // clicks go to what lies behind it
    return true;
}

void CUIQuestNotice::Show(int32_t questId, QuestKind kind)
{
    const MsInfo* quest = g_pMsInfoMgr->Find(questId);
    // The record still holds the old kind here, so an equal one means that nothing has changed.
    if (!quest || quest->kind == kind || !IsOneOf(kind, QuestKind::Accepted, QuestKind::Finished))
        return;
    const bool accepted = kind == QuestKind::Accepted;
    m_text->SetString("[" + quest->title + "] " +
                      GetTableString(accepted ? kTableTextAccepted : kTableTextFinished));
    m_text->SetColor(kNoticeColor);
    m_shownAt = GetElapsedTime();
    SetVisible(true);
}

void CUIQuestNotice::Tick()
{
    if (!IsVisible())
        return;
    // Runs from 1 down to 0: after 1.5 seconds 0.5 is left, which makes an alpha of 127.
    const float left = 1 - (GetElapsedTime() - m_shownAt) / kSeconds;
    if (left <= 0)
        return SetVisible(false);
    m_text->SetColor(WithAlpha(kNoticeColor, static_cast<uint32_t>(left * 255)));
    CJ8UIBase::Tick();
}
