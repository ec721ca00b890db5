/*
 * Plays a client through TestWorld and checks how the windows share the screen: what Escape
 * closes, who gets a click, what lies in front, and what a change of zone, place or screen size
 * leaves open. Input and server messages go in through the world, and the results are read from
 * the handler, the UI manager and the player. These are globals, so a window opened in one pass of
 * a loop is still there in the next unless the test closes it.
 */
#include "windows/shell/UIHandler.h"

#include "data/MsgMgr.h"
#include "procedures/GameProcMain.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIManager.h"
#include "ui/Question.h"
#include "ui/UIScreen.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIInitiate.h"
#include "windows/character/UIOption.h"
#include "windows/character/UISingong.h"
#include "windows/community/UIFriendList.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/community/UIMunpa_Create.h"
#include "windows/community/UIParty.h"
#include "windows/community/UIPartyInfo.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/crafting/UIItemChange.h"
#include "windows/crafting/UIItemChange2.h"
#include "windows/crafting/UIItemChangeName.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/crafting/UIItemMaking.h"
#include "windows/crafting/UIItemMakingInv.h"
#include "windows/crafting/UIItemPetRename.h"
#include "windows/crafting/UIItemPetUpgrade.h"
#include "windows/crafting/UIItemRags.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/crafting/UIItemUpgrade.h"
#include "windows/crafting/UIItemUpgradeInv.h"
#include "windows/events/UIBoardGame.h"
#include "windows/events/UIChamhap.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIAuctionHouse.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemLock.h"
#include "windows/items/UIPersonShop.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/maps/UIMapMax.h"
#include "windows/maps/UIPKSystem.h"
#include "windows/maps/UIWarMap.h"
#include "windows/maps/UIWorldMap.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/quest/UIPetStateNew.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UICharExp.h"
#include "windows/shell/UICouponInfo.h"
#include "windows/shell/UIFieldSelect.h"
#include "windows/shell/UIHelpTip.h"
#include "windows/shell/UIMyStateButton.h"
#include "windows/shell/UIMyStateNew.h"
#include "windows/shell/UIQuickSlot.h"
#include "windows/shell/WindowTable.h"
#include "world/Trade.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"

#include <gmock/gmock.h>

namespace
{
TEST(WindowRegistry, MakesAWindowOnFirstUseOnly)
{
    TestWorld world;
    // Asking for, hiding or closing windows must not make one: after all three calls Existing
    // still returns null. The getter makes the window, hidden and as a child of the manager, and a
    // second call has to return the same object.
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUICouponInfo>());
    g_pUIHandler->HideExisting<CUICouponInfo>();
    g_pUIHandler->CloseAll();
    EXPECT_EQ(g_pUIHandler->Existing<CUICouponInfo>(), nullptr);

    CUICouponInfo* window = g_pUIHandler->GetUICouponInfo();
    EXPECT_FALSE(window->IsVisible());
    EXPECT_EQ(window->GetParent(), g_pJ8UIManager);
    EXPECT_EQ(g_pUIHandler->GetUICouponInfo(), window);
}

TEST(WindowStack, EscapeTakesTheMessageBoxThenTheWindowsThenOpensTheMenu)
{
    constexpr int32_t kQuestion = 50059;
    TestWorld world;
    world.Press(platform::Key::I);
    world.Press(platform::Key::K);
    g_pMsgMgr->ShowMessage(kQuestion, {}, kMessageOwnColour, BoxStyle::OkCancel);

    // The first press takes away the message box alone. The second closes both windows together,
    // and since it had something to close it must not open the menu as well.
    world.Press(platform::Key::Escape);
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_TRUE(g_pUIHandler->GetInventory()->IsVisible());
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUISingong>());

    world.Press(platform::Key::Escape);
    EXPECT_FALSE(g_pUIHandler->GetInventory()->IsVisible());
    // The second pair of parentheses is needed: the preprocessor does not know template brackets
    // and would split the macro's argument at the comma between the two classes.
    EXPECT_FALSE((g_pUIHandler->IsAnyVisible<CUISingong, CUISystemMenu>()));

    world.Press(platform::Key::Escape);
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUISystemMenu>());
    // A window's own key also works while the menu is open, and the menu gives way to that window.
    world.Press(platform::Key::I);
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUISystemMenu>());
}

