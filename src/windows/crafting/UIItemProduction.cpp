/*
 * Lists the recipes of one kind of production by category, shows what each needs and sends the
 * order for the chosen one. Categories and recipes come from a single table in which a heading row
 * is followed by its recipes, so the order of the rows matters. A recipe marked oneAtATime takes
 * one particular item, held in m_piece: the window proposes one, and pressing the first material
 * opens the icons in m_candidates to pick another. The slot of that piece goes out with the
 * request, and the result comes back as a sound with images.
 */
#include "windows/crafting/UIItemProduction.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/CraftingCommands.h"
#include "windows/items/ItemCell.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/Money.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextPrice = 80;
constexpr int32_t kTextMaterials = 501;
constexpr int32_t kTextTitle = 607;
constexpr int32_t kTextCategories = 610;
constexpr int32_t kTextRecipes = 611;
constexpr int32_t kTableTextMakeable = 3157;

// The images that play with the sound of a result.
struct ResultEffect
{
    int32_t soundId;
    std::string_view id;
};
// The order must match m_effects: Load binds the images by position here, and PlayResultEffect
// uses the same position to find them.
constexpr std::array kEffects{ResultEffect{10288, "fx_fail"}, ResultEffect{10289, "fx_success"},
                              ResultEffect{10290, "fx_great_success"}};

// The worn gear can be material too.
constexpr SlotRange kMaterialSlots{item_slot::kEquipment.first, item_slot::kFirstTab.last};

constexpr int kCandidateColumns = 5;

// A row with a kind heads a category; a row with kind 0 is a recipe. A productionKind of 0
// therefore lists nothing at all.
bool IsCategory(const ProductionRow& row)
{
    return row.kind != 0;
}

// What is worn goes only when the player picks it. One with stones or options is proposed only if all have
// some, and a locked one only if all are.
const CUIItemIcon* FindPiece(int32_t itemId)
{
    // Pairs compare by their first part, then by the second, and false comes before true. An
    // unlocked item with options (false, true) thus goes before a locked plain one (true, false).
    // Among equals the lowest slot stays, since only a smaller pair replaces it.
    const auto worth = [](const ItemInstance& item) {
        return std::pair(item.state == ItemState::Locked, item.options != ItemOptions{});
    };
    const CUIItemIcon* piece = nullptr;
    for (const int slot : item_slot::kFirstTab)
        if (const CUIItemIcon* own = OwnIconAt(slot); own && own->item.itemId == itemId)
            if (!piece || worth(own->item) < worth(piece->item))
                piece = own;
    return piece;
}
}  // namespace

CUIItemProduction::CUIItemProduction() = default;
CUIItemProduction::~CUIItemProduction() = default;

void CUIItemProduction::Release()
{
    m_candidates.clear();
    ProductionWnd::Release();
}

bool CUIItemProduction::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemProduction");
    bind.Text("String_Main").Caption(GetUIString(kTextTitle));
    bind.Text("String_Main_Big").Caption(GetUIString(kTextCategories));
    bind.Text("String_Main_Little").Caption(GetUIString(kTextRecipes));
    m_makeableMarks = bind.Texts<kCategoryRows>("String_Product_%d").Hide();
    for (CJ8UIString* mark : m_makeableMarks)
        mark->SetString(GetTableString(kTableTextMakeable));
    m_makeableCounts = bind.Texts<kRecipeRows>("String_Little_List_Count_%d");
    m_heading = bind.Text("String_1").Caption(fmt::format("- {} -", GetUIString(kTextMaterials)));

    BindList<kCategoryRows>(bind, m_categories, 0, "String_Big_List_%d", "Area_Big_List_%d");
    BindList<kRecipeRows>(bind, m_recipes, 1, "String_Little_List_%d", "Area_Little_List_%d");
    BindMaterials<6>(bind, "String_MakingList_%d", "Area_MakingList_%d", "Image_Making_%d");
    BindControls(
        bind,
        {.area = bind.Area("Area_Making_Item"),
         .frame = bind.Image("Image_LastItem"),
         .name = bind.Text("String_0")},
        {.cost = bind.Text("String_2"), .money = bind.Text("String_3"), .maximum = bind.Text("String_4")});

    for (size_t i = 0; i < m_effects.size(); ++i)
    {
        CJ8UIImage* effect = m_effects[i] = bind.Image(kEffects[i].id).Hide();
        Listen(*effect, UIMessage::AnimationEnded, [effect] { effect->SetVisible(false); });
    }
    return true;
}

