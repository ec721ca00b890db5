/*
 * Keeps the creatures of one kind in a map that owns them, from the appear record to their
 * removal. Create looks up the row, lets the derived manager make the object and hands the record
 * to Apply. The calls of each frame then go over the same map: Tick advances the creatures and
 * drops the dead, UpdateFades drops the faded, Render draws, and PickAt finds what the mouse is
 * on. A raw pointer from FindCreature or PickAt lasts until the entry is erased.
 */
#include "world/creatures/CreatureMgr.h"

#include "data/TableMgr.h"
#include "engine/core/CameraState.h"
#include "settings/OptionMgr.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Creature.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr float kShadowDistance = 15;
constexpr ColorF kHoverTint{0, 1, 1, 1};
}  // namespace

CCreatureMgr::CCreatureMgr() = default;

CCreatureMgr::~CCreatureMgr() = default;

CCreature* CCreatureMgr::FindCreature(int sid) const
{
    const auto found = m_creatures.find(sid);
    return found == m_creatures.end() ? nullptr : found->second.get();
}

void CCreatureMgr::Create(const AppearInfo& info)
{
    const PetTableRow* row = PetTable::Find(info.tid);
    if (!row)
        return;

    CCreature* creature = FindCreature(info.sid);
    const bool refresh = creature && creature->GetTID() == info.tid;
    if (!refresh)
    {
        // A creature of another TID goes first, as emplace does nothing for an id already in the
        // map. When Make then returns null, the id is left with no creature.
        m_creatures.erase(info.sid);
        std::unique_ptr<CCreature> made = Make(info.sid, *row);
        if (!made)
            return;
        creature = made.get();
        m_creatures.emplace(info.sid, std::move(made));
    }

    creature->Apply(info, *row, refresh);
    creature->BeginFadeIn();
}

void CCreatureMgr::RenameOwner(int ownerSid, std::string_view oldName, std::string_view newName) const
{
    for (const auto& [sid, creature] : m_creatures)
        if (CUISelectEntity* plate = creature->GetPlate(); plate && creature->GetOwnerSID() == ownerSid)
            plate->RenameMaster(oldName, newName);
}

void CCreatureMgr::Delete(int sid)
{
    m_creatures.erase(sid);
}

void CCreatureMgr::Clear()
{
    m_creatures.clear();
}

void CCreatureMgr::Tick()
{
    for (const auto& [sid, creature] : m_creatures)
        creature->Tick();
    // Erased after the loop, since taking an entry out during it would invalidate the iterator in
    // use.
    std::erase_if(m_creatures, [](const auto& entry) { return entry.second->IsDead(); });
}

void CCreatureMgr::UpdateFades()
{
    // The faded go before the step, so one whose fade ends in this call stays in the map until the
    // next.
    std::erase_if(m_creatures,
                  [](const auto& entry) { return entry.second->GetFadeState() == FadeState::Faded; });
    for (const auto& [sid, creature] : m_creatures)
        StepFade(*creature);
}

void CCreatureMgr::StepFade(CCreature& creature) const
{
    creature.StepFade();
}

void CCreatureMgr::Render()
{
    // Only the local player is seen in the scene of its promotion.
    if (g_pMyPlayer->m_classChange.presenting)
        return;
    for (const auto& [sid, creature] : m_creatures)
    {
        creature->Model().GetOptions().castShadow =
            g_pOptionMgr->characterShadows &&
            creature->GetPosition().Distance(g_pMyPlayer->GetPosition()) < kShadowDistance;
        Draw(*creature);
    }
}

void CCreatureMgr::Draw(CCreature& creature) const
{
    creature.Render();
}

CLifeEntity* CCreatureMgr::PickAt(int x, int y) const
{
    CCreature* nearest = nullptr;
    float nearestDistance = FLT_MAX;
    for (const auto& [sid, creature] : m_creatures)
    {
        if (!creature->m_bShown)
            continue;

        const float distance = creature->GetPosition().Distance(g_CameraState.eye);
        if (!creature->IsPickedAt(x, y))
        {
            // Reached for shown creatures that the point misses. One that is hit but lies behind a
            // nearer one gets neither this nor the tint.
            UpdateMissedMark(*creature, sid == g_pLifeEntityMgr->GetTargetSID());
        }
        else if (distance < nearestDistance)
        {
            nearest = creature.get();
            nearestDistance = distance;
        }
    }

    if (nearest)
        nearest->Model().SetDiffuse(kHoverTint);
    return nearest;
}
