/*
 * Asks for a character's name and sends the deletion request when it matches. Open stores slot and
 * name and turns the procedure's buttons off; Cancel turns them on again. Confirm hides the window
 * but leaves them off while m_request is out, and Tick restores them if that runs out.
 */
#include "procedures/select/UICharDelete.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/SessionCommands.h"
#include "procedures/GameProcCharacterSelect.h"
#include "ui/ChildBinder.h"
#include "windows/shell/CommonTexts.h"

namespace
{

constexpr int32_t kTextExplanation = 332;

void UpdateButtons(bool enable)
{
    if (CGameProcCharacterSelect* procedure = CGameProcCharacterSelect::Active())
        procedure->UpdateButtons(enable);
}

}  // namespace

bool CUICharDelete::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUICharDelete");
    m_pEditName = bind.Edit("String_Name")
                      .On(UIMessage::EditEnter, [this] { Confirm(); })
                      .On(UIMessage::EditEscape, [this] { Cancel(); });
    bind.Text("String_Ref").Caption(GetTableString(kTextExplanation));
    bind.Button("Button_Ok").Caption(GetUIString(kTextOk)).OnClick([this] { Confirm(); });
    bind.Button("Button_Close").Caption(GetUIString(kTextCancel)).OnClick([this] { Cancel(); });
    return true;
}

void CUICharDelete::Tick()
{
    // Looked at before visibility, because Confirm has hidden the window by the time a request can
    // run out.
    if (m_request.HasRunOut())
        UpdateButtons(true);
    if (IsVisible())
        CJ8UIBase::Tick();
}

void CUICharDelete::Open(uint8_t slot, std::string_view name)
{
    SetVisible(true);
    m_iSlot = slot;
    m_strName = name;
    m_pEditName->SetFocus();
    UpdateButtons(false);
}

void CUICharDelete::Confirm()
{
    // The match is exact, capitals included. After a mismatch the window stays open with the typed
    // text, for another try.
    if (m_pEditName->GetString() != m_strName)
    {
        g_pMsgMgr->ShowWarning(kMessageBadName);
        return;
    }

    Send(Request(Command::ZoneEntry, CharSelectSub::Delete).U8(m_iSlot).Text8(m_strName));
    // Clears the edit field but not m_strName, which GetCharacterName still has to give once the
    // answer comes.
    Close();
    m_request.Restart();
}

void CUICharDelete::Cancel()
{
    // An empty name is how others can tell that the deletion was called off.
    m_strName.clear();
    Close();
    UpdateButtons(true);
}

void CUICharDelete::Close()
{
    SetVisible(false);
    m_pEditName->KillFocus();
    m_pEditName->SetString("");
}
