/*
 * Photographs the smith's windows, first empty in many cases and then holding items from the
 * player's bag. The test fills the bag at fixed slots, and the lists of numbers given to ShowBoth
 * and ShowFilled are those slots. These helpers hand over the icons with TakeItem, while Drop
 * picks an icon up and presses a chosen area. Modes and base items are set before the helper that
 * takes the picture.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "tests/support/TestItems.h"
#include "windows/crafting/UIItemMakingInv.h"
#include "windows/crafting/UIItemPetUpgrade.h"
#include "windows/crafting/UIItemSocket.h"
#include "windows/crafting/UIItemUpgrade.h"
#include "windows/crafting/UIItemUpgradeInv.h"
#include "windows/crafting/UIItemUpgradeSocket.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

using namespace sample_item;

namespace
{
// With these items of the bag in it.
void ShowFilled(Gallery& gallery, std::string_view name, CUIItemWndBase& window,
                const std::vector<int>& slots)
{
    window.SetVisible(true);
    // Each slot must hold an item, because its icon is dereferenced. The order of the slots is the
    // order in which the window receives them.
    for (const int slot : slots)
        window.TakeItem(*OwnIconAt(slot));
    gallery.Show(name, window);
}

void ShowBoth(Gallery& gallery, std::string_view name, CUIItemWndBase& window, const std::vector<int>& slots)
{
    window.SetVisible(true);
    // The empty picture has to come first, since nothing here takes the items out again.
    gallery.Show(fmt::format("{}_empty", name), window);
    ShowFilled(gallery, name, window, slots);
}

void Drop(CUIItemWndBase& window, int slot, std::string_view area)
{
    // The picked up icon is not passed to the window. The static call has to come first, so that
    // the press finds something in hand.
    CUIItemWndBase::PickUpItem(OwnIconAt(slot), PickMode::Bag);
    window.ReceiveMessage(window.GetChildByID(area), UIMessage::IconLeftPress);
}

TEST(Journey, GalleryOfTheSmith)
{
    Gallery gallery;
    CMyPlayer me;
    CUIHandler windows;
    me.m_iLevel = 10;
    me.m_llMoney = 1'284'500;

    ItemInstance sword = ItemAt(11, kSword);
    sword.options = {1, 12, 12};
    ItemInstance cap = ItemAt(12, 11101);
    cap.options[15] = 3;
    cap.options[16] = 20;
    cap.options[17] = 21;
    cap.options[18] = 22;
    ItemInstance pet = ItemAt(13, kFox);
    pet.grade = 30;
    ItemInstance ring = ItemAt(14, kRing);
    ring.options[25] = 1;
    // The braces copy the items, so options and grades must be set before this loop. Later changes
    // to sword or cap would not reach the bag.
    for (const ItemInstance& item :
         {sword, cap, pet, ring, ItemAt(15, kJerkin), ItemAt(20, kRuby, 12), ItemAt(21, 11001, 3),
          ItemAt(22, 11003, 2), ItemAt(23, 13, 5), ItemAt(24, 11031, 2), ItemAt(25, 11011, 4),
          ItemAt(26, 20, 2), ItemAt(27, 11021, 2), ItemAt(28, 11023, 2), ItemAt(29, 11024, 2),
          ItemAt(30, 11026, 2)})
        me.AddInvenItem(item);
    gallery.RunFor(1);

    CUIItemUpgrade& upgrade = *windows.GetUIItemUpgrade();
    // Slot 20 is listed twice, so the window is offered the stack of 12 rubies two times.
    ShowBoth(gallery, "upgrade", upgrade, {11, 20, 20, 21, 22});
    upgrade.SetMode(1);
    ShowFilled(gallery, "upgrade_appraised", upgrade, {14, 23});

    CUIItemPetUpgrade& petUpgrade = *windows.GetUIItemPetUpgrade();
    petUpgrade.SetVisible(true);
    // The pet and the stack from slot 24 go to areas chosen by name, with Area_Item1 left alone.
    Drop(petUpgrade, 13, "Area_Item0");
    Drop(petUpgrade, 24, "Area_Item2");
    gallery.Show("upgrade_pet", petUpgrade);

    ShowBoth(gallery, "take_stones_out", *windows.GetUIItemUpgradeInv(), {11, 25});
    ShowBoth(gallery, "melt", *windows.GetUIItemMakingInv(), {15, 25});

    CUIItemSocket& option = *windows.GetUIItemSocket();
    // The sword is set as the base by its own call, so the list below names only what is added to
    // it.
    option.SetBaseItem(OwnIconAt(11));
    ShowFilled(gallery, "add_option", option, {26});

    CUIItemUpgradeSocket& sockets = *windows.GetUIItemUpgradeSocket();
    sockets.SetMode(0);
    ShowBoth(gallery, "open_socket", sockets, {12, 27});
    // The same window and cap serve both modes. The mode is changed before ShowBoth, so that its
    // empty picture shows the new one too.
    sockets.SetMode(1);
    ShowBoth(gallery, "change_options", sockets, {12, 28, 29, 30});
}
}  // namespace
