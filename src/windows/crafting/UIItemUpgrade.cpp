/*
 * Checks gear and materials for an upgrade, works out the price and builds the request. FindCell
 * chooses a cell by the area or by the item's kind, and MayPut judges the item by the mode and by
 * the gear already lying there, so the gear has to come first. OnOK makes the last checks and
 * starts the effect, SendRequest writes the slots, and OnUpgradeResult clears away what was used.
 * Texts and pictures follow the mode when the window is shown, which is why SetMode comes before
 * SetVisible.
 */
#include "windows/crafting/UIItemUpgrade.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/commands/CraftingCommands.h"
#include "windows/items/OwnItems.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

#include <cmath>

namespace
{
constexpr int32_t kMessageNotAMaterial = 4004;
constexpr int32_t kMessageNotUpgradable = 4005;
constexpr int32_t kMessageFullyUpgraded = 4006;
constexpr int32_t kMessageCostumeMaterial = 4010;
constexpr int32_t kMessagePetGearMaterial = 4012;
constexpr int32_t kMessageNotAppraised = 4023;
constexpr int32_t kMessageNotForAppraisedGear = 4024;
constexpr int32_t kMessageTooFewUpgrades = 4306;
constexpr int32_t kMessageSealNeedsNoGuard = 53240;

constexpr int32_t kTextUpgrade = 245;
constexpr int32_t kTextUpgradeAppraised = 1088;
constexpr int32_t kTableTextDescription = 434;
constexpr std::array<int32_t, 3> kTableTextsAppraised{3152, 3122, 3153};

constexpr size_t kCostBytes = 16;

// Counts the bytes that are not zero among the first so many, and gaps do not end the count: 5, 7,
// 0, 9 and then zeros give 3.
int CountUpgrades(const ItemInstance& item, size_t bytes = ItemOptions{}.size())
{
    const auto end = item.options.begin() + static_cast<std::ptrdiff_t>(bytes);
    return static_cast<int>(end - item.options.begin() - std::count(item.options.begin(), end, 0));
}

bool HasAppraisal(const ItemInstance& item)
{
    return IsOneOf(GetItemJudgeState(item), JudgeState::Unappraised, JudgeState::Appraised);
}
}  // namespace

bool CUIItemUpgrade::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemUpgrade");
    m_title = bind.Text("String_0");
    BindAreas(bind.Controls<kCellCount>("Area_Item%d"));
    m_descriptions = bind.Texts<kDescriptionCount>("Text_Description%d");
    m_decorations = bind.Images<2>("Image_%d", 17);
    m_backgrounds = bind.Images<2>("BackIcon_%d");
    BindControls(bind, kTextUpgrade);
    BindEffect(bind);
    ShowMode();
    return true;
}

void CUIItemUpgrade::SetMode(int mode)
{
    // Breaking off comes first, so it still runs under the old mode.
    BreakOff();
    m_mode = static_cast<Mode>(mode);
}

void CUIItemUpgrade::SetVisible(bool visible)
{
    UpgradeWnd::SetVisible(visible);
    if (visible)
        ShowMode();
}

void CUIItemUpgrade::ShowMode()
{
    const bool ordinary = m_mode == Mode::Ordinary;
    m_title->SetString(GetUIString(ordinary ? kTextUpgrade : kTextUpgradeAppraised));
    for (size_t i = 0; i < kDescriptionCount; ++i)
    {
        // The appraised mode has three texts of its own. The fourth line, index 3, is text 437 in
        // both modes, and the fifth is hidden below.
        const bool differs = !ordinary && i < kTableTextsAppraised.size();
        m_descriptions[i]->SetString(GetTableString(
            differs ? kTableTextsAppraised[i] : kTableTextDescription + static_cast<int32_t>(i)));
    }
    m_descriptions.back()->SetVisible(ordinary);
    for (CJ8UIImage* decoration : m_decorations)
        decoration->SetVisible(ordinary);
    m_backgrounds[0]->SetVisible(ordinary);
    m_backgrounds[1]->SetVisible(!ordinary);
}

// ---- What may lie where

int CUIItemUpgrade::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    if (!icon.GetRow())
        return kNoCell;
    if (!RequireUnlocked(icon.item))
        return kKeepPicked;

    const int cell = area ? FindArea(area) : FindCellByKind(icon);
    // With an area given, gear in the state NoAppraisal passes on to MayPut in the appraised mode
    // too. Without an area that mode refuses it here.
    const bool isEitherWay = area && GetItemJudgeState(icon.item) == JudgeState::NoAppraisal;
    if (cell == kMain && !ItemIn(kMain) && !isEitherWay &&
        HasAppraisal(icon.item) != (m_mode == Mode::Appraised))
    {
        Refuse(m_mode == Mode::Appraised ? kMessageNotAppraised : kMessageNotForAppraised);
        return kNoCell;
    }
    // A negative cell must not reach MayPut, which looks into the cell at once. It comes from a
    // drop beside the areas or from material cells that are all full.
    return cell >= 0 && MayPut(icon, cell) ? cell : kKeepPicked;
}