TEST(WindowStack, EscapeDoesOneThingAtATime)
{
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    g_pMyPlayer->AddInvenItem(ItemAt(11, sample_item::kSword));
    ui.SetInfo(InfoButton::Inventory, true);
    ui.GetUICouponInfo()->SetVisible(true);
    ui.GetUIMapMax()->SetVisible(true);
    g_pMyPlayer->m_skillInHand.aimedId = 7101;
    ui.PickUpItem(OwnIconAt(11));

    const auto isMenuOpen = [&] { return ui.IsAnyVisible<CUISystemMenu>(); };
    // Counts what Escape can still end: an aimed skill, an item on the cursor and three windows,
    // five in all. The braces turn each bool into an int without a narrowing conversion, so the
    // sum is a plain number.
    const auto thingsLeft = [&] {
        return int{g_pMyPlayer->IsAiming()} + int{CUIItemWndBase::IsItemPicked()} +
               int{ui.IsAnyVisible<CUIMapMax>()} + int{ui.IsAnyVisible<CUICouponInfo>()} +
               int{ui.GetInventory()->IsVisible()};
    };
    // From five things the presses leave 4, 3 and 2, and the fourth takes the last two together.
    // The numbers fix how much goes with each press, but not which thing goes first. The menu may
    // come with the fifth press, when nothing is left.
    for (const int left : {4, 3, 2, 0})
    {
        world.Press(platform::Key::Escape);
        EXPECT_EQ(thingsLeft(), left);
        EXPECT_FALSE(isMenuOpen());
    }
    world.Press(platform::Key::Escape);
    EXPECT_TRUE(isMenuOpen());
}

TEST(WindowStack, EscapeClosesWhateverThePlayerHasOpened)
{
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    const CJ8UIBase& state = *ui.GetUIMyStateNew();
    const struct
    {
        const char* what;
        std::function<void()> open;
        std::function<bool()> isOpen;
    } cases[] = {
        {"the mixing game", [&] { ui.GetUIChamhap()->AskMode(); },
         [&] { return ui.IsAnyVisible<CUIChamhap>(); }},
        {"the dungeon room's menu",
         [&] { world.Click(state.GetRegion().Center(), TestClient::MouseButton::Right); },
         [&] { return TestClient::Find("Btn_Main_0", &state) != nullptr; }},
        {"the chat's filter", [&] { world.Click("button_setting"); },
         [] { return TestClient::Find("string_9") != nullptr; }},
    };
    // All cases share one world, so each has to be closed again before the next one opens. isOpen
    // is asked before the press too, otherwise a case that failed to open would pass as closed.
    // The menu must stay away, because Escape already had something to close.
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.what);
        c.open();
        ASSERT_TRUE(c.isOpen());
        world.Press(platform::Key::Escape);
        EXPECT_FALSE(c.isOpen());
        EXPECT_FALSE(ui.IsAnyVisible<CUISystemMenu>());
    }
}

// The others lie behind it.
TEST(WindowStack, AWindowTakesOnlyThePressesInItAlsoWhileAMessageIsUp)
{
    constexpr int32_t kQuestion = 50059;
    // The registry opens windows by their classes only.
    struct Maker : CUIHandler
    {
        using WindowRegistry::Control;
    };
    TestWorld world;
    for (const WindowRow& row : WindowTable())
    {
        // The using-declaration makes Control reachable through Maker, yet &Maker::Control is
        // still a pointer to a member of the base class that declares it. That is why it can be
        // called on g_pUIHandler, which is no Maker. A new row in WindowTable is covered here
        // without a change to the test.
        CJ8UIBase& window = (g_pUIHandler->*&Maker::Control)(row.key);
        window.SetVisible(true);
        g_pMsgMgr->ShowMessage(kQuestion, {}, kMessageOwnColour, BoxStyle::OkCancel);
        // The points lie near the four corners of the screen. A corner that the window covers is
        // skipped, as is a window that the message has hidden. For the rest MouseProc must return
        // false, so that the press can go on to what lies behind.
        for (const Point corner : {Point{1, 1}, {1022, 1}, {1, 766}, {1022, 766}})
            if (window.IsVisible() && !window.IsIn(corner))
                EXPECT_FALSE(window.MouseProc(mouse::kLeftPress, corner, corner)) << row.layout;
        // Hidden again, so that the next row is tested without this window in the way.
        window.SetVisible(false);
    }
}

