/*
 * Keeps the items on the ground by their id, draws them with their labels, finds the one under the
 * pointer and picks up loot for the player or the pet. AutoPickUp chooses an item with FindLoot
 * and asks the server for it through RequestPickUp. Asking does not take the item off the ground,
 * so each one asked for rests a while and the next try turns to another. ShowPickUp only plays the
 * flight to whoever picks up, and needs the item to be still there.
 */
#include "world/items/DropedItemMgr.h"

#include "base/Clock.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/core/CameraState.h"
#include "net/commands/ItemCommands.h"
#include "world/AutoHunt.h"
#include "world/OwnPet.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/flight/MissileMgr.h"
#include "world/items/ItemRequests.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"
#include "world/player/RegionWindow.h"

#include <cfloat>
#include <limits>

namespace
{
constexpr int64_t kAutoPickUpInterval = 500;  // milliseconds
constexpr int64_t kRestAfterTry = 10'000;
constexpr float kRingStep = 0.5f;
constexpr float kOwnReach = 7;
constexpr float kPetReach = 10;

constexpr float kFlightSpeed = 10;
constexpr MissileEffects kFlightEffects{.launch = 802, .flight = 801, .hit = 803};

const CPet* MainPet()
{
    return g_pPetMgr ? g_pPetMgr->FindBySlot(0) : nullptr;
}

// Whether it is drawn, and so can be pointed at.
bool IsInSight(const CDropedItem& item)
{
    return g_CameraState.lookAt.Distance(item.GetPos()) <= g_CameraState.characterSight;
}

// Neither 0 nor 1 keeps anybody out. A job's family is its tens.
bool SuitsJob(const ItemTableRow& row, int job)
{
    // For job 23 the family is 23 / 10 * 10 = 20, so requirements of 20 and 23 suit it, and 21
    // does not.
    return row.groupReq <= 1 || row.groupReq == job || row.groupReq == job / 10 * 10;
}

// Needs the player to exist, which AutoPickUp checks before it searches. A negative owner leaves
// the item open to all, and auto hunt adds its own choice on top.
bool IsLoot(const CDropedItem& dropped)
{
    if (dropped.GetOwner() >= 0 && dropped.GetOwner() != g_pMyPlayer->GetSID())
        return false;

    const ItemTableRow* row = ItemTable::Find(dropped.GetItem().itemId);
    return row && SuitsJob(*row, g_pMyPlayer->m_iJob) &&
           (!g_AutoHunt.running || g_AutoHunt.IsLoot(dropped.GetItem()));
}
}  // namespace

CDropedItemMgr::CDropedItemMgr()
{
    // Counts as a try just made, so the first pick-up waits for one interval.
    m_lastTries.fill(Clock::Milliseconds());
    g_pDropedItemMgr = this;
}

CDropedItemMgr::~CDropedItemMgr()
{
    // Another manager may have taken the pointer over by now, and must keep it.
    if (g_pDropedItemMgr == this)
        g_pDropedItemMgr = nullptr;
}

void CDropedItemMgr::Add(std::unique_ptr<CDropedItem> item)
{
    const uint16_t groundId = item->GetGroundId();
    // If the id is already there, the old item stays and the new one is destroyed.
    m_items.try_emplace(groundId, std::move(item));
}

void CDropedItemMgr::SetOwner(uint16_t groundId, int ownerSid)
{
    if (CDropedItem* item = Find(groundId))
        item->SetOwner(ownerSid);
}

CDropedItem* CDropedItemMgr::Find(uint16_t groundId) const
{
    const auto found = m_items.find(groundId);
    return found == m_items.end() ? nullptr : found->second.get();
}

bool CDropedItemMgr::Cull(int cellX, int cellZ)
{
    const std::optional<RegionWindow> window = RegionWindow::Around(cellX, cellZ);
    // Without a window nothing is dropped, and the caller gets false.
    if (window)
        std::erase_if(m_items, [&](const auto& entry) { return !window->Contains(entry.second->GetPos()); });
    return window.has_value();
}

void CDropedItemMgr::TickAll()
{
    for (const auto& [groundId, item] : m_items)
        item->Tick();
}

void CDropedItemMgr::RenderAll()
{
    for (const auto& [groundId, item] : m_items)
        if (IsInSight(*item))
            item->RenderAlpha();
}

void CDropedItemMgr::RenderLabels()
{
    for (const auto& [groundId, item] : m_items)
        if (IsInSight(*item))
            item->RenderLabel();
}