int CUIItemUpgrade::FindCellByKind(const CUIItemIcon& icon) const
{
    const uint8_t kind = icon.GetItemKind();
    const bool ordinary = m_mode == Mode::Ordinary;
    if (ordinary ? KindOf(kind).Is(item_trait::kUpgradeMaterial) : kind == item_kind::kAppraisedStone)
    {
        for (int cell = kFirstMaterial; cell <= kLastMaterial; ++cell)
            if (!ItemIn(cell))
                return cell;
        return -1;
    }
    if (ordinary && kind == item_kind::kUpgradeGuard)
        return kGuard;
    const bool isAid = ordinary ? KindOf(kind).Is(item_trait::kUpgradeHelp)
                                : IsOneOf(kind, item_kind::kUpgradeAid, item_kind::kUpgradeSeal);
    // Whatever is neither material, guard nor aid is taken for gear here; IsUpgradable then makes
    // the real test.
    return isAid ? kAid : kMain;
}

bool CUIItemUpgrade::MayPut(const CUIItemIcon& icon, int cell) const
{
    const ItemTableRow& row = *icon.GetRow();
    if (ItemIn(cell))
        return false;
    if (cell == kMain)
        return IsUpgradable(icon.item, row);
    // Without gear there is nothing to judge the rest by, and IsMaterial reads the gear's item and
    // row without asking whether they are there.
    if (!ItemIn(kMain))
        return Refuse(kMessageNotUpgradable);
    if (cell == kAid)
        return IsAid(row);
    if (cell == kGuard)
        return (row.kind == item_kind::kUpgradeGuard) == (m_mode == Mode::Ordinary);
    return IsMaterial(icon.item, row);
}

bool CUIItemUpgrade::IsUpgradable(const ItemInstance& item, const ItemTableRow& row) const
{
    if (row.subKind == item_sub_kind::kWithoutUpgrades || row.equipPos > item_slot::kPetEquipment.last)
        return Refuse(kMessageNotUpgradable);
    // For sub-kinds 0 and 4 only the first kUsualSocketCount bytes count as upgrades; for the
    // others all option bytes do. Gear of sub-kind kThirtySockets meets no upper limit here.
    const bool countsFew = IsOneOf(row.subKind, 0, 4);
    const int upgrades = countsFew ? CountUpgrades(item, kUsualSocketCount) : CountUpgrades(item);
    if (upgrades >= static_cast<int>(kUsualSocketCount) && row.subKind != item_sub_kind::kThirtySockets)
        return Refuse(kMessageFullyUpgraded);
    return KindOf(row.kind).Is(item_trait::kWeapon | item_trait::kUpgradable);
}

bool CUIItemUpgrade::IsMaterial(const ItemInstance& item, const ItemTableRow& row) const
{
    if (item.count == 0)
        return false;
    if (m_mode == Mode::Appraised && row.kind != item_kind::kAppraisedStone)
        return Refuse(kMessageNotForAppraisedGear);
    if (m_mode == Mode::Ordinary && row.kind == item_kind::kAppraisedStone)
        return Refuse(kMessageNotForAppraised);
    if (m_mode == Mode::Ordinary && !KindOf(row.kind).Is(item_trait::kUpgradeMaterial))
        return Refuse(kMessageNotAMaterial);

    // A material may ask for gear that is already upgraded: with upgradesNeeded 7 and five filled
    // bytes it is refused, and the warning gets "+7 ". All option bytes count here, whatever the
    // gear's sub-kind.
    if (static_cast<uint32_t>(CountUpgrades(*ItemIn(kMain))) < row.upgradesNeeded)
    {
        g_pMsgMgr->ShowWarning(kMessageTooFewUpgrades, fmt::format("+{} ", row.upgradesNeeded));
        return false;
    }
    // Costumes take the great upgrade stone and nothing else, pet gear the ordinary one. Other
    // gear is left to the comparison with the materials already there.
    const int position = RowIn(kMain)->equipPos;
    if (item_slot::kCostume.Holds(position) && row.kind != item_kind::kGreatUpgradeStone)
        return Refuse(kMessageCostumeMaterial);
    if (item_slot::kPetEquipment.Holds(position) && row.kind != item_kind::kUpgradeStone)
        return Refuse(kMessagePetGearMaterial);
    return FitsOtherMaterials(item.itemId);
}

