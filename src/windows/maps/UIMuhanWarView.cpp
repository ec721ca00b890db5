/*
 * Fills a table of zones and the guilds that hold them, with texts that Load has to bind before
 * SetZones is called.
 */
#include "windows/maps/UIMuhanWarView.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"

namespace
{
constexpr int32_t kTextTitle = 419;
}  // namespace

bool CUIMuhanWarView::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMuhanWarView");
    bind.Text("sz_main").Caption(GetUIString(kTextTitle));
    bind.Button("btn_close").OnClick([this] { SetVisible(false); });
    m_zones = bind.Texts<kRowCount>("sz_zone_%d");
    m_guilds = bind.Texts<kRowCount>("sz_munpa_%d");
    return true;
}

void CUIMuhanWarView::SetZones(std::span<const Zone, kRowCount> zones)
{
    for (size_t i = 0; i < kRowCount; ++i)
    {
        // A zone missing from the table leaves its text untouched, though the guild is still
        // written. An "X" means that nobody holds it.
        if (const ZoneTableRow* zone = ZoneTable::Find(zones[i].zoneId))
            m_zones[i]->SetString(zone->name);
        m_guilds[i]->SetString(zones[i].guild.empty() ? "X" : zones[i].guild);
    }
}