TEST(WindowStack, WhereTheHeadUpDisplayIsEmptyAClickMovesThePlayer)
{
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kPet, sample_item::kFox));
    ui.ShowHUD(true);
    world.Frames();
    // Without charms, and with a pet that is not out.
    const CJ8UIBase& orders = *ui.GetUIPetStateButton()->GetChildByID("btn_6");
    // Both places belong to parts of the display that have nothing to offer at the moment. The
    // position is taken anew for each click, so the second place cannot pass on the walk that the
    // first one started.
    for (const Point place : {ui.GetUIPremiumItemDraw()->GetRegion().Center(), orders.GetRegion().Center()})
    {
        const Vector3 before = g_pMyPlayer->GetPosition();
        world.Click(place);
        world.RunFor(1);
        EXPECT_GT(g_pMyPlayer->GetPosition().Distance(before), 1) << place.x;
    }
}

TEST(WindowStack, ATurnOfTheCameraIsNoClickWhereItEnds)
{
    constexpr int kSora = 101;
    TestWorld world;
    world.AddPlayer(kSora, TestWorld::Near(3, 0));
    g_pLifeEntityMgr->SelectTarget(kSora);
    const Point plate = g_pUIHandler->GetUINPC_HP()->GetRegion().Center();
    const CJ8UIBase& menu = *g_pUIHandler->GetUIPartyMenuTarget();

    // The right button goes down over the open field and comes up over the target's plate. A menu
    // that looked at the release alone would open here. The full click afterwards shows that the
    // plate does open the menu when press and release both happen on it.
    world.MoveMouse({700, 400});
    world.MouseDown(TestClient::MouseButton::Right);
    world.MoveMouse(plate);
    world.MouseUp(TestClient::MouseButton::Right);
    EXPECT_FALSE(menu.IsVisible());
    world.Click(plate, TestClient::MouseButton::Right);
    EXPECT_TRUE(menu.IsVisible());
}

TEST(WindowStack, WhatOpensLiesInFrontOfWhatIsOpen)
{
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    const std::initializer_list<CJ8UIBase*> windows = {
        ui.GetUICharacterInfo(), ui.GetInventory(),    ui.GetUIMapMax(),   ui.GetUIWorldMap(),
        ui.GetUIAuctionHouse(),  ui.Get<CUIHelpTip>(), ui.GetUIItemShop(), ui.GetUIOption()};
    // Goes through every ordered pair of different windows, 8 * 7 = 56, since a fault in the order
    // may show up in one direction and not in the other.
    for (CJ8UIBase* opened : windows)
        for (CJ8UIBase* open : windows)
        {
            if (open == opened)
                continue;
            // The qualified name calls the base class's version even where a window has its own.
            // What a window does besides when it is shown or hidden therefore stays out of this
            // test of the order.
            open->CJ8UIBase::SetVisible(true);
            // Earlier pairs leave windows visible, so the window is hidden first. Showing it is
            // then a real opening and not a repeated call.
            opened->CJ8UIBase::SetVisible(false);
            opened->CJ8UIBase::SetVisible(true);
            world.Frames();
            const auto& order = g_pJ8UIManager->GetChildren();
            // A child further back in the manager's list lies further in front, so the window just
            // opened must come after the one that was open.
            EXPECT_LT(std::ranges::find(order, open), std::ranges::find(order, opened))
                << opened->GetFileName() << " over " << open->GetFileName();
        }
}

