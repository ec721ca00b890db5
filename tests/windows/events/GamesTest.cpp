/*
 * Checks the board game, the fireworks, the mixing game and the dice, from the bare rules of the
 * board up to whole games against a pretended server. The rules are tested on plain cells without
 * a world. The other tests share a world in which hex-written messages come in, clicks and passing
 * time move the game on, and the requests that result are compared as hex. Many cases turn on
 * timing: a game interrupted by a refusal, by another window, by a player leaving or by a change
 * of place must neither hang nor count twice.
 */
#include "data/TableMgr.h"
#include "net/EntryWait.h"
#include "settings/OptionMgr.h"
#include "tests/support/Messages.h"
#include "tests/support/ShownTexts.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIString.h"
#include "ui/UIMsgBox.h"
#include "windows/events/BoardRules.h"
#include "windows/events/UIBoardGame.h"
#include "windows/events/UIBoom.h"
#include "windows/events/UIChamhap.h"
#include "windows/events/UIDicePlay.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Player.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"
#include "world/player/PlayStats.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// 'o' is an own stone, 'x' one of the other's, and '?' the place of the new one.
struct Position
{
    // Characters run along a row as x and rows run down as y, both moved by the corner. The cell
    // marked '?' goes into the move and is left out of the cells. With corner {0, 13}, a '?' at
    // the start of the second row becomes {0, 14}.
    explicit Position(const std::vector<std::string_view>& rows, Point corner = {})
    {
        for (size_t row = 0; row < rows.size(); ++row)
            for (size_t column = 0; column < rows[row].size(); ++column)
            {
                const Point cell = corner + Point{static_cast<int>(column), static_cast<int>(row)};
                const char stone = rows[row][column];
                if (stone == '?')
                    move = cell;
                else
                    cells[cell] = stone == 'o' ? 1 : stone == 'x' ? 2 : 0;
            }
    }

    BoardCells cells;
    Point move;
};

// In the cross the new stone makes a three along the row and one down the column, with free cells
// at all four ends, and is refused. An 'x' at the end of the row leaves one open three, and a row
// that becomes four is no three, so both of those are legal.
TEST(BoardRules, NobodyMayMakeTwoOpenThreesAtOnce)
{
    const std::vector<std::string_view> cross{"......", "..?oo.", "..o...", "..o...", "......"};
    const std::vector<std::string_view> blocked{"......", "..?oox", "..o...", "..o...", "......"};
    const std::vector<std::string_view> threeAndFour{"......", ".?ooo.", ".o....", ".o....", "......"};
    const auto isLegal = [](const Position& position) { return IsLegalMove(position.cells, position.move); };
    EXPECT_FALSE(isLegal(Position(cross)));
    EXPECT_TRUE(isLegal(Position(blocked)));
    EXPECT_TRUE(isLegal(Position(threeAndFour)));
    // Here the column ends at the board's edge.
    EXPECT_TRUE(isLegal(Position({".....", "?oo..", "o....", "o...."}, {0, 13})));
}

// The search starts with the eight cells around the given one and goes column by column from the
// left, top to bottom. Hence {7, 7} comes before {7, 8}.
TEST(BoardRules, TheNearestFreeCellIsFoundRingByRing)
{
    BoardCells cells;
    cells[{8, 8}] = 2;
    EXPECT_EQ(FindFreeCell(cells, {8, 8}), (Point{7, 7}));
    cells[{7, 7}] = 2;
    EXPECT_EQ(FindFreeCell(cells, {8, 8}), (Point{7, 8}));
    // The given cell itself is not offered although it is free. Cells off the board are passed
    // over, which leaves {0, 1} as the first below the corner.
    EXPECT_EQ(FindFreeCell(cells, {0, 0}), (Point{0, 1}));
    for (int column = 0; column < kBoardSide; ++column)
        for (int row = 0; row < kBoardSide; ++row)
            cells[{column, row}] = 2;
    // A full board gives no cell at all, so a caller has to be ready for that.
    EXPECT_EQ(FindFreeCell(cells, {8, 8}), std::nullopt);
}

// Adds to the test world an answer for the message box and a click on a cell of the board.
class Games : public testing::Test
{
protected:
    void Answer(BoxAnswer answer)
    {
        ASSERT_TRUE(g_pMsgBox->IsVisible());
        g_pMsgBox->Close(answer);
        world.Frames();
    }