void CUIItemProduction::SetVisible(bool visible)
{
    // Done on opening as well as on closing, so that an animation cut short does not show when the
    // window comes back.
    for (CJ8UIImage* effect : m_effects)
        effect->SetVisible(false);
    ProductionWnd::SetVisible(visible);
}

// ---- The recipes

std::vector<ProductionWnd::Entry> CUIItemProduction::LoadCategories() const
{
    std::vector<Entry> categories;
    for (const ProductionRow& row : g_pTableMgr->productions)
        if (IsCategory(row) && row.kind == productionKind)
            categories.push_back({row.id, row.name});
    return categories;
}

// They follow their category, up to the next one of any kind.
std::vector<const ProductionRow*> CUIItemProduction::RecipesOf(int category) const
{
    // The category is a position among the headings of this productionKind, as LoadCategories
    // lists them. With headings of kinds 1, 2 and 1 and a productionKind of 1, current goes 0, 0,
    // 1; the recipes under the middle one are passed over because isListed is false there. The
    // pointers lead into the table itself.
    std::vector<const ProductionRow*> recipes;
    int current = -1;
    bool isListed = false;
    for (const ProductionRow& row : g_pTableMgr->productions)
    {
        if (IsCategory(row))
        {
            isListed = row.kind == productionKind;
            current += isListed;
        }
        else if (isListed && current == category)
            recipes.push_back(&row);
    }
    return recipes;
}

std::vector<ProductionWnd::Entry> CUIItemProduction::ListRecipes(int category) const
{
    std::vector<Entry> recipes;
    for (const ProductionRow* row : RecipesOf(category))
        recipes.push_back({row->id, row->name});
    return recipes;
}

std::optional<ProductionWnd::Recipe> CUIItemProduction::FindRecipe(int category, int recipe) const
{
    const std::vector<const ProductionRow*> rows = RecipesOf(category);
    // A position behind the last recipe gives nothing; a negative one is not caught here and must
    // not be passed.
    return recipe < std::ssize(rows) ? std::optional(ToRecipe(*rows[static_cast<size_t>(recipe)]))
                                     : std::nullopt;
}

ProductionWnd::Recipe CUIItemProduction::ToRecipe(const ProductionRow& row)
{
    Recipe recipe{.id = row.id, .productId = row.productId, .cost = row.cost};
    // Table order is kept, so the first entry is the material that a oneAtATime recipe takes as
    // its piece.
    for (size_t i = 0; i < std::size(row.materialIds); ++i)
        recipe.materials.push_back({row.materialIds[i], row.materialCounts[i]});
    recipe.oneAtATime = row.oneAtATime != 0;
    return recipe;
}

void CUIItemProduction::FillRow(List& list, int row, std::optional<int> item)
{
    ProductionWnd::FillRow(list, row, item);
    const auto countOf = [this](const ProductionRow* recipe) { return GetMaxCount(ToRecipe(*recipe)); };
    const auto index = static_cast<size_t>(row);
    // A category is marked as soon as one of its recipes can be made at least once, as any_of
    // takes a count above 0 for true. An empty row has no item and loses its mark.
    if (&list == &m_categories)
        return m_makeableMarks[index]->SetVisible(item && std::ranges::any_of(RecipesOf(*item), countOf));

    // The selection is read without a test, so the list of recipes may hold items only while a
    // category is selected.
    const std::optional<Recipe> recipe =
        item ? FindRecipe(*m_categories.rows.GetSelection(), *item) : std::nullopt;
    const int count = recipe ? GetMaxCount(*recipe) : 0;
    m_makeableCounts[index]->SetString(count > 0 ? fmt::format("[ {} ]", count) : "");
}

