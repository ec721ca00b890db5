/*
 * Photographs the automatic hunting window twice, first with its options filled and then with
 * looting slots added and two of its lists scrolled. The skills and items named in g_AutoHunt are
 * also put in the skill book and the bag.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "data/TableMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "windows/events/UIAuto2.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

namespace
{
TEST(Journey, GalleryOfHunting)
{
    Gallery gallery;
    g_pTableMgr->LoadGameTables(0);
    g_pTableMgr->LoadZoneAndTipTables(0);
    CMyPlayer me;
    CUIHandler windows;
    g_SkillBook.SetRow(0, 7001);
    for (int cell = 0; cell < 4; ++cell)
        g_SkillBook.SetRowItem(0, cell, 7101 + cell, 1);
    g_SkillBook.AddArt(art_code::kFirstFury, 7401);
    // Slots count up from 11, so 14003 lands in slot 14, where the character options below expect
    // it.
    for (int slot = 11; const int32_t item : {sample_item::kPotion, 14001, 14002, 14003, 12001, 3002, 3004})
        me.AddInvenItem(ItemAt(slot++, item, 10));

    AutoHuntOptions& options = g_AutoHunt.options;
    options = {};
    // The result is dropped: the call makes sure the window is there before the options are
    // filled.
    windows.GetUIAuto2();
    for (size_t i = 0; i < 3; ++i)
        options.skills.skills[i].itemId = 7101 + static_cast<int32_t>(i);
    options.technique.item.itemId = 7401;
    options.character.items = {ItemAt(11, sample_item::kPotion), {}, ItemAt(14, 14003)};
    options.looting.itemIds[0] = sample_item::kPelt;
    g_AutoHunt.secondsLeft = 5000;

    CUIAuto2& window = *windows.GetUIAuto2();
    window.SetVisible(true);
    gallery.Click(*gallery.Find("Btn_Slot_3", gallery.Find("base_skill_0")));
    gallery.Show("hunting", window);

    // A record is 21 bytes: one byte, 19 characters of time and a closing zero. The 126 digits are
    // 63 bytes, which makes three empty records after the two filled ones.
    const Bytes slots =
        Hex("01 '2026-03-05 14:30:00' 00  01 '2026-04-01 00:00:00' 00" + std::string(126, '0'));
    ByteReader in(slots);
    window.SetLootingSlots(in);
    window.SetVisible(true);
    for (const char* group : {"base_range_fury", "base_chr"})
    {
        // The wheel acts where the pointer is, so it goes just inside the group first.
        gallery.MoveMouse(gallery.Find(group)->GetPos() + Point{4, 4});
        for (int notch = 0; notch < 16; ++notch)
            gallery.Wheel(-1);
    }
    gallery.Show("hunting_scrolled", window);
}
}  // namespace
