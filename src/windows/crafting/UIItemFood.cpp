/*
 * Fills a two-level list of dishes from the cooking table and hands the chosen one to the base
 * class as a recipe. One table holds categories and dishes together: an id divisible by
 * kCategoryStep is a category, and the ids up to the next one are its dishes. The base class works
 * with list positions, which are turned into ids here. The description text follows the selection:
 * a dish's own, or the category's while no dish is chosen.
 */
#include "windows/crafting/UIItemFood.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/CraftingCommands.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/Money.h"
#include "world/player/Bag.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextPrice = 80;
constexpr int32_t kTextFirstLabel = 652;
constexpr int kLabelCount = 4;

// A category's id is a multiple of this.
constexpr int32_t kCategoryStep = 10'000;

// The dishes are found by their places in the lists, whatever the ids that the table gives them.
int32_t CategoryId(int category)
{
    // Category 0 stands for id 10000 and category 2 for 30000.
    return (category + 1) * kCategoryStep;
}
}  // namespace

bool CUIItemFood::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemFood");
    for (int i = 0; i < kLabelCount; ++i)
        bind.Text(ChildBinder::NumberedID("String_%d", i)).Caption(GetUIString(kTextFirstLabel + i));
    m_description = bind.Text("String_2_0").Caption("");
    BindList<6>(bind, m_categories, 0, "String_0_%d", "Area_0_%d");
    BindList<6>(bind, m_recipes, 1, "String_1_%d", "Area_1_%d");
    BindMaterials<7>(bind, "String_Material_%d", "Area_Material_%d", "Image_%d");
    BindControls(bind,
                 {.area = bind.Area("Area_Material_Title"),
                  .frame = bind.Image("Image_Material_Title"),
                  .name = bind.Text("String_Material_Title")},
                 {.cost = bind.Text("String_Material2_1"),
                  .money = bind.Text("String_Material2_2"),
                  .maximum = bind.Text("String_Material2_3")});
    bind.Text("String_Material2_0").Hide();
    return true;
}

std::vector<ProductionWnd::Entry> CUIItemFood::LoadCategories() const
{
    std::vector<Entry> categories;
    for (const CookRow& row : g_pTableMgr->cooking)
        if (row.id % kCategoryStep == 0)
            categories.push_back({row.id, row.name});
    return categories;
}

std::vector<ProductionWnd::Entry> CUIItemFood::ListRecipes(int category) const
{
    std::vector<Entry> recipes;
    const int32_t first = CategoryId(category);
    // Both limits are left out: category 0 gets 10001 to 19999, without its own row and without
    // the next category.
    for (const CookRow& row : g_pTableMgr->cooking)
        if (row.id > first && row.id < first + kCategoryStep)
            recipes.push_back({row.id, row.name});
    return recipes;
}

std::optional<ProductionWnd::Recipe> CUIItemFood::FindRecipe(int category, int recipe) const
{
    // Dish 2 of category 1 is looked up as 20000 + 2 + 1 = 20003. This matches the list only while
    // the ids of a category follow each other without a gap in table order.
    const CookRow* row = g_pTableMgr->cooking.Find(CategoryId(category) + recipe + 1);
    if (!row)
        return std::nullopt;

    Recipe found{.id = row->id, .productId = row->productId, .cost = row->cost};
    // An id of 0 marks an unused place, so that materials holds real ingredients only.
    for (size_t i = 0; i < std::size(row->ingredientIds); ++i)
        if (row->ingredientIds[i] != 0)
            found.materials.push_back({row->ingredientIds[i], row->ingredientCounts[i]});
    return found;
}

void CUIItemFood::SelectCategory(int row)
{
    ProductionWnd::SelectCategory(row);
    // A press below the last category leaves the dish that is shown.
    if (const std::optional<int> category = m_categories.rows.GetSelection(); category && !GetRecipe())
        Describe(CategoryId(*category));
}

void CUIItemFood::ShowRecipe()
{
    ProductionWnd::ShowRecipe();
    // A dish whose product is not in the item table leaves the text as it was.
    if (GetRecipe() && ItemTable::Find(GetRecipe()->productId))
        Describe(GetRecipe()->id);
}

void CUIItemFood::ClearRecipe()
{
    ProductionWnd::ClearRecipe();
    m_description->SetString("");
}

void CUIItemFood::Describe(int32_t cookId)
{
    const CookRow* row = g_pTableMgr->cooking.Find(cookId);
    // A description that consists of the word null counts as missing. It is shown as nothing, like
    // an id without a row.
    m_description->SetString(row && row->description != "null" ? row->description : "");
}

int CUIItemFood::CountInBag(int32_t itemId) const
{
    return CountItemById(itemId, false);
}

std::string CUIItemFood::FormatCost(const std::string& total, const std::string& each) const
{
    return fmt::format("{} : {} / {} ( {} )", GetUIString(kTextPrice), total, each, GetUIString(kTextPieces));
}

void CUIItemFood::SendRequest(const Recipe& recipe, Phase phase)
{
    Send(Request(Command::ItemCraft, ItemCraftSub::Cook).I32(recipe.id).U8(phase));
}
