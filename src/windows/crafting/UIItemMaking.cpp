/*
 * Makes an item from a main item, two materials and extras, in one of four modes that share the
 * same six cells. The main item picks the recipe: FindCell and FindObstacle judge an item against
 * it, and Put holds the needed number back. OnOK checks the whole set again and starts the burning
 * effect. SendRequest looks for a free bag slot and sends the cells, and OnResult shows what lies
 * in that slot. Much of what differs between the modes is data in kModes, reached through GetMode.
 */
#include "windows/crafting/UIItemMaking.h"

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/CraftingCommands.h"
#include "windows/items/OwnItems.h"
#include "world/items/ItemKinds.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
// The result comes last, because the first cell decides whether there is something to work on.
enum : int
{
    // The values index m_areas, m_flames and kAreaNumbers, and loops run from kMain to
    // kSecondExtra, so the order must stay.
    kMain,
    kFirstMaterial,
    kSecondMaterial,
    kExtra,
    kSecondExtra,
    kResult,
};

// The cells' numbers in the layout.
constexpr std::array<int, 6> kAreaNumbers{1, 2, 3, 4, 5, 0};

// FindObstacle returns one of these two or the id of a message, so both must differ from any
// message id. The second stays silent.
constexpr int32_t kFits = 0;
constexpr int32_t kBelongsElsewhere = -1;

constexpr int32_t kMessageNoRecipe = 4103;
constexpr int32_t kMessageJewelsOnly = 9012;

constexpr int32_t kTextMake = 338;
constexpr int32_t kTextSeparator = 485;
constexpr int32_t kTextGiven = 486;
constexpr int32_t kTextReceived = 487;

constexpr float kSecondsPerFlame = 0.04f;
constexpr float kSecondsPerLastFrame = 0.1f;
}  // namespace

struct MakingMode
{
    ItemCraftSub request;
    bool byStones;  // the second table of recipes
    bool fine;      // works on jewels, and has a cell more
    CodeSet extras;
    int32_t title;
    std::array<int32_t, 5> descriptions;  // 0: stays as it is
};

namespace
{
// The position is the number given to SetMode. Descriptions that are not listed become 0.
constexpr std::array<MakingMode, 4> kModes{{
    {ItemCraftSub::Make,
     false,
     false,
     {item_kind::kMakingAid, item_kind::kMakingCatalyst},
     337,
     {442, 443, 444, 445}},
    {ItemCraftSub::MakeWithStones, true, false, {item_kind::kMixedMakingAid}, 499, {3154, 3155, 3156}},
    {ItemCraftSub::MakeFine, false, true, {item_kind::kMakingCatalyst}, 1042, {3082, 3083, 3084, 437, 438}},
    {ItemCraftSub::MakeFineWithStones,
     true,
     true,
     {item_kind::kMixedMakingAid},
     1043,
     {3085, 3086, 3087, 437, 438}},
}};
}  // namespace

const MakingMode& CUIItemMaking::GetMode() const
{
    return kModes[static_cast<size_t>(m_mode)];
}

CUIItemMaking::CUIItemMaking() : CraftingWnd(kCellCount) {}

bool CUIItemMaking::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemMaking");
    m_title = bind.Text("String_0");
    m_descriptions = bind.Texts<5>("Text_Description%d");
    m_frames = bind.Images<5>("img_%d");
    m_backgrounds = bind.Images<4>("BackIcon_%d").Hide();
    m_labelPlates = bind.Images<2>("img_bg_%d");
    BindControls(bind, kTextMake);

    std::array<CJ8UIBase*, kCellCount> areas;
    for (size_t cell = 0; cell < kCellCount; ++cell)
        areas[cell] = bind.Control(ChildBinder::NumberedID("Area_Item%d", kAreaNumbers[cell]));
    BindAreas(areas);
    for (int cell = kMain; cell <= kSecondExtra; ++cell)
    {
        auto& flames = m_flames[static_cast<size_t>(cell)];
        flames = bind.Images<kFrameCount>(ChildBinder::NumberedID("Image_Burn%d_%d", cell));
        AddEffectRow(0, kSecondsPerFlame, flames, cell);
    }
    AddEffectRow(1, kSecondsPerLastFrame, bind.Images<8>("Image_Out_%d"));
    ShowMode();
    return true;
}

// ---- The four ways of making

void CUIItemMaking::SetMode(int mode)
{
    // Work is broken off while m_mode still names the old way of making. Setting the same mode
    // again only refreshes the texts and places.
    if (mode != m_mode)
        BreakOff();
    m_mode = mode;
    ShowMode();
}