bool CUIItemUpgrade::IsAid(const ItemTableRow& row) const
{
    // An aid counts as appraised only when kind and sub-kind belong together. It then fits the
    // appraised mode alone, while the ordinary mode wants the trait kUpgradeHelp as well.
    const bool isAppraisedAid =
        (row.kind == item_kind::kUpgradeAid && row.subKind == item_sub_kind::kAppraisedAid) ||
        (row.kind == item_kind::kUpgradeSeal && row.subKind == item_sub_kind::kAppraisedSeal);
    if (isAppraisedAid != (m_mode == Mode::Appraised))
        return Refuse(kMessageNoUseHere);
    return isAppraisedAid || KindOf(row.kind).Is(item_trait::kUpgradeHelp);
}

bool CUIItemUpgrade::Put(const CUIItemIcon& icon, int cell)
{
    return PutInCell(icon, cell);
}

// ---- The upgrade

int64_t CUIItemUpgrade::GetCost() const
{
    const int materials = CountMaterials();
    if (!ItemIn(kMain) || materials == 0)
        return 0;

    const ItemInstance& item = *ItemIn(kMain);
    const ItemTableRow& row = *RowIn(kMain);
    // Legendary gear pays for every filled byte, other gear only for those among the first 16.
    const int level =
        1 + (item.grade == item_grade::kLegendary ? CountUpgrades(item) : CountUpgrades(item, kCostBytes));
    if (row.barterItemId != 0)
    {
        constexpr uint32_t kLowestLevel = 61;
        // The required level counts from 60, and anything below 61 is raised to 61, so the base is
        // at least 1. Gear of level 70 with three upgrades and two materials costs (3 / 3 + 1) *
        // 10 * 15000 * 2 = 600000.
        const double base = std::max(row.levelReq, kLowestLevel) - 60.0;
        return static_cast<int64_t>(((level - 1) / 3.0 + 1) * base * 15000 * materials);
    }
    // Without a barter item, barterCount is the base of the price, and every further material
    // doubles it. With barterCount 500, three upgrades and three materials this gives 4 * 50 * 4 =
    // 800.
    const float tenth = static_cast<float>(static_cast<uint32_t>(row.barterCount)) * 0.1f;
    return static_cast<int64_t>(static_cast<float>(level) * tenth * std::ldexp(1.0f, materials - 1));
}

bool CUIItemUpgrade::HasGuard() const
{
    return ItemIn(kGuard) && RowIn(kGuard)->kind == item_kind::kUpgradeGuard;
}

bool CUIItemUpgrade::FitsMaterials(const ItemTableRow& aid) const
{
    // One material with an upgrade class is enough to call for an aid with one. The classes
    // themselves are not compared: materials of class 0 and 2 go with an aid of class 5, but not
    // with one of class 0. Without materials any aid fits.
    bool anyClass = false;
    for (int cell = kFirstMaterial; cell <= kLastMaterial; ++cell)
        anyClass |= RowIn(cell) && RowIn(cell)->upgradeClass != 0;
    return CountMaterials() == 0 || anyClass == (aid.upgradeClass != 0);
}

void CUIItemUpgrade::OnOK()
{
    if (IsBusy())
        return;

    const ItemTableRow* aid = RowIn(kAid);
    // When the money falls short, this message is passed over and MayStart has its say first.
    if (GetCost() <= g_pMyPlayer->m_llMoney && aid && !FitsMaterials(*aid))
        Refuse(kMessageDoNotGoTogether);
    else if (!MayStart())
        return;
    else if (HasGuard() && aid && aid->kind == item_kind::kUpgradeSeal)
        Refuse(kMessageSealNeedsNoGuard);
    else
        StartUpgradeEffect();
}

void CUIItemUpgrade::SendRequest()
{
    // A seal of another sort than the plain one is a guard too.
    const ItemTableRow* aid = RowIn(kAid);
    const bool aidGuards = aid && aid->kind == item_kind::kUpgradeSeal && aid->subKind != 0;
    const uint16_t guardSlot = HasGuard() ? SlotIn(kGuard) : uint16_t{0};
    // The aid's slot comes first, then the guard's, or 0 without one. A guarding seal in slot 12
    // is sent as 12 and 12, another aid in slot 12 with a guard in slot 20 as 12 and 20.
    Send(UpgradeRequest(ItemCraftSub::Upgrade).U16(SlotIn(kAid)).U16(aidGuards ? SlotIn(kAid) : guardSlot));
}

void CUIItemUpgrade::OnUpgradeResult(bool destroyed)
{
    // What lies in the guard's cell without being a guard took no part. It must go back before the
    // loop, which would use it up with the rest.
    if (!HasGuard())
        Cell(kGuard).GiveBack();
    // This run of cells takes in the aid and the guard after the materials. The gear is left out,
    // as it goes only when it was destroyed.
    for (int cell = kFirstMaterial; cell <= kGuard; ++cell)
        Cell(cell).Consume();
    if (destroyed)
        Cell(kMain).Consume();
    EndWork();
}
