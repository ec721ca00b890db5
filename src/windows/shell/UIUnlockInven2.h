#pragma once

#include "ui/WindowId.h"
#include "windows/shell/PasswordWindow.h"

// Asks for the password of the locked inventory.
class CUIUnlockInven2 : public PasswordWindow
{
public:
    CUIUnlockInven2() : PasswordWindow(WindowId::UnlockInven2) {}

    bool Load(LoadContext& file) override;
    void Cancel() override;

private:
    void Confirm() override;
};