void CUIItemMaking::ShowMode()
{
    const MakingMode& mode = GetMode();
    m_title->SetString(GetUIString(mode.title));
    for (size_t i = 0; i < m_descriptions.size(); ++i)
        if (mode.descriptions[i] != 0)
            m_descriptions[i]->SetString(GetTableString(mode.descriptions[i]));
    for (size_t i = 0; i < m_backgrounds.size(); ++i)
        m_backgrounds[i]->SetVisible(static_cast<int>(i) == m_mode);
    m_descriptions[4]->SetVisible(mode.fine);
    m_labelPlates[1]->SetVisible(mode.fine);
    m_frames[4]->SetVisible(mode.fine);
    m_areas[kSecondExtra]->SetVisible(mode.fine);
    ArrangeCells();
}

// The second extra item's cell comes first in the row. Without it the others move towards the middle.
void CUIItemMaking::ArrangeCells()
{
    constexpr int kDistance = 55;
    const Point shift{GetMode().fine ? 0 : -30, 0};
    for (int i = 0; i < kSecondExtra; ++i)
    {
        const size_t cell = static_cast<size_t>(i);
        // Places are reckoned from the second extra cell, which is not moved here, so that
        // repeated calls do not add up. The main cell lies 55 to its right in the fine modes and
        // 25 in the others, the extra cell 220 or 190.
        const Point offset = shift + Point{kDistance * (i + 1), 0};
        m_frames[cell]->SetPos(m_frames[kSecondExtra]->GetPos() + offset);
        m_areas[cell]->SetPos(m_areas[kSecondExtra]->GetPos() + offset);
        for (CJ8UIImage* flame : m_flames[cell])
            flame->SetPos(m_flames[kSecondExtra][0]->GetPos() + offset);
    }
    const int left = m_flames[kExtra][0]->GetPos().x;
    m_descriptions[3]->SetPos(left + 2, m_descriptions[3]->GetPos().y);
    m_labelPlates[0]->SetPos(left, m_labelPlates[1]->GetPos().y);
}

const ItemMakingRow* CUIItemMaking::FindRecipe(int32_t itemId) const
{
    // The id is that of the main item, which serves as the key in both tables.
    if (GetMode().byStones)
        return g_pTableMgr->itemMakingsPI.Find(itemId);
    return g_pTableMgr->itemMakings.Find(itemId);
}

const ItemMakingRow* CUIItemMaking::GetRecipe() const
{
    return ItemIn(kMain) ? FindRecipe(ItemIn(kMain)->itemId) : nullptr;
}

// ---- Putting items in

bool CUIItemMaking::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (!IsBusy() || message != UIMessage::IconLeftPress)
        return CraftingWnd::ReceiveMessage(sender, message);
    CancelPickedItem();
    return false;
}

bool CUIItemMaking::HasSmallCellAt(Point point) const
{
    return std::any_of(m_areas.begin(), m_areas.begin() + kSecondExtra,
                       [point](const CJ8UIBase* area) { return area->IsIn(point); });
}

int CUIItemMaking::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    if (!RequireUnlocked(icon.item))
        return kNoCell;

    int32_t reason = 0;
    // Without an area the cells are tried in order and the first that fits wins. The result cell
    // is never tried.
    for (int cell = kMain; cell <= kSecondExtra; ++cell)
    {
        if (area && area != m_areas[static_cast<size_t>(cell)])
            continue;
        const int32_t obstacle = FindObstacle(icon, cell);
        if (obstacle == kFits)
            return cell;
        // That there is too little of it says most.
        if (obstacle != kBelongsElsewhere && reason != kMessageNoMaterials)
            reason = obstacle;
    }
    if (reason != 0)
        Refuse(reason);
    return kNoCell;
}

int32_t CUIItemMaking::FindObstacle(const CUIItemIcon& icon, int cell) const
{
    const MakingMode& mode = GetMode();
    const uint8_t kind = icon.GetItemKind();
    const bool isJewel = kind == item_kind::kJewel;
    if (ItemIn(cell))
        return kBelongsElsewhere;
    if (cell == kExtra)
        return mode.extras.Holds(kind) ? kFits : kBelongsElsewhere;
    if (cell == kSecondExtra)
        return mode.fine && kind == item_kind::kSecondMakingAid ? kFits : kBelongsElsewhere;

    int needed = 1;
    if (cell == kMain)
    {
        // A jewel in a plain mode passes this test, fails the next one and is told that there is
        // no recipe.
        if (mode.fine && !isJewel)
            return kMessageJewelsOnly;
        if (isJewel != mode.fine || !FindRecipe(icon.item.itemId))
            return kMessageNoRecipe;
    }
    else
    {
        // Materials are judged by the recipe of the main item, so none fits before that item lies
        // in its cell.
        const ItemMakingRow* recipe = GetRecipe();
        if (!recipe)
            return mode.fine && !isJewel ? kMessageJewelsOnly : kMessageNoRecipe;
        const MakingMaterial& material = recipe->materials[cell == kFirstMaterial ? 0 : 1];
        if (icon.item.itemId != material.itemId)
            return kMessageNoRecipe;
        needed = material.count;
    }
    // With 5 needed, a stack of 3 is refused for want of material. For the main item 1 is enough.
    return icon.item.count < needed ? kMessageNoMaterials : kFits;
}

