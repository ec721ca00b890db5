// What stands in the way of a use, whoever asks for it.
#include "windows/items/ItemUse.h"

#include "data/TableMgr.h"
#include "input/LocalInput.h"
#include "windows/items/ItemMoves.h"
#include "windows/items/ItemPlacingWnd.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/CurrentZone.h"
#include "world/House.h"
#include "world/Party.h"
#include "world/Premium.h"
#include "world/ServerList.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/player/Bag.h"
#include "world/player/HouseSiteMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

namespace
{
// The ids of the messages with which StartPlacingHouse refuses: no fitting zone, a special server,
// and a visit to somebody else's house.
constexpr int32_t kMessageNoHouseHere = 53126;
constexpr int32_t kMessageNoHouseOnServer = 53127;
constexpr int32_t kMessageNotYourHouse = 53225;

constexpr uint8_t kZoneBlocksTravel = 2;
constexpr CodeSet kScrolls{{item_kind::kReturnScroll, item_kind::kSavePointScroll}};

bool IsUsingSkill()
{
    return IsOneOf(g_pMyPlayer->GetActionState(), ActionState::SkillCast, ActionState::Skill) ||
           g_pMyPlayer->IsUsingSkill();
}

// False when the item's skill needs an enemy and none is selected.
bool ChooseSkillTarget(const ItemTableRow& row)
{
    const SkillTableRow* skill = SkillTable::Find(row.skillId);
    if (!skill)
        return false;

    const auto type = static_cast<TargetType>(skill->targetType);
    const int own = g_pMyPlayer->GetSID();
    const int selected = g_pLifeEntityMgr->GetTargetSID();
    // The player counts as a friend too, so selecting oneself never satisfies a skill that needs
    // an enemy.
    const bool isFriend = selected != kNoSid && (selected == own || IsPartyMember(selected));
    if (type == TargetType::Enemy && (selected == kNoSid || isFriend))
        return false;

    // With party member 12 selected, a Friend skill goes to 12. With nobody or a stranger selected
    // it falls back to the player, as does every type other than Enemy and Friend.
    const bool onSelected = type == TargetType::Enemy || (type == TargetType::Friend && isFriend);
    g_pMyPlayer->m_skillInHand.itemTargetSid = onSelected ? selected : own;
    return true;
}

// The checks run from the general to the particular, and the last one has a side effect:
// ChooseSkillTarget stores the target in m_skillInHand. It must stay behind IsUsingSkill, or a
// refused use would change the target while another skill is still under way.
bool MayUseNow(const ItemInstance& item, const ItemTableRow& row)
{
    if (g_pUIHandler->IsAnyVisible<CUIAuctionHouse>())
        return Refuse(item_message::kCloseItemWindows);
    // Bottles and charged items may be used again while started. For the rest a second use is
    // refused.
    if (item.state == ItemState::Started && !KindOf(row.kind).Is(item_trait::kBottle | item_trait::kCharged))
        return RefuseStartedItem();
    if (IsDeletingItems())
        return false;
    if (CUIItemWndBase::IsItemPicked())
        return Refuse(item_message::kHandFull);
    return !IsMounting() &&
           (row.kind != item_kind::kSkillItem || (!IsUsingSkill() && ChooseSkillTarget(row)));
}

bool MayTravel(uint8_t kind)
{
    const ZoneTableRow* zone = GetCurrentZone();
    // An unknown zone refuses like a forbidden one, so the checks below can rely on `zone`.
    if (!zone || zone->itemBlock == kZoneBlocksTravel || zone->zoneType == ZoneType::Battle)
        return Refuse(item_message::kNoTravelHere);
    // Other kinds that travel need only the zone check above. The scrolls must also pass the list
    // of zones and the check for held movement.
    if (!kScrolls.Holds(kind))
        return true;

    if (kZonesWithoutTravel.Holds(zone->id))
        return Refuse(item_message::kNoTravelHere);
    if (g_pMyPlayer->IsMovementHeld())
        return false;
    if (kind == item_kind::kWarpScroll && g_Premium.teleports)
        return Refuse(item_message::kAlreadyRunning);
    return true;
}

// Houses of kind 1 stand in zones of class 1, and those of kinds 2 and 3 in zones of class 2.
bool SuitsZone(const HouseTableRow& house, const ZoneTableRow& zone)
{
    // The conditional binds last, so this reads as kind 1 with class 1, or else kind 2 or 3 with
    // class 2. Kind 3 in a zone of class 2 passes, kind 1 there does not, and a kind such as 4
    // fits nowhere.
    return house.kind == 1 ? zone.houseClass == 1 : IsOneOf(house.kind, 2, 3) && zone.houseClass == 2;
}

// The request follows when the player has chosen the site.
bool StartPlacingHouse(const ItemInstance& item, const ItemTableRow& row)
{
    if (IsOnSpecialServer())
        return Refuse(kMessageNoHouseOnServer);

    const HouseTableRow* house = g_pTableMgr->houses.Find(row.houseId);
    const ZoneTableRow* zone = GetCurrentZone();
    // A missing house or zone row ends it without a message of its own. Both pointers are used
    // freely below.
    if (!CheckLevelRange(row) || !house || !zone)
        return false;
    // Houses of kind 1 are exempt, so they can be placed even during a visit.
    if (house->kind != 1 && g_OwnHouse.IsVisitingAnother())
        return Refuse(kMessageNotYourHouse);
    if (!SuitsZone(*house, *zone))
        return Refuse(kMessageNoHouseHere);

    // The stop is reported before the preview starts from the player's position, so that the
    // server does not go on moving a character who is choosing a site.
    if (IsOneOf(g_pMyPlayer->GetActionState(), ActionState::Moving, ActionState::SkillCast,
                ActionState::Chasing))
        g_pMyPlayer->ReportMove(MoveReport::StopNow);
    g_pHouseSiteMgr->StartPreview(house->id, g_pMyPlayer->GetPosition(), item.slot);
    // The bag would cover the ground.
    g_pUIHandler->GetInventory()->SetVisible(false);
    return true;
}
}  // namespace