    // Cells are 17 pixels wide and high, and 8 more reach the middle. Column 3, row 5 is thus
    // clicked at 59, 93 from the board's corner.
    void ClickCell(int column, int row)
    {
        world.Click(g_pUIHandler->GetUIBoardGame()->GetChildByID("Area_Blank")->GetPos() +
                    Point{column * 17 + 8, row * 17 + 8});
    }

    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
};

TEST_F(Games, TheOneWhoWasAskedSeesTheBoardTurnedRound)
{
    for (const int sid : {30, 31})
        world.AddPlayer(sid, TestWorld::Near(3, 0));
    // Players 30, 30 and 31 ask in turn. One box is shown, 31 is turned down because of it, and
    // the repeated invitation gets no answer of its own.
    for (const char* challenger : {"1E00", "1E00", "1F00"})  // the first asks twice
        world.Receive("A4 01 0A00 " + std::string(challenger));
    Answer(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests("A4"), ElementsAre("A402001F00", "A402011E00"));
    ASSERT_TRUE(g_AtGameBoard);
    EXPECT_FALSE(g_pMsgBox->IsVisible());

    // A second challenger is refused at once, and does not take the first one's place.
    world.Receive("A4 01 0A00 1F00");
    EXPECT_THAT(world.TakeRequests("A4"), ElementsAre("A402001F00"));
    EXPECT_EQ(ui.GetUIBoardGame()->GetOpponentSID(), 30);

    ClickCell(3, 5);
    world.Click("Button_Ok");
    // The column is sent as 0D, or 13, for a click on column 3: whoever was invited sees the 17
    // columns mirrored, 16 - 3 = 13, while the row stays 5.
    EXPECT_THAT(world.TakeRequests("A4"), ElementsAre("A4030D000500"));
    // It is the other's turn now.
    ClickCell(4, 5);
    world.Click("Button_Ok");
    EXPECT_THAT(world.TakeRequests("A4"), IsEmpty());

    // The clock plays beside the last stone.
    world.Receive("A4 03 0A00 0800 0800");
    // The time for a move runs out between 21 and 23 seconds. The other's stone lies on {8, 8},
    // and the move made for the player is {7, 7}, the first cell that the ring search finds around
    // it.
    world.RunFor(21);
    EXPECT_THAT(world.TakeRequests("A4"), IsEmpty());
    world.RunFor(2);
    EXPECT_THAT(world.TakeRequests("A4"), ElementsAre("A40307000700"));

    // The message names player 32 (2000), who is not in this game, so the game goes on. The next
    // one names 30, the opponent, and ends it along with the open question about giving up.
    world.Receive("A4 04 0A00 0100 2000");
    EXPECT_TRUE(g_AtGameBoard);
    world.Click("Button_Lose");
    EXPECT_TRUE(g_pMsgBox->IsVisible());
    world.Receive("A4 04 0A00 0100 1E00");
    EXPECT_FALSE(g_pMsgBox->IsVisible());
    EXPECT_FALSE(g_AtGameBoard);
    EXPECT_FALSE(ui.GetUIBoardGame()->IsVisible());

    // A move that was still on its way lies on no later board.
    world.Receive("A4 03 0A00 0D00 0500");
    world.Receive("A4 01 0A00 1E00");
    Answer(BoxAnswer::Ok);
    ClickCell(3, 5);
    world.Click("Button_Ok");
    EXPECT_THAT(world.TakeRequests("A4"), ElementsAre("A402011E00", "A4030D000500"));
}

// A fallen player turns an invitation down without being asked. If he is told that his own
// challenge was accepted, he sends the request to leave instead of sitting down.
TEST_F(Games, WhoHasFallenIsNotAtTheBoard)
{
    world.AddPlayer(30, TestWorld::Near(3, 0));
    world.Receive("12 01");
    world.Receive("A4 01 0A00 1E00");
    EXPECT_THAT(world.TakeRequests("A4"), ElementsAre("A402001E00"));
    world.Receive("A4 02 0A00 01");  // the answer to a challenge
    EXPECT_THAT(world.TakeRequests("A4"), ElementsAre("A406"));
    EXPECT_FALSE(g_AtGameBoard);
}

