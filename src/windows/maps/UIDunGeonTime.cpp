/*
 * Shows the dungeon's remaining time, written anew on each visible tick; the mission window uses
 * the same static formatter.
 */
#include "windows/maps/UIDunGeonTime.h"

#include "ui/ChildBinder.h"
#include "world/Dungeon.h"

#include <fmt/format.h>

bool CUIDunGeonTime::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    m_text = ChildBinder(*this, "CUIDunGeonTime").Text("string");
    return true;
}

std::string CUIDunGeonTime::FormatTimeLeft()
{
    const uint32_t left = g_Dungeon.SecondsLeft();
    // Minutes don't roll over into hours: 125 seconds give "02 : 05", 3700 give "61 : 40".
    return left != 0 ? fmt::format("{:02} : {:02}", left / 60, left % 60) : "";
}

int CUIDunGeonTime::GetTextWidth() const
{
    return m_text->GetWidth();
}

void CUIDunGeonTime::Tick()
{
    if (!IsVisible())
        return;
    m_text->SetString(FormatTimeLeft());
    CJ8UIBase::Tick();
}
