/*
 * Locks the inventory with a password that has to be typed the same way twice. Confirm compares
 * the two fields and sends the password with the slot of the padlock item; Cancel gives that item
 * back and hides the window. The lock code is written to the chat separately, without any window.
 */
#include "windows/shell/UILockInven2.h"

#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/TradeCommands.h"
#include "ui/ChildBinder.h"
#include "windows/chat/ChatMgr.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "world/SecondInventory.h"

namespace
{
constexpr int32_t kTexts[] = {350, 346, 347, 369, 370, 348};
constexpr int32_t kTableTextLockCode = 490;

void MoveFocusTo(CJ8UIEdit& edit)
{
    edit.SetFocus();
    edit.SetCaretToEnd();
}
}  // namespace

bool CUILockInven2::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUILockInven2");
    Bind(bind, kTexts);
    m_confirm = BindEdit(bind, "Edit_Confirm");
    // Tab goes back and forth between the two fields.
    Listen(*m_input, UIMessage::EditTab, [this] { MoveFocusTo(*m_confirm); });
    Listen(*m_confirm, UIMessage::EditTab, [this] { MoveFocusTo(*m_input); });
    return true;
}

void CUILockInven2::Confirm()
{
    const std::string& password = m_confirm->GetString();
    // If the item has gone, there is nothing to lock with, and the window closes. The comparison
    // comes before the check for an empty password: "ab" and nothing differ, while two empty
    // fields are equal and get the other message.
    if (!m_padlock.Item())
        Cancel();
    else if (password != m_input->GetString())
        Refuse(kMessagePasswordsDiffer);
    else if (password.empty())
        Refuse(kMessageNoPassword);
    else
        SendOnce(Request(Command::InvenLock, InvenLockSub::Lock).U16(m_padlock.Item()->slot), password);
}

void CUILockInven2::Cancel()
{
    m_padlock.GiveBack();
    SetVisible(false);
}

void CUILockInven2::ShowLockNotice()
{
    const StringTableRow* words = g_StringTable.Find(kTableTextLockCode);
    // Without a code or without its text in the table, nothing is written.
    if (g_SecondInventory.lockCode.empty() || !words)
        return;

    const std::string rule = "========================================";
    for (const std::string& line : {rule, words->text + "  " + g_SecondInventory.lockCode, rule})
        g_pUIHandler->GetChatMgr()->AddChatLine(ChatLineKind::System, line, chat_colour::kLightRed);
}
