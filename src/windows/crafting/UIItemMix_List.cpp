/*
 * Lists recipes with their result and three ingredient names, and opens the mixing window for the
 * chosen one. The constructor gathers the ids for the pages, and ShowRows fills the rows either
 * from the current page or with the single recipe of the given item. A click only stores a row and
 * moves the mark; OpenMix turns that row into a recipe when it is needed.
 */
#include "windows/crafting/UIItemMix_List.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/crafting/UIItemMix.h"
#include "windows/items/ItemCell.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"

namespace
{
constexpr int32_t kTextTitle = 382;

constexpr Point kMarkOffset{5, 22};

// Values of ItemMixRow::listFlag.
constexpr uint8_t kOnPages = 0;
constexpr uint8_t kAlone = 1;
}  // namespace

CUIItemMix_List::CUIItemMix_List()
{
    // The ids are read once, so the tables have to be loaded before this window is made.
    for (const ItemMixRow& recipe : g_pTableMgr->itemMixes)
        if (recipe.listFlag == kOnPages)
            m_mixIds.push_back(recipe.id);
}

bool CUIItemMix_List::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemMix_List");
    // The first six areas hold the icons and the next six take the clicks, so row 2 has Area_2 and
    // Area_8. Its names begin at String_9, as 3 + 3 * 2.
    const auto areas = bind.Controls<2 * kRowCount>("Area_%d");
    for (int i = 0; i < kRowCount; ++i)
    {
        Row& row = m_rows[static_cast<size_t>(i)];
        row.place = areas[static_cast<size_t>(i)];
        row.clickArea = areas[static_cast<size_t>(kRowCount + i)];
        row.names = bind.Texts<3>("String_%d", 3 + 3 * i);
    }
    bind.Text("String_0").Caption(GetUIString(kTextTitle));
    m_pageNumber = bind.Text("String_1");
    m_mark = bind.Image("Image_Redio").Hide();

    bind.Button("Button_0").OnClick([this] { SetVisible(false); });
    bind.Button("Button_1").OnEachClick([this] { Turn(-1); });
    bind.Button("Button_2").OnEachClick([this] { Turn(1); });
    bind.Button("Button_3").Caption(GetUIString(kTextOk)).OnClick([this] { OpenMix(); });
    bind.Button("Button_4").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); });
    return true;
}

void CUIItemMix_List::SetMixId(int32_t itemId)
{
    m_givenId = itemId;
    if (IsVisible())
        ShowFirstPage();
}

void CUIItemMix_List::SetVisible(bool visible)
{
    if (visible == IsVisible() || (visible && FindOpen(while_open::kExcludesOthers, this)))
        return;
    if (visible)
        ShowFirstPage();
    CUIItemWndBase::SetVisible(visible);
}

// ---- The rows

const ItemMixRow* CUIItemMix_List::GetSingle() const
{
    // The id of the recipe item is used directly as the id of a mix.
    const ItemMixRow* recipe = g_pTableMgr->itemMixes.Find(m_givenId);
    return recipe && recipe->listFlag == kAlone ? recipe : nullptr;
}

const ItemMixRow* CUIItemMix_List::RecipeIn(int row) const
{
    // Rows below the last recipe of a page have none; without this check the index could run past
    // the end of m_mixIds.
    if (row >= m_pages.Shown())
        return nullptr;
    return g_pTableMgr->itemMixes.Find(m_mixIds[static_cast<size_t>(m_pages.First() + row)]);
}

void CUIItemMix_List::ShowFirstPage()
{
    m_pages.page = 0;
    m_mark->SetVisible(false);
    ShowRows();
}

void CUIItemMix_List::Turn(int by)
{
    if (m_pages.Turn(by))
        ShowRows();
}

void CUIItemMix_List::ShowRows()
{
    const ItemMixRow* single = GetSingle();
    // A count of 0 leaves the pages without recipes, so that RecipeIn gives null for the five rows
    // under the single one and they are cleared.
    m_pages.SetCount(single ? 0 : static_cast<int>(m_mixIds.size()));
    m_pageNumber->SetString(std::to_string(m_pages.page + 1));
    for (int i = 0; i < kRowCount; ++i)
        ShowRow(m_rows[static_cast<size_t>(i)], single && i == 0 ? single : RecipeIn(i));
}

void CUIItemMix_List::ShowRow(Row& row, const ItemMixRow* recipe) const
{
    row.icon = recipe ? ShowItemIn(*row.place, {.itemId = recipe->resultId, .count = 1}) : nullptr;
    std::array<std::string, 3> names;
    // The names are shown all or none: one ingredient missing from the item table blanks all
    // three, though the icon of the result stays.
    bool areKnown = recipe != nullptr;
    for (size_t i = 0; i < names.size() && areKnown; ++i)
    {
        const ItemTableRow* item = ItemTable::Find(recipe->itemIds[i]);
        areKnown = item != nullptr;
        names[i] = item ? item->name : "";
    }
    for (size_t i = 0; i < names.size(); ++i)
        row.names[i]->SetString(areKnown ? names[i] : "");
}

// ---- Choosing

MouseResult CUIItemMix_List::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (TakesMouse() && (flags & mouse::kLeftPress))
        for (int i = 0; i < kRowCount; ++i)
        {
            const CJ8UIBase& area = *m_rows[static_cast<size_t>(i)].clickArea;
            if (!area.IsIn(point))
                continue;
            // Empty rows can be marked too; OpenMix finds no recipe there and does nothing.
            m_chosen = i;
            m_mark->SetVisible(true);
            m_mark->SetPos(area.GetPos() + kMarkOffset);
            return kMouseTaken;
        }
    return CUIItemWndBase::MouseProc(flags, point, previous);
}

void CUIItemMix_List::OpenMix()
{
    const ItemMixRow* single = GetSingle();
    // A single recipe is taken whichever row is marked, but some row must have been clicked, since
    // m_chosen is 0 from the start and only the visible mark tells of a choice.
    const ItemMixRow* recipe = single ? single : RecipeIn(m_chosen);
    if (!m_mark->IsVisible() || !recipe)
        return;
    // It excludes the other window.
    SetVisible(false);
    g_pUIHandler->GetUIItemMix()->Open(recipe->id);
}
