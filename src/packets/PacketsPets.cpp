// The local player's pets, as their bar has called and ordered them.

#include "data/TableMgr.h"
#include "net/PacketFields.h"
#include "net/commands/PetCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/quest/UIPetStateButton.h"
#include "world/OwnPet.h"
#include "world/PetFigures.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr uint8_t kLooterSubKind = 1;
constexpr size_t kSecondPetFlag = 1;

// The flag in g_OwnPet is set even if no pet is found in slot 0; the creature follows only if it
// is there.
void SetPetOut(bool out)
{
    g_OwnPet.isOut = out;
    if (CPet* pet = g_pPetMgr->FindBySlot(0))
        pet->SetCombatFlag(out);
}

void RecvCalled(ByteReader& in)
{
    const CMyPlayer& me = *g_pMyPlayer;
    const int32_t petId = me.GetPetItem().itemId;
    const PetTableRow* pet = PetTable::Find(petId);
    // && skips the byte if the table does not know the pet, and looting then counts as not
    // allowed. Only a value of exactly 1 allows it.
    const bool mayLoot = pet && in.U8() == 1;
    if (in.Failed())
        return;

    // It has fallen since it called, and that puts a pet away. Nobody gets on in the scene of a promotion,
    // nor in another shape.
    const bool isMount = pet && pet->petType == PetType::Basic;
    if (me.IsDyingOrDead() || (isMount && (me.m_classChange.presenting || me.IsTransformed())))
    {
        // Answers the call by asking for the pet to be put away again. g_OwnPet has not been
        // changed at this point.
        Send(Request(Command::PetButtons, PetSub::PutAway));
        return;
    }
    SetPetOut(true);
    g_pMyPlayer->RefreshPet();
    const ItemTableRow* item = ItemTable::Find(petId);
    g_OwnPet.isLooter = item && item->subKind == kLooterSubKind;
    g_OwnPet.mayLoot = mayLoot;
}

// Takes back what RecvCalled has set, and also gets the player off and hides the bar. The orders
// stay in g_OwnPet.
void RecvPutAway()
{
    SetPetOut(false);
    g_pMyPlayer->StartDismount();
    g_OwnPet.isLooter = false;
    g_OwnPet.mayLoot = false;
    g_OwnPet.barMode = PetBarMode::Hidden;
}

void RecvOrder(ByteReader& in)
{
    const int group = in.U8();
    const int order = in.U8();
    // Both bytes are checked before one becomes an index and the other a PetMode. The group also
    // serves as the slot of the pet below.
    if (in.Failed() || group >= CUIPetStateButton::kGroupCount || order >= CUIPetStateButton::kOrderCount)
        return;

    g_OwnPet.orders.at(static_cast<size_t>(group)) = static_cast<PetMode>(order);
    if (CPet* pet = g_pPetMgr->FindBySlot(group))
        pet->SetMode(static_cast<PetMode>(order));
}

void RecvBarMode(ByteReader& in)
{
    const uint8_t mode = in.U8();
    if (in.Failed() || mode > static_cast<uint8_t>(PetBarMode::Hidden))
        return;

    // Mode 0 clears the flag; any other mode that passed the check sets it.
    g_pMyPlayer->SetPetSlotFlag(kSecondPetFlag, mode != 0);
    g_OwnPet.barMode = static_cast<PetBarMode>(mode);
}

// Gathers the figures in a local first, so a packet that breaks off leaves the old ones whole.
// Only the health is passed on to the pet itself.
void RecvFigures(ByteReader& in)
{
    PetFigures figures;
    figures.maxHealth = in.U16();
    figures.attackMin = in.U16();
    figures.attackMax = in.U16();
    figures.defence = in.U32();
    figures.skillDefence = in.U32();
    if (in.Failed())
        return;

    g_PetFigures = figures;
    if (CPet* pet = g_pPetMgr->FindBySlot(0))
        pet->SetMaxHP(figures.maxHealth);
}

// A result follows the sub in every reply, and a refusal ends here, so the handlers see only what
// was granted. A sub that matches no case leaves the switch without effect.
void RecvPetButtons(ByteReader& in)
{
    const auto sub = in.Read<PetSub>();
    if (!ReadResult(in))
        return;

    switch (sub)
    {
    case PetSub::Call: return RecvCalled(in);
    case PetSub::PutAway: return RecvPutAway();
    case PetSub::Order: return RecvOrder(in);
    case PetSub::Looting:
        // Any value but 0 and 1 leaves the permission as it was.
        if (const uint8_t may = in.U8(); !in.Failed() && may <= 1)
            g_OwnPet.mayLoot = may == 1;
        return;
    case PetSub::Bar: return RecvBarMode(in);
    case PetSub::Figures: return RecvFigures(in);
    }
}
}  // namespace

PacketRows PetPackets()
{
    static constexpr PacketRow kRows[] = {{Command::PetButtons, RecvPetButtons}};
    return kRows;
}
