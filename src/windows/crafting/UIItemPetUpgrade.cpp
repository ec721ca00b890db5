/*
 * Runs the window in which a pet and pieces of one material are laid and sent off for an upgrade.
 * The pet's option bytes tell how many upgrades it has had, and that count settles both which
 * material fits and what the attempt costs. OnOK starts the effect, SendRequest sends the request,
 * and the reply uses up the materials and ends the work.
 */
#include "windows/crafting/UIItemPetUpgrade.h"

#include "data/Texts.h"
#include "net/commands/CraftingCommands.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/Money.h"
#include "world/items/ItemKinds.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextTitle = 446;
constexpr int32_t kTextUpgrade = 245;
constexpr int32_t kTableTextCurrency = 184;
constexpr std::array<int32_t, 3> kTableTextsDescription{3010, 435, 436};

constexpr int64_t kCostPerLevel = 20'000;
constexpr int kMaterialKinds = 3;  // one for each of the first upgrades

// Each upgrade fills a pair of bytes.
int GetUpgradeCount(const ItemInstance& pet)
{
    // Counting stops at the first pair that is all zero, so the result runs from 0 to 4 and
    // nothing behind a gap is counted. With bytes 10 to 13 filled and 14 and 15 zero, the loop
    // ends at 14 and gives 2.
    constexpr size_t kFirst = 10;
    constexpr size_t kEnd = 18;
    size_t at = kFirst;
    while (at < kEnd && (pet.options[at] != 0 || pet.options[at + 1] != 0))
        at += 2;
    return static_cast<int>(at - kFirst) / 2;
}
}  // namespace

bool CUIItemPetUpgrade::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemPetUpgrade");
    bind.Text("String_0").Caption(GetUIString(kTextTitle));
    BindAreas(bind.Controls<kCellCount>("Area_Item%d"));
    const auto descriptions = bind.Texts<kTableTextsDescription.size()>("Text_Description%d");
    for (size_t i = 0; i < descriptions.size(); ++i)
        descriptions[i]->SetString(GetTableString(kTableTextsDescription[i]));
    BindControls(bind, kTextUpgrade);
    BindEffect(bind);
    return true;
}

int CUIItemPetUpgrade::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    const int cell = FindArea(area);
    if (!RequireUnlocked(icon.item) || cell < 0 || ItemIn(cell))
        return kKeepPicked;
    if (cell == kMain)
        return icon.GetItemKind() == item_kind::kPet ? cell : kKeepPicked;
    // Without a pet the count is set to the limit, so no material goes in before the pet. A pet
    // with one upgrade takes only the kind kPetGradeMaterial + 1, and after three upgrades nothing
    // fits.
    const int done = ItemIn(kMain) ? GetUpgradeCount(*ItemIn(kMain)) : kMaterialKinds;
    if (done < kMaterialKinds && icon.GetItemKind() == item_kind::kPetGradeMaterial + done &&
        FitsOtherMaterials(icon.item.itemId))
        return cell;
    return kKeepPicked;
}

bool CUIItemPetUpgrade::Put(const CUIItemIcon& icon, int cell)
{
    const bool isPut = PutInCell(icon, cell);
    if (isPut)
        PlayOwnItemSound(icon.item.itemId);
    return isPut;
}

bool CUIItemPetUpgrade::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (message != UIMessage::IconLeftPress || IsItemPicked())
        return UpgradeWnd::ReceiveMessage(sender, message);
    if (!IsBusy())
        PickUpAgain(sender);
    return true;
}

// As if the player had taken it out and then picked it up in the bag.
void CUIItemPetUpgrade::PickUpAgain(const CJ8UIBase* icon)
{
    const auto cell = std::ranges::find(m_cells, icon, &PlacedItem::Icon);
    if (!icon || cell == m_cells.end())
        return;

    // The slot is read first, because the cell's icon is not to be relied on once GiveBack has
    // been called.
    const int slot = cell->Icon()->item.slot;
    cell->GiveBack();
    OnTakenOut();
    PickUpItem(OwnIconAt(slot), PickMode::Bag);
}

// ---- The upgrade

int64_t CUIItemPetUpgrade::GetCost() const
{
    const ItemInstance* pet = ItemIn(kMain);
    // A pet of grade 2 with one upgrade and three pieces of material costs 2 * 2 * 3 * 20,000 =
    // 240,000. As long as no material is laid in, the cost is 0.
    return pet ? pet->grade * (GetUpgradeCount(*pet) + 1) * CountMaterials() * kCostPerLevel : 0;
}

std::string CUIItemPetUpgrade::FormatCost(int64_t cost) const
{
    return ItemIn(kMain) ? fmt::format("{} {}", FormatMoney(cost, MoneyWords::NoCurrency),
                                       GetTableString(kTableTextCurrency))
                         : "0";
}

void CUIItemPetUpgrade::OnOK()
{
    if (!IsBusy() && MayStart())
        StartUpgradeEffect();
}

void CUIItemPetUpgrade::SendRequest()
{
    Send(UpgradeRequest(ItemCraftSub::UpgradePet));
}

void CUIItemPetUpgrade::OnUpgradeResult()
{
    for (int cell = kFirstMaterial; cell <= kLastMaterial; ++cell)
        Cell(cell).Consume();
    EndWork();
}