TEST_F(Games, NobodySitsAtTheBoardAlone)
{
    world.AddPlayer(30, TestWorld::Near(3, 0));
    world.Receive("A4 01 0A00 1E00");
    Answer(BoxAnswer::Ok);
    ASSERT_TRUE(g_AtGameBoard);
    // An error number where 0A00 would stand. The player has sat down already at this point and
    // must get up again.
    world.Receive("A4 02 8017");
    EXPECT_FALSE(g_AtGameBoard) << "the server has refused";
    world.TakeRequests("A4");

    // What an item of the player's opens takes the game's place, but not a villager's late answer.
    for (const bool hasTalked : {false, true})
    {
        if (hasTalked)
            SendTalk(20005);
        world.Receive("A4 01 0A00 1E00");
        Answer(BoxAnswer::Ok);
        world.Receive("57 07 01");
        EXPECT_EQ(g_AtGameBoard, hasTalked);
        g_pUIHandler->CloseAll();
        EXPECT_THAT(world.TakeRequests("A4"), ElementsAre("A402011E00", "A406"));
    }

    world.Receive("A4 01 0A00 1E00");
    // The challenger vanishes while the question is still open, so agreeing to it has to come out
    // as a refusal.
    g_pLifeEntityMgr->Delete(30);
    Answer(BoxAnswer::Ok);
    EXPECT_FALSE(g_AtGameBoard) << "the other has gone";
    EXPECT_THAT(world.TakeRequests("A4"), ElementsAre("A402001E00"));
}

TEST_F(Games, AStoneThatIsRefusedCanBePlacedElsewhere)
{
    world.AddPlayer(30, TestWorld::Near(3, 0));
    world.Receive("A4 01 0A00 1E00");
    Answer(BoxAnswer::Ok);
    ClickCell(3, 5);
    world.Click("Button_Ok");
    world.TakeRequests("A4");
    // The refusal gives the turn back. Two cells are then clicked and the last one counts: column
    // 4 is sent as 0C, since 16 - 4 = 12.
    world.Receive("A4 03 8017");
    for (const int column : {3, 4})
        ClickCell(column, 5);
    world.Click("Button_Ok");
    EXPECT_THAT(world.TakeRequests("A4"), ElementsAre("A4030C000500"));
}

// The acceptance does not say who gave it. The move after it names players 30 and 7, the latter
// being the player himself, so the opponent is 30 even though 31 was challenged last.
TEST_F(Games, WhoeverHasAcceptedIsTheOpponent)
{
    for (const int sid : {30, 31})
    {
        world.AddPlayer(sid, TestWorld::Near(3, static_cast<float>(sid - 30)));
        g_pLifeEntityMgr->SelectTarget(sid);
        ui.GetUIBoardGame()->Challenge();
    }
    EXPECT_THAT(world.TakeRequests("A4"), ElementsAre("A4011E00", "A4011F00"));
    world.Receive("A4 02 0A00 01");
    world.Receive("A4 05 0A00 0500 1E00 0700 01 0900 0800");
    world.Receive("A4 04 0A00 0500 1E00");
    EXPECT_FALSE(g_AtGameBoard);
}

TEST_F(Games, InvitationsCanBeSwitchedOff)
{
    world.AddPlayer(30, TestWorld::Near(3, 0));
    g_pOptionMgr->omockPermit = false;
    world.Receive("A4 01 0A00 1E00");
    EXPECT_THAT(world.TakeRequests("A4"), ElementsAre("A402001E00"));
    // Reached even when the check above fails, as that check does not end the test. The option is
    // thereby put back in any case.
    g_pOptionMgr->omockPermit = true;
}

