/*
 * Collects items from the bag in a list and sends them off together to be made into rags.
 */
#include "windows/crafting/UIItemRags.h"

#include "data/CommonMessages.h"
#include "net/commands/NpcServiceCommands.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "world/items/ItemKinds.h"

namespace
{
constexpr int32_t kTextTitle = 406;
constexpr Point kPlace{300, 300};
}  // namespace

CUIItemRags::CUIItemRags() : ItemListWnd(2, PickMode::Rags) {}

bool CUIItemRags::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    BindControls({*this, "CUIItemRags"}, kTextTitle);
    return true;
}

void CUIItemRags::SetVisible(bool visible)
{
    // Only a window that was hidden is put in its place; showing an open one again leaves it where
    // it is.
    if (visible && !IsVisible())
        SetPos(kPlace);
    ItemListWnd::SetVisible(visible);
}

bool CUIItemRags::MayList(uint8_t kind) const
{
    // Weapons are let in before the second trait is looked at, so even a disposable weapon may be
    // listed, while any other disposable item is refused.
    const ItemKind& is = KindOf(kind);
    return is.Is(item_trait::kWeapon) || !is.Is(item_trait::kDisposable) || Refuse(kMessageDoesNotGoThere);
}

void CUIItemRags::OnOK()
{
    ByteWriter body = Request(Command::NpcService, NpcServiceSub::Rags);
    request.SendCommand(PutList(body));
}
