/*
 * Holds the rules that the item and its materials share in an upgrade: what may be placed
 * together, when work may start, and how the filled cells become a request. Closing, cancelling
 * and losing an item all end in SetVisible.
 */
#include "windows/crafting/UpgradeWnd.h"

#include "data/CommonMessages.h"
#include "windows/items/OwnItems.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kFrameCount = 16;
constexpr float kSecondsPerFrame = 0.125f;
}  // namespace

void UpgradeWnd::BindEffect(const ChildBinder& bind)
{
    AddEffectRow(0, kSecondsPerFrame, bind.Images<kFrameCount>("Image_%d"));
}

void UpgradeWnd::SetVisible(bool visible)
{
    // Read before the base call, since hiding could end the effect and leave nothing to tell.
    const bool breaksOff = !visible && IsEffectRunning();
    CraftingWnd::SetVisible(visible);
    if (breaksOff)
        Refuse(kMessageBrokenOff);
}

void UpgradeWnd::OnItemLost()
{
    EndWork();
    SetVisible(false);
}

void UpgradeWnd::OnTakenOut()
{
    // Materials without a main item have nothing to go into, so they go back too.
    if (!ItemIn(kMain))
        for (PlacedItem& cell : m_cells)
            cell.GiveBack();
}

// ---- The materials

int UpgradeWnd::CountMaterials() const
{
    int count = 0;
    for (int cell = kFirstMaterial; cell <= kLastMaterial; ++cell)
        count += ItemIn(cell) ? 1 : 0;
    return count;
}

bool UpgradeWnd::FitsOtherMaterials(int32_t itemId) const
{
    for (int cell = kFirstMaterial; cell <= kLastMaterial; ++cell)
        if (ItemIn(cell) && ItemIn(cell)->itemId != itemId)
            return false;
    return true;
}

bool UpgradeWnd::MayStart() const
{
    if (GetCost() > g_pMyPlayer->m_llMoney)
        return Refuse(kMessageNotEnoughMoney);
    return (ItemIn(kMain) && CountMaterials() > 0) || Refuse(kMessageNotEnoughToWorkOn);
}

ByteWriter UpgradeWnd::UpgradeRequest(ItemCraftSub sub) const
{
    ByteWriter request = Request(Command::ItemCraft, sub);
    // The count must equal the slots that follow: cells 1 and 3 filled give 2 and two slots.
    request.U16(SlotIn(kMain)).U8(static_cast<uint8_t>(CountMaterials()));
    for (int cell = kFirstMaterial; cell <= kLastMaterial; ++cell)
        if (ItemIn(cell))
            request.U16(SlotIn(cell));
    return request;
}
