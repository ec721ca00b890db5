/*
 * Shows one line from the message table, which Tick hides again after five seconds; each new text
 * starts that time afresh.
 */
#include "windows/quest/UIQuestionMg.h"

#include "base/Clock.h"
#include "data/TableMgr.h"
#include "ui/ChildBinder.h"

namespace
{
constexpr float kShownSeconds = 5;
}

bool CUIQuestionMg::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_message = ChildBinder(*this, "CUIQuestionMg").Text("Text_Msg");
    return true;
}

void CUIQuestionMg::ShowText(int32_t messageId)
{
    // An unknown id changes nothing: a line already on show stays and keeps its time.
    const MessageTableRow* row = MessageTable::Find(messageId);
    if (!row)
        return;

    m_message->SetString(row->text);
    m_shownAt = GetElapsedTime();
    SetVisible(true);
}

void CUIQuestionMg::Tick()
{
    if (!IsVisible())
        return;

    if (GetElapsedTime() - m_shownAt > kShownSeconds)
        SetVisible(false);
    CJ8UIBase::Tick();
}
