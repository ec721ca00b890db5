// The monsters of the zone, where they live, and what they drop.
#include "windows/maps/UIMapMax.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "ui/J8UITree.h"
#include "windows/items/ItemCell.h"
#include "windows/items/UIItemIcon.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextAllMonsters = 1029;
constexpr int32_t kTableTextNoDrops = 3067;

constexpr int kIconMargin = 3;

Color ColourOf(const ItemTableRow& item)
{
    switch (item.nameGrade)
    {
    case item_grade::kNoSockets: return kWhite;
    case item_grade::kFine: return 0xFF009600;
    default: return 0xFFFFFF00;
    }
}
}  // namespace

// Fills m_monsterTree, which BindStaffTools uses in turn, so this has to run before it.
void CUIMapMax::BindMonsters()
{
    const ChildBinder bind(*this, "CUIMapMax");
    m_monsterTree =
        bind.Get<CJ8UITree>("tree_info_1").On(UIMessage::TreeLeftPress, [this] { OnMonsterChosen(); });
    m_monsterTree->SetNewNodesExpanded(true);
    m_areas = bind.Optional().Controls<MonsterKind::kMostAreas>("image_region_%d").Hide();

    m_dropPanel = bind.Optional().Control("item_search");
    const ChildBinder panel = bind.Within(*m_dropPanel);
    const std::string& noDrops = GetTableString(kTableTextNoDrops);
    // The English words stand in when the table has no text for an empty list.
    m_noDrops = panel.Text("sz_itemdrop").Caption(noDrops.empty() ? "There are no items!" : noDrops).Hide();
    const auto frames = panel.Controls<kDropRowCount>("item_%d").Hide();
    for (size_t row = 0; row < kDropRowCount; ++row)
    {
        m_dropRows[row].frame = frames[row];
        m_dropRows[row].name = bind.Within(*frames[row]).Text("sz_item");
    }
    // FillDropRow gets the number of a row and an index into m_drops, or no index when nothing
    // falls on that row.
    m_dropList.Attach(*this, *panel.ScrollBar("scbar_item"), kDropRowCount,
                      [this](int row, std::optional<int> item) { FillDropRow(row, item); });
}

// A node's id is the monster's index in m_monsters, and that is how a chosen node leads back to
// its monster.
void CUIMapMax::ListZoneMonsters()
{
    m_monsters = ListMonsters(m_zoneId);
    m_monsterTree->Clear();
    UITreeNode& header = m_monsterTree->AddNode(nullptr, GetUIString(kTextAllMonsters), kHeaderId);
    std::vector<int32_t> dropIds;
    for (size_t i = 0; i < m_monsters.size(); ++i)
    {
        const MonsterKind& monster = m_monsters[i];
        m_monsterTree->AddNode(&header, fmt::format("{}(Lv.{})", monster.name, monster.level),
                               static_cast<int32_t>(i), kNodeColor);
        dropIds.push_back(monster.dropId);
    }
    // Only the nodes change places. m_monsters keeps its order, so the ids stay right.
    std::ranges::sort(header.children, {}, &UITreeNode::text);
    m_monsterTree->RefreshRows();

    // Kept for as long as the zone's list is, so that going back to all monsters needs no new
    // search.
    m_zoneDrops = ListDrops(dropIds);
    SelectMonster({});
}

// m_monster is set before ShowAreas, which reads it, and m_drops before the list is reset, because
// FillDropRow looks its items up there.
void CUIMapMax::SelectMonster(std::optional<size_t> index)
{
    m_monster = index;
    ShowAreas();
    m_drops = index ? ListDrops({m_monsters[*index].dropId}) : m_zoneDrops;
    m_dropList.Reset(static_cast<int>(m_drops.size()));
    m_noDrops->SetVisible(m_drops.empty());
}

void CUIMapMax::ForgetMonster()
{
    m_monsterTree->ClearSelection();
    SelectMonster({});
}

void CUIMapMax::OnMonsterChosen()
{
    const UITreeNode* node = m_monsterTree->GetSelectedNode();
    if (!node)
        return;

    // The header's id of 30000 lies past the end of m_monsters, so it gives no monster, which
    // means all of them. With 12 monsters the ids 0 to 11 name one.
    const auto index = static_cast<size_t>(node->id);
    const std::optional<size_t> monster = index < m_monsters.size() ? std::optional(index) : std::nullopt;
    if (monster != m_monster)
        SelectMonster(monster);
    // Outside the check above, so a game master who presses the same monster again gets fresh
    // spots.
    if (m_forStaff && monster)
        AskForSpots(m_monsters[*monster]);
}

void CUIMapMax::FillDropRow(int row, std::optional<int> item)
{
    DropRow& shown = m_dropRows[static_cast<size_t>(row)];
    // The old icon goes first, so that a row without an item keeps none.
    shown.icon.reset();
    shown.frame->SetVisible(item.has_value());
    if (!item)
        return;

    const ItemTableRow& drop = *m_drops[static_cast<size_t>(*item)];
    shown.name->SetString(drop.name);
    shown.name->SetColor(ColourOf(drop));
    shown.icon =
        ShowItemIn(*shown.frame, {.itemId = drop.id, .count = 1, .slot = static_cast<uint16_t>(row)});
    shown.icon->MoveOffset(kIconMargin, kIconMargin);
}

// Game masters see the monsters themselves.
void CUIMapMax::ShowAreas()
{
    const std::vector<Rect> areas =
        m_monster && !m_forStaff ? m_monsters[*m_monster].areas : std::vector<Rect>{};
    // Goes over the marks, not the areas, so that leftover marks get hidden: with two areas, marks
    // 0 and 1 are placed and the others disappear.
    for (size_t i = 0; i < m_areas.size(); ++i)
    {
        m_areas[i]->SetVisible(i < areas.size());
        if (i < areas.size())
            m_areas[i]->SetRegion(WorldRectToMap(areas[i]));
    }
}
