/*
 * Photographs the crafting windows, most of them once empty and once with items in them. The bag
 * is filled at the start, and the later steps name items by bag slot, so the slot numbers there
 * have to match that list. Items reach a window either through TakeItem or through Drop, which
 * plays a drag from the bag.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "data/TableMgr.h"
#include "input/LocalInput.h"
#include "tests/support/TestItems.h"
#include "ui/UIMsgBox.h"
#include "windows/crafting/UIItemCube.h"
#include "windows/crafting/UIItemDelete.h"
#include "windows/crafting/UIItemHandover.h"
#include "windows/crafting/UIItemMaking.h"
#include "windows/crafting/UIItemMix.h"
#include "windows/crafting/UIItemMix_List.h"
#include "windows/crafting/UIItemRags.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

using namespace sample_item;

namespace
{
// Puts the item of a bag slot on a named area as a player would, but without running a frame: the
// pointer is set, the icon is picked up and the press is sent straight to the window. The pointer
// has to be in place before the press, as the offset chooses the spot within the area. It goes
// back to the corner at the end, so that it does not hover over the window in the picture. The
// area must exist in the window and the slot must hold an item, as neither is checked.
void Drop(CUIItemWndBase& window, int slot, std::string_view area, Point offset = {})
{
    const Point point = window.GetChildByID(area)->GetPos() + offset;
    g_pLocalInput->SetMousePos(point.x, point.y);
    CUIItemWndBase::PickUpItem(OwnIconAt(slot), PickMode::Bag);
    window.ReceiveMessage(window.GetChildByID(area), UIMessage::IconLeftPress);
    g_pLocalInput->SetMousePos(0, 0);
}

TEST(Journey, GalleryOfMaking)
{
    Gallery gallery;
    g_pTableMgr->LoadGameTables(0);
    CMyPlayer me;
    CUIHandler windows;
    me.m_llMoney = 1'284'500;

    ItemInstance cap = ItemAt(11, 11101);
    cap.options = {12, 12, 1};
    for (const ItemInstance& item :
         {cap, ItemAt(12, 11102), ItemAt(13, kRuby, 4), ItemAt(14, 4003, 20), ItemAt(15, 4002, 20),
          ItemAt(16, 11082, 2), ItemAt(17, 10001), ItemAt(18, 11084, 2), ItemAt(19, kPelt, 3),
          ItemAt(20, 11091, 5), ItemAt(21, kSword), ItemAt(22, kSpear), ItemAt(23, 10042)})
        me.AddInvenItem(item);
    gallery.RunFor(1);

    CUIItemMaking& making = *windows.GetUIItemMaking();
    for (const int mode : {0, 1, 2, 3})
    {
        // Needed on each pass, because Show hides the window after its picture.
        making.SetVisible(true);
        making.SetMode(mode);
        gallery.Show(fmt::format("make_{}_empty", mode), making);
    }
    const auto showFilled = [&](std::string_view name, int mode, std::initializer_list<int> slots) {
        making.SetVisible(true);
        making.SetMode(mode);
        for (const int slot : slots)
            making.TakeItem(*OwnIconAt(slot));
        g_pMsgBox->Close(BoxAnswer::Ok);  // which tells the recipe
        gallery.Show(name, making);
    };
    // The slots are taken in this order: the rubies of 13 first, then the materials of 14, 15 and
    // 16.
    showFilled("make", 0, {13, 14, 15, 16});
    showFilled("make_jewels", 2, {17, 14, 15, 16, 18});

    CUIItemHandover& handover = *windows.GetUIItemHandover();
    handover.SetVisible(true);
    gallery.Show("hand_over_empty", handover);
    handover.SetVisible(true);
    Drop(handover, 11, "Area_BeforeItem");
    Drop(handover, 12, "Area_AfterItem");
    gallery.Show("hand_over", handover);

    CUIItemMix_List& list = *windows.GetUIItemMix_List();
    list.SetVisible(true);
    // The press goes directly to the list's MouseProc, at the middle of the row.
    const Point row = list.GetChildByID("Area_7")->GetRegion().Center();
    list.MouseProc(mouse::kLeftPress, row, row);
    gallery.Show("mixtures", list);
    list.SetVisible(false);
    CUIItemMix& mix = *windows.GetUIItemMix();
    mix.Open(1);
    gallery.Show("mix_empty", mix);
    mix.SetVisible(false);
    mix.Open(1);
    Drop(mix, 19, "Area_0");
    Drop(mix, 15, "Area_1");
    mix.ShowResult(ItemAt(0, 11084));
    gallery.Show("mix", mix);
    mix.SetVisible(false);

    CUIItemCube& cube = *windows.GetUIItemCube();
    cube.SetVisible(true);
    gallery.Show("cube_empty", cube);
    cube.SetVisible(true);
    Drop(cube, 20, "area_item", {70, 40});
    cube.TakeItem(*OwnIconAt(11));
    gallery.Show("cube", cube);
    cube.SetVisible(false);

    CUIItemRags& rags = *windows.GetUIItemRags();
    rags.SetVisible(true);
    gallery.Show("rags_empty", rags);
    rags.SetVisible(true);
    // Both pieces go to the same area, so the offsets have to differ for them to land in different
    // places.
    Drop(rags, 19, "Area_Slot", {5, 5});
    Drop(rags, 15, "Area_Slot", {70, 40});
    gallery.Show("rags", rags);

    CUIItemDelete& disposal = *windows.GetUIItemDelete();
    disposal.SetVisible(true);
    gallery.Show("disposal_empty", disposal);
    disposal.SetVisible(true);
    // Slots 21, 22 and 23 go to the offsets 5, 37 and 69 in both directions, a diagonal in steps
    // of 32 pixels.
    for (const int i : {0, 1, 2})
        Drop(disposal, 21 + i, "Area_Slot", {5 + 32 * i, 5 + 32 * i});
    gallery.Show("disposal", disposal);
}
}  // namespace
