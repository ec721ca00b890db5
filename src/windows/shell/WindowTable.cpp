// How each game window is made and where it first appears.

#include "windows/shell/WindowTable.h"

#include "settings/Options.h"
#include "ui/J8UIManager.h"
#include "ui/J8UITooltip.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"
#include "windows/character/UIAutoPassword.h"
#include "windows/character/UIBattleRealm.h"
#include "windows/character/UIBottle.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UICharacterStatus2.h"
#include "windows/character/UIChr_View.h"
#include "windows/character/UIDisplayOption.h"
#include "windows/character/UIFuryNew.h"
#include "windows/character/UIGameOption.h"
#include "windows/character/UIGraphicOption.h"
#include "windows/character/UIHotkeyOption.h"
#include "windows/character/UIInfoMainLeft.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/character/UIInitiate.h"
#include "windows/character/UIMemorial.h"
#include "windows/character/UIOption.h"
#include "windows/character/UISingong.h"
#include "windows/chat/ChatMgr.h"
#include "windows/community/UIDonation.h"
#include "windows/community/UIFileList.h"
#include "windows/community/UIFriendList.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/community/UIMunpaBoard.h"
#include "windows/community/UIMunpaInfo.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/community/UIMunpa_Create.h"
#include "windows/community/UIMunpa_MemberOfficial.h"
#include "windows/community/UIMunpa_Recommend.h"
#include "windows/community/UIParty.h"
#include "windows/community/UIPartyInfo.h"
#include "windows/community/UIPartyInvite.h"
#include "windows/community/UIPartyMenuSelf.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/community/UIPost.h"
#include "windows/community/UIPostSub.h"
#include "windows/crafting/UIItemChange.h"
#include "windows/crafting/UIItemChange2.h"
#include "windows/crafting/UIItemChangeDress.h"
#include "windows/crafting/UIItemChangeName.h"
#include "windows/crafting/UIItemCube.h"
#include "windows/crafting/UIItemDelete.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/crafting/UIItemFood.h"
#include "windows/crafting/UIItemHandover.h"
#include "windows/crafting/UIItemMaking.h"
#include "windows/crafting/UIItemMakingInv.h"
#include "windows/crafting/UIItemMix.h"
#include "windows/crafting/UIItemMix_List.h"
#include "windows/crafting/UIItemPetRename.h"
#include "windows/crafting/UIItemPetUpgrade.h"
#include "windows/crafting/UIItemProduction.h"
#include "windows/crafting/UIItemRags.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/crafting/UIItemSocket.h"
#include "windows/crafting/UIItemUpgrade.h"
#include "windows/crafting/UIItemUpgradeInv.h"
#include "windows/crafting/UIItemUpgradeSocket.h"
#include "windows/crafting/UIItem_Teleport.h"
#include "windows/crafting/UIOtherItemView.h"
#include "windows/crafting/UISynthesisDataView.h"
#include "windows/events/UIAuto2.h"
#include "windows/events/UIBoardGame.h"
#include "windows/events/UIBoom.h"
#include "windows/events/UIChamhap.h"
#include "windows/events/UIDicePlay.h"
#include "windows/events/UIEventProgress.h"
#include "windows/events/UIHouse.h"
#include "windows/events/UIHunterList.h"
#include "windows/events/UIHunterStatus.h"
#include "windows/events/UIPrice.h"
#include "windows/items/UIAuctionHouse.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIHurtEffect.h"
#include "windows/items/UIItemLock.h"
#include "windows/items/UIItemSearch.h"
#include "windows/items/UIJewel.h"
#include "windows/items/UIMoveCash.h"
#include "windows/items/UIMunpaInvenRental.h"
#include "windows/items/UIMunpaInventory.h"
#include "windows/items/UIPersonShop.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/items/UIPremiumItemState.h"
#include "windows/items/UIShopLIstCash.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/items/UIWebPage.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/maps/UIBFOption.h"
#include "windows/maps/UIDunGeon.h"
#include "windows/maps/UIDunGeonMission.h"
#include "windows/maps/UIDunGeonTime.h"
#include "windows/maps/UIMap.h"
#include "windows/maps/UIMapMax.h"
#include "windows/maps/UIMuhanWarView.h"
#include "windows/maps/UIOccupation.h"
#include "windows/maps/UIPKSystem.h"
#include "windows/maps/UITriWarScore.h"
#include "windows/maps/UIWarMap.h"
#include "windows/maps/UIWorldMap.h"
#include "windows/maps/UIZazaHome.h"
#include "windows/maps/UIZazaWarNotice.h"
#include "windows/messenger/UIMSNLogMessage.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/quest/UIBossNPC_HP.h"
#include "windows/quest/UIItemServerMove.h"
#include "windows/quest/UIKillerSearch.h"
#include "windows/quest/UINPCConver.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/quest/UIPetStateNew.h"
#include "windows/quest/UIQuestHelper.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/quest/UIQuestInfo.h"
#include "windows/quest/UIQuestNotice.h"
#include "windows/quest/UIQuestText.h"
#include "windows/quest/UIQuestWindow.h"
#include "windows/quest/UIQuestion.h"
#include "windows/quest/UIRest.h"
#include "windows/quest/UISurvey.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIAlramMsg.h"
#include "windows/shell/UIAlramMsgNotice.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UICalculation2.h"
#include "windows/shell/UICastingBar.h"
#include "windows/shell/UICharExp.h"
#include "windows/shell/UIClock.h"
#include "windows/shell/UICouponInfo.h"
#include "windows/shell/UICustomize.h"
#include "windows/shell/UIFieldSelect.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIHelpTip.h"
#include "windows/shell/UILockInven2.h"
#include "windows/shell/UIMyStateButton.h"
#include "windows/shell/UIMyStateNew.h"
#include "windows/shell/UIQuickSlot.h"
#include "windows/shell/UISafeZone.h"
#include "windows/shell/UIServerInfo.h"
#include "windows/shell/UISystemMenu.h"
#include "windows/shell/UIUnlockInven2.h"
#include "windows/shell/UIWarpMenu.h"
#include "windows/shell/WindowPlaces.h"
#include "world/player/MyPlayer.h"

