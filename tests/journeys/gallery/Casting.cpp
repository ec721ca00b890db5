/*
 * Pictures the casting bar in the middle of a cast, then the cover shown at a promotion.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "ui/J8UIString.h"
#include "windows/shell/UICastingBar.h"
#include "world/player/MyPlayer.h"

namespace
{
TEST(Journey, GalleryOfCasting)
{
    Gallery gallery;
    CMyPlayer me;
    me.m_casting.BeginCast(CastKind::Appraisal, 3.5f);
    // With 2 of 3.5 gone, the cast is a little over half done.
    me.m_casting.elapsed = 2;

    gallery.Show("casting_bar", gallery.Open<CUICastingBar>("ui\\ui_cast.uif"));
    me.m_casting.running = false;

    CJ8UIBase& cover = gallery.Open("UI\\ui_changecover.uif");
    cover.GetChildByID("Image_Back")->SetVisible(false);
    cover.GetChildByID<CJ8UIString>("Text_String_0")->SetString("Swordsman");
    gallery.Show("promotion_cover", cover);
}
}  // namespace
