#pragma once

#include "windows/items/PlacedItem.h"
#include "windows/shell/PasswordWindow.h"

// Asks twice for the password that is to lock the inventory.
class CUILockInven2 : public PasswordWindow
{
public:
    bool Load(LoadContext& file) override;
    void Cancel() override;
    // Writes the lock code, if there is one, into the chat.
    static void ShowLockNotice();

    // The item that locks the inventory.
    void SetPadlock(const ItemInstance& item) { m_padlock.Follow(*this, item); }

private:
    void Confirm() override;

    CJ8UIEdit* m_confirm = nullptr;
    PlacedItem m_padlock;
};
