#pragma once

#include "ui/J8UIBase.h"

class CJ8UIButton;
class CJ8UIEdit;

// Takes the account and the password.
class CUILogin : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void Render() override;

    // The account's while that is missing, or else the password's, so that a password is never typed in
    // clear.
    void FocusEmptyField();
    void ClearPassword();
    // Stores the account in the settings when the player asked for that, and otherwise removes it.
    void SaveRememberedId() const;

private:
    void DoLogin();

    CJ8UIEdit* m_account = nullptr;
    CJ8UIEdit* m_password = nullptr;
    CJ8UIButton* m_remember = nullptr;
};