TEST_F(Games, ABoardInViewShowsEachStone)
{
    world.AddPlayer(30, TestWorld::Near(3, 0));
    world.AddPlayer(31, TestWorld::Near(6, 0));
    BoardCells cells;
    cells[{8, 8}] = 1;
    CreateWorldBoard(30, 31, cells, 5);
    // Moves the view to a far cell, which drops the board together with the players who sit at it.
    g_pLifeEntityMgr->SetVisibleCells(0, 0);
    EXPECT_TRUE(g_GameBoards.empty()) << "it stays behind with its players";

    CreateWorldBoard(30, 31, cells, 5);
    // There is no player 99, so no board is made, and the count stays at the one from the line
    // before.
    CreateWorldBoard(30, 99, cells, 6);
    ASSERT_EQ(g_GameBoards.size(), 1);
    // One effect more than there are stones: 2 with the first stone, then 3 and 4 as two more are
    // placed.
    EXPECT_EQ(g_GameBoards[0].effects.size(), 2);

    world.Receive("A4 05 0A00 0500 1E00 1F00 02 0900 0800");
    // The cell is filled as soon as the move arrives. The stone's effect is counted only after the
    // leap has had time to end.
    EXPECT_EQ((g_GameBoards[0].cells[{9, 8}]), 2);
    world.RunFor(5);
    EXPECT_EQ(g_GameBoards[0].effects.size(), 3);
    // Its player bows in the middle of the leap.
    world.Receive("A4 05 0A00 0500 1E00 1F00 02 0A00 0800");
    world.RunFor(0.5f);
    // Another motion for player 31 breaks off the leap that was to place the stone. The stone must
    // appear nevertheless, or the board would lack it from then on.
    world.Receive("71 09 1F00 09 00000000");
    world.RunFor(5);
    EXPECT_EQ(g_GameBoards[0].effects.size(), 4);
    // No such cell.
    world.Receive("A4 05 0A00 0500 1E00 1F00 02 1100 0800");
    world.Receive("A4 04 0A00 0500 1E00");
    EXPECT_TRUE(g_GameBoards.empty());

    CreateWorldBoard(30, 31, cells, 5);
    g_pLifeEntityMgr->Clear();
    EXPECT_TRUE(g_GameBoards.empty()) << "its players have gone";
}

// Numbers of boards are used again. Once the first game is over, player 30 walking out of view
// must not take down the board of 32 and 33, which has the same number 5.
TEST_F(Games, ABoardStaysAsLongAsItsOwnPlayers)
{
    for (const int sid : {30, 31, 32, 33})
        world.AddPlayer(sid, TestWorld::Near(static_cast<float>(sid - 30) * 3, 0));
    CreateWorldBoard(30, 31, {}, 5);
    world.Receive("A4 04 0A00 0500 1E00");
    // The next game has the number of the last.
    CreateWorldBoard(32, 33, {}, 5);
    g_pLifeEntityMgr->Find(30)->SetPosition(TestWorld::Near(200, 0));
    g_pLifeEntityMgr->SetVisibleCells(g_pMyPlayer->m_regionCell.x, g_pMyPlayer->m_regionCell.z);
    EXPECT_EQ(g_GameBoards.size(), 1);

    // Player 32 (2000) leaves, and with one of its two players gone the board goes as well.
    world.Receive("21 02 2000 00");
    world.RunFor(3);
    EXPECT_TRUE(g_GameBoards.empty()) << "one of the two has left";
}

TEST_F(Games, AFireworkTakesOneHundredAndEightyDots)
{
    CUIBoom& window = *ui.GetUIBoom();
    g_pMyPlayer->AddInvenItem(ItemAt(19, 14051));
    window.SetFirework(ItemAt(19, 14051));
    window.SetVisible(true);
    // Moves the firework after the window was given it. The request must name the new slot, 20
    // (1400), and not 19.
    g_pMyPlayer->MoveInvenItem(19, 20);
    const Point corner = window.GetChildByID("Area_Blank")->GetPos();
    world.MoveMouse(corner + Point{8, 8});
    world.MouseDown();
    // Draws through all 256 cells in one stroke, turning at the end of each row so that
    // neighbouring cells follow one another. The dots run out after 180.
    for (int row = 0; row < 16; ++row)
        for (int i = 0; i < 16; ++i)
            world.MoveMouse(corner + Point{(row % 2 ? 15 - i : i) * 17 + 8, row * 17 + 8});
    world.MouseUp();
    EXPECT_EQ(TextOf(window, "Text_Count"), "0");

    world.Click("Button_Ok");
    const std::vector<std::string> sent = world.TakeRequests("7209");
    ASSERT_EQ(sent.size(), 1);
    // Eleven full rows and four more dots, which run from the right.
    EXPECT_EQ(sent[0].substr(0, 16), "7209E33600001400");
    // One bit for each of the 256 cells makes 32 bytes. Eleven rows of 16 fill 22 bytes, or 176
    // dots. The remaining four make 0F 00, the right end of a row that was drawn backwards.
    EXPECT_EQ(sent[0].substr(16, 64), "FFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFF0F000000000000000000");
    EXPECT_EQ(sent[0].size(), 148 * 2);
    EXPECT_EQ(sent[0].substr(sent[0].size() - 16, 8), sent[0].substr(sent[0].size() - 8));
}

