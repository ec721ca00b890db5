/*
 * Finds the character under the mouse and keeps the current target. Pick tests those on screen,
 * takes the hit one nearest to the camera and settles the hover marks on the way. SelectTarget
 * stores the target's SID, tells the hook and the server, and sets the mark. SelectNearestTarget
 * gathers candidates from the map, tries them from near to far and hands the first fitting one to
 * SelectTarget. The local player must exist for searching and for marking what was picked.
 */
#include "base/CodeSet.h"
#include "engine/world/J8PickDecal.h"
#include "input/LocalInput.h"
#include "net/PacketFields.h"
#include "settings/OptionMgr.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"
#include "world/Party.h"
#include "world/characters/CharacterHooks.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LevelColour.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

#include <algorithm>

namespace
{
constexpr ColorF kPlayerTint{0, 1, 1, 1};
constexpr ColorF kEnemyTint{1, 0, 0, 1};
constexpr ColorF kNeutralTint{1, 1, 0, 1};

constexpr float kSearchRingWidth = 2;

// Such an NPC's SID follows from its owner's, so no lookup is needed.
bool IsMyOwnNpc(const CLifeEntity& character)
{
    return character.GetSID() == OwnNpcOf(g_pMyPlayer->GetSID());
}

bool IsOnScreen(const CLifeEntity& character)
{
    const CPlayer* player = character.AsPlayer();
    return character.Model().GetRootJoint() && character.Model().GetLevel() != CJ8Chr::kCulled &&
           !character.IsHiddenFromMe() && !(player && player->IsKeepingShop());
}

// A house is judged by its own rule alone. For the rest, Ctrl works both ways: it lets the local
// player pick itself, and it shuts out those whose mode is Untargetable.
bool TakesMouse(const CLifeEntity& character, bool ctrl)
{
    if (const auto* house = dynamic_cast<const CHouseEntity*>(&character))
        return !house->HidesPlayer();
    if (character.IsMyPlayer() && !ctrl)
        return false;
    return character.GetKind() != EntityKind::Animal && !character.IsDyingOrDead() &&
           !character.IsGameMaster() && !(ctrl && character.m_byGMMode == GMMode::Untargetable);
}

ColorF TintOf(const CLifeEntity& character)
{
    if (character.IsPlayer() || character.IsCreature())
        return kPlayerTint;
    return character.HasCamp() ? kEnemyTint : kNeutralTint;
}

// The local player is tested before players in general, as it is one of them. Choosing the same
// target again matters only for NPCs with a camp, which then get EnemyAgain.
void MarkTarget(CLifeEntity& target, bool again)
{
    if (target.IsMyPlayer())
        target.SetSelectMark(true, MarkMode::Self);
    else if (target.IsPlayer())
        target.SetSelectMark(true, IsPartyMember(target.GetSID()) ? MarkMode::Ally : MarkMode::Neutral);
    else if (target.IsCreature())
        target.SetSelectMark(true, MarkMode::Ally);
    else if (target.IsNpc() && !target.HasCamp())
        target.SetSelectMark(true, MarkMode::Neutral);
    else if (target.IsNpc())
        target.SetSelectMark(true, again ? MarkMode::EnemyAgain : MarkMode::Enemy);
}

// Holds the tests that need no relation. During an auto hunt other players are left out, along
// with those that the hunt avoids.
bool IsSearchable(const CLifeEntity& character)
{
    const bool brokenGate = character.m_iNPCType == NpcType::Gate && character.GetMP() == 0;
    return !character.IsMyPlayer() && !(character.IsPlayer() && g_AutoHunt.running) &&
           !g_AutoHunt.Avoids(character.GetSID()) && !character.IsDyingOrDead() && !character.IsDead() &&
           !character.IsLeaving() && character.HasCamp() && !character.IsGameMaster() &&
           character.m_byGMMode != GMMode::Untargetable && !character.IsOwnSummonedNpc() &&
           !character.IsHiddenFromMe() && !brokenGate;
}

// Not one that a stranger is fighting already. In a war nobody has an enemy for itself.
bool IsFreeToFight(const CLifeEntity& character)
{
    const CHumanEntity* human = character.AsHuman();
    const int owner = human ? human->m_iLastAttackerSid : kNoSid;
    // Full hit points count as free whoever attacked last. At 80 of 100, outside the excepted
    // zones, the last attacker must be the local player, a party member or nobody.
    return character.GetHP() == character.GetMaxHP() || owner < 0 || IsFightingZone() ||
           IsCurrentZoneOfType(ZoneType::Arena) || IsCurrentZoneOfType(ZoneType::Home) ||
           owner == g_pMyPlayer->GetSID() || IsPartyMember(owner);
}

bool IsSought(const CLifeEntity& character, TargetSearch search)
{
    const Relation relation = GetRelationTo(character);
    switch (search)
    {
    case TargetSearch::Enemy: return relation == Relation::Hostile && IsFreeToFight(character);
    case TargetSearch::OwnSide: return relation == Relation::Friendly;
    default: return true;
    }
}
}  // namespace

