/*
 * Pictures the figure window and the character sheet, each on the character page and on the pet
 * page. CharacterGallery prepares the tables, the camera and a dressed player, and the test then
 * fills in the values for the sheet. Show hides a window after its picture, so SetVisible comes
 * again before each further one.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "data/TableMgr.h"
#include "procedures/select/SelectStage.h"
#include "tests/support/TestItems.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIChr_View.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

using namespace sample_item;

namespace
{
// A gallery with the game's tables, its windows and a dressed swordsman.
struct CharacterGallery : Gallery
{
    CharacterGallery()
    {
        // The members are already built when this body runs, so the tables are loaded after the
        // stage, the player and the windows exist.
        g_pTableMgr->LoadGameTables(0);
        // A figure is drawn with some scene's camera set.
        stage.SetMode(SelectMode::Select);
        stage.TickCamera();
        me.m_iClass = 53;
        me.m_iLevel = 12;
        for (const ItemInstance& item :
             {ItemAt(0, 2101), ItemAt(2, kJerkin), ItemAt(3, kSword), ItemAt(10, kFox)})
            me.AddInvenItem(item);
    }

    // Members are destroyed in reverse order: the windows go first, then the player and the stage,
    // and the checks in the destructor of Gallery come last.
    SelectStage stage;
    CMyPlayer me;
    CUIHandler windows;
};

TEST(Journey, GalleryOfCharacter)
{
    CharacterGallery gallery;
    CUIChr_View& view = *g_pUIHandler->GetUIChr_View();
    view.SetPos(400, 200);  // away from the bars of the player and the pet
    view.SetPage(CharacterPage::Character);
    view.ShowMyCharacter();
    view.SetVisible(true);
    gallery.Frames(10);
    gallery.Show("figure", view);

    view.SetPage(CharacterPage::Pet);
    view.UpdatePet();
    view.SetVisible(true);
    gallery.Frames(10);
    gallery.Show("figure_pet", view);

    gallery.me.m_strName = "Haneul";
    gallery.me.m_info.attributes = {24, 19, 15, 11, 10, 10};
    gallery.me.m_info.statPoints = {3, 2};
    gallery.me.m_attributeBonuses = {4, 0, 2, 0, 0, 0};
    gallery.me.m_status.attackMin = 31;
    gallery.me.m_status.attackMax = 44;
    CUICharacterInfo& sheet = *g_pUIHandler->GetUICharacterInfo();
    sheet.SetCalendarText(12, true);
    sheet.SetVisible(true);
    gallery.Frames(10);
    gallery.Show("character_sheet", sheet);
    sheet.SetPage(CharacterPage::Pet);
    sheet.SetVisible(true);
    gallery.Frames(10);
    // The button is clicked only after the pet page has been made visible and has run its frames.
    gallery.Click("Button_3");
    gallery.Show("character_sheet_pet", sheet);
}
}  // namespace