bool CUIItemMaking::Put(const CUIItemIcon& icon, int cell)
{
    // For the main item GetRecipe would still see an empty cell, so the recipe is looked up by the
    // icon. FindCell lets main items and materials through only with a recipe, which is why the
    // pointer is used untested for them.
    const ItemMakingRow* recipe = cell == kMain ? FindRecipe(icon.item.itemId) : GetRecipe();
    const bool isMaterial = IsOneOf(cell, kFirstMaterial, kSecondMaterial);
    // What has been made makes room for the next work.
    Cell(kResult).GiveBack();
    const int units = isMaterial ? recipe->materials[cell == kFirstMaterial ? 0 : 1].count : 1;
    // The extra item holds back its whole stack but shows 1.
    const auto hold = cell == kExtra ? PlacedItem::Hold::Whole : PlacedItem::Hold::Units;
    if (!Cell(cell).Put(*m_areas[static_cast<size_t>(cell)], icon.item, hold, CellLook::Small, units))
        return false;

    if (cell == kExtra)
        Cell(cell).ShowCount(1);
    if (cell == kMain)
        TellRecipe(*recipe);
    return true;
}

void CUIItemMaking::TellRecipe(const ItemMakingRow& recipe) const
{
    std::string text = GetUIString(kTextGiven);
    const auto add = [&text](int32_t itemId, int count) {
        if (const ItemTableRow* item = ItemTable::Find(itemId))
            text += item->name + std::to_string(count) + GetUIString(kTextSeparator);
    };
    add(recipe.id, 1);
    for (const MakingMaterial& material : recipe.materials)
        add(material.itemId, material.count);
    if (m_mode == 0)
        add(recipe.extraItemId, 1);
    // Without a known product nothing is shown at all, while unknown ingredients are merely left
    // out.
    if (const ItemTableRow* product = ItemTable::Find(recipe.productId))
        g_pMsgMgr->ShowString(DisplayKind::Box, text + GetUIString(kTextReceived) + product->name);
}

// ---- Making

int32_t CUIItemMaking::FindFault() const
{
    const ItemMakingRow* recipe = GetRecipe();
    if (!recipe || !ItemIn(kFirstMaterial) || !ItemIn(kSecondMaterial))
        return kMessageNoMaterials;

    // May be null, as the extra cell can stay empty. With stones that is accepted; otherwise it
    // depends on whether the recipe names an extra item, and a catalyst does not count as one.
    const ItemTableRow* extra = RowIn(kExtra);
    if (GetMode().byStones)
        return !extra || extra->kind == item_kind::kMixedMakingAid ? kFits : kMessageNoRecipe;
    if (const int32_t fault = FindFaultOfMaterials(*recipe); fault != kFits)
        return fault;
    const bool hasExtra = extra && extra->kind != item_kind::kMakingCatalyst;
    return recipe->extraItemId == 0 || hasExtra ? kFits : kMessageNoRecipe;
}

// They may be those of another recipe, whose main item has been taken out. Either may lie in either cell.
int32_t CUIItemMaking::FindFaultOfMaterials(const ItemMakingRow& recipe) const
{
    // With a recipe of A and B, and B lying in the first cell, the two are swapped before
    // comparing. Both cells must be filled, which FindFault has seen to.
    const bool turned = ItemIn(kFirstMaterial)->itemId != recipe.materials[0].itemId;
    const ItemInstance* items[] = {ItemIn(turned ? kSecondMaterial : kFirstMaterial),
                                   ItemIn(turned ? kFirstMaterial : kSecondMaterial)};
    // A wrong number outranks a wrong item: it overwrites the other fault and is not overwritten
    // by it. More than the recipe's count is wrong too.
    int32_t fault = kFits;
    for (size_t i = 0; i < std::size(items); ++i)
    {
        if (items[i]->itemId != recipe.materials[i].itemId)
            fault = fault == kFits ? kMessageDoNotGoTogether : fault;
        else if (items[i]->count != recipe.materials[i].count)
            fault = kMessageNoMaterials;
    }
    return fault;
}