namespace
{
// ---- Steps before and after placing

template <class Window>
void ShrinkOnSmallScreen(CUIHandler& ui)
{
    // Rows that use this step have Refit::Loaded. On a wider screen the step does nothing, so
    // going back from the small size has to come from the Reload in WindowRow::Refit.
    if (g_UIScreen.size.width != Options::kSmallWidth)
        return;
    // The window is already in the registry when its steps run, so this finds it and does not
    // start making it again.
    Window* window = ui.Get<Window>();
    // Read before the scaling so that the same position can be set afterwards. FitPremiumIcons
    // relies on this, as it places its window before it calls this step.
    const Point place = window->GetPos();
    // Both directions get the same factor, so the proportions of the layout are kept.
    window->Rescale(CJ8UIBase::kUIScale, CJ8UIBase::kUIScale);
    // Puts back the position from before, whatever the scaling did to it. A row with a place of
    // its own then moves the window once more, counting from the new size.
    window->SetPos(place);
}

// The finishing step of the bottle and the waste basket, whose rows name no place. As a finish it
// runs once, when the window is made, and not when windows are refitted.
template <class Window>
void PutNextToBag(CUIHandler& ui)
{
    // The bag does the placing. Asking for it makes it if it is not there yet, so opening one of
    // these windows first is no problem.
    ui.GetInventory()->Dock(*ui.Get<Window>());
}

// The quick slots place what else lies along the bottom edge.
void LayOutBottomRow(CUIHandler& ui)
{
    // This also makes the quick slots if they do not exist. Windows that name this as their finish
    // are laid out as soon as they are made, and RefitWindows calls it once more after its loop.
    ui.GetUIQuickSlot()->LayoutHUD();
}

// The auction house's row names no place, so its position is the one that came with the layout.
// This step corrects the height of that position and nothing else.
void LiftAuctionHouse(CUIHandler& ui)
{
    // The base class is enough here, as position and region are all that is needed.
    CJ8UIBase& window = *ui.GetUIAuctionHouse();
    // Kept whole because the horizontal part goes back unchanged and the vertical part is what
    // AboveBottomRow starts from.
    const Point place = window.GetPos();
    // The Room is given the window's own size, since whether the window fits above the bottom row
    // depends on its height. Its screen size is left to the default, the current one.
    window.SetPos(place.x, Room{ui, window.GetRegion().GetSize()}.AboveBottomRow(place.y));
}

// As a finish step this runs after Build has applied the row's start setting, so what it decides
// about visibility stands.
void ShowHelpToBeginners(CUIHandler& ui)
{
    // The player is tested first, because without one there is no level to ask for, and the window
    // is then hidden. Level 1 shows the help, level 2 no longer does.
    ui.Get<CUIHelpTip>()->SetVisible(g_pMyPlayer && g_pMyPlayer->GetLevel() < 2);
}

// A prepare step, so it runs again on each refit. Its row has Refit::Loaded, which means the
// scaling starts from a freshly loaded layout and not from an earlier scaling.
void FitConversation(CUIHandler& ui)
{
    // Just the width is compared. At the reference width the layout is used as it is, and after a
    // change back to that width the Reload before this step is what restores its size.
    if (g_UIScreen.size.width == UIScreen::kReference.width)
        return;
    // Width and height are scaled by separate factors, so the window follows the shape of the
    // screen instead of keeping its own proportions.
    ui.GetUINPCConver()->Rescale(g_UIScreen.ScaleX(), g_UIScreen.ScaleY());
    // Comes after the scaling so that it works on the size the window ends up with.
    ui.GetUINPCConver()->AdjustToScreen();
}

// Makes the bar as wide as the screen. Its row has Refit::Loaded, so after a change of resolution
// the factor is worked out from the layout's width again and not from a width that was stretched
// before.
void StretchExperienceBar(CUIHandler& ui)
{
    // Held in a variable because the width is needed twice, for the test and for the factor.
    CUICharExp* bar = ui.GetUICharExp();
    // A bar without a width would mean a division by zero, so it is left alone. The casts keep the
    // fraction: a screen of 1280 and a bar of 1024 give 1.25, where whole numbers would give 1.
    // The height factor of 1 leaves the bar as tall as it was.
    if (bar->GetWidth() > 0)
        bar->Rescale(static_cast<float>(g_UIScreen.size.width) / static_cast<float>(bar->GetWidth()), 1);
}

// Runs as a prepare step, before the notice is placed, so that AlarmNoticePlace is handed the
// narrowed size.
void NarrowAlarmNotice(CUIHandler& ui)
{
    // The test is the reverse of the one in FitConversation: here the reference width is the case
    // that is adjusted, and at other widths the notice keeps its size.
    if (g_UIScreen.size.width != UIScreen::kReference.width)
        return;
    // A notice 400 wide becomes 340 wide. The height follows the screen's own factor instead of
    // the 0.85.
    ui.GetUIAlramMsgNotice()->Rescale(0.85f, g_UIScreen.ScaleY());
}

// Their place counts from their size in the layout.
void FitPremiumIcons(CUIHandler& ui)
{
    // The row of these icons names no place and leaves all of it to this step. Fit would hand a
    // place the size after the prepare step, which is the shrunk one.
    CUIPremiumItemDraw* icons = ui.GetUIPremiumItemDraw();
    // Has to come before the shrinking, while GetRegion still gives the size from the layout. The
    // braces build a Room from the handler and that size.
    icons->SetPos(window_place::AbovePremiumState({ui, icons->GetRegion().GetSize()}));
    // Keeps the position just set, so the order of these two steps changes the size the place is
    // counted from but does not lose the place.
    ShrinkOnSmallScreen<CUIPremiumItemDraw>(ui);
}

// The finishing step of the character view, run once after the layout has been loaded, so the
// settings made here come after those of the layout.
void FrameCharacterView(CUIHandler& ui)
{
    // The area starts at the window's origin and is 215 wide and 328 high. The row gives no place,
    // so this step does not count on one.
    ui.GetUIChr_View()->SetArea({0, 0, 215, 328});
    ui.GetUIChr_View()->SetBackgroundFill(true);
}

// The finishing step of the war home window. By then that window has been placed, so its bottom
// edge is the final one. The bar is centred across the screen: on a screen 1024 wide a bar of 200
// starts at (1024 - 200) / 2 = 412.
void MoveTargetBarBelowWarHome(CUIHandler& ui)
{
    // If the bar does not exist yet, this builds it through its own row, including TargetBarPlace.
    // The position set below then replaces that place, and if the war home's region is empty the
    // bar stays where its row put it.
    CUINPC_HP* bar = ui.GetUINPC_HP();
    // Under a window without a layout it would end up behind the ticker and the boss bar.
    if (const Rect& home = ui.GetUIZazaHome()->GetRegion(); !home.IsEmpty())
        bar->SetPos((g_UIScreen.size.width - bar->GetWidth()) / 2, home.bottom);
}

// The one place where a row still knows the class of its window. It wraps what depends on the
// class in two small functions, and the rest of the table code can then work with CJ8UIBase alone.
template <class Window>
WindowRow Row(std::string_view layout, const WindowSettings& settings)
{
    // Called by Obtain when the window is first needed. Setting up the table therefore creates no
    // window.
    const auto make = [] {
        // Held under its own class first, because the pointer to the full class is needed before
        // ownership passes to the base class.
        UIPtr<Window> window = MakeUI<Window>();
        // Values in braces are evaluated from left to right, so the plain pointer is read before
        // the move empties window. In the other order object would be null.
        return OwnedWindow{window.get(), std::move(window)};
    };
    // Looks the window up without making it, which lets the loops below pass over windows nobody
    // has used. Turning the result into a CJ8UIBase pointer needs the full class, and so do the
    // make steps, hence the long list of headers.
    const auto existing = [](const CUIHandler& ui) -> CJ8UIBase* { return ui.Existing<Window>(); };
    // The key is the same address that Get uses for this class, which is how Obtain finds the row.
    // A class should have one row, because Obtain takes the first one that matches.
    return {KeyOf<Window>(), make, existing, layout, settings};
}
}  // namespace