CLifeEntity* CLifeEntityMgr::Pick(int x, int y)
{
    // The mouse picks characters only while the camera follows the player.
    if (g_pGameEng->GetCameraMode() != CameraMode::Follow)
        return nullptr;

    const bool ctrl = g_pLocalInput->IsCtrlDown();
    CLifeEntity* nearest = nullptr;
    float nearestDistance = FLT_MAX;
    for (const auto& [sid, character] : m_characters)
    {
        if (!IsOnScreen(*character))
            continue;
        // This comes before TakesMouse, which refuses the local player without Ctrl, so its own
        // mark shows without being pointed at.
        if (character->IsMyPlayer())
            ShowHoverMark(*character);
        if (!TakesMouse(*character, ctrl))
            continue;
        if (!character->IsPickedAt(x, y))
        {
            UpdateMissedMark(*character);
            continue;
        }

        // Measured from the camera and not from the player, so that the one in front wins where
        // several overlap on screen.
        const float distance = character->GetPosition().Distance(g_CameraState.eye);
        if (!nearest || distance < nearestDistance)
        {
            nearest = character;
            nearestDistance = distance;
        }
        // The target keeps its mark, or pointing at it would take its bar away.
        if (nearest->IsPlayerNpcOrHouse() && !character->IsHouse() && sid != m_targetSid)
            character->SetSelectMark(false, MarkMode::Hover);
    }

    // Marking waits until the walk is over, because the loop clears the hover mark of those it
    // hits, even of the nearest.
    if (nearest)
        MarkPicked(*nearest);
    return nearest;
}

void CLifeEntityMgr::ShowHoverMark(CLifeEntity& character) const
{
    // The target is shown again in its own bar mode, since Hover would replace the bar.
    character.SetSelectMark(true, character.GetSID() == m_targetSid ? character.m_iBarMode : MarkMode::Hover);
}

void CLifeEntityMgr::UpdateMissedMark(CLifeEntity& character) const
{
    const CHumanEntity* human = character.AsHuman();
    if (character.IsHouse())
        return;
    if (character.GetSID() == m_targetSid)
        return ShowHoverMark(character);
    // Party and master group members keep the marks that they have.
    if (human && (human->IsInParty() || human->m_bInMasterGroup))
        return;
    // With names shown, a player or an NPC without a camp keeps the mark that Tick gave it for
    // being near. Others lose theirs once the mouse is off them.
    if (!m_bShowNames || !character.m_bSelectMark || (!character.IsPlayer() && character.HasCamp()))
        character.SetSelectMark(false, MarkMode::Hover);
}