TEST(WindowStack, WhatTellsOfTheZoneOutlastsAConversationAndAFallButNotTheZone)
{
    constexpr std::string_view kFarewell = "57 04";
    constexpr std::string_view kFall = "12 01";
    TestWorld world;
    const CUIHandler& ui = *g_pUIHandler;
    world.Receive("50 01");
    world.Receive("BB 03 00");
    world.Receive("3C 01 0000 00000000 05000000");
    g_pUIHandler->GetUIWarMap()->SetVisible(true);
    // The end of a conversation and the fall come one after the other, with two of the four
    // windows checked after each. The six seconds give a delayed closing the time to happen before
    // the second check.
    world.Receive(kFarewell);
    EXPECT_TRUE(ui.IsAnyVisible<CUIWorldMap>() && ui.IsAnyVisible<CUIBattleRealm>());
    world.Receive(kFall);
    world.RunFor(6);
    EXPECT_TRUE(ui.IsAnyVisible<CUIWarMap>() && ui.IsAnyVisible<CUIBossNPC_HP>());

    world.Receive("BB 03 00");
    CGameProc::s_pProcMain->ChangeZoneTo(3);
    // With several classes IsAnyVisible is true if one of them is visible, so this holds only when
    // all four are gone.
    EXPECT_FALSE((ui.IsAnyVisible<CUIWorldMap, CUIBattleRealm, CUIWarMap, CUIBossNPC_HP>()));
}

TEST(WindowStack, WhatHoldsItemsOrWasOfferedByAVillagerStaysBehindWithTheZone)
{
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    const std::initializer_list<CJ8UIBase*> windows = {
        ui.GetUIItemPetUpgrade(), ui.GetUIItemPetRename(), ui.GetUIItemChangeName(), ui.GetUIItemLock(),
        ui.GetUIItemChange(),     ui.GetUIItemChange2(),   ui.GetUIMunpa_Create()};
    for (CJ8UIBase* window : windows)
        window->SetVisible(true);
    // One change of zone has to close all seven. The name of the window's file is printed on
    // failure, as the list itself would not tell which one stayed.
    CGameProc::s_pProcMain->ChangeZoneTo(3);
    for (const CJ8UIBase* window : windows)
        EXPECT_FALSE(window->IsVisible()) << window->GetFileName();
}

TEST(WindowStack, AVillagersServiceStaysWithHimWhenThePlayerIsCarriedOff)
{
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    const std::initializer_list<CJ8UIBase*> windows = {
        ui.GetUIItemUpgrade(),    ui.GetUIItemMaking(),    ui.GetUIItemRags(), ui.GetUIItemPetUpgrade(),
        ui.GetUIItemUpgradeInv(), ui.GetUIItemMakingInv(), ui.GetUIPKSystem(), ui.GetUIPersonShop(),
        ui.GetUIMunpa_Create(),   ui.Get<CUIFieldSelect>()};
    for (CJ8UIBase* window : windows)
    {
        window->SetVisible(true);
        // Frames run while the window is open and the player is still at the old place, and again
        // after the move. The closing is thus expected from the frames that follow a change of
        // place, not from the call that moves the player.
        world.Frames();
        g_pMyPlayer->Teleport(TestWorld::Near(20, 0));
        world.Frames();
        EXPECT_FALSE(window->IsVisible()) << window->GetFileName();
        // Back to the start, so that the next window is again opened there and the next move
        // covers the same distance.
        g_pMyPlayer->Teleport(TestWorld::Near(0, 0));
    }
}