// Goes through a try that begins with paid herbs, loses them for want of money at the first stop,
// and needs a second stop before the outcome is asked for.
TEST_F(Games, TheMixingGameAsksForItsOutcomeWhenTheBowlIsClosed)
{
    world.Receive("A2 06 3C000000");
    world.Receive("A2 04");
    CUIChamhap& window = *ui.GetUIChamhap();
    g_pMyPlayer->m_llMoney = 150'000;
    window.AskMode();
    Answer(BoxAnswer::Ok);
    world.Click("Button_Mix");
    world.RunFor(3);
    // Golden herbs that cannot be paid for any more give way to plain ones, and the bowl spins again.
    g_pMyPlayer->m_llMoney = 0;
    world.Click("Button_Stop");
    world.RunFor(4);
    EXPECT_THAT(world.TakeRequests("A2"), IsEmpty());
    world.Click("Button_Stop");
    // Taking requests inside the condition uses them up, so the wait ends with the first one
    // found.
    ASSERT_TRUE(world.RunUntil([this] { return !world.TakeRequests("A20004").empty(); }));

    world.Receive("A2 01 00000000 00 B90B0000 05");
    // The name of the prize is shown shortly after the answer, and the window closes by itself
    // some time later.
    world.RunFor(0.5);
    EXPECT_EQ(TextOf(window, "Text_Name"), ItemTable::Find(sample_item::kPotion)->name);
    world.RunFor(3);
    EXPECT_FALSE(window.IsVisible());

    const CPlayStats::ItemTotals& won = g_pPlayStats->GetItemTotals();
    world.Receive("A2 02 00000000 00 F401000000000000");
    EXPECT_EQ(won.money, 500);
}

// While the hunt runs by itself, tries are played without a click. One was given before the hunt
// began and one during it; both must be used, whether or not the older one already had its window
// open.
TEST_F(Games, AHunterPlaysTheMixingTriesOfBeforeAsWell)
{
    world.Receive("A2 06 3C000000");
    for (const bool isOpen : {false, true})
    {
        world.Receive("A2 04");
        if (isOpen)
            ui.GetUIAlramButton()->OnAlarmClicked(AlarmKind::MixGame);
        g_AutoHunt.running = true;
        world.Receive("A2 04");
        for (const char* which : {"the old", "the new"})
        {
            EXPECT_TRUE(world.RunUntil([this] { return !world.TakeRequests("A20004").empty(); }, 20))
                << which;
            // Ends the try that was asked about, which lets the next one begin.
            world.Receive("A2 03");
        }
        world.RunFor(5);
        EXPECT_FALSE(ui.IsAnyVisible<CUIChamhap>());
        // The second turn has to receive its first try with the hunt off, as the first did.
        g_AutoHunt.running = false;
    }
}

class Dice : public Games
{
protected:
    // Appears in the requests as DB360000, followed by the slot, 1400 for 20.
    static constexpr int kDice = 14043;

    // Gives the window its dice directly, without putting them in the bag, and starts the throw.
    void Begin()
    {
        ui.GetUIDicePlay()->SetDice(ItemAt(20, kDice));
        ui.GetUIDicePlay()->Begin();
        world.Click("Button_Run");
    }
};

TEST_F(Dice, ADrawIsThrownAgain)
{
    Begin();
    world.Press(TestClient::Key::Escape);  // does not end a game that has begun
    // Counts the sounds from here on in place of playing them. It is created after the game has
    // begun, so what sounded earlier is not counted.
    struct : Messages
    {
        void PlaySound(int32_t, const Vector3*) override { ++played; }
        int played = 0;
    } sounds;
    world.RunFor(14);
    EXPECT_EQ(sounds.played, 6) << "one after the other";
    EXPECT_THAT(world.TakeRequests("AA"), IsEmpty());
    // Nobody has pressed stop. The dice stop by themselves between 14 and 17 seconds, and the
    // result is asked for then.
    world.RunFor(3);
    EXPECT_THAT(world.TakeRequests("AA"), ElementsAre("AA01DB3600001400"));
    world.Receive("AA 01 0A00 04 04 02");
    world.RunFor(4);
    CUIDicePlay& window = *ui.GetUIDicePlay();
    EXPECT_EQ(TextOf(window, "ResultText"), "A draw. Throw again!");
    EXPECT_TRUE(window.GetChildByID("Image_cpu_3")->IsVisible());

    // A new throw clears the old result, and stopping it by hand sends the request straight away.
    world.Click("Button_Run");
    EXPECT_EQ(TextOf(window, "ResultText"), "");
    world.Click("Button_Stop");
    EXPECT_THAT(world.TakeRequests("AA"), ElementsAre("AA01DB3600001400"));
}