void CLifeEntityMgr::MarkPicked(CLifeEntity& character) const
{
    // Houses and the local player's own NPC are only tinted, with no mark or name colour.
    if (!character.IsHouse() && !IsMyOwnNpc(character))
    {
        ShowHoverMark(character);
        if (const NpcTableRow* row = LevelColouredRow(character))
            SetNameColourByLevel(character, row->level);
    }
    character.Model().SetDiffuse(TintOf(character));
}

int CLifeEntityMgr::SetNameColourByLevel(CLifeEntity& character, int level) const
{
    const int index = LevelColourIndex(level);
    character.SetNameColour(kLevelColours[static_cast<size_t>(index)]);
    return index;
}

void CLifeEntityMgr::SelectTarget(int sid)
{
    CLifeEntity* character = Find(sid);
    // The dying and the dead are refused and the old target stays; houses are exempt from the
    // test. A SID that is not found is accepted, as it may be a pet's or a companion's.
    const bool isRefused = character && !character->IsHouse() && character->IsDyingOrDead();
    // Has to be read before the target is overwritten.
    const bool again = sid == m_targetSid;
    if (!isRefused)
        m_targetSid = sid;
    // The hook hears of each choice, even a refused one.
    g_CharacterHooks.targetChosen(sid);
    if (isRefused)
        return;

    if (character && !character->IsHouse())
    {
        // The server is told of the manager's own characters, but not of houses, nor of pets and
        // companions.
        Send(Request(Command::Target).U16(static_cast<uint16_t>(sid)));
        MarkTarget(*character, again);
    }
    else if (CLifeEntity* creature = character ? nullptr : FindEntity(sid))
        creature->SetSelectMark(true, MarkMode::Ally);
    if (sid < 0 && g_pPickDecal)
        g_pPickDecal->SetTargetInactive(true);
}

bool CLifeEntityMgr::SelectNearestTarget(TargetSearch search)
{
    struct Candidate
    {
        float ring;  // its outer radius
        int sid;
    };

    // Within a ring the lowest SID wins.
    const auto sight = static_cast<float>(g_pOptionMgr->CharacterSightDistance());
    std::vector<Candidate> candidates;
    for (const auto& [sid, character] : m_characters)
    {
        const float distance = character->GetPosition().Distance(g_pMyPlayer->GetPosition());
        // Rounds up to the outer edge of the ring: a distance of 5.3 gives 6, and 0 is raised to
        // the first ring, 2.
        const float ring = std::max(std::ceil(distance / kSearchRingWidth), 1.0f) * kSearchRingWidth;
        // The outer edge counts, so with a sight of 30 nothing beyond 28 is taken. The current
        // target is left out, so that a repeated call moves on to another.
        if (ring < sight && sid != m_targetSid && IsSearchable(*character))
            candidates.push_back({ring, sid});
    }
    // The map yields rising SIDs, and a stable sort keeps that order within a ring.
    std::ranges::stable_sort(candidates, {}, &Candidate::ring);

    for (const Candidate& candidate : candidates)
    {
        // Used without a null check, so nothing in this loop may delete a character before one is
        // selected.
        CLifeEntity& character = *Find(candidate.sid);
        if (!IsSought(character, search) || !CheckTargetInView(&character))
            continue;

        SelectTarget(candidate.sid);
        if (const NpcTableRow* row = LevelColouredRow(character))
            SetNameColourByLevel(character, row->level);
        return true;
    }

    // With nothing new to select, the old target stays and counts as success.
    if (m_targetSid >= 0)
        return true;
    SelectTarget(kNoSid);
    return false;
}

void CLifeEntityMgr::ShowDebugNameTags(GMMode mode)
{
    // Any other mode puts the plain names back, so the same call also ends the debug display.
    const bool debug = IsOneOf(mode, GMMode::Visible, GMMode::Invisible);
    for (const auto& [sid, character] : m_characters)
    {
        const CHumanEntity* human = character->AsHuman();
        if (human && human->GetPlate())
            human->GetPlate()->SetName(human, debug ? human->GetDebugName() : human->GetName());
    }
}