int64_t CUIItemMaking::GetCost() const
{
    // Stays 0 until the set is complete. GetRecipe is not null once FindFault returns kFits.
    return FindFault() == kFits ? GetRecipe()->cost : 0;
}

bool CUIItemMaking::IsAllowed(const ItemMakingRow& recipe) const
{
    const int rank = g_pMyPlayer->m_iJob;
    switch (recipe.classRule)
    {
    case 1:
    case 20: return true;
    case 29: return IsOneOf(rank, 25, 26);
    case 30: return rank >= 30;
    default: return false;
    }
}

void CUIItemMaking::OnOK()
{
    if (IsBusy())
        return;

    const ItemMakingRow* recipe = GetRecipe();
    // Since the cost is 0 for a set with a fault, this message comes only for a complete one.
    if (GetCost() > g_pMyPlayer->m_llMoney)
        Refuse(kMessageNotEnoughMoney);
    else if (!recipe || !ItemIn(kFirstMaterial) || !ItemIn(kSecondMaterial))
        Refuse(kMessageNotEnoughToWorkOn);
    else if (m_mode == 0 && !IsAllowed(*recipe))
        Refuse(kMessageRankTooLow);
    else if (FindEmptyBagSlot() == item_slot::kNone)
        Refuse(kMessageNoFreePlace);
    else if (const int32_t fault = FindFault(); fault != kFits)
        Refuse(fault);
    else
    {
        // Nothing is sent yet. FadeItems measures the burning from this time.
        m_startedAt = GetElapsedTime();
        StartEffect(0);
    }
}

void CUIItemMaking::Tick()
{
    CraftingWnd::Tick();
    FadeItems();
}

// The items burn away.
void CUIItemMaking::FadeItems()
{
    // A value of 1 means that the flames have run through. Half way, 255 * 0.5 gives an alpha of
    // 127. The effect may run on beyond 1 for the last frames, where min keeps the alpha from
    // falling below 0.
    const float burnt = (GetElapsedTime() - m_startedAt) / (kSecondsPerFlame * kFrameCount);
    for (const PlacedItem& cell : m_cells)
    {
        if (!cell.Icon())
            continue;
        cell.Icon()->SetAlpha(IsEffectRunning() ? static_cast<uint8_t>(255 * (1 - std::min(burnt, 1.0f)))
                                                : uint8_t{255});
        if (IsEffectRunning() && burnt >= 1)
            cell.Icon()->SetVisible(false);
    }
}

void CUIItemMaking::SendRequest()
{
    // The bag may have been filled while the items burnt.
    m_targetSlot = FindEmptyBagSlot();
    if (m_targetSlot == item_slot::kNone)
    {
        Refuse(kMessageNoFreePlace);
        return EndWork();
    }

    const MakingMode& mode = GetMode();
    ByteWriter request = Request(Command::ItemCraft, mode.request);
    // Tells how many slots come before that of the extra item: the main item's and those of the
    // filled material cells.
    const int filled =
        (ItemIn(kMain) ? 1 : 0) + (ItemIn(kFirstMaterial) ? 1 : 0) + (ItemIn(kSecondMaterial) ? 1 : 0);
    request.U8(static_cast<uint8_t>(filled)).U16(SlotIn(kMain));
    for (const int cell : {kFirstMaterial, kSecondMaterial})
    {
        if (!ItemIn(cell))
            continue;
        request.U16(SlotIn(cell));
        if (!mode.byStones)
            request.U8(static_cast<uint8_t>(ItemIn(cell)->count));
    }
    // Written even for an empty cell, so that the fields after it keep their places.
    request.U16(SlotIn(kExtra));
    if (mode.fine)
        request.U16(SlotIn(kSecondExtra));
    Send(request.U16(static_cast<uint16_t>(m_targetSlot)));
}

void CUIItemMaking::OnResult(bool succeeded)
{
    // Comes before the result is put in, which would otherwise be emptied out again with the rest.
    GiveAllBack();
    const ItemInstance* made = succeeded ? g_pMyPlayer->GetInvenItem(m_targetSlot) : nullptr;
    if (succeeded &&
        !(made && Cell(kResult).Put(*m_areas[kResult], *made, PlacedItem::Hold::Hidden, CellLook::Large)))
        Refuse(kMessageNotInBag);
    EndWork();
}
