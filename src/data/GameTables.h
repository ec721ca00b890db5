#pragma once

#include "data/J8TableBase.h"
#include "data/rows/BuffRows.h"
#include "data/rows/CraftingRows.h"
#include "data/rows/CreatureRows.h"
#include "data/rows/EffectRows.h"
#include "data/rows/EventRows.h"
#include "data/rows/ItemRows.h"
#include "data/rows/MapRows.h"
#include "data/rows/PlayerRows.h"
#include "data/rows/QuestRows.h"
#include "data/rows/ShopRows.h"
#include "data/rows/SkillRows.h"
#include "data/rows/TextRows.h"
#include "data/rows/ZoneRows.h"

// When a table is loaded. A table set is the folder "Data" or "Data1", chosen by the server.
enum class TableGroup
{
    Base,     // once, at start-up
    Preview,  // at start-up, since character select needs it, and again with each table set
    Zone,     // when character select starts, and with each table set
    Game,     // with each table set
};

// Every table of the table manager. Declaring one here is all it takes to have it loaded.
class GameTables
{
public:
    struct Entry
    {
        TableFile* table;
        TableGroup group;
    };

    GameTables();
    GameTables(const GameTables&) = delete;
    GameTables& operator=(const GameTables&) = delete;
    ~GameTables();

    const std::vector<Entry>& Entries() const { return m_entries; }

private:
    template <class Row, TableGroup Group = TableGroup::Game>
    struct Table : J8TableBase<Row>
    {
        explicit Table(GameTables* owner);  // defined beside its only use, as it is slow to compile
    };

    std::vector<Entry> m_entries;  // before the tables, which enter themselves

public:
    Table<UIStringRow, TableGroup::Base> uiStrings{this};
    Table<MessageTableRow, TableGroup::Base> messages{this};
    Table<PlayerTableRow, TableGroup::Base> players{this};
    Table<HeadTableRow, TableGroup::Base> heads{this};
    Table<FaceTableRow, TableGroup::Base> faces{this};

    Table<ItemTableRow, TableGroup::Preview> items{this};
    Table<ItemAppearanceRow, TableGroup::Preview> itemAppearances{this};
    Table<UpgradeTextureRow, TableGroup::Preview> upgradeTextures{this};
    Table<BuffTableRow, TableGroup::Preview> buffs{this};
    Table<HouseTableRow, TableGroup::Preview> houses{this};
    Table<AbilityTableRow, TableGroup::Preview> abilities{this};
    Table<FxLinkRow, TableGroup::Preview> fxLinks{this};

    Table<ZoneTableRow, TableGroup::Zone> zones{this};
    Table<TipMessageRow, TableGroup::Zone> tips{this};

    Table<NpcTableRow> npcs{this};
    Table<NpcPositionRow> npcPositions{this};
    Table<NpcItemRow> npcItems{this};
    Table<PetTableRow> pets{this};
    Table<PetExpRow> petExperience{this};
    Table<AnimalTableRow> animals{this};
    Table<AnimalPositionRow> animalPositions{this};
    Table<SkillTableRow> skills{this};
    Table<UkungTableRow> ukungs{this};
    Table<ShinkungTableRow> shinkungs{this};
    Table<UkungExpRow> ukungExperience{this};
    Table<UkungExpPlusRow> ukungExpPlus{this};
    Table<ExpTableRow> experience{this};
    Table<ItemJudgementRow> itemJudgements{this};
    Table<ItemSetRow> itemSets{this};
    Table<PremiumAbilityRow> premiumAbilities{this};
    Table<GamblingItemRow> gamblingItems{this};
    Table<GambleRateRow> gambleRates{this};
    Table<CashGoodsRow> cashGoods{this};
    Table<SavePointRow> savePoints{this};
    Table<CharacterStatusRow> characterStatuses{this};
    Table<ResultEffectRow> resultEffects{this};
    Table<MissileTableRow> missiles{this};
    Table<EmotionRow> emotions{this};
    Table<BottomMenuRow> bottomMenu{this};
    Table<EventTableRow> events{this};
    Table<NoticeRow> notices{this};

    Table<ProductionRow> productions{this};
    Table<CookRow> cooking{this};
    Table<ItemMakingRow> itemMakings{this};
    Table<ItemMakingPIRow> itemMakingsPI{this};
    Table<ItemMixRow> itemMixes{this};
    Table<ItemMeltingRow> itemMeltings{this};
    Table<ShopRow> shops{this};
    Table<ShopPageRow> shopPages{this};

    Table<NpcMenuRow> npcMenus{this};
    Table<NpcScriptRow> npcScripts{this};
    Table<QuestStringRow> questStrings{this};
    Table<QuestListRow> questNpcs{this};
    Table<QuestImageRow> questImages{this};
    Table<SurveyTextRow> surveyTexts{this};

    Table<BattleRealmRow> battleRealms{this};
    Table<DropItemRow> drops{this};
    Table<DungeonRow> dungeons{this};
    Table<AgilityDefenceRow> agilityDefences{this};
    Table<PriceTableRow> eventPrices{this};
    Table<TreasureHunterRow> treasureHunters{this};
};
