#pragma once

#include "data/GameTables.h"

// Owns the game's tables and loads them from the installation.
class CTableMgr : public GameTables
{
public:
    static constexpr uint8_t kNoTableSet = 0xFF;

    // Loads the tables that are needed before the main game, from "Data".
    CTableMgr();
    ~CTableMgr();

    // Set 1 is the folder "Data1", any other "Data". Rows of tables outside TableGroup::Base that
    // were looked up before are gone afterwards.
    void LoadGameTables(uint8_t tableSet);
    void LoadZoneAndTipTables(uint8_t tableSet);

    // The set of the last LoadGameTables.
    uint8_t TableSet() const { return m_tableSet; }

private:
    void LoadGroup(TableGroup group, uint8_t tableSet);

    uint8_t m_tableSet = kNoTableSet;
};

extern CTableMgr* g_pTableMgr;

// Finds rows in one of the manager's tables; null also while there is no manager.
template <auto Table>
struct TableLookup
{
    static const auto* Find(int32_t id) { return g_pTableMgr ? (g_pTableMgr->*Table).Find(id) : nullptr; }
};

using AbilityTable = TableLookup<&GameTables::abilities>;
using BottomMenuTable = TableLookup<&GameTables::bottomMenu>;
using BuffTable = TableLookup<&GameTables::buffs>;
using ExpTable = TableLookup<&GameTables::experience>;
using ItemTable = TableLookup<&GameTables::items>;
using MessageTable = TableLookup<&GameTables::messages>;
using NpcTable = TableLookup<&GameTables::npcs>;
using PetTable = TableLookup<&GameTables::pets>;
using PlayerTable = TableLookup<&GameTables::players>;
using ShinkungTable = TableLookup<&GameTables::shinkungs>;
using SkillTable = TableLookup<&GameTables::skills>;
using UIStringTable = TableLookup<&GameTables::uiStrings>;
using UkungTable = TableLookup<&GameTables::ukungs>;
using ZoneTable = TableLookup<&GameTables::zones>;