bool IsMounting()
{
    // This relies on the order of the Motion values: all that belongs to mounting and dismounting
    // must stay between MountStart and DismountJump. A motion inserted there counts as mounting
    // and blocks every use through MayUseNow.
    const Motion motion = g_pMyPlayer->GetMotion();
    return motion >= Motion::MountStart && motion <= Motion::DismountJump;
}

bool IsPressedTwice(const CUIItemIcon& icon)
{
    // An open window that takes items decides alone: only an ItemPlacingWnd allows quick repeats.
    // The item's traits matter just when no such window is open.
    const CJ8UIBase* taker = FindOpen(while_open::kTakesItems);
    const bool mayRepeat =
        taker ? dynamic_cast<const ItemPlacingWnd*>(taker) != nullptr
              : KindOf(icon.GetItemKind()).Is(item_trait::kForHunter | item_trait::kForHunterPet);
    return g_pLocalInput->IsSecondPress() && !mayRepeat;
}

bool RequireUsable(const CUIItemIcon& icon)
{
    // CheckSpecialUse answers true when something stands in the way, hence the negation. The sub
    // kind that always activates skips the check.
    return icon.GetItemSubKind() == item_sub_kind::kAlwaysActivates || !icon.CheckSpecialUse();
}

bool HasNoActiveTwin(const ItemTableRow& row, int slot)
{
    // A kind without the trait passes at once. Otherwise the item's own slot goes along, so that
    // it is not taken for its own twin.
    return !KindOf(row.kind).Is(item_trait::kRunsAlone) || !IsItemKindRunning(row.kind, slot);
}

bool UseItem(const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    // No use goes out while a refill of the bag is pending, since slots may still change.
    if (!row || g_PendingItems.refill || !MayUseNow(item, *row))
        return false;
    if (row->kind == item_kind::kHouse)
    {
        // Only the preview starts here and nothing has been sent, so the answer is false whether
        // or not it succeeded.
        StartPlacingHouse(item, *row);
        return false;
    }
    if ((KindOf(row->kind).Is(item_trait::kTravels) && !MayTravel(row->kind)) || !RequireFittingForm(*row))
        return false;
    if (!kScrolls.Holds(row->kind))
        return SendItemUse(item);

    // It is held from now on. A server that refuses must not have seen it walk on.
    g_pMyPlayer->BreakOffMove();
    // The travel timer restarts only after the request has gone out. When sending fails, the move
    // stays broken off but the timer is left as it was.
    if (!SendItemUse(item))
        return false;
    g_pMyPlayer->m_travel.Restart();
    return true;
}