// Sets up a window that Obtain has just made and stored. The order matters: the layout is loaded
// first, the row's settings go on top of it, then the window is sized and placed, and finish comes
// last. It is not meant for a window that is already in use; Refit is for that.
void WindowRow::Build(CUIHandler& ui, CJ8UIBase& window) const
{
    // The window gets its manager before the layout is loaded, so it is there for whatever loading
    // needs it for.
    window.Init(g_pJ8UIManager);
    // Has to come before the settings below. Anchor and sub role fall back on what the window has
    // at that point, and a place needs the size.
    window.LoadFromFile(layout);

    // A row that names no layer gets the ordinary window layer. Unlike the anchor and the sub role
    // below, the layer the window had is not kept.
    window.SetLayer(settings.layer.value_or(kWindowLayer));
    // Setting the window's own anchor again changes nothing, so a row without an anchor leaves it
    // as it was after loading.
    window.SetAnchor(settings.anchor.value_or(window.GetAnchor()));
    // Follows the same rule as the anchor: the row's value if there is one, otherwise the value
    // the window already has.
    window.SetSubRole(settings.subRole.value_or(window.GetSubRole()));
    // There are three cases. Unchanged leaves the visibility as loading left it, Shown makes the
    // window visible, and the remaining value hides it.
    if (settings.start != WindowSettings::Start::Unchanged)
        window.SetVisible(settings.start == WindowSettings::Start::Shown);

    // Comes after the anchor is set and before finish, because several finish steps read the
    // window's position or size.
    Fit(ui, window);
    // The step is optional. It is called here and not in Refit, so it suits work that is to be
    // done once in the life of a window. What must be repeated when the screen changes belongs in
    // prepare or place.
    if (settings.finish)
        settings.finish(ui);
}

// Shared by Build and Refit, so prepare and place may run many times for one window and must give
// a good result each time.
void WindowRow::Fit(CUIHandler& ui, CJ8UIBase& window) const
{
    // Runs before the size is read below, because prepare may scale the window.
    if (settings.prepare)
        settings.prepare(ui);
    // The size is read at this point so that it is the scaled one. On a screen 1024 wide a window
    // of 400 is centred at (1024 - 400) / 2 = 312, but after shrinking to 300 it belongs at 362. A
    // row without a place leaves the window where the layout, prepare or finish puts it.
    if (settings.place)
        window.SetPos(settings.place({ui, window.GetRegion().GetSize()}));
}

// Brings a window that already exists in line with the current screen. Loaded reads the layout
// again before fitting, and the other kind that RefitWindows lets through, Placed, goes straight
// to fitting. Layer, anchor, start and finish are not applied again.
void WindowRow::Refit(CUIHandler& ui, CJ8UIBase& window) const
{
    // A row without a layer counts as an ordinary window, as it does in Build, and is closed if it
    // is open. Layers above that one stay open through the reload.
    if (settings.refit == WindowSettings::Refit::Loaded)
    {
        // What a window shows is given to it as it opens. The head-up display looks for itself.
        if (window.IsVisible() && settings.layer.value_or(kWindowLayer) <= kWindowLayer)
            window.Close();
        // Follows the closing, so an ordinary window is not reloaded while it is open. It comes
        // before Fit, because steps such as StretchExperienceBar measure the window and have to
        // find the size from the layout.
        window.Reload();
    }
    // Both kinds need this. After a reload it scales and places the window anew, and for Placed it
    // is the whole of the work.
    Fit(ui, window);
}

// For use after the screen size has changed. It visits the windows that have been made; one that
// is made later is fitted to the new screen by its own Build.
void RefitWindows()
{
    // The handler has to exist when this is called, as it is used without a test.
    CUIHandler& ui = *g_pUIHandler;
    // The loop goes over the table and not over the registry's map, because a place may ask for a
    // window that does not exist and so add it to the map. Table order counts as well: a place
    // that reads another window's region sees the refitted one only if that window's row comes
    // earlier. Rows marked Anchored are passed over.
    for (const WindowRow& row : WindowTable())
        if (row.settings.refit != WindowSettings::Refit::Anchored)
            if (CJ8UIBase* window = row.existing(ui))
                row.Refit(ui, *window);
    // Comes last so that the quick slots lay out the bottom edge after the windows in the table
    // have their new sizes.
    LayOutBottomRow(ui);
}

// Finds the first window in table order that is open and shares at least one flag with whileOpen.
// For example, kHoldsKeys | kHoldsEnter matches CUICalculation by kHoldsEnter alone and
// CUIBoardGame by kHoldsKeys alone. The window given as except is not reported; with null there,
// no window is left out.
CJ8UIBase* FindOpen(uint32_t whileOpen, const CJ8UIBase* except)
{
    // The order of the rows decides which window is returned when several are open, so moving a
    // row can change the answer.
    for (const WindowRow& row : WindowTable())
    {
        // The flags are compared first, so a row that does not match costs no lookup. The & binds
        // more tightly than the ?:, so the whole mask test is the condition. A mask of 0 matches
        // no row.
        CJ8UIBase* window = row.settings.whileOpen & whileOpen ? row.existing(*g_pUIHandler) : nullptr;
        // A window that exists may well be hidden, since closing one does not remove it from the
        // registry. That is why visibility is asked for as well.
        if (window && window != except && window->IsVisible())
            return window;
    }
    // Null means that none of the matching windows is open, apart from the one passed as except.
    return nullptr;
}

// Tells whether something that involves another player's side can start now. The window about to
// be used is passed in, so that it does not stand in its own way if it is open already.
bool MayBeginWithAnother(const CJ8UIBase* window)
{
    // The rows with kWithAnother are CUIItemExchange, CUIBoardGame and CUIInitiate, so one of them
    // being open rules out the other two. Call this only while there is a player, as the player's
    // state is read when no such window is found.
    return !FindOpen(while_open::kWithAnother, window) && !g_pMyPlayer->IsDyingOrDead();
}

