/*
 * Runs one dialog for two tasks, creating a group and renaming one, and passes the accepted name
 * to the messenger. Setup() picks the task and fills the edit field. Enter and the OK button share
 * one path through Confirm(), and the dialog hides only if that succeeds. Every hiding, by
 * confirmation or cancel, reports back through OnDialogClosed().
 */
#include "windows/messenger/UIMSNRegroupName.h"

#include "data/MessageArg.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/messenger/MessengerText.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/shell/CommonTexts.h"
#include "world/WordFilter.h"

namespace
{
constexpr int kMaxTypedBytes = 20;

constexpr int32_t kTextRename = 170;
constexpr int32_t kTextNewGroup = 171;

// Refuses what the word filter catches and also the text that the messenger list shows for
// ungrouped friends, so that no named group can look like that one.
bool IsAllowed(const std::string& name)
{
    const std::string reserved = MessageArg(std::string_view()).PutInto(GetMessageText(kMessageUngrouped));
    return !g_pWordFilter->Check(name) && name != reserved;
}
}  // namespace

bool CUIMSNRegroupName::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMSNRegroupName");
    m_newTitle = bind.Image("Image_New");
    m_renameTitle = bind.Image("Image_Change");
    bind.Within(*m_newTitle).Text("uitext_0").Caption(GetUIString(kTextNewGroup));
    bind.Within(*m_renameTitle).Text("uitext_1").Caption(GetUIString(kTextRename));
    const auto confirm = [this] {
        if (Confirm())
            SetVisible(false);
    };
    m_name = bind.Edit("Edit_Groupname").On(UIMessage::EditEnter, confirm);
    m_name->SetMaxLength(kMaxTypedBytes);
    m_ok = bind.Button("Button_OK").Caption(GetUIString(kTextOk)).OnClick(confirm);
    bind.Button("Button_Cancel").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); });
    return true;
}

void CUIMSNRegroupName::Setup(bool newGroup, std::string_view name)
{
    m_newGroup = newGroup;
    m_oldName = name;
    m_newTitle->SetVisible(newGroup);
    m_renameTitle->SetVisible(!newGroup);
    m_name->SetString(name);
    m_name->SetCaretToEnd();
}

bool CUIMSNRegroupName::Confirm()
{
    const std::string name = m_name->GetString();
    // An empty or unchanged name keeps the dialog open without a message.
    if (name.empty() || (!m_newGroup && name == m_oldName))
        return false;
    if (!IsAllowed(name))
    {
        g_pMsgMgr->ShowString(DisplayKind::Box, GetTableString(kTextBannedWord));
        return false;
    }
    // The messenger finds the group to rename by m_oldName, which therefore keeps the name given
    // to Setup().
    if (m_newGroup)
        m_messenger.CreateGroup(name);
    else
        m_messenger.RenameGroup(m_oldName, name);
    return true;
}

void CUIMSNRegroupName::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (visible)
        return m_name->SetFocus();
    m_name->KillFocus();
    m_messenger.OnDialogClosed();
}

MouseResult CUIMSNRegroupName::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // With nothing typed, the OK button is held in its normal state and gets no mouse input. Enter
    // does not pass here, so Confirm() tests for an empty name itself.
    if (m_name->GetString().empty() && m_ok->IsIn(point))
    {
        m_ok->SetState(UIState::Normal);
        return kMouseTaken;
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIMSNRegroupName::Tick()
{
    if (IsVisible())
        CJ8UIBase::Tick();
}
