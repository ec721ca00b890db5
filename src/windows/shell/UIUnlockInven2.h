#pragma once

#include "windows/shell/PasswordWindow.h"

// Asks for the password of the locked inventory.
class CUIUnlockInven2 : public PasswordWindow
{
public:
    bool Load(LoadContext& file) override;
    void Cancel() override;

private:
    void Confirm() override;
};
