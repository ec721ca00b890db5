/*
 * Holds a pet and a name tag for the shared rename flow, handing the base window the old name and
 * putting the question as soon as a name has been typed.
 */
#pragma once

#include "windows/crafting/RenameWnd.h"
#include "windows/items/PlacedItem.h"

// Gives the player's pet a new name.
class CUIItemPetRename : public RenameWnd
{
public:
    // The caller shows the window.
    void SetPet(const ItemInstance& pet, const ItemInstance& nameTag);

    bool Load(LoadContext& file) override;

private:
    std::string GetOldName() const override { return m_petName; }
    Question GetQuestion() const override { return {527, 649, 529, 530}; }
    int32_t GetRefusal() const override;
    void OnNameTyped() override { ShowQuestion(); }
    void OnConfirmed() override;

    std::string m_petName;
    PlacedItem m_pet;
    PlacedItem m_nameTag;
};
