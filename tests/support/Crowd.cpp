/*
 * Fills a test's world with players who differ from each other but look the same in each run,
 * because class and gear follow from the SID and not from chance. The class has to be set first,
 * since Wear offers just the items which that class can use. The item table and the entity manager
 * are globals and must be ready before a player is dressed.
 */
#include "tests/support/Crowd.h"

#include "data/TableMgr.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Player.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"

namespace
{
constexpr uint8_t kClasses[] = {53, 54, 56, 57, 59, 52, 50, 51};

// Gathers the rows for this slot and class, then picks one by SID: with five fitting rows, SID 12
// gets the one at index 2. Without a fitting row the slot is left alone.
void Wear(CPlayer& player, int slot)
{
    std::vector<int32_t> fitting;
    for (int index = 0; const ItemTableRow* row = g_pTableMgr->items.GetRowByIndex(index); ++index)
    {
        if (row->equipPos == slot && CanClassUseItem(player.m_iClass, row->classReq))
            fitting.push_back(row->id);
    }
    if (fitting.empty())
        return;

    const ItemInstance item{.itemId = fitting[static_cast<size_t>(player.GetSID()) % fitting.size()],
                            .slot = static_cast<uint16_t>(slot)};
    g_pLifeEntityMgr->ApplyEquipment(player.GetSID(), item, slot, 0, false);
}
}  // namespace

uint8_t CrowdClass(int sid)
{
    // There are eight classes, so SID 10 gets index 2, class 56, and SID 18 the same.
    return kClasses[static_cast<size_t>(sid) % std::size(kClasses)];
}

void Dress(CPlayer& player)
{
    g_pLifeEntityMgr->RefreshEquipment(player.GetSID());
    for (const int slot : {item_slot::kHead, item_slot::kClothes, item_slot::kBoots, item_slot::kWeapon})
        Wear(player, slot);
}

CPlayer& AddDressedPlayer(TestWorld& world, int sid, const Vector3& position)
{
    CPlayer& player = world.AddPlayer(sid, position, CrowdClass(sid));
    Dress(player);
    return player;
}

void StartWalking(CPlayer& player, const Vector3& destination, float speed)
{
    // The move starts at the player's present place and time, so the player must be in position
    // before this call.
    player.SetMove({.start = player.GetPosition(),
                    .end = destination,
                    .speed = speed,
                    .startTime = GetElapsedTime(),
                    .mode = MoveMode::Walk});
    g_pLifeEntityMgr->SetActionOf(player.GetSID(), {.type = ActionType::Move, .point = destination});
}