void CUIItemProduction::SelectCategory(int row)
{
    ProductionWnd::SelectCategory(row);
    // SelectRecipe scrolls back to this position, so the player sees the category again even after
    // scrolling elsewhere in between.
    m_categoryScroll = m_categories.rows.GetFirstItem();
}

// The list of categories goes back to where the recipe's own one shows.
void CUIItemProduction::SelectRecipe(int row)
{
    m_categories.rows.ScrollTo(m_categoryScroll);
    ProductionWnd::SelectRecipe(row);
}

void CUIItemProduction::ClearRecipe()
{
    m_candidates.clear();
    // KeepPiece does not compare item ids, so the piece of the old recipe has to be given back
    // here, or the next recipe would keep it.
    m_piece.GiveBack();
    m_heading->SetVisible(false);
    ProductionWnd::ClearRecipe();
}

void CUIItemProduction::ShowRecipe()
{
    ProductionWnd::ShowRecipe();
    m_heading->SetVisible(GetRecipe().has_value());
}

int CUIItemProduction::CountInBag(int32_t itemId) const
{
    // What is worn counts only when the player has picked it.
    const ItemInstance* piece = m_piece.Item();
    // With two in the bag and a third one worn and picked, the result is 3; if the worn one is not
    // the piece, it is 2.
    const bool isWorn = piece && piece->itemId == itemId && item_slot::kEquipment.Holds(piece->slot);
    return CountItemById(itemId, true) + (isWorn ? 1 : 0);
}

std::string CUIItemProduction::FormatCost(const std::string& total, const std::string& each) const
{
    return fmt::format("{} : {} ( {} : {} )", GetUIString(kTextPrice), total, GetUIString(kTextPieces), each);
}

// ---- The first material of some recipes

ItemInstance CUIItemProduction::ChosenItem() const
{
    return m_piece.Item() ? *m_piece.Item() : ItemInstance{};
}

UIPtr<CUIItemIcon> CUIItemProduction::ShowMaterial(const MaterialLine& line, const Recipe& recipe,
                                                   int32_t itemId)
{
    // Told by address: only the first of the material lines can stand for the piece, and only in a
    // recipe that wants a particular item.
    const bool isPiece = recipe.oneAtATime && &line == &m_materials.front();
    // One of them may have gone, or lie elsewhere; the next press looks again.
    if (isPiece)
        m_candidates.clear();
    const ItemInstance* own =
        isPiece ? KeepPiece(itemId) : g_pMyPlayer->GetInvenItem(FindSlotOfItem(itemId, kMaterialSlots));
    ItemInstance material{.itemId = itemId, .slot = own ? own->slot : item_slot::kOfEmptyIcon};
    // Here the icon gets the whole item with its own options and state. For other recipes it shows
    // just the kind of item, with the slot of one the player has, or kOfEmptyIcon if there is
    // none.
    if (own && recipe.oneAtATime)
        material = *own;
    UIPtr<CUIItemIcon> icon = ShowItemIn(*line.area, material);
    icon->SetCount(1);
    return icon;
}

// Neither a refusal nor a move puts another one in its place. Null when there is none to propose.
const ItemInstance* CUIItemProduction::KeepPiece(int32_t itemId)
{
    // A piece that still lies in the worn gear or the first tab is kept, even when FindPiece would
    // now prefer another. Only when there is none, or it has left those slots, is a new one
    // proposed, and that never comes from the worn gear.
    if (m_piece.Item() && kMaterialSlots.Holds(m_piece.Item()->slot))
        return m_piece.Item();
    const CUIItemIcon* proposal = FindPiece(itemId);
    return proposal && m_piece.Follow(*this, proposal->item) ? m_piece.Item() : nullptr;
}

bool CUIItemProduction::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (message == UIMessage::IconLeftPress && OnIconPress(sender))
        return true;
    return ProductionWnd::ReceiveMessage(sender, message);
}