// Needs two things at once: a window flagged kWithAnother is open, and there is a talk going on or
// a window that blocks item use. CUIItemExchange has both flags and is enough by itself.
// CUIBoardGame and CUIInitiate lack kBlocksItemUse, so with one of them open it takes the talk or
// a further window.
bool OpensTooLate()
{
    // An item that can be used may have been, and then what it opens is wanted.
    return IsAnyOpen(while_open::kWithAnother) &&
           (g_pMyPlayer->m_interaction.talk || IsAnyOpen(while_open::kBlocksItemUse));
}

// Hides what FindOpen would find, but goes on through the whole table instead of stopping at the
// first match. The windows stay in the registry with their contents and can be shown again.
void HideWindows(uint32_t whileOpen, const CJ8UIBase* except)
{
    // Walks the table, so a window that gets made while another one is hidden does not disturb the
    // loop.
    for (const WindowRow& row : WindowTable())
    {
        // Uses the same mask test as FindOpen: one shared flag is enough, and a window that was
        // not made is not made for this.
        CJ8UIBase* window = row.settings.whileOpen & whileOpen ? row.existing(*g_pUIHandler) : nullptr;
        // Windows that are already hidden get no second SetVisible(false), which matters for those
        // that do more than vanish. The window in except stays open even if its flags match.
        if (window && window != except && window->IsVisible())
            window->SetVisible(false);
    }
    // The message box has no row in the table, so the loop does not reach it. Its questions from
    // an NPC are dropped here, when the caller asks for what closes far away. except has no
    // bearing on this, and there may be no message box yet.
    if ((whileOpen & while_open::kClosesFarAway) && g_pMsgBox)
        g_pMsgBox->DropQuestions(Asker::Npc);
}

// Tells which kind of window an icon lies in, by trying the windows that have an item place. The
// answer is the kind and not the window: CUIItemExchange, CUIAuctionHouse, CUIQuickSlot and
// CUIAuto2 all give OtherOwnWindow.
ItemPlace PlaceOf(const CJ8UIBase& icon)
{
    // The first row whose window holds the icon decides, so the search ends there.
    for (const WindowRow& row : WindowTable())
    {
        // Rows marked Elsewhere are passed over before the lookup. They could give no other answer
        // than the one at the end.
        const CJ8UIBase* window =
            row.settings.itemPlace != ItemPlace::Elsewhere ? row.existing(*g_pUIHandler) : nullptr;
        // The window has to exist, but it is not asked whether it is visible, so an icon in a
        // hidden window still gets that window's place.
        if (window && icon.IsWithin(*window))
            return row.settings.itemPlace;
    }
    // Reached for an icon that lies in none of those windows, and also when the window it belongs
    // to has no item place of its own.
    return ItemPlace::Elsewhere;
}

