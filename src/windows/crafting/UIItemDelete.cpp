/*
 * Gathers disposable items in a list, asks the player on OK and then sends the list to be deleted.
 * The window stays open until the message that follows a successful sending is answered.
 */
#include "windows/crafting/UIItemDelete.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "net/EntryWait.h"
#include "net/commands/NpcServiceCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemKinds.h"

namespace
{
constexpr int32_t kTextTitle = 405;
constexpr int32_t kMessageAsk = 30065;
constexpr int32_t kMessageSent = 30066;
constexpr int kDistanceToBag = 50;
}  // namespace

CUIItemDelete::CUIItemDelete() : ItemListWnd(5, PickMode::Delete) {}

bool CUIItemDelete::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    BindControls({*this, "CUIItemDelete"}, kTextTitle);
    return true;
}

void CUIItemDelete::SetVisible(bool visible)
{
    if (visible && !IsVisible())
    {
        const Rect& bag = g_pUIHandler->GetInventory()->GetRegion();
        // Left of the bag with a gap of 50, both centred on the same height. For a bag at 600, 100
        // with a height of 400, a window of 200 by 300 goes to 350, 150.
        SetPos(bag.left - GetWidth() - kDistanceToBag, bag.top + bag.Height() / 2 - GetHeight() / 2);
    }
    ItemListWnd::SetVisible(visible);
}

bool CUIItemDelete::MayList(uint8_t kind) const
{
    return KindOf(kind).Is(item_trait::kDisposable) || Refuse(kMessageCannotDispose);
}

void CUIItemDelete::OnOK()
{
    if (!IsEmpty())
        AskYesNo(*this, kMessageAsk, {}, IfStillThere(m_cells, [this] { SendList(); }));
}

void CUIItemDelete::SendList()
{
    ByteWriter request = Request(Command::NpcService, NpcServiceSub::DeleteItems);
    // The window may be gone by the time the box is answered, so the callback holds a UIRef and
    // tests it.
    if (SendCommand(PutList(request)))
        g_pMsgMgr->ShowMessage(kMessageSent, {}, kMessageOwnColour, BoxStyle::Ok,
                               [window = UIRef<>(this)](BoxAnswer) {
                                   if (window)
                                       window->SetVisible(false);
                               });
}
