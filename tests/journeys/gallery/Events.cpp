/*
 * Pictures the windows of the events: bids, the list of running events, the house with its
 * hunters, and the small games. One test builds the tables, the player and the windows, then
 * passes them to a helper for each group. The helpers set the state directly or call what an
 * answer from the server would call, and let time run where a game needs it.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "data/TableMgr.h"
#include "engine/core/J8Eng.h"
#include "windows/events/UIBoardGame.h"
#include "windows/events/UIBoom.h"
#include "windows/events/UIChamhap.h"
#include "windows/events/UIDicePlay.h"
#include "windows/events/UIEventProgress.h"
#include "windows/events/UIHouse.h"
#include "windows/events/UIHunterList.h"
#include "windows/events/UIHunterStatus.h"
#include "windows/events/UIPrice.h"
#include "windows/shell/UIHandler.h"
#include "world/House.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kCoin = 14041;

// Takes three pictures of one window: an open event, a decided one and an empty list. The decided
// event starts as a copy of the open one, so both have the same prize and bids.
void ShowBids(Gallery& gallery, CUIPrice& bids)
{
    const PriceEvent sword{.id = 2,
                           .prizeItemId = 1001,
                           .coinItemIds = {kCoin},
                           .description = "A sword of the old school, as good as new.",
                           .start = "this morning",
                           .end = "tonight",
                           .state = PriceEvent::State::Open,
                           .bids = {{120, false}, {350, true}, {40, false}}};
    PriceEvent decided = sword;
    decided.id = 1;
    decided.state = PriceEvent::State::Decided;
    decided.winner = "Sora";
    decided.received = true;
    decided.winningAmount = 500;
    bids.SetEvents({sword, decided});
    bids.SetVisible(true);
    gallery.Show("bids", bids);
    // The decided event is meant whether 1 is read as its id or as its place in the list.
    bids.ShowEvent(1);
    bids.SetVisible(true);
    gallery.Show("bids_decided", bids);
    bids.SetEvents({});
    bids.SetVisible(true);
    gallery.Show("no_bids", bids);
}

void ShowEvents(Gallery& gallery, CUIEventProgress& events)
{
    events.AddEvent(CUIEventBox::Kind::Bidding, 0, 1);
    events.AddEvent(CUIEventBox::Kind{1}, 0.5f, 1800);
    events.AddEvent(CUIEventBox::Kind::FirstBonus, 1.5f, 600);
    events.SetVisible(true);
    gallery.Show("events", events);
}

// Fills g_OwnHouse before opening the windows, because they are not given the house as an
// argument.
void ShowHouse(Gallery& gallery, CUIHandler& ui)
{
    g_OwnHouse = {.id = 1, .tableId = 1, .open = true, .time = "30 days", .taxWeek = 2, .rest = {40, 100}};
    ui.GetUIHouse()->ShowOwnHouse();
    gallery.Show("house", *ui.GetUIHouse());

    CUIHunterList& list = *ui.GetUIHunterList();
    g_OwnHouse.hunters[1] = {HunterEntry::State::Away, 320, "1:30"};
    g_OwnHouse.hunters[6] = {HunterEntry::State::Back, 20, ""};
    // ShowHunter counts from one and the array from zero, so 2 and 7 are the entries 1 and 6 set
    // above.
    list.ShowHunter(2);
    list.ShowHunter(7);
    list.SetVisible(true);
    gallery.Click("area_1");
    // The list stays open during this picture, since Show hides only the window it is given; the
    // list has its own turn next.
    gallery.Show("hunter", *ui.GetUIHunterStatus());
    gallery.Show("hunters", list);
}

// Needs a living player, because the mixing game reads its value from g_pMyPlayer.
void ShowGames(Gallery& gallery, CUIHandler& ui)
{
    CUIBoardGame& board = *ui.GetUIBoardGame();
    board.OnAccepted();
    for (const Point cell : {Point{8, 8}, {9, 9}, {7, 8}})
        board.OnOpponentMove(cell);
    gallery.Show("board_game", board);

    CUIBoom& firework = *ui.GetUIBoom();
    firework.LoadPreset();
    firework.SetVisible(true);
    gallery.Show("firework", firework);

    CUIChamhap& mixing = *ui.GetUIChamhap();
    g_pMyPlayer->m_iMixGameValue = 60;
    mixing.AskMode();
    gallery.Click("Button_Mix");
    gallery.RunFor(1);
    gallery.Show("mixing", mixing);

    CUIDicePlay& dice = *ui.GetUIDicePlay();
    dice.Begin();
    gallery.Click("Button_Run");
    gallery.RunFor(0.5);
    // Taken with Photograph because Show would hide the window, and the stop button still has to
    // be clicked.
    gallery.Photograph("dice_running", dice.GetRegion());
    gallery.Click("Button_Stop");
    // The result is handed over only after the stop, and the dice then get time to settle before
    // the picture.
    dice.SetResult({CUIDicePlay::Outcome::First, 3, 8});
    gallery.RunFor(5);
    gallery.Show("dice", dice);
}

TEST(Journey, GalleryOfEvents)
{
    Gallery gallery;
    g_pTableMgr->LoadGameTables(0);
    g_pTableMgr->LoadZoneAndTipTables(0);
    CMyPlayer me;
    me.m_iLevel = 10;
    me.m_strName = "Mira";
    CLifeEntityMgr characters;
    // Built last and so destroyed first, while the player and the characters still exist.
    CUIHandler ui;

    ShowBids(gallery, *ui.GetUIPrice());
    ShowEvents(gallery, *ui.GetUIEventProgress());
    ShowHouse(gallery, ui);
    ShowGames(gallery, ui);
}
}  // namespace