bool CUIItemProduction::OnIconPress(const CJ8UIBase* icon)
{
    const auto candidate = std::ranges::find(m_candidates, icon, &UIPtr<CUIItemIcon>::get);
    const bool isChoice = candidate != m_candidates.end();
    // GetRecipe is looked into only after the icon has matched the first material, which is shown
    // for a recipe. A null sender never counts as the material.
    const bool isMaterial = icon && icon == FirstMaterial() && GetRecipe()->oneAtATime;
    if (!isChoice && !isMaterial)
        return false;

    // The press counts as handled even when it is turned away, so it does not go on to the base
    // window.
    if (!AllowsPress() || (isChoice && !RequireUnlocked((*candidate)->item)))
        return true;
    // A press on a candidate makes it the piece. A press on the first material opens the
    // candidates, or closes them if they are open; a choice that Follow turns down closes them
    // too. Do not use candidate after this, since the vector it points into may have been emptied.
    if (isChoice && m_piece.Follow(*this, (*candidate)->item))
        OnItemChosen();
    else if (m_candidates.empty())
        FindCandidates();
    else
        m_candidates.clear();
    // What has been chosen must stay in its slot, so the items are held until the work has been done or left.
    DimInventory();
    return true;
}

void CUIItemProduction::FindCandidates()
{
    const CJ8UIBase& area = *m_materials.front().area;
    for (int slot = kMaterialSlots.first + 1; slot <= kMaterialSlots.last; ++slot)
    {
        const CUIItemIcon* own = OwnIconAt(slot);
        if (!own || own->item.itemId != GetRecipe()->materials.front().itemId)
            continue;
        const int number = static_cast<int>(m_candidates.size());
        // Columns count from 1 because column 0 is the material itself. Candidate 0 lies at (1,
        // 0), directly to the right of it, and candidate 7 at (3, 1), in the second row.
        const Point cell{number % kCandidateColumns + 1, number / kCandidateColumns};
        CUIItemIcon& icon = *m_candidates.emplace_back(ShowItemIn(area, own->item));
        icon.SetPos(area.GetPos() + Point{cell.x * area.GetWidth(), cell.y * area.GetHeight()});
    }
}

// ---- The work

bool CUIItemProduction::CheckMaterials()
{
    if (!ProductionWnd::CheckMaterials())
        return false;
    if (!GetRecipe()->oneAtATime)
        return true;
    // On the bag's second tab it is counted, but cannot be taken.
    return m_piece.Item() ? RequireUnlocked(*m_piece.Item()) : Refuse(kMessageNoMaterials);
}

void CUIItemProduction::SendRequest(const Recipe& recipe, Phase phase)
{
    ByteWriter request = Request(Command::ItemCraft, ItemCraftSub::Produce).I32(recipe.id).U8(phase);
    // The slot is added only for these recipes, so the request has two lengths. CheckMaterials
    // refuses the work while no piece is held, as ChosenItem would then give an empty item.
    if (recipe.oneAtATime)
        request.U16(ChosenItem().slot);
    Send(request);
}

void CUIItemProduction::PlayResultEffect(uint8_t outcome)
{
    const ProductionRow* row = GetRecipe() ? g_pTableMgr->productions.Find(GetRecipe()->id) : nullptr;
    // An outcome beyond the sounds of the row is dropped here, before it is used as an index.
    if (!row || outcome >= std::size(row->sounds))
        return;

    const int32_t sound = row->sounds[outcome];
    // The images are looked up by sound and not by outcome, so a recipe with a sound that is not
    // in kEffects is heard without images.
    const auto effect = std::ranges::find(kEffects, sound, &ResultEffect::soundId);
    if (effect != kEffects.end())
    {
        CJ8UIImage& image = *m_effects[static_cast<size_t>(effect - kEffects.begin())];
        image.SetVisible(true);
        image.SetParent(this);
        // The image was left wherever its last run stopped, so it is set back to the start.
        image.SetFrame(0);
        image.SetAnimationSpeed(1);
    }
    g_pMsgMgr->PlaySound(sound);
}
