/*
 * Photographs the windows for making, exchanging, redressing and renaming items, the travel items
 * and the fight statistics. The test fills the bag at fixed slots, and Drop brings items from
 * there into a window. Press sends a control's message straight to its window, without the mouse.
 * Windows with several modes are opened anew for each picture, and the statistics are collected
 * before their window is shown.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "data/TableMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "ui/J8UIEdit.h"
#include "ui/UIEventScope.h"
#include "windows/crafting/UIItemChange.h"
#include "windows/crafting/UIItemChange2.h"
#include "windows/crafting/UIItemChangeDress.h"
#include "windows/crafting/UIItemChangeName.h"
#include "windows/crafting/UIItemFood.h"
#include "windows/crafting/UIItemPetRename.h"
#include "windows/crafting/UIItemProduction.h"
#include "windows/crafting/UIItem_Teleport.h"
#include "windows/crafting/UISynthesisDataView.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIHandler.h"
#include "world/WordFilter.h"
#include "world/player/MyPlayer.h"

using namespace sample_item;

namespace
{
void Press(CJ8UIBase& window, CJ8UIBase* control, UIMessage message = UIMessage::IconLeftPress)
{
    // The scope must last until the message has been handled, so it is a named variable and not a
    // temporary.
    const UIEventScope event(*control);
    window.ReceiveMessage(control, message);
}

void Press(CJ8UIBase& window, std::string_view control, UIMessage message = UIMessage::IconLeftPress)
{
    // Looks only where the window's own GetChildByID looks. For a control inside a nested base,
    // the caller finds it and uses the other overload.
    Press(window, window.GetChildByID(control), message);
}

void Drop(CUIItemWndBase& window, int slot, CJ8UIBase* area)
{
    // What is picked up is held by the item window class, not passed along, so the press has to
    // follow at once.
    CUIItemWndBase::PickUpItem(OwnIconAt(slot), PickMode::Bag);
    Press(window, area);
}

void ShowWorkshop(Gallery& gallery, std::string_view name, ProductionWnd& window, std::string_view category,
                  std::string_view recipe)
{
    window.SetVisible(true);
    gallery.Show(std::string(name) + "_empty", window);
    window.SetVisible(true);
    // A category is chosen before the recipe, since the recipe list belongs to it. Button_4 gets a
    // click, unlike the two areas.
    Press(window, category);
    Press(window, recipe);
    Press(window, "Button_4", UIMessage::Click);
    gallery.Show(name, window);
}

void TypeName(CJ8UIBase& window)
{
    // Both fields get the same name, so that the confirmation matches.
    for (const char* edit : {"EDIT_CHANGE", "EDIT_CONFIRM"})
        window.GetChildByID<CJ8UIEdit>(edit)->SetString("Nuri");
}

void ShowRenaming(Gallery& gallery, std::string_view name, CJ8UIBase& window)
{
    TypeName(window);
    gallery.Show(name, window);
}

TEST(Journey, GalleryOfTheWorkshop)
{
    Gallery gallery;
    CMyPlayer me;
    CUIHandler windows;
    CWordFilter filter;
    CPlayStats stats;
    g_pTableMgr->LoadGameTables(0);
    me.m_iLevel = 10;
    me.m_llMoney = 1'284'500;
    me.SetName("Mira");

    ItemInstance ring = ItemAt(14, kRing);
    ring.options[25] = 2;
    ring.options[26] = 1;
    ItemInstance disguised = ItemAt(15, kSword);
    // A sword that looks like a sabre, needed for the picture of restoring a look.
    disguised.appearanceId = kSabre;
    ItemInstance book = ItemAt(16, 11072);
    // Ten bytes are written over the start of the options, and the rest stay as ItemAt left them.
    std::ranges::copy(Hex("02 FA00 E600  03 7000 8000"), book.options.begin());
    // The braces copy the items, so their options and appearance have to be set above. The slots
    // given here are the ones the drops below refer to.
    for (const ItemInstance& item : {ItemAt(11, kSword), ItemAt(12, kSword), ItemAt(13, 11045, 2), ring,
                                     disguised, book, ItemAt(17, 11071), ItemAt(20, 4003, 14),
                                     ItemAt(21, 4001, 1), ItemAt(22, 4002, 9), ItemAt(23, kRuby, 3)})
        me.AddInvenItem(item);
    gallery.RunFor(1);

    // The forge window needs its kind before it is shown. The kitchen is a window of its own and
    // shares only the steps in ShowWorkshop.
    windows.GetUIItemProduction()->productionKind = 1;
    ShowWorkshop(gallery, "forge", *windows.GetUIItemProduction(), "Area_Big_List_0", "Area_Little_List_1");
    ShowWorkshop(gallery, "kitchen", *windows.GetUIItemFood(), "Area_0_0", "Area_1_1");

    CUIItemChange& exchange = *windows.GetUIItemChange();
    exchange.SetVisible(true);
    Drop(exchange, 11, exchange.GetChildByID("Area_item"));
    gallery.Show("exchange_item", exchange);
    CUIItemChange2& change = *windows.GetUIItemChange2();
    // The row is dereferenced, so item 11042 must be in the tables loaded above.
    change.Open(*ItemTable::Find(11042));
    Drop(change, 14, change.GetChildByID("Area_item"));
    gallery.Show("change_item", change);

    CUIItemChangeDress& dress = *windows.GetUIItemChangeDress();
    dress.Open(CUIItemChangeDress::Mode::TakeLook);
    gallery.Show("take_look_empty", dress);
    // Opened again after the empty picture, so that the drops meet a window in its starting state.
    dress.Open(CUIItemChangeDress::Mode::TakeLook);
    // The areas lie inside base_itemRegister, so they are looked up through it. Two equal swords
    // go to the first two, and the stack from slot 13 to the third.
    for (const auto& [slot, area] : {std::pair{11, "Area_0"}, {12, "Area_1"}, {13, "Area_2"}})
        Drop(dress, slot, dress.GetChildByID("base_itemRegister")->GetChildByID(area));
    gallery.Show("take_look", dress);
    dress.Open(CUIItemChangeDress::Mode::RestoreLook);
    Drop(dress, 15, dress.GetChildByID("base_result")->GetChildByID("Area_0"));
    gallery.Show("restore_look", dress);

    CUIItemChangeName& name = *windows.GetUIItemChangeName();
    name.Open(CUIItemChangeName::Mode::Character, 11061);
    ShowRenaming(gallery, "rename", name);
    // A second round from the start: the first picture was of the filled form, and this one is
    // confirmed to reach the question.
    name.Open(CUIItemChangeName::Mode::Character, 11061);
    TypeName(name);
    Press(name, "BTN_CONFIRM", UIMessage::Click);
    // Gives the answer to the name check by hand, which brings up the question.
    name.OnNameIsFree();
    gallery.Show("rename_question", name);
    CUIItemPetRename& petName = *windows.GetUIItemPetRename();
    // Both items are made just for this call and are not in the bag.
    petName.SetPet(ItemAt(10, kFox), ItemAt(11, 11063));
    petName.SetVisible(true);
    ShowRenaming(gallery, "rename_pet", petName);

    // The same window shows both items. It gets the item's row together with its slot, 16 for the
    // book and 17 for the leaf.
    for (const auto& [picture, slot] : {std::pair{"travel_book", 16}, {"travel_leaf", 17}})
    {
        CUIItem_Teleport& travel = *windows.GetUIItem_Teleport();
        travel.SetVisible(true);
        travel.SetItem(*OwnIconAt(slot)->GetRow(), slot);
        gallery.Frames(2);
        gallery.Show(picture, travel);
    }

    // The last argument is true only for the 31. The five blows, one of them 0, add up to 86.
    for (const int damage : {12, 18, 25, 0, 31})
        stats.AddDamage(true, CPlayStats::kBasicAttack, damage, damage > 30);
    for (const int damage : {4, 0, 6})
        stats.AddDamage(false, 7001, damage, false);
    stats.AddKill(true, CPlayStats::kBasicAttack);
    stats.AddMoney(1250);
    // Twelve different items, three of each, to give the item page a long list.
    for (const int32_t itemId :
         {kPelt, kRuby, kSword, kPotion, 4002, 4003, 11091, 11092, 3002, 2001, 2201, 2301})
        stats.AddItem(itemId, 3);
    CUISynthesisDataView& statistics = *windows.GetUISynthesisDataView();
    statistics.ShowGMMark();
    // The tab is counted up after its use, so the first picture shows Area_Tab_0 and the fourth
    // Area_Tab_3. The order of the names must follow that of the tabs.
    for (int tab = 0; const char* picture :
                      {"statistics_fights", "statistics_hunting", "statistics_items", "statistics_skills"})
    {
        statistics.SetVisible(true);
        Press(statistics, "Area_Tab_" + std::to_string(tab++));
        gallery.Frames(2);
        gallery.Show(picture, statistics);
    }
}
}  // namespace
