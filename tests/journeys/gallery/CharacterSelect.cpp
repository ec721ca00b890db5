/*
 * Pictures the windows of character selection, from the buttons to the choice of a faction. The
 * name panel is used twice, first for a character with a house and then for one about to be
 * deleted, whose countdown is also checked as text. The stage needs its mode, camera and lights
 * set before the panel is drawn.
 */
#include "base/Clock.h"
#include "procedures/select/SelectStage.h"
#include "procedures/select/UICharDelete.h"
#include "procedures/select/UICharSelectButtons.h"
#include "procedures/select/UICharSelectName.h"
#include "procedures/select/UICharSelectRotate.h"
#include "procedures/select/UICharacterDetail.h"
#include "procedures/select/UISelectFaction.h"
#include "tests/journeys/gallery/Gallery.h"
#include "ui/UIMsgBox.h"
#include "world/characters/Player.h"

TEST(Journey, GalleryOfCharacterSelect)
{
    Gallery gallery;
    gallery.Show("select_buttons", gallery.Open<CUICharSelectButtons>("UI\\ui_ChrSelectBtn.uif"));
    gallery.Show("select_rotate", gallery.Open<CUICharSelectRotate>("UI\\ui_chrselectrot.uif"));

    // A panel's house is drawn in the light of the stage.
    SelectStage stage;
    stage.SetMode(SelectMode::Select);
    stage.TickCamera();
    stage.TickLights();

    CharSelectInfo character{.szName = "Haneul", .byClass = 53, .byJob = 11, .iLevel = 42, .iHouseNpc = 1};
    character.byTaxState = CharSelectInfo::TaxState::Overdue;
    auto& panel = gallery.Open<CUICharSelectName>("UI\\ui_CharSelectName.uif");
    panel.SetCharacter(character);
    panel.SetSelected(true);
    gallery.Show("select_name", panel);

    character.iHouseNpc = 0;
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds; the tooltip leaves out the seconds.
    character.iDeleteSeconds = 3725;
    panel.SetCharacter(character);
    panel.SetSelected(false);
    panel.SetVisible(true);
    const CJ8UIBase& countdown = *gallery.Find("Image_delete_cancel");
    EXPECT_EQ(countdown.GetTooltipText(), "1 h 2 min");
    // Three ticks of 61 seconds take off 183, which leaves 3542 seconds, or 59 minutes and 2
    // seconds. The tooltip must then drop the hours.
    g_fFrameTime = 61;
    for (int minute = 0; minute < 3; ++minute)
        panel.Tick();
    EXPECT_EQ(countdown.GetTooltipText(), "59 min");
    gallery.Show("select_name_deleting", panel);

    auto& deletion = gallery.Open<CUICharDelete>("UI\\ui_chardelete.uif");
    deletion.Open(0, "Haneul");
    // Only the first half of the name is typed, so the picture has an unfinished confirmation.
    gallery.Type("Han");
    gallery.Show("select_delete", deletion);

    CPlayer player;
    auto& creation = gallery.Open<CUICharacterDetail>("UI\\ui_characterCreate.uif");
    creation.ChangeClass(player, 0);
    creation.SetFactionMark(faction::kEvil);
    gallery.Show("select_create", creation);

    auto& factions = gallery.Open<CUISelectFaction>("UI\\ui_selectfaction.uif");
    factions.SetPos(0, 0);
    factions.FitToScreen();
    // Hidden first, so that the message box cannot cover the panel, which fills the screen.
    g_pMsgBox->SetVisible(false);
    gallery.MoveMouse({700, 300});
    gallery.Show("select_faction", factions);
}
