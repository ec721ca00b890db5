// What the plate says of the selected target.
#include "windows/quest/UINPC_HP.h"

#include "base/Changed.h"
#include "data/Texts.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/Party.h"
#include "world/characters/LevelColour.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace
{
constexpr int32_t kNameSuffixText = 767;
constexpr int kZoneTypesWithNameSuffix[] = {13, 25, 26, 33};

// The NPC row is read only when IsNpc holds, so a creature that is no NPC gets no suffix. Without
// a current zone there is none either. Both conditions must hold: a nameFlag of 1 in zone type 25
// adds the suffix, the same flag in zone type 14 does not.
bool HasNameSuffix(const CLifeEntity& npc)
{
    const ZoneTableRow* zone = GetCurrentZone();
    const NpcTableRow* row = npc.IsNpc() ? npc.GetNpcRow() : nullptr;
    return zone && row && row->nameFlag == 1 &&
           std::ranges::count(kZoneTypesWithNameSuffix, static_cast<int>(zone->zoneType)) > 0;
}
}  // namespace

void CUINPC_HP::ShowTarget(int sid)
{
    // ShowPet is the one branch here that fills these bars again. Hiding them first keeps one
    // pet's bars from staying on the next target's plate.
    HideShareBars();

    if (const CLifeEntity* character = g_pLifeEntityMgr->Find(sid))
    {
        // A character that is dying or dead falls through both branches: the plate is neither
        // opened nor closed for it, and keeps the name and level it had.
        if (character->IsHouse())
            SetVisible(false);
        else if (!character->IsDyingOrDead())
            ShowCharacter(*character);
    }
    else if (const CPet* pet = g_pPetMgr ? g_pPetMgr->Find(sid) : nullptr)
        ShowPet(*pet);
    else if (IsVisible())
        SetVisible(false);
}

void CUINPC_HP::ShowCharacter(const CLifeEntity& character)
{
    OpenFor(character.GetKind(), character.m_iNPCType);
    g_pUIHandler->HideVisible<CUIQuestIllustration>();  // its last words may still be heard

    // DescribeNpc sets the name itself, because it may add a suffix. A player's name is set here,
    // so that ShowPet can use DescribePlayer and still keep the pet's name.
    if (character.GetKind() == EntityKind::Player)
    {
        SetName(character.GetName());
        DescribePlayer(character);
    }
    else if (character.IsNpc() || character.IsCreature())
        DescribeNpc(character);
}

void CUINPC_HP::ShowPet(const CPet& pet)
{
    // A pet in a player's shape is shown as its owner.
    OpenFor(pet.m_shareBars ? EntityKind::Player : pet.GetKind(), NpcType::Creature);
    SetName(pet.GetName());
    // Without share bars the pet is described like any creature, and its level is given only if it
    // is the player's own.
    if (!pet.m_shareBars)
        return DescribeCreature(pet, IsOwnPet(pet.GetSID()));

    const auto& [first, second, third] = *pet.m_shareBars;
    SetShareBars(first, second, third);
    // The owner may not be among the known characters. Then honor and level are reset below, or
    // those of the previous target would stay on the plate.
    if (const CLifeEntity* owner = g_pLifeEntityMgr->Find(OwnerOfCreature(pet.GetSID())))
        return DescribePlayer(*owner);

    SetHonor(0);
    SetLevel(kUnknownLevel, false);
}

// While it is selected it may get a new name, grow, or make way for its owner's next one.
void CUINPC_HP::FollowPet()
{
    const CPet* pet = g_pPetMgr ? g_pPetMgr->Find(g_pLifeEntityMgr->GetTargetSID()) : nullptr;
    // Changed also stores the new pair, so the plate is built again once per change and not at
    // each call.
    if (!pet || !Changed(m_pet, std::pair(pet->GetName(), pet->GetLevel())))
        return;
    // A mount has neither a name nor a body of its own: it is its rider's.
    if (pet->GetPlate())
        ShowTarget(pet->GetSID());
    else
        g_pLifeEntityMgr->SelectTarget(kNoSid);
}

void CUINPC_HP::OpenFor(EntityKind kind, NpcType type)
{
    SetVisible(true);
    SetTargetKind(kind, type);
}

void CUINPC_HP::DescribePlayer(const CLifeEntity& player)
{
    SetHonor(GetHarmonyGrade(player));
    SetLevel(player.GetLevel(), true);
}

void CUINPC_HP::DescribeNpc(const CLifeEntity& npc)
{
    SetName(HasNameSuffix(npc) ? npc.GetName() + GetUIString(kNameSuffixText) : npc.GetName());
    DescribeCreature(npc, npc.IsNpc() || npc.GetSID() == OwnNpcOf(g_pMyPlayer->GetSID()));
    // This comes after DescribeCreature, which has just set the level. Where no row is given, that
    // level stays as it is.
    if (const NpcTableRow* row = LevelColouredRow(npc))
        SetLevelImage(kLevelColours[static_cast<size_t>(LevelColourIndex(row->level))]);
}

void CUINPC_HP::DescribeCreature(const CLifeEntity& creature, bool levelKnown)
{
    SetLevel(levelKnown ? creature.GetLevel() : kUnknownLevel, false);
    SetHonor(0);
    SetHP(creature.GetHP(), creature.GetMaxHP());
}