// The single list that Obtain, RefitWindows and the searches above go through. A new window class
// needs a row here before Get is called for it. Rows are told apart by class and not by layout, so
// two classes may share a file, as CUIItemChange and CUIItemChange2 do. What a row leaves out
// takes the default from WindowSettings.
std::span<const WindowRow> WindowTable()
{
    using Start = WindowSettings::Start;
    using Refit = WindowSettings::Refit;
    using namespace while_open;
    using namespace window_place;
    // Built on the first call and kept to the end of the program. The fields named in a row must
    // follow the order in which WindowSettings declares them, or it will not compile. The order of
    // the rows has meaning too: FindOpen returns the first open match, so the item-taking windows
    // stand in order of preference, and RefitWindows and DeleteWindows go from top to bottom. A
    // row's flags are combined with |, and each one is looked for separately by the searches
    // above.
    static const WindowRow rows[] = {
        // These take items. A right press in the bag goes to the first of them that is open.
        Row<CUIItemExchange>("UI\\ui_ItemExchange.uif",
                             {.whileOpen = kTakesItems | kBlocksItemUse | kBlocksItemMoves | kHoldsKeys |
                                           kHoldsClicks | kHoldsGround | kBlocksSignboards | kClosesWithAll |
                                           kWithAnother | kHoldsButtons,
                              .itemPlace = ItemPlace::OtherOwnWindow,
                              .place = BesideBag}),
        Row<CUIChrInventory2>("UI\\ui_Inventory2.uif",
                              {.whileOpen = kTakesItems | kExcludesOthers | kHoldsKeys | kHoldsClicks |
                                            kClosesWithAll | kClosesOnLeaving,
                               .place = BesideBag}),
        Row<CUIItemShop>("UI\\ui_itemshop.uif",
                         {.anchor = UIAnchor::Right,
                          .whileOpen = kTakesItems | kTakesUnappraised | kHoldsKeys | kHoldsClicks |
                                       kClosesWithAll | kClosesOnLeaving | kClosesForMenu,
                          .itemPlace = ItemPlace::ShopGoods,
                          .place = BesideBag}),
        Row<CUIPostSub>("ui\\ui_postsub.uif", {.whileOpen = kTakesItems | kTakesUnappraised | kBlocksItemUse |
                                                            kClosesWithAll | kGivesWay,
                                               .place = UnderMap}),
        Row<CUIPersonShop>("UI\\ui_PersonShop_premium.uif",
                           {.whileOpen = kTakesItems | kBlocksItemUse | kBlocksItemMoves | kHoldsKeys |
                                         kHoldsClicks | kHoldsGround | kBlocksSignboards | kClosesWithAll |
                                         kClosesForMenu | kClosesFarAway,
                            .itemPlace = ItemPlace::PersonShop,
                            .place = Centred}),
        Row<CUIItemUpgradeInv>("UI\\ui_ItemUpgradeInv.uif",
                               {.anchor = UIAnchor::Right,
                                .whileOpen = kTakesItems | kBlocksItemUse | kBlocksItemMoves |
                                             kExcludesOthers | kHoldsKeys | kHoldsClicks | kHoldsGround |
                                             kBlocksSignboards | kClosesWithAll | kClosesFarAway,
                                .place = LikeItemMaking}),
        Row<CUIItemMakingInv>("UI\\ui_ItemMakingInv.uif",
                              {.anchor = UIAnchor::Right,
                               .whileOpen = kTakesItems | kTakesUnappraised | kBlocksItemUse |
                                            kBlocksItemMoves | kExcludesOthers | kHoldsKeys | kHoldsClicks |
                                            kClosesWithBag | kHoldsGround | kBlocksSignboards |
                                            kClosesFarAway,
                               .place = BesideBag}),
        Row<CUIItemUpgradeSocket>("UI\\ui_ItemUpgradeSocket.uif",
                                  {.anchor = UIAnchor::Right,
                                   .whileOpen = kTakesItems | kTakesUnappraised | kBlocksItemUse |
                                                kBlocksItemMoves | kHoldsKeys | kHoldsGround |
                                                kBlocksSignboards | kClosesWithAll | kClosesFarAway,
                                   .place = LikeItemMaking}),
        Row<CUIItemUpgrade>("UI\\ui_ItemUpgrade.uif",
                            {.anchor = UIAnchor::Right,
                             .whileOpen = kTakesItems | kTakesUnappraised | kBlocksItemUse |
                                          kBlocksItemMoves | kExcludesOthers | kHoldsKeys | kHoldsClicks |
                                          kClosesWithBag | kHoldsGround | kBlocksSignboards | kClosesFarAway,
                             .place = Centred}),
        Row<CUIItemMaking>("UI\\ui_ItemMaking.uif",
                           {.anchor = UIAnchor::Right,
                            .whileOpen = kTakesItems | kTakesUnappraised | kBlocksItemUse | kBlocksItemMoves |
                                         kExcludesOthers | kHoldsKeys | kHoldsClicks | kClosesWithBag |
                                         kHoldsGround | kBlocksSignboards | kClosesFarAway,
                            .place = BesideBag}),
        Row<CUIBottle>("ui\\ui_bottleitem.uif", {.whileOpen = kTakesItems | kBlocksItemUse | kClosesWithBag,
                                                 .finish = PutNextToBag<CUIBottle>}),
        Row<CUIItemLock>(
            "UI\\ui_lockitem_new.uif",
            {.subRole = 1,
             .whileOpen = kTakesItems | kBlocksItemUse | kBlocksItemMoves | kExcludesOthers | kClosesWithAll,
             .place = Centred}),
        Row<CUIItemSocket>("UI\\ui_socket.uif",
                           {.whileOpen = kTakesItems | kBlocksItemUse | kBlocksItemMoves | kClosesWithBag,
                            .place = Centred}),

        Row<CUIAutoPassword>("ui\\ui_autopassword.uif", {.place = Centred}),
        Row<CUIEventProgress>("ui\\ui_Eventalram.uif", {.place = Centred}),
        Row<CUIHouse>("ui\\ui_house.uif", {.whileOpen = kClosesWithAll}),
        Row<CUIRest>("ui\\ui_rest.uif", {.layer = kHudLayer, .finish = LayOutBottomRow}),
        Row<CUIHunterList>("ui\\ui_hunterlist.uif", {.whileOpen = kClosesWithAll}),
        Row<CUIHunterStatus>("ui\\ui_hunterStatus.uif", {.whileOpen = kClosesWithAll}),
        Row<CUIPrice>("ui\\ui_price.uif", {.place = Centred}),
        Row<CUIKillerSearch>("ui\\ui_killersearch.uif", {.place = KillerSearchPlace}),
        Row<CUIHurtEffect>("ui\\ui_hurtEffect.uif", {.layer = kHudLayer}),
        Row<CUIWasteBasket>("ui\\ui_wastebasket.uif",
                            {.whileOpen = kTakesItems | kClosesWithBag | kClosesForMenu,
                             .finish = PutNextToBag<CUIWasteBasket>}),
        Row<CUIQuestNotice>("ui\\ui_questnotice.uif",
                            {.layer = 1, .anchor = UIAnchor::Middle, .place = QuestNoticePlace}),
        Row<CUIItemServerMove>(
            "ui\\ui_item_servermove.uif",
            {.anchor = UIAnchor::Middle, .whileOpen = kBlocksItemUse | kClosesWithZone, .place = Centred}),
        Row<CUIClock>(
            "ui\\ui_time.uif",
            {.layer = kHudBackLayer, .anchor = UIAnchor::Right, .start = Start::Shown, .place = ClockPlace}),
        Row<CUIItemSearch>("ui\\ui_itemsearch.uif", {.place = ItemSearchPlace}),
        Row<CUIItemChangeDress>("ui\\ui_dresschange.uif",
                                {.anchor = UIAnchor::Right,
                                 .whileOpen = kBlocksItemUse | kClosesWithAll | kClosesFarAway,
                                 .place = Centred}),
        Row<CUIJewel>("ui\\ui_jewel.uif", {.whileOpen = kClosesWithAll, .place = At<20, 100>}),
        Row<CUIQuestWindow>(
            "ui\\ui_newquest.uif",
            {.whileOpen = kClosesWithAll, .infoButton = InfoButton::Quest, .place = At<20, 50>}),
        Row<CUISafeZone>("UI\\ui_string.uif",
                         {.layer = kBackLayer, .anchor = UIAnchor::BottomRight, .place = SafeZonePlace}),
        Row<CUIMyStateButton>("ui\\ui_mystatebutton.uif",
                              {.layer = kHudBarLayer,
                               .start = Start::Unchanged,
                               .finish = [](CUIHandler& ui) { ui.GetUIMyStateButton()->LoadMenuSlots(); }}),
        Row<CUICastingBar>("ui\\ui_cast.uif", {.layer = kHudBackLayer}),
        Row<CUIPetStateButton>("UI\\ui_petstatebutton.uif",
                               {.layer = kHudBarLayer, .finish = LayOutBottomRow}),
        Row<CUISurvey>("UI\\ui_survey.uif", {.whileOpen = kClosesWithAll, .place = Centred}),
        Row<CUIItem_Teleport>("ui\\ui_Item_Teleport.uif",
                              {.whileOpen = kBlocksItemUse | kClosesWithAll, .place = Centred}),
        Row<CUISynthesisDataView>("ui\\ui_SynthesisDataView.uif",
                                  {.whileOpen = kClosesWithAll, .place = Centred}),
        Row<CUIItemFood>("ui\\ui_FoodProduction.uif",
                         {.anchor = UIAnchor::Centre,
                          .whileOpen = kBlocksItemUse | kClosesWithAll | kClosesFarAway,
                          .place = Centred}),
        Row<CUIItemProduction>("ui\\ui_Production.uif",
                               {.anchor = UIAnchor::Centre,
                                .whileOpen = kBlocksItemUse | kClosesWithAll | kClosesFarAway,
                                .place = Centred}),
        Row<CUIItemPetRename>("ui\\ui_changename.uif", {.whileOpen = kClosesWithZone, .place = Centred}),
        Row<CUICustomize>("ui\\ui_customize.uif", {.place = Centred}),
        Row<CUITriWarScore>("ui\\ui_triwarScore.uif",
                            {.layer = kHudLayer, .anchor = UIAnchor::CentreX, .place = TopCentre}),
        Row<CUIItemPetUpgrade>(
            "ui\\ui_itemupgrade.uif",
            {.whileOpen = kBlocksItemUse | kBlocksItemMoves | kRefusesItems | kClosesWithAll | kClosesFarAway,
             .place = BesideBag}),
        Row<CUIDunGeon>("ui\\ui_DunGeon.uif", {.layer = kHudLayer, .place = DungeonPlace}),
        Row<CUIDunGeonMission>(
            "ui\\ui_dungeonmission.uif",
            {.layer = kHudLayer, .anchor = UIAnchor::BottomRight, .place = DungeonMissionPlace}),
        Row<CUIDunGeonTime>("ui\\ui_string.uif",
                            {.layer = kHudLayer, .refit = Refit::Placed, .place = DungeonTimePlace}),
        Row<CUIPost>("ui\\ui_post.uif",
                     {.whileOpen = kTakesUnappraised | kBlocksItemUse | kClosesWithAll | kGivesWay,
                      .place = PostPlace}),
        Row<CUIMuhanWarView>("ui\\ui_muhanwarview.uif",
                             {.layer = kHudLayer, .anchor = UIAnchor::Centre, .whileOpen = kClosesWithAll}),
        Row<CUIDicePlay>("UI\\ui_dice.uif", {.place = Centred}),
        Row<CUIZazaWarNotice>("UI\\ui_zeltwarnotice.uif", {.whileOpen = kClosesWithAll,
                                                           .prepare = ShrinkOnSmallScreen<CUIZazaWarNotice>,
                                                           .refit = Refit::Loaded,
                                                           .place = Centred}),
        Row<CUIItemHandover>("UI\\ui_item_handover.uif",
                             {.whileOpen = kBlocksItemUse | kHoldsKeys | kHoldsClicks | kClosesWithBag |
                                           kHoldsGround | kRefusesItems | kClosesFarAway,
                              .place = Centred}),
        Row<CUIItemCube>("UI\\ui_itemCube.uif", {.whileOpen = kTakesItems | kBlocksItemUse | kHoldsKeys |
                                                              kHoldsClicks | kHoldsGround | kClosesWithAll,
                                                 .place = Centred}),
        Row<CUIAuctionHouse>("ui\\ui_auctionhouse.uif",
                             {.anchor = UIAnchor::Centre,
                              .whileOpen = kTakesItems | kBlocksItemUse | kBlocksItemMoves | kHoldsKeys |
                                           kClosesWithAll | kClosesOnLeaving | kClosesForMenu,
                              .itemPlace = ItemPlace::OtherOwnWindow,
                              .finish = LiftAuctionHouse}),
        Row<CUIAlramMsg>("ui\\ui_alrammsg.uif", {.layer = kHudBarLayer}),
        Row<CUIAlramMsgNotice>("ui\\ui_alrammsg2.uif", {.layer = 1,
                                                        .anchor = UIAnchor::CentreX,
                                                        .prepare = NarrowAlarmNotice,
                                                        .place = AlarmNoticePlace}),
        Row<CUIFuryNew>("UI\\ui_Fury.uif", {.layer = kHudBarLayer}),
        Row<CUIOtherItemView>("UI\\ui_otheritemview.uif", {.whileOpen = kClosesWithAll, .place = Centred}),
        Row<CUIFieldSelect>("ui\\ui_fieldselect.uif",
                            {.whileOpen = kClosesWithZone | kClosesFarAway, .place = Centred}),
        Row<CUIItemChangeName>("ui\\ui_changename.uif", {.whileOpen = kClosesWithZone, .place = Centred}),
        Row<CUIItemChange>("ui\\ui_changeitem.uif",
                           {.whileOpen = kBlocksItemUse | kBlocksItemMoves | kRefusesItems | kClosesWithZone,
                            .place = Centred}),
        Row<CUIItemChange2>("ui\\ui_changeitem.uif",
                            {.whileOpen = kBlocksItemUse | kBlocksItemMoves | kRefusesItems | kClosesWithZone,
                             .place = Centred}),
        Row<CUIOccupation>("ui\\ui_Occupation.uif",
                           {.layer = kBackLayer, .anchor = UIAnchor::Right, .place = OccupationPlace}),
        Row<CUIWarMap>("UI\\ui_WarMap.uif", {.layer = kBackLayer,
                                             .anchor = UIAnchor::Right,
                                             .whileOpen = kClosesWithZone,
                                             .place = BesideOccupation}),
        Row<CUIZazaCashNew>("UI\\ui_zeltcash.uif", {.anchor = UIAnchor::Centre, .place = Centred}),
        Row<CUIQuickSlot>(
            "UI\\ui_quickslotnew.uif",
            {.layer = kHudBarLayer, .start = Start::Shown, .itemPlace = ItemPlace::OtherOwnWindow}),
        Row<CUICharExp>("UI\\ui_ProgressExp.uif", {.layer = kHudBarLayer,
                                                   .start = Start::Unchanged,
                                                   .prepare = StretchExperienceBar,
                                                   .refit = Refit::Loaded,
                                                   .place = BottomLeft}),
        Row<CJ8UITooltip>("UI\\tooltip.uif", {.layer = kTooltipLayer, .start = Start::Unchanged}),
        Row<CUIChr_View>("ui\\ui_char_view.uif", {.layer = kTooltipLayer, .finish = FrameCharacterView}),
        Row<CUIMyStateNew>("UI\\ui_myStateNew.uif",
                           {.layer = kHudBackLayer,
                            .start = Start::Unchanged,
                            .prepare = [](CUIHandler& ui) { ui.GetUIMyStateNew()->LayoutForScreen(); },
                            .refit = Refit::Loaded,
                            .place = At<0, 0>}),
        Row<CUIInfoMainRight>("UI\\ui_infomain_right.uif",
                              {.layer = kHudBarLayer, .start = Start::Unchanged, .finish = LayOutBottomRow}),
        Row<CUIInfoMainLeft>("UI\\ui_infomain_left.uif",
                             {.layer = kHudBarLayer, .start = Start::Unchanged, .finish = LayOutBottomRow}),
        Row<CUIFriendList>(
            "UI\\ui_friendlist.uif",
            {.anchor = UIAnchor::Right, .infoButton = InfoButton::Friends, .place = FriendListPlace}),
        Row<CUIGameInfo>(
            "UI\\ui_gameinfo.uif",
            {.anchor = UIAnchor::BottomRight, .infoButton = InfoButton::GameInfo, .place = GameInfoPlace}),
        Row<CUIMap>("UI\\ui_minimap.uif",
                    {.layer = kHudBackLayer,
                     .anchor = UIAnchor::Right,
                     .place = TopRight,
                     .finish = [](CUIHandler& ui) { ui.GetUIMap()->CreateDeviceObjects(); }}),
        Row<CUIMapMax>("UI\\ui_MapMax.uif",
                       {.anchor = UIAnchor::Middle, .whileOpen = kClosesWithAll, .place = Centred}),
        Row<CUIWorldMap>("UI\\worldmap.uif",
                         {.anchor = UIAnchor::Centre, .whileOpen = kClosesWithZone, .place = Centred}),
        Row<CUISingong>("UI\\__ui_newmugonginfo.uif", {.anchor = UIAnchor::Right,
                                                       .whileOpen = kClosesWithAll,
                                                       .infoButton = InfoButton::Singong,
                                                       .place = UnderMap}),
        Row<CUICharacterInfo>("UI\\ui_CharInfo.uif", {.anchor = UIAnchor::Right,
                                                      .whileOpen = kClosesWithAll,
                                                      .infoButton = InfoButton::Character,
                                                      .place = CharacterInfoPlace}),
        Row<CUIMemorial>("UI\\ui_memorial.uif", {.whileOpen = kClosesWithAll, .place = UnderMap}),
        Row<CUIMasterInfo>(
            "UI\\ui_masterinfo.uif",
            {.whileOpen = kClosesWithAll, .infoButton = InfoButton::Master, .place = UnderMap}),
        Row<CUIBFOption>("UI\\ui_BFOption.uif", {.whileOpen = kClosesWithAll, .place = BesideMasterInfo}),
        Row<CUIMunpaBoard>("ui\\ui_munpaboard.uif", {.whileOpen = kClosesWithAll | kBesideGuild}),
        Row<CUIMunpaInfo>("UI\\ui_MunpaInfo.uif", {.whileOpen = kClosesWithAll, .place = Centred}),
        Row<CUIQuestText>("UI\\ui_Questtext.uif",
                          {.anchor = UIAnchor::Right, .whileOpen = kClosesWithAll, .place = UnderMap}),
        Row<CUIQuestHelper>("UI\\ui_QuestHelper.uif",
                            {.layer = kHudLayer, .anchor = UIAnchor::Right, .place = QuestHelperPlace}),
        Row<CUICalculation>(
            "UI\\ui_Calculation.uif",
            {.layer = 2, .whileOpen = kHoldsEnter | kClosesWithAll | kTakesNumber, .place = KeypadPlace}),
        Row<CUICalculation2>(
            "UI\\ui_Calculation2.uif",
            {.layer = 2, .whileOpen = kHoldsEnter | kClosesWithAll | kTakesNumber, .place = KeypadPlace}),
        Row<CUIParty>("UI\\Party.uif", {.layer = kHudLayer,
                                        .prepare = ShrinkOnSmallScreen<CUIParty>,
                                        .refit = Refit::Loaded,
                                        .place = PartyPlace}),
        Row<CUIPartyInvite>("ui\\ui_PartyInvite.uif", {.layer = 2, .place = Centred}),
        Row<CUISystemMenu>(
            "UI\\ui_SystemMenu.uif",
            {.anchor = UIAnchor::Centre, .infoButton = InfoButton::SystemMenu, .place = Centred}),
        Row<CUIPartyMenuSelf>("UI\\ui_PartyMenu.uif", {.whileOpen = kClosesWithAll, .place = At<253, 0>}),
        Row<CUIPartyMenuTarget>("UI\\ui_PartyMenu.uif", {.whileOpen = kClosesWithAll, .place = At<0, 0>}),
        Row<CUINPCConver>("UI\\npc_conversation.uif",
                          {.layer = 1,
                           .whileOpen = kHoldsKeys | kHoldsClicks | kClosesWithAll,
                           .prepare = FitConversation,
                           .refit = Refit::Loaded,
                           .place = At<0, 0>}),
        Row<CUIPetStateNew>("UI\\ui_PetStateNew.uif",
                            {.layer = kHudBarLayer, .refit = Refit::Placed, .place = UnderOwnState}),
        Row<CUICharacterStatus2>("UI\\Unusual.uif", {.layer = kHudBarLayer,
                                                     .start = Start::Shown,
                                                     .prepare = ShrinkOnSmallScreen<CUICharacterStatus2>,
                                                     .refit = Refit::Loaded,
                                                     .place = UnderPetState}),
        Row<CUIFileList>("UI\\ui_FileList.uif",
                         {.whileOpen = kClosesWithZone | kBesideGuild, .place = FileListPlace}),
        Row<CUIMunpa_Create>("UI\\ui_MunpaCreate.uif",
                             {.whileOpen = kClosesWithZone | kClosesFarAway, .place = Centred}),
        Row<CUIMunpa_MemberOfficial>("UI\\ui_munpaofficial.uif",
                                     {.whileOpen = kBesideGuild, .place = FromCentre}),
        Row<CUIMunpa_Recommend>("UI\\ui_MunpaRecommand.uif", {.layer = 3, .place = Centred}),
        Row<CUIWarpMenu>("UI\\ui_WarpMenu.uif", {.anchor = UIAnchor::Centre}),
        Row<CUIAlramButton>("UI\\AlramBtn.uif",
                            {.layer = kHudBarLayer,
                             .start = Start::Shown,
                             .prepare = ShrinkOnSmallScreen<CUIAlramButton>,
                             .refit = Refit::Loaded,
                             .place = AlarmButtonPlace,
                             .finish = [](CUIHandler& ui) { ui.GetUIAlramButton()->ShowMailIcon(); }}),
        Row<CUIWebPage>("UI\\ui_webpage.uif",
                        {.layer = 2,
                         .whileOpen = kHoldsKeys | kHoldsClicks | kHoldsEnter | kClosesWithAll,
                         .prepare = ShrinkOnSmallScreen<CUIWebPage>,
                         .refit = Refit::Loaded,
                         .place = Centred}),
        Row<CUIHelpTip>("UI\\ui_help.uif", {.prepare = ShrinkOnSmallScreen<CUIHelpTip>,
                                            .refit = Refit::Loaded,
                                            .place = Centred,
                                            .finish = ShowHelpToBeginners}),
        Row<CUIMessanger>("UI\\ui_Messanger.uif",
                          {.whileOpen = kClosesWithAll,
                           .place = MessengerPlace,
                           .finish = [](CUIHandler& ui) { ui.GetUIMessanger()->PlaceStateIcons(); }}),
        Row<CUIMSNLogMessage>("UI\\ui_msn_message.uif", {.layer = kHudLayer, .place = MessengerLogPlace}),
        Row<CUIPremiumItemState>(
            "UI\\PremiumiconState.uif",
            {.layer = kHudBarLayer, .start = Start::Unchanged, .finish = LayOutBottomRow}),
        Row<CUIQuestion>("UI\\ui_Question.uif", {.layer = 2, .place = QuestionPlace}),
        Row<CUIPremiumItemDraw>("icon\\premiumitem.uif",
                                {.layer = kHudBarLayer, .prepare = FitPremiumIcons, .refit = Refit::Loaded}),
        Row<CUIZazaHome>("UI\\ui_zelthome.uif", {.layer = kHudLayer,
                                                 .anchor = UIAnchor::CentreX,
                                                 .whileOpen = kClosesWithZone,
                                                 .place = WarHomePlace,
                                                 .finish = MoveTargetBarBelowWarHome}),
        Row<CUIQuestInfo>(
            "UI\\ui_questinfo.uif",
            {.prepare = ShrinkOnSmallScreen<CUIQuestInfo>, .refit = Refit::Loaded, .place = QuestInfoPlace}),
        Row<CUIChamhap>("UI\\ui_chamhap.uif", {.anchor = UIAnchor::Right, .place = TopRight}),
        Row<CUIMoveCash>(
            "UI\\ui_MoveCash.uif",
            {.whileOpen = kHoldsKeys | kHoldsGround | kBlocksSignboards | kClosesWithAll, .place = Centred}),
        Row<CUIShopLIstCash>(
            "UI\\ui_MoveCash.uif",
            {.anchor = UIAnchor::Right, .whileOpen = kClosesWithZone, .place = ShopListPlace}),
        Row<CUICouponInfo>("UI\\ui_couponinfo.uif", {.whileOpen = kClosesWithAll,
                                                     .prepare = ShrinkOnSmallScreen<CUICouponInfo>,
                                                     .refit = Refit::Loaded,
                                                     .place = Centred}),
        Row<CUIPKSystem>(
            "UI\\ui_pkinfo.uif",
            {.whileOpen = kHoldsKeys | kHoldsClicks | kClosesWithAll | kClosesFarAway, .place = AboveCentre}),
        Row<CUIMunpaInventory>("UI\\ui_Inventory_munpa.uif",
                               {.subRole = 1,
                                .whileOpen = kExcludesOthers | kHoldsKeys | kClosesWithAll | kClosesOnLeaving,
                                .place = GuildStoragePlace}),
        Row<CUIMunpaInvenRental>("UI\\ui_munparental.uif",
                                 {.subRole = 1,
                                  .whileOpen = kHoldsKeys | kClosesWithAll | kClosesOnLeaving,
                                  .place = AboveCentre}),
        Row<CUINPC_HP>("UI\\ui_NpcHP.uif",
                       {.layer = kHudLayer, .refit = Refit::Placed, .place = TargetBarPlace}),
        Row<CUIBossNPC_HP>("UI\\ui_bossnpcHP.uif", {.layer = kHudLayer,
                                                    .whileOpen = kClosesWithZone,
                                                    .refit = Refit::Placed,
                                                    .place = BossBarPlace}),
        Row<CUIOption>(
            "UI\\ui_Option.uif",
            {.anchor = UIAnchor::Centre, .whileOpen = kClosesWithAll | kClosesForMenu, .place = Centred}),
        Row<CUIGraphicOption>("ui\\ui_GraphicOption.uif",
                              {.anchor = UIAnchor::Centre, .whileOpen = kClosesWithAll, .place = Centred}),
        Row<CUIHotkeyOption>("ui\\ui_HotkeyOption.uif",
                             {.anchor = UIAnchor::Centre, .whileOpen = kClosesWithAll, .place = Centred}),
        Row<CUIGameOption>("ui\\ui_GameOption.uif",
                           {.anchor = UIAnchor::Centre, .whileOpen = kClosesWithAll, .place = Centred}),
        Row<CUIDisplayOption>("ui\\ui_Displaymode.uif", {.anchor = UIAnchor::Centre, .place = Centred}),
        Row<CUIServerInfo>("ui\\ui_serverview.uif",
                           {.layer = kHudLayer, .anchor = UIAnchor::Right, .place = LeftOfMap}),
        Row<CUIQuestIllustration>("ui\\ui_npcsay.uif", {.anchor = UIAnchor::CentreX,
                                                        .whileOpen = kHoldsEnter | kClosesWithAll,
                                                        .place = NpcSpeechPlace}),
        Row<CUIBoom>("UI\\ui_EditBoom.uif", {.whileOpen = kClosesWithAll, .place = BesideBag}),
        Row<CUIBoardGame>(
            "UI\\ui_BoardGame.uif",
            {.whileOpen = kHoldsKeys | kClosesWithAll | kWithAnother | kHoldsButtons, .place = UnderMap}),
        Row<CUILockInven2>("UI\\ui_lockmsg.uif", {.whileOpen = kClosesWithAll, .place = Centred}),
        Row<CUIUnlockInven2>("UI\\ui_unlockmsg.uif", {.whileOpen = kClosesWithAll, .place = Centred}),
        Row<CUIPartyInfo>("UI\\ui_partyinfo.uif", {.place = UnderMap}),
        Row<CUIInitiate>("UI\\ui_initiate.uif", {.whileOpen = kHoldsKeys | kHoldsClicks | kHoldsGround |
                                                              kClosesWithAll | kWithAnother,
                                                 .place = At<400, 300>}),
        // The merchant's words stay open behind these two.
        Row<CUIItemDelete>("ui\\ui_itemdelete.uif",
                           {.whileOpen = kBlocksItemUse | kClosesWithBag | kRefusesItems | kClosesFarAway}),
        Row<CUIItemMix>("UI\\ui_ItemMix.uif",
                        {.whileOpen = kBlocksItemUse | kBlocksItemMoves | kExcludesOthers | kHoldsKeys |
                                      kHoldsClicks | kClosesWithBag | kHoldsGround | kRefusesItems,
                         .place = Centred}),
        Row<CUIItemMix_List>("UI\\ui_ItemMix_List.uif",
                             {.whileOpen = kBlocksItemMoves | kExcludesOthers | kHoldsKeys | kHoldsClicks |
                                           kHoldsGround | kRefusesItems | kClosesWithAll,
                              .place = Centred}),
        Row<CUIItemRags>("ui\\ui_itemrags.uif",
                         {.whileOpen = kBlocksItemUse | kClosesWithBag | kRefusesItems | kClosesFarAway}),
        // The donations take the place of the guild's window, whose button opens the first of the two.
        Row<CUIMunpaSimple_ex>("ui\\ui_newmunpa_simple.uif", {.anchor = UIAnchor::Right,
                                                              .whileOpen = kClosesWithAll,
                                                              .infoButton = InfoButton::Guild,
                                                              .place = UnderMap}),
        Row<CUIDonation>(
            "UI\\ui_donation.uif",
            {.whileOpen = kClosesWithAll, .infoButton = InfoButton::Guild, .place = DonationPlace}),
        Row<CUIBattleRealm>("ui\\ui_battlerealm.uif", {.whileOpen = kClosesWithZone, .place = Centred}),
        Row<CUIAuto2>("ui\\ui_autoplay.uif", {.infoButton = InfoButton::AutoHunting,
                                              .itemPlace = ItemPlace::OtherOwnWindow,
                                              .place = Centred}),
        Row<CUIChrInventory_New>("UI\\ui_Inventory_expantion.uif",
                                 {.anchor = UIAnchor::Right,
                                  .whileOpen = kClosesWithAll,
                                  .infoButton = InfoButton::Inventory,
                                  .itemPlace = ItemPlace::Bag,
                                  .finish = [](CUIHandler& ui) { ui.GetInventory()->PlaceAtEdge(); }}),
    };
    // The span refers to the array and copies no rows. Because the array is static, the span and
    // the references to rows taken from it stay valid after the return.
    return rows;
}
