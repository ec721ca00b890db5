#pragma once

#include "ui/WindowId.h"
#include "windows/shell/PasswordWindow.h"

// Asks twice for the password that is to lock the inventory.
class CUILockInven2 : public PasswordWindow
{
public:
    CUILockInven2() : PasswordWindow(WindowId::LockInven2) {}

    bool Load(LoadContext& file) override;
    void Cancel() override;
    // Writes the lock code, if there is one, into the chat.
    void ShowLockNotice() const;

    uint16_t itemSlot = 0;  // of the item that locks the inventory
    std::string lockCode;

private:
    void Confirm() override;

    CJ8UIEdit* m_confirm = nullptr;
};
