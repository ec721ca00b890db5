/*
 * Photographs the name plates and chat balloons that are drawn over characters, without a world:
 * the characters are made here and the screen positions are given by hand. The plates and balloons
 * have to live until the frame is drawn, since one picture takes them all.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "world/MunpaDataMgr.h"
#include "world/creatures/Pet.h"
#include "world/overhead/UIChatBoard.h"
#include "world/overhead/UISelectEntity.h"

namespace
{
// A red triangle that points up, on gold.
MunpaMark Cranes()
{
    MunpaMark mark{.dwID = 1, .byFaction = 1, .strName = "White Cranes"};
    for (int pixel = 0; pixel < 16 * 16; ++pixel)
    {
        // In row 0 this holds for columns 1 to 14, in row 13 for 7 and 8, and in rows 14 and 15
        // for none. The wide row comes first and the triangle points up, so rows run from the
        // bottom. The bytes of a pixel are blue, green and red.
        const bool inside = std::abs(2 * (pixel % 16) - 15) < 15 - pixel / 16;
        mark.byMark[3 * pixel + 1] = inside ? 0x20 : 0xD0;
        mark.byMark[3 * pixel + 2] = 0xE0;
    }
    return mark;
}

TEST(Journey, GalleryOfPlates)
{
    Gallery gallery;
    CMunpaDataMgr guilds;
    g_pMunpaDataMgr = &guilds;
    // Registered under id 1 before the first plate asks for guild 1.
    guilds.UpdateMunpaMark(Cranes());
    CLifeEntity player(EntityKind::Player);
    CLifeEntity wolf(EntityKind::Npc);
    wolf.m_iCamp = 1000;
    wolf.SetMaxHP(100);
    wolf.SetHP(60);
    CPet fox;
    fox.SetMaxHP(100);
    fox.SetHP(90);

    std::array<UIPtr<CUISelectEntity>, 4> plates;
    std::ranges::generate(plates, CUISelectEntity::Create);
    plates[0]->SetName(&player, "Mira");
    plates[0]->SetTitle("Wanderer");
    plates[0]->SetMunpa(1, true);
    plates[0]->SetMarks(3);
    plates[0]->ShowAutoHunting(true);
    plates[1]->SetName(&player, "Black Hu");
    plates[1]->SetFaction(2);
    plates[1]->SetPKMark(true);
    plates[1]->SetNameColour(0xFFFF0000);
    plates[2]->SetName(&wolf, "Grey wolf");
    plates[3]->SetMasterName("Mira");
    plates[3]->SetOwner(&fox, "Fox");
    for (int i = 0; const UIPtr<CUISelectEntity>& plate : plates)
    {
        plate->ShowBars(MarkMode::Enemy);
        // The plates stand 140 apart, at 110, 250, 390 and 530; the balloons use 110 and 390 to
        // sit above the first and third.
        plate->ShowBarsAt({110 + 140 * i++, 170});
    }

    const std::array balloons = {CUIChatBoard::Create(), CUIChatBoard::Create()};
    balloons[0]->SetText("Good morning!");
    balloons[0]->ShowAt({110, 95});
    balloons[1]->SetImageColor(0xFFF14545);
    balloons[1]->SetKind(2);
    balloons[1]->SetText(
        "The meadow belongs to the wolves. Turn back now, traveller, while the bridge is still behind you.");
    balloons[1]->ShowAt({390, 95});

    gallery.Frames();
    gallery.Photograph("plates", {20, 20, 600, 190});
}
}  // namespace
