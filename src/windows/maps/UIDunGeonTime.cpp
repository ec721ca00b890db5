#include "windows/maps/UIDunGeonTime.h"

#include "base/Clock.h"
#include "base/Math.h"
#include "ui/ChildBinder.h"

#include <fmt/format.h>

bool CUIDunGeonTime::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    m_text = ChildBinder(*this, "CUIDunGeonTime").Text("string");
    return true;
}

void CUIDunGeonTime::SetVisible(bool visible)
{
    if (!visible)
        Clear();
    CJ8UIBase::SetVisible(visible);
}

void CUIDunGeonTime::SetTime(uint32_t seconds)
{
    Clear();
    m_total = seconds;
    m_started = GetElapsedTime();
}

void CUIDunGeonTime::Clear()
{
    m_total = 0;
    m_text->SetString("");
}

const std::string& CUIDunGeonTime::GetText() const
{
    return m_text->GetString();
}

int CUIDunGeonTime::GetTextWidth() const
{
    return m_text->GetWidth();
}

void CUIDunGeonTime::Tick()
{
    if (!IsVisible())
        return;

    const auto elapsed = ToInt<uint32_t>(GetElapsedTime() - m_started);
    if (m_total != 0 && elapsed >= m_total)
        Clear();
    if (m_total != 0)
    {
        const uint32_t left = m_total - elapsed;
        m_text->SetString(fmt::format("{:02} : {:02}", left / 60, left % 60));
    }
    CJ8UIBase::Tick();
}
