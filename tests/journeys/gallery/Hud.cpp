/*
 * Photographs the windows of the HUD together over a running TestWorld, once as they start and
 * once extended. FillHud sets up the player, skill book, quick slots and states first, partly by
 * direct calls and partly by messages as from the server. Both pictures then use that one state.
 */
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "windows/character/UICharacterStatus2.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIMyStateNew.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <gtest/gtest.h>

namespace
{
void FillHud(TestWorld& world, CUIHandler& ui, CMyPlayer& me)
{
    me.m_llExperience = 9'300;
    me.m_info.nextLevelExperience = 10'000;
    me.m_info.potency = 1'500'000;
    me.m_iFuryState = 200;
    me.SetHP(72);
    me.AddInvenItem(ItemAt(11, sample_item::kPotion, 25));
    g_SkillBook.SetRow(0, 7001);
    for (int cell = 0; cell < 2; ++cell)
        g_SkillBook.SetRowItem(0, cell, 7101 + cell, 1);
    g_SkillBook.AddArt(5, 7401, 1);

    // Records of 7 bytes. In the first, BD1B0000 is 7101 with the low byte first, the skill put in
    // cell 0 above; the third has 0B00, which is 11, the potion's bag slot. The resize fills the
    // other slots with zeros.
    Bytes slots = Hex("03 0000 BD1B0000  03 0100 BE1B0000  00 0B00 B90B0000");
    slots.resize(7 * CUIQuickSlot::kSlotCount);
    ByteReader slotReader(slots);
    ui.GetUIQuickSlot()->LoadFromServer(slotReader);
    ui.GetUIQuickSlot()->StartSkillDelay(7102, 2);

    for (const char* state :
         {"A51F0000 02 2C010000 01", "A61F0000 01 2D000000 03", "A71F0000 01 201C0000 01"})
        world.Receive(std::string("4D 02") + state);
    ui.GetUIMyStateNew()->SetVisible(true);
}

// These windows stand by each other, so they are shown together and over the world.
TEST(Journey, GalleryOfHud)
{
    TestWorld world(TestClient::Screen::Real);
    CUIHandler& ui = *g_pUIHandler;
    FillHud(world, ui, *g_pMyPlayer);
    ui.SetInfo(InfoButton::GameInfo, true);
    world.MoveMouse(ui.GetUICharacterStatus2()->GetPos() + Point{52, 12});
    world.RunFor(0.7);
    world.Shot("windows/hud");

    ui.SetInfo(InfoButton::GameInfo, false);
    // Starts at 1 because one row is open already, so it clicks kPageCount - 1 times.
    for (int row = 1; row < CUIQuickSlot::kPageCount; ++row)
        world.Click("Button_Add_1");
    world.Click(*ui.GetUIMyStateNew(), TestClient::MouseButton::Right);
    world.Click("Btn_Main_0");
    world.RunFor(3);
    world.Shot("windows/hud_extended");
}
}  // namespace