TEST(WindowStack, WhatIsMadeForAScreenChangesWithIt)
{
    constexpr Size kLarge{1280, 1024};
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    // The order matters: the windows are refitted to the size that the manager has just been
    // given, and the frames then let them settle before anything is measured.
    const auto showOn = [&](Size screen) {
        g_pJ8UIManager->SetScreen(screen, true);
        RefitWindows();
        world.Frames();
    };
    // The order of this list is relied on below, where usual[2] is the region of GetUIMyStateNew.
    // A window added in front of it would shift that index.
    const auto look = [&] {
        std::vector<Rect> regions;
        for (const CJ8UIBase* window : std::initializer_list<const CJ8UIBase*>{
                 ui.Get<CUIHelpTip>(), ui.GetUIParty(), ui.GetUIMyStateNew(), ui.GetUIPetStateNew(),
                 ui.GetUICharExp(), ui.GetUINPC_HP(), ui.GetUIQuickSlot(),
                 ui.GetUIAlramButton()->GetChildByID("Image_0")})
            regions.push_back(window->GetRegion());
        return regions;
    };
    // Looks the picture up anew at each call instead of keeping a pointer, so the check also holds
    // if refitting makes the children again.
    const auto hasMail = [&] { return ui.GetUIAlramButton()->GetChildByID("Image_0")->IsVisible(); };
    ASSERT_TRUE(hasMail());

    const std::vector<Rect> usual = look();
    for (const Size other : {Size{800, 600}, kLarge})
    {
        showOn(other);
        EXPECT_EQ(ui.GetUICharExp()->GetRegion().right, other.width);
        EXPECT_EQ(ui.GetUICharExp()->GetRegion().bottom, other.height);
        // Compares two truths: at 800x600 the player's panel must be narrower than usual, at
        // 1280x1024 it must not be.
        EXPECT_EQ(ui.GetUIMyStateNew()->GetWidth() < usual[2].Width(), other != kLarge);
        EXPECT_EQ(ui.GetUIMyStateNew()->GetChildByID<CJ8UIString>("Text_Name")->GetString(),
                  g_pMyPlayer->GetName());
        showOn(UIScreen::kReference);
        // Back on the usual screen each rectangle must be exactly what it was at first. A refit
        // that scaled the current region instead of the original one would gather rounding errors
        // here. The mail picture shows that state outlives the refit too.
        EXPECT_EQ(look(), usual) << other.width;
        EXPECT_TRUE(hasMail());
    }
}

TEST(WindowStack, OnASmallScreenTheBottomRowStaysFree)
{
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    g_pJ8UIManager->SetScreen({800, 600}, true);
    RefitWindows();
    // Read after RefitWindows, since the row has another place on the small screen. A window may
    // touch the row's top edge but not reach below it.
    const int row = ui.GetUIMyStateButton()->GetRegion().top;
    for (CJ8UIBase* window : std::initializer_list<CJ8UIBase*>{
             ui.GetUICharacterInfo(), ui.GetUISingong(), ui.GetUIMunpaSimple_ex(), ui.GetUIFriendList(),
             ui.GetUIPartyInfo(), ui.GetUIMasterInfo(), ui.GetUIItemExchange(), ui.GetUIAuctionHouse()})
    {
        window->SetVisible(true);
        EXPECT_LE(window->GetRegion().bottom, row) << window->GetFileName();
    }
}

TEST(WindowStack, OnlyTheTwoOfThemOrAFallEndWhatThePlayerDoesWithAnother)
{
    constexpr int kSora = 101;
    // A byte takes two digits, so 2 * (12 + 2 + 1 + 32 + 104) = 302 zeros add 151 empty bytes to
    // the head of the message.
    const std::string kOwnFirework = "72 09 0700" + std::string(2 * (12 + 2 + 1 + 32 + 104), '0');
    const std::string kHuntBegins = "FA 0700 01";
    const std::string kPasswordPlease = "56 05";
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    // ask does what the player does first, and agreement is the partner's answer that opens the
    // window. The trade has no request of its own here; its partner is set directly in g_Trade.
    const struct
    {
        CJ8UIBase& window;
        std::function<void()> ask;
        const char* agreement;
    } cases[] = {
        {*ui.GetUIItemExchange(), [] { g_Trade.partnerSid = kSora; }, "53 02 0A00"},
        {*ui.GetUIBoardGame(), [&] { ui.GetUIBoardGame()->Challenge(); }, "A4 02 0A00 01"},
        {*ui.GetUIInitiate(), [&] { ui.GetUIInitiate()->Invite(kSora); }, "A5 02 0A00"},
    };
    for (const auto& [window, ask, agreement] : cases)
    {
        SCOPED_TRACE(window.GetFileName());
        world.AddPlayer(kSora, TestWorld::Near(1, 1));
        g_pLifeEntityMgr->SelectTarget(kSora);
        ask();
        world.Receive(agreement);
        ASSERT_TRUE(window.IsVisible());
        SendTalk(kSora);  // the key may have been asked for by a villager
        for (const std::string& late : {kOwnFirework, kHuntBegins, kPasswordPlease})
        {
            world.Receive(late);
            EXPECT_TRUE(window.IsVisible()) << late.substr(0, 5);
        }
        // The fall ends it. The test waits until the menu with the way back is up, and the second
        // agreement then comes while the player is still down and must open nothing.
        world.Receive("12 01");
        ASSERT_TRUE(world.RunUntil([&] { return ui.IsAnyVisible<CUIWarpMenu>(); }));
        EXPECT_FALSE(window.IsVisible());

        ask();
        world.Receive(agreement);
        EXPECT_FALSE(window.IsVisible()) << "it would cover the way back to life";
        // Received before the next case, which needs a window that can open again; the time that
        // passes also keeps the requests of two cases apart.
        world.Receive("1A 0A00");
        world.RunFor(1.1);
    }
}

