/*
 * Shows a boss's remaining health in percent and the remaining time in whole minutes; the setters
 * only store values, and Tick writes them to the texts while the window is visible.
 */
#include "windows/quest/UIBossNPC_HP.h"

#include "base/CodePage.h"
#include "base/Log.h"
#include "ui/ChildBinder.h"

#include <fmt/format.h>

bool CUIBossNPC_HP::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_hp = BindText("Text_HP", "HP Text 가 없다요.");
    m_time = BindText("Text_Time", "Time Text 가 없다요.");
    return true;
}

CJ8UIString* CUIBossNPC_HP::BindText(std::string_view id, std::string_view utf8Complaint)
{
    if (!GetChildByID<CJ8UIString>(id))
        WriteLog("{}", cp949::FromUtf8(utf8Complaint));
    return ChildBinder(*this, "CUIBossNPC_HP").Optional().Text(id);
}

void CUIBossNPC_HP::SetHP(uint32_t maximum, uint32_t current)
{
    // Widened to 64 bits because current * 100 can exceed 32 bits. The division rounds down: 1 of
    // 200 gives 0.
    m_left.percent = maximum == 0 ? 0 : int64_t{current} * 100 / maximum;
}

void CUIBossNPC_HP::SetVisible(bool visible)
{
    // Hiding restores the defaults, so the next fight does not start with old values.
    if (!visible)
        m_left = {};
    CJ8UIBase::SetVisible(visible);
}

void CUIBossNPC_HP::Tick()
{
    if (!IsVisible())
        return;

    static const std::string minutes = cp949::FromUtf8("분");
    m_hp->SetNumber(m_left.percent);
    m_time->SetString(fmt::format(" {}{}", m_left.minutes, minutes));
    CJ8UIBase::Tick();
}
