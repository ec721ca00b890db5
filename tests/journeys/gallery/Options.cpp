/*
 * Photographs the option windows, the calendar, the gourd window, the presence check and the
 * battle realms. The option windows are just shown, while the others are first given the data that
 * the game would send or the player would put in. The hotkeys are loaded before the windows are
 * made.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "input/HotkeyMgr.h"
#include "tests/support/TestItems.h"
#include "windows/character/UIAutoPassword.h"
#include "windows/character/UIBattleRealm.h"
#include "windows/character/UIBottle.h"
#include "windows/character/UIDisplayOption.h"
#include "windows/character/UIGameOption.h"
#include "windows/character/UIGraphicOption.h"
#include "windows/character/UIHotkeyOption.h"
#include "windows/character/UIMemorial.h"
#include "windows/character/UIOption.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kGourd = 12001;
constexpr int32_t kWine = 12003;

TEST(Journey, GalleryOfOptions)
{
    Gallery gallery;
    CMyPlayer me;
    g_HotkeyMgr.LoadFile(kDefaultHotkeyFile);
    CUIHandler ui;
    const auto show = [&](std::string_view name, CJ8UIBase* window) {
        window->SetVisible(true);
        gallery.Show(name, *window);
    };
    show("options", ui.GetUIOption());
    show("options_display", ui.GetUIDisplayOption());
    show("options_game", ui.GetUIGameOption());
    show("options_graphics", ui.GetUIGraphicOption());
    show("options_hotkeys", ui.GetUIHotkeyOption());

    CUIMemorial& calendar = *ui.GetUIMemorial();
    // Fields that are left out keep their defaults, so the first day has neither a row nor a name
    // of its own.
    const CUIMemorial::Day days[] = {{.month = 3, .day = 14},
                                     {.row = 2, .month = 12, .day = 24, .name = "Sora's birthday"}};
    calendar.OnList(days);
    gallery.Show("calendar", calendar);

    ItemInstance gourd = ItemAt(11, kGourd);
    // Set before the gourd is added to the bag, so that the bag and SetBottle are given the same
    // item.
    gourd.options[1] = 0x10;
    me.AddInvenItem(gourd);
    me.AddInvenItem(ItemAt(12, kWine, 3));
    me.AddInvenItem(ItemAt(13, sample_item::kPotion, 20));
    CUIBottle& bottle = *ui.GetUIBottle();
    bottle.SetBottle(gourd);
    bottle.SetVisible(true);
    // These are the bag slots of the wine and the potions added above; an icon has to be there, as
    // the pointer is used unchecked.
    for (const int slot : {12, 13})
        bottle.TakeItem(*OwnIconAt(slot));
    gallery.Show("bottle", bottle);

    ui.GetUIAutoPassword()->ShowChallenge(4711, 1, 3, 90);
    gallery.Show("are_you_there", *ui.GetUIAutoPassword());

    CUIBattleRealm& realms = *ui.GetUIBattleRealm();
    // Realms 1 and 4 are given owners, and the others are left out of the list.
    const CUIBattleRealm::Owner owners[] = {{1, "White Peak"}, {4, "Mist Walkers"}};
    realms.ShowOwners(owners);
    realms.SetVisible(true);
    realms.SetRegenTime(1, {2026, 12, 26, 21, 30});
    gallery.Show("battle_realms", realms);
}
}  // namespace
