/*
 * Photographs the small windows of the main screen: safe zone sign, mini map, target plates,
 * tickers, keypads and menus. Most go through the show lambda, which makes a window visible and
 * lets Gallery::Show draw and hide it. Those that are drawn in some other way, or need more around
 * them, are photographed by area, after a call to Frames. The zone number is global, so it is set
 * before the windows are made and put back at the end.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "base/ByteReader.h"
#include "tests/support/Hex.h"
#include "windows/maps/UIMap.h"
#include "windows/quest/UIBossNPC_HP.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIAlramMsg.h"
#include "windows/shell/UIAlramMsgNotice.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UICalculation2.h"
#include "windows/shell/UICouponInfo.h"
#include "windows/shell/UICustomize.h"
#include "windows/shell/UIFieldSelect.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIHelpTip.h"
#include "windows/shell/UILockInven2.h"
#include "windows/shell/UISafeZone.h"
#include "windows/shell/UISystemMenu.h"
#include "windows/shell/UIUnlockInven2.h"
#include "windows/shell/UIWarpMenu.h"
#include "world/CurrentZone.h"
#include "world/House.h"
#include "world/ServerClock.h"
#include "world/characters/LevelColour.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
TEST(Journey, GalleryOfMenus)
{
    Gallery gallery;
    g_pTableMgr->LoadGameTables(0);
    g_pTableMgr->LoadZoneAndTipTables(0);
    g_iEnterZoneID = 2;
    CMyPlayer me;
    me.m_lifeState = LifeState::Dead;
    CLifeEntityMgr characters;
    CUIHandler ui;
    const auto show = [&](std::string_view name, CJ8UIBase* window) {
        window->SetVisible(true);
        gallery.Show(name, *window);
    };

    gallery.Frames();
    // Shrinking by a negative amount widens the area, by 40 on each side. The sign is hidden
    // afterwards, or it would stay on the screen for the pictures that follow.
    gallery.Photograph("safe_zone", ui.GetUISafeZone()->GetRegion().Shrunk(-40));
    ui.GetUISafeZone()->SetVisible(false);

    CUIMap& map = *ui.GetUIMap();
    map.SetWorldSize(512, 512);
    map.SetChannelText("Jade Peak");
    // The house is in the entered zone, 29 and 20 units from the player's position set below.
    g_OwnHouse = {.id = 1, .zoneId = g_iEnterZoneID, .position = {280, 0, 250}};
    map.SetMyPos({251, 0, 230}, ToRadians(60));
    g_ServerClock.Set({.hour = 14, .minute = 5});
    // Called for its effect alone, so that the clock is there for the mini map's picture.
    ui.GetUIClock();
    for (const int kind : {1, 2, 3, 4, 6, 9})
        ui.GetUIAlramButton()->SetAlarm(static_cast<AlarmKind>(kind), true);
    // Photograph copies the last frame and draws none, so the changes above need a frame first.
    gallery.Frames();
    gallery.Photograph("mini_map", Rect::At(map.GetPos() - Point{24, 0}, {214, 220}));
    gallery.Photograph("mini_map_arrow", Rect::At(map.GetPos() + Point{51, 76}, {64, 48}));

    CUINPC_HP& plate = *ui.GetUINPC_HP();
    plate.SetTargetKind(EntityKind::Npc, NpcType::None);
    plate.SetName("Bandit chief");
    plate.SetLevel(14, false);
    plate.SetLevelImage(kLevelColours[1]);
    plate.SetHP(620, 900);
    plate.SetShareBars(2, 3, 1);
    show("target", &plate);
    show("boss", ui.GetUIBossNPC_HP());

    ui.GetUIAlramMsg()->AddMessage("One of your auctions has ended.");
    ui.GetUIAlramMsgNotice()->AddMessage("The server closes in ten minutes.", 0xFFFFFF00, 3);
    // Moves the tickers on by 45 * 0.11 = 4.95 seconds. Many short ticks let them pass through
    // their motion step by step, as one long jump would not.
    for (int step = 0; step < 45; ++step)
    {
        gallery.GetClock().Advance(0.11);
        g_pJ8UIManager->Tick();
    }
    show("alarm_ticker", ui.GetUIAlramMsg());
    show("notice_ticker", ui.GetUIAlramMsgNotice());

    // A count of three, then three entries of three bytes.
    const auto channels = Hex("03 015F64 024664 030A64");
    ByteReader in(channels);
    ui.Get<CUIFieldSelect>()->ReadChannels(in);
    show("field_select", ui.Get<CUIFieldSelect>());

    constexpr int32_t kCoupon = 990001;
    // The coupon has to be in the item table before ShowCoupon is given its id.
    g_pTableMgr->items.Add(kCoupon).couponBonus = {20, 5, 0, 15, 3};
    ui.GetUICouponInfo()->ShowCoupon(kCoupon);
    show("coupon", ui.GetUICouponInfo());

    show("keypad", ui.GetUICalculation());
    show("price_keypad", ui.GetUICalculation2());
    show("customize", ui.GetUICustomize());
    show("help", ui.Get<CUIHelpTip>());
    show("system_menu", ui.GetUISystemMenu());
    show("lock", ui.GetUILockInven2());
    show("unlock", ui.GetUIUnlockInven2());
    // The qualified name skips the override, which is also why the show lambda is not used here:
    // its SetVisible call would reach the override.
    ui.GetUIWarpMenu()->CJ8UIBase::SetVisible(true);  // its own waits for a player to fall
    gallery.Show("warp_menu", *ui.GetUIWarpMenu());
    g_iEnterZoneID = -1;
}
}  // namespace
