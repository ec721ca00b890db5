#include "data/TableMgr.h"

#include "platform/Desktop.h"

CTableMgr* g_pTableMgr = nullptr;

namespace
{

constexpr uint8_t kSecondTableSet = 1;

}  // namespace

CTableMgr::CTableMgr()
{
    g_pTableMgr = this;
    LoadGroup(TableGroup::Base, kNoTableSet);
    LoadGroup(TableGroup::Preview, kNoTableSet);
}

CTableMgr::~CTableMgr()
{
    g_pTableMgr = nullptr;
}

void CTableMgr::LoadGameTables(uint8_t tableSet)
{
    m_tableSet = tableSet;
    LoadGroup(TableGroup::Preview, tableSet);
    LoadGroup(TableGroup::Game, tableSet);
    LoadZoneAndTipTables(tableSet);
}

void CTableMgr::LoadZoneAndTipTables(uint8_t tableSet)
{
    LoadGroup(TableGroup::Zone, tableSet);
}

void CTableMgr::LoadGroup(TableGroup group, uint8_t tableSet)
{
    const std::string folder = tableSet == kSecondTableSet ? "Data1" : "Data";
    for (const Entry& entry : Entries())
    {
        // Any other table can be done without, but without zones no character gets into the world.
        if (entry.group == group && !entry.table->OpenFromFolder(folder) && entry.table == &zones)
            platform::ReportDamagedFile(folder + "\\" + entry.table->Name() + ".tbl");
    }
}
