/*
 * Renames a pet by means of a name tag. SetPet finds the name it has now and follows both items,
 * and OnConfirmed looks at them again before it sends the new name.
 */
#include "windows/crafting/UIItemPetRename.h"

#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "ui/ChildBinder.h"
#include "world/OwnPet.h"
#include "world/items/ItemSlots.h"

namespace
{
constexpr int kLongestName = 12;
constexpr int32_t kTextTitle = 602;
constexpr uint8_t kRename = 1;
}  // namespace

bool CUIItemPetRename::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemPetRename");
    Bind(bind, kLongestName);
    SetLabels({650, 651, 652});
    bind.Optional().Text("String_Title").Caption(GetUIString(kTextTitle));
    return true;
}

void CUIItemPetRename::SetPet(const ItemInstance& pet, const ItemInstance& nameTag)
{
    m_petName = OwnPet::NameOf(pet);
    // A pet without a name of its own goes by the one in the table; if it has no row either, the
    // name stays empty.
    if (const PetTableRow* row = PetTable::Find(pet.itemId); row && m_petName.empty())
        m_petName = row->petName;
    m_pet.Follow(*this, pet);
    m_nameTag.Follow(*this, nameTag);
}

int32_t CUIItemPetRename::GetRefusal() const
{
    return kMessageBadName;
}

void CUIItemPetRename::OnConfirmed()
{
    // The server renames whichever pet is with the player.
    const ItemInstance* pet = m_pet.Item();
    const ItemInstance* tag = m_nameTag.Item();
    // Either item may have gone since SetPet. The request names only the tag, so a pet outside its
    // slot must stop it, or another could be renamed.
    if (!tag || !pet || pet->slot != item_slot::kPet)
        return SetVisible(false);
    m_request.Send(Request(Command::PetRename, kRename).I32(tag->itemId).U16(tag->slot).Text8(GetNewName()));
}
