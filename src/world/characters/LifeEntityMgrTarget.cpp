#include "base/CodeSet.h"
#include "data/Texts.h"
#include "engine/world/J8PickDecal.h"
#include "input/LocalInput.h"
#include "net/PacketFields.h"
#include "settings/OptionMgr.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"
#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

#include <algorithm>

namespace
{
constexpr ColorF kPlayerTint{0, 1, 1, 1};
constexpr ColorF kEnemyTint{1, 0, 0, 1};
constexpr ColorF kNeutralTint{1, 1, 0, 1};

constexpr int32_t kNameSuffixText = 767;
constexpr int kZoneTypesWithNameSuffix[] = {13, 25, 26, 33};
constexpr float kSearchRingWidth = 2;

int LevelColourIndex(int level)
{
    constexpr float kHandicap = 4;
    constexpr int kEven = 3;

    const float mine = static_cast<float>(g_pMyPlayer->GetLevel()) + kHandicap;
    if (mine == 0)
        return kEven;

    const float ratio = (static_cast<float>(level) + kHandicap) / mine;
    if (ratio > 1)
        return ratio > 1.5f ? 0 : ratio > 1.2f ? 1 : 2;
    return ratio >= 0.9f ? kEven : ratio >= 0.7f ? 4 : ratio >= 0.4f ? 5 : 6;
}

// The row of an NPC whose name shows how strong it is; otherwise null.
const NpcTableRow* LevelColouredRow(const CLifeEntity& character)
{
    const NpcTableRow* row = character.IsNpc() ? character.GetNpcRow() : nullptr;
    return row && row->levelColour >= 1 && row->levelColour <= 3 ? row : nullptr;
}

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

bool TakesMouse(const CLifeEntity& character, bool ctrl)
{
    if (character.IsHouse())
        return true;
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

CUINPC_HP& OpenTargetPlate(EntityKind kind, NpcType type)
{
    CUINPC_HP& plate = *g_pUIHandler->GetUINPC_HP();
    plate.SetVisible(true);
    plate.SetTargetKind(kind, type);
    return plate;
}

void DescribePlayer(CUINPC_HP& plate, const CLifeEntity& player)
{
    const bool inParty = IsPartyMember(player.GetSID());
    plate.SetHonor(inParty ? GetHarmonyGrade(player) : 0);
    plate.SetLevel(player.GetLevel(), true);
}

void DescribeCreature(CUINPC_HP& plate, const CLifeEntity& creature, bool levelKnown)
{
    plate.SetLevel(levelKnown ? creature.GetLevel() : CUINPC_HP::kUnknownLevel, false);
    plate.SetHonor(0);
    plate.SetHP(creature.GetHP(), creature.GetMaxHP());
}

bool HasNameSuffix(const CLifeEntity& npc)
{
    const ZoneTableRow* zone = GetCurrentZone();
    const NpcTableRow* row = npc.IsNpc() ? npc.GetNpcRow() : nullptr;
    return zone && row && row->nameFlag == 1 &&
           std::ranges::count(kZoneTypesWithNameSuffix, static_cast<int>(zone->zoneType)) > 0;
}

void DescribeNpc(CUINPC_HP& plate, const CLifeEntity& npc)
{
    plate.SetName(HasNameSuffix(npc) ? npc.GetName() + GetUIString(kNameSuffixText) : npc.GetName());
    DescribeCreature(plate, npc, npc.IsNpc() || IsMyOwnNpc(npc));
    if (const NpcTableRow* row = LevelColouredRow(npc))
        plate.SetLevelImage(CUINPC_HP::kLevelColours[LevelColourIndex(row->level)]);
}

void DescribePet(const CPet& pet)
{
    // A pet in a player's shape is shown as its owner.
    CUINPC_HP& plate =
        OpenTargetPlate(pet.m_shareBars ? EntityKind::Player : pet.GetKind(), NpcType::Creature);
    plate.SetName(pet.GetName());
    if (!pet.m_shareBars)
        return DescribeCreature(plate, pet, IsOwnPet(pet.GetSID()));

    const auto& [first, second, third] = *pet.m_shareBars;
    plate.SetShareBars(first, second, third);
    if (const CLifeEntity* owner = g_pLifeEntityMgr->Find(OwnerOfCreature(pet.GetSID())))
        return DescribePlayer(plate, *owner);

    plate.SetHonor(0);
    plate.SetLevel(CUINPC_HP::kUnknownLevel, false);
}

void SelectCreature(int sid)
{
    if (const CPet* pet = g_pPetMgr ? g_pPetMgr->Find(sid) : nullptr)
        DescribePet(*pet);
    if (CLifeEntity* creature = FindEntity(sid))
        creature->SetSelectMark(true, MarkMode::Ally);
}

bool IsSearchable(const CLifeEntity& character)
{
    const bool brokenGate = character.m_iNPCType == NpcType::Gate && character.GetMP() == 0;
    return !character.IsMyPlayer() && !(character.IsPlayer() && g_AutoHunt.running) &&
           !character.IsDyingOrDead() && !character.IsDead() && character.HasCamp() &&
           !character.IsGameMaster() && character.m_byGMMode != GMMode::Untargetable &&
           !character.IsOwnSummonedNpc() && !character.IsHiddenFromMe() && !brokenGate;
}

// Not one that a stranger is fighting already.
bool IsFreeToFight(const CLifeEntity& character)
{
    const CHumanEntity* human = character.AsHuman();
    const int owner = human ? human->m_iOwnerSid : kNoSid;
    return character.GetHP() == character.GetMaxHP() || owner < 0 || IsCurrentZoneOfType(ZoneType::Home) ||
           owner == g_pMyPlayer->GetSID() || IsPartyMember(owner);
}

bool IsSought(const CLifeEntity& character, TargetSearch search)
{
    const Relation relation = GetTargetRelation(character.m_iCamp, character.GetSID());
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
    if (g_pGameEng->GetCameraMode() != CameraMode::Follow)
        return nullptr;

    const bool ctrl = g_pLocalInput->IsCtrlDown();
    CLifeEntity* nearest = nullptr;
    float nearestDistance = FLT_MAX;
    for (const auto& [sid, character] : m_characters)
    {
        if (!IsOnScreen(*character))
            continue;
        if (character->IsMyPlayer())
            ShowHoverMark(*character);
        if (!TakesMouse(*character, ctrl))
            continue;
        if (!character->IsPickedAt(x, y))
        {
            UpdateMissedMark(*character);
            continue;
        }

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

    if (nearest)
        MarkPicked(*nearest);
    return nearest;
}

void CLifeEntityMgr::ShowHoverMark(CLifeEntity& character) const
{
    character.SetSelectMark(true, character.GetSID() == m_targetSid ? character.m_iBarMode : MarkMode::Hover);
}

void CLifeEntityMgr::UpdateMissedMark(CLifeEntity& character) const
{
    const CHumanEntity* human = character.AsHuman();
    if (character.IsHouse())
        return;
    if (character.GetSID() == m_targetSid)
        return ShowHoverMark(character);
    if (human && (human->IsInParty() || human->m_bInMasterGroup))
        return;
    if (!m_bShowNames || !character.m_bSelectMark || (!character.IsPlayer() && character.HasCamp()))
        character.SetSelectMark(false, MarkMode::Hover);
}

void CLifeEntityMgr::MarkPicked(CLifeEntity& character) const
{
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
    character.SetNameColour(CUINPC_HP::kLevelColours[index]);
    return index;
}

void CLifeEntityMgr::SelectTarget(int sid)
{
    CUINPC_HP& plate = *g_pUIHandler->GetUINPC_HP();
    plate.HideShareBars();

    CLifeEntity* character = Find(sid);
    if (!character)
        SelectCreature(sid);
    else if (character->IsHouse())
        plate.SetVisible(false);
    else if (character->IsDyingOrDead())
        return;
    else
        SelectCharacter(*character);

    m_targetSid = sid;
    if (sid >= 0)
        return;

    if (g_pPickDecal)
        g_pPickDecal->SetTargetInactive(true);
    if (plate.IsVisible())
        plate.SetVisible(false);
}

void CLifeEntityMgr::SelectCharacter(CLifeEntity& character)
{
    const int sid = character.GetSID();
    const bool again = std::exchange(m_targetSid, sid) == sid;
    CUINPC_HP& plate = OpenTargetPlate(character.GetKind(), character.m_iNPCType);
    Send(Request(Command::Target).U16(static_cast<uint16_t>(sid)));
    g_pUIHandler->HideExisting<CUIQuestIllustration>();

    if (character.IsMyPlayer())
    {
        character.SetSelectMark(true, MarkMode::Self);
    }
    else if (character.IsPlayer())
    {
        plate.SetName(character.GetName());
        DescribePlayer(plate, character);
        character.SetSelectMark(true, IsPartyMember(sid) ? MarkMode::Ally : MarkMode::Neutral);
    }
    else if (character.IsCreature())
    {
        DescribeNpc(plate, character);
        character.SetSelectMark(true, MarkMode::Ally);
    }
    else if (character.IsNpc())
    {
        const MarkMode enemyMark = again ? MarkMode::EnemyAgain : MarkMode::Enemy;
        DescribeNpc(plate, character);
        character.SetSelectMark(true, character.HasCamp() ? enemyMark : MarkMode::Neutral);
    }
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
        const float ring = std::max(std::ceil(distance / kSearchRingWidth), 1.0f) * kSearchRingWidth;
        if (ring < sight && sid != m_targetSid && IsSearchable(*character))
            candidates.push_back({ring, sid});
    }
    std::ranges::stable_sort(candidates, {}, &Candidate::ring);

    for (const Candidate& candidate : candidates)
    {
        CLifeEntity& character = *Find(candidate.sid);
        if (!IsSought(character, search) || !CheckTargetInView(&character))
            continue;

        SelectTarget(candidate.sid);
        if (const NpcTableRow* row = LevelColouredRow(character))
            SetNameColourByLevel(character, row->level);
        return true;
    }

    if (m_targetSid >= 0)
        return true;
    SelectTarget(kNoSid);
    return false;
}

void CLifeEntityMgr::ShowDebugNameTags(GMMode mode)
{
    const bool debug = IsOneOf(mode, GMMode::Visible, GMMode::Invisible);
    for (const auto& [sid, character] : m_characters)
    {
        const CHumanEntity* human = character->AsHuman();
        if (human && human->GetPlate())
            human->GetPlate()->SetName(human, debug ? human->GetDebugName() : human->GetName());
    }
}
