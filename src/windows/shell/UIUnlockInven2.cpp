/*
 * Sends the typed password off to unlock the inventory, or closes the window on a cancel.
 */
#include "windows/shell/UIUnlockInven2.h"

#include "net/PacketFields.h"
#include "net/commands/TradeCommands.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"

namespace
{
constexpr int32_t kTexts[] = {350, 345, 342};
}

bool CUIUnlockInven2::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    Bind(ChildBinder(*this, "CUIUnlockInven2"), kTexts);
    return true;
}

void CUIUnlockInven2::Confirm()
{
    // An empty password is never sent. It is refused with a message only while m_request is unset;
    // otherwise the press does nothing.
    if (!m_input->GetString().empty())
        SendOnce(Request(Command::InvenLock, InvenLockSub::Unlock), m_input->GetString());
    else if (!m_request)
        Refuse(kMessageNoPassword);
}

void CUIUnlockInven2::Cancel()
{
    SetVisible(false);
}
