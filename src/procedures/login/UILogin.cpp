/*
 * Binds the controls of the log-in window and hands a complete account and password to the log-in
 * procedure. The login button and Enter in either field both lead to DoLogin, which checks the
 * input, sends it, and only then records it in the global account data. SaveRememberedId later
 * works from that global data and not from the fields. During an automatic log-in the window
 * exists but is not drawn.
 */
#include "procedures/login/UILogin.h"

#include "data/Texts.h"
#include "procedures/GameProcLogin.h"
#include "procedures/ModelCharactor.h"
#include "settings/Account.h"
#include "settings/OptionMgr.h"
#include "ui/ChildBinder.h"
#include "windows/shell/CommonTexts.h"

namespace
{

constexpr int kMaxFieldLength = 20;

constexpr int32_t kUIStringAccount = 9;
constexpr int32_t kUIStringPassword = 10;
constexpr int32_t kUIStringExit = 13;
constexpr int32_t kUIStringTitle = 14;
constexpr int32_t kUIStringRemember = 1012;
constexpr int32_t kUIStringHomepage = 1013;

void FocusAtEnd(CJ8UIEdit& field)
{
    field.SetFocus();
    field.SetCaretToEnd();
}

void Quit()
{
    if (!CJ8UIEdit::IsComposing())
    {
        FlushCharacterModelCaches();
        FlushNpcModelCaches();
    }
    platform::RequestQuit();
}

}  // namespace

bool CUILogin::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind = ChildBinder(*this, "CUILogin").Optional();
    // The handler reads m_password when the key is pressed, so it does not matter that the field
    // is bound only on the next line.
    m_account = bind.Edit("edit_id").On(UIMessage::EditTab, [this] { FocusAtEnd(*m_password); });
    m_password = bind.Edit("edit_pw").On(UIMessage::EditTab, [this] { FocusAtEnd(*m_account); });
    for (CJ8UIEdit* field : {m_account, m_password})
    {
        field->SetMaxLength(kMaxFieldLength);
        Listen(*field, UIMessage::EditEnter, [this] { DoLogin(); });
        Listen(*field, UIMessage::EditEscape, Quit);
    }

    bind.Button("Button_Login").Caption(GetUIString(kTextOk)).OnClick([this] { DoLogin(); });
    bind.Button("Button_Exit").Caption(GetUIString(kUIStringExit)).OnClick([] {
        if (!CJ8UIEdit::IsComposing())
            Quit();
    });
    bind.Button("Button_homepage").Caption(GetUIString(kUIStringHomepage));
    m_remember = bind.Button("Button_restoreID");
    m_remember->SetTooltipText(GetUIString(kUIStringRemember));

    const ChildBinder labels = bind.Within("Base");
    labels.Text("uitext_0").Caption(GetUIString(kUIStringTitle));
    labels.Text("uitext_1").Caption(GetUIString(kUIStringAccount));
    labels.Text("uitext_2").Caption(GetUIString(kUIStringPassword));
    labels.Text("string_check").Caption(GetUIString(kUIStringRemember));
    SetVisible(true);

    const std::string remembered = g_pOptionMgr->GetID();
    // The settings hold an empty id when the player did not want to be remembered, so the id
    // itself also tells the state of the button.
    m_remember->SetChecked(!remembered.empty());
    // After a silent log-in it is known too.
    m_account->SetString(g_strAccount.empty() ? remembered : g_strAccount);
    FocusEmptyField();
    return true;
}

void CUILogin::Render()
{
    if (!g_bAutoLogin)
        CJ8UIBase::Render();
}

void CUILogin::FocusEmptyField()
{
    FocusAtEnd(m_account->GetString().empty() ? *m_account : *m_password);
}

void CUILogin::ClearPassword()
{
    m_password->SetString("");
}

void CUILogin::SaveRememberedId() const
{
    // Takes the account of the last attempt that was sent, whatever has been typed into the field
    // since.
    g_pOptionMgr->SetID(m_remember->IsChecked() ? g_strAccount : "");
    g_pOptionMgr->Save();
}

void CUILogin::DoLogin()
{
    // The first empty field gets the focus and nothing is sent. The account is looked at before
    // the password.
    for (CJ8UIEdit* field : {m_account, m_password})
    {
        if (field->GetString().empty())
        {
            field->SetFocus();
            return;
        }
    }

    // Once the log-in is accepted, the window lingers through the fade.
    CGameProcLogin* procedure = CGameProc::s_pProcLogin;
    // RequestProcedure changes s_pProcNext at once, but s_pProcActive changes only at the switch
    // itself. During the fade-out the log-in is thus still the active procedure, and only the
    // second test stops another attempt.
    if (CGameProc::s_pProcActive != procedure || CGameProc::s_pProcNext != procedure)
        return;

    // Copies, so that what is recorded below is exactly what was sent.
    const std::string account = m_account->GetString();
    const std::string password = m_password->GetString();
    m_account->KillFocus();
    m_password->KillFocus();
    // An attempt that comes too early must not change whom the one under way logs in.
    if (!procedure->SendPortalLoginMD(account, password))
        return;
    g_strAccount = account;
    g_strLoginKey = g_strPassword = password;
    g_bLoginKeyKept = false;
}