// While the player waits to enter another place, no outcome can be asked for. The mixing try goes
// back to its button to be played later, and the dice hold their request until the wait is over.
TEST_F(Dice, AGameThatEndsOnTheWayToAnotherPlaceIsNotLost)
{
    world.Receive("A2 06 3C000000");
    world.Receive("A2 04");
    ui.GetUIChamhap()->AskMode();
    world.Click("Button_Mix");
    world.RunFor(3);
    world.Click("Button_Stop");
    g_EntryWait.awaitsAnswer = true;
    world.RunFor(8);
    EXPECT_TRUE(ui.GetUIAlramButton()->HasAlarm(AlarmKind::MixGame));

    Begin();
    world.Click("Button_Stop");
    EXPECT_THAT(world.TakeRequests("AA"), IsEmpty());
    g_EntryWait.awaitsAnswer = false;
    world.Frames(2);
    EXPECT_THAT(world.TakeRequests("AA"), ElementsAre("AA01DB3600001400"));
}

TEST_F(Dice, APrizeReachesTheBagOnceHoweverLateItComes)
{
    Begin();
    world.Click("Button_Stop");
    world.RunFor(4);
    CUIDicePlay& window = *ui.GetUIDicePlay();
    // With the window hidden before the answer comes, there is no roll left to wait for, so the
    // prize is handed over as soon as the message arrives.
    window.SetVisible(false);
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(30));

    // Seven potions for slot 30, and 100 in money.
    Messages messages;
    // Item 0BB9, a count of 7, slot 1E (30), then 34 empty bytes. The money follows as 100 gained
    // and 500 in all; the player ends with 500, so the total is set and the gain is only reported.
    world.Receive("AA 01 0A00 02 07 00 B90B0000 00 00 0700 1E00 " + std::string(2 * 34, '0') +
                  "6400000000000000 F401000000000000");
    ASSERT_TRUE(g_pMyPlayer->GetInvenItem(30));
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(30)->count, 7);
    EXPECT_EQ(g_pMyPlayer->m_llMoney, 500);
    EXPECT_THAT(messages.Take(), ElementsAre("You have gained 100 coins."));

    // Emptying the slot would reveal a second delivery. Showing and hiding the window again must
    // not bring the potions back.
    g_pMyPlayer->DeleteInvenItem(30);
    window.SetVisible(true);
    world.RunFor(4);
    window.SetVisible(false);
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(30));
}

// The answer gives slot 30 a count of 0x11, or 17: the 10 that were there and 7 won. Before the
// dice have stopped the stack moves to slot 40 (2800), so the 17 have to turn up there, with none
// left behind in 30.
TEST_F(Dice, APrizeIsNotDoubledWhenItIsMovedWhileTheDiceRoll)
{
    g_pMyPlayer->AddInvenItem(ItemAt(30, sample_item::kPotion, 10));
    Begin();
    world.RunFor(3);
    world.Click("Button_Stop");
    world.Receive("AA 01 0A00 02 07 00 B90B0000 00 00 1100 1E00 " + std::string(2 * 34, '0') +
                  "6400000000000000 F401000000000000");
    world.Receive("59 03 0A00 B90B0000 1E00 2800");
    world.RunFor(6);
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(30));
    ASSERT_TRUE(g_pMyPlayer->GetInvenItem(40));
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(40)->count, 17);
}

// An error has to end the wait as an answer does, or the window would go on waiting for a roll
// that is not coming.
TEST_F(Dice, AnErrorLetsThePlayerTryAnother)
{
    Begin();
    world.Click("Button_Stop");
    CUIDicePlay& window = *ui.GetUIDicePlay();
    EXPECT_TRUE(window.AwaitsRoll());
    world.Receive("AA 01 6017");
    EXPECT_FALSE(window.AwaitsRoll());
}
}  // namespace