void CDropedItemMgr::SetLabelsShown(bool on)
{
    m_labelsShown = on;
    for (const auto& [groundId, item] : m_items)
        item->SetLabel(on);
}

CDropedItem* CDropedItemMgr::PickNearest(int x, int y)
{
    CDropedItem* nearest = nullptr;
    float nearestDistance = FLT_MAX;
    for (const auto& [groundId, item] : m_items)
    {
        if (IsInSight(*item) && item->HitTest(x, y))
        {
            // Among the items under the pointer the one closest to the eye wins, while IsInSight
            // measures from the point looked at.
            if (const float distance = g_CameraState.eye.Distance(item->GetPos()); distance < nearestDistance)
            {
                nearest = item.get();
                nearestDistance = distance;
            }
        }
        else if (!m_labelsShown)
            item->SetLabel(false);

        // Comes after the branch above, so items of this grade keep their label even when it has
        // just been switched off.
        if (item->GetItem().grade == item_grade::kFine)
            item->SetLabel(true);
    }

    if (nearest)
        nearest->SetLabel(true);
    return nearest;
}

void CDropedItemMgr::AutoPickUp(const Vector3& position, bool byPet)
{
    if (!g_pMyPlayer || g_pMyPlayer->IsDyingOrDead() || g_pMyPlayer->m_interaction.pickUp)
        return;

    const int64_t now = Clock::Milliseconds();
    // The flag is the index, 0 for the player and 1 for the pet, so neither holds up the other.
    // The time is noted even if nothing is found, which limits the searches as well as the
    // requests.
    int64_t& lastTry = m_lastTries[byPet];
    if (now - lastTry < kAutoPickUpInterval)
        return;
    lastTry = now;

    const CPet* pet = MainPet();
    if (byPet && !pet)
        return;
    CDropedItem* loot =
        byPet ? FindLoot(pet->GetPosition(), kPetReach, now) : FindLoot(position, kOwnReach, now);
    // Who presses the key again may have made room.
    if (!loot && !byPet && !g_AutoHunt.running)
        loot = FindLoot(position, kOwnReach, std::numeric_limits<int64_t>::max());
    if (loot)
    {
        // An item asked for at 20,000 is passed over until 30,000, so one that the server refuses
        // does not block the others.
        loot->restsUntil = now + kRestAfterTry;
        RequestPickUp(loot->GetItem());
    }
}

void CDropedItemMgr::RequestPickUp(ItemInstance item)
{
    // A full bag still asks: the item may join a stack.
    if (item.dropKind == DropKind::Item)
    {
        const int slot = FindEmptyBagSlot();
        if (slot < 0)
            g_pMsgMgr->ShowWarning(kMessageBagFull);
        // The item is a copy, so the one on the ground keeps its slot. With no empty slot, -1 goes
        // out as 65535.
        item.slot = static_cast<uint16_t>(slot);
    }

    SendItemRequest(ItemSub::PickUp, item);
}

// Distances count in whole rings; within the innermost ring that has any loot, the lowest id wins.
CDropedItem* CDropedItemMgr::FindLoot(const Vector3& centre, float reach, int64_t restedBy) const
{
    CDropedItem* best = nullptr;
    float bestRing = FLT_MAX;
    for (const auto& [groundId, item] : m_items)
    {
        const float distance = centre.Distance(item->GetPos());
        // Distances of 1.2 and 1.4 give 2.4 and 2.8 steps and share ring 3. The lower bound puts
        // an item at distance 0 into ring 1, together with those up to 0.5 away.
        const float ring = std::max(1.0f, std::ceil(distance / kRingStep));
        // The strict comparison keeps the first item found in a ring.
        if (distance <= reach && ring < bestRing && item->restsUntil <= restedBy && IsLoot(*item))
        {
            best = item.get();
            bestRing = ring;
        }
    }
    return best;
}

void CDropedItemMgr::ShowPickUp(uint16_t groundId) const
{
    const CDropedItem* item = Find(groundId);
    if (!item || !g_pMyPlayer || !g_pMissileMgr)
        return;

    const CPet* pet = g_OwnPet.IsLooting() ? MainPet() : nullptr;
    const int picker = pet ? pet->GetSID() : g_pMyPlayer->GetSID();
    // The picker is both source and target: the missile starts at the item and flies to the
    // picker, and its effects follow the rule for the picker's own. The last argument selects the
    // joint aimed at on a pet.
    g_pMissileMgr->AddMissile(kFlightSpeed,
                              {.start = item->GetPos(), .sourceSid = picker, .targetSid = picker},
                              kFlightEffects, pet != nullptr);
}