TEST(WindowStack, AWindowThatOpensClosesAllOthersButTheBag)
{
    constexpr int32_t kQuestion = 50059;
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    ui.SetInfo(InfoButton::Inventory, true);
    ui.SetInfo(InfoButton::Quest, true);
    ui.GetUIWorldMap()->SetVisible(true);
    AskYesNo(
        Asker::Player, kQuestion, {}, [] {}, [] {});

    // Opening the trade also has to take away the question, which is no window of the handler's
    // list above. The bag stays, because items are moved from it into the trade.
    ui.GetUIItemExchange()->SetVisible(true);
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_FALSE((ui.IsAnyVisible<CUIQuestWindow, CUIWorldMap, CUISystemMenu>()));
    EXPECT_TRUE(ui.IsAnyVisible<CUIChrInventory_New>() && ui.IsAnyVisible<CUIItemExchange>());

    // The partner is told, however the trade's window goes.
    world.TakeRequests();
    ui.CloseAll();
    EXPECT_THAT(world.TakeRequests(), testing::ElementsAre("5303"));
    EXPECT_FALSE((ui.IsAnyVisible<CUIChrInventory_New, CUIItemExchange>()));
}

TEST(WindowStack, TheBagMakesRoomOnlyWhereNoSideHasAny)
{
    TestWorld world;
    CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    CJ8UIBase& lock = *g_pUIHandler->GetUIItemLock();
    CJ8UIBase& auction = *g_pUIHandler->GetUIAuctionHouse();
    const int left = lock.GetWidth();
    const struct
    {
        CJ8UIBase& window;
        // In the first case the room to the left of the bag is exactly the lock's width, which
        // must be enough: the lock goes to 0 and the bag stays. With the bag at 5 the lock goes to
        // its right, at 5 plus the bag's width. The auction fits on neither side, so it takes 0
        // and the bag moves to the right edge of the screen.
        int bagX, windowX, bagXAfter;
    } cases[] = {{lock, left, 0, left},
                 {lock, 5, 5 + bag.GetWidth(), 5},
                 {auction, 5, 0, g_UIScreen.size.width - bag.GetWidth()}};
    bag.SetVisible(true);
    for (const auto& c : cases)
    {
        bag.SetPos(c.bagX, 20);
        bag.Dock(c.window);
        EXPECT_EQ(c.window.GetPos().x, c.windowX);
        EXPECT_EQ(bag.GetPos().x, c.bagXAfter);
    }
}

TEST(WindowStack, WhatCoversTheBagMakesRoomAndWhatDoesNotStays)
{
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    const Rect& bag = ui.GetInventory()->GetRegion();
    CUISingong& techniques = *ui.GetUISingong();
    ui.SetInfo(InfoButton::Singong, true);
    for (const bool covers : {true, false})
    {
        // In the first pass the window begins 20 pixels left of the bag and reaches into it, so
        // opening the bag must move something. In the second it stands clear at 7 and must not
        // move at all.
        techniques.SetPos(covers ? bag.left - 20 : 7, 50);
        const Point before = techniques.GetPos();
        ui.SetInfo(InfoButton::Inventory, true);
        EXPECT_EQ(techniques.GetPos() != before, covers);
        EXPECT_TRUE(techniques.GetRegion().Intersection(bag).IsEmpty());
        // The bag has to be closed here, as the room is made when it opens.
        ui.SetInfo(InfoButton::Inventory, false);
    }
}
}  // namespace
