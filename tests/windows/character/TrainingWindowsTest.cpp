/*
 * Plays both the server and the player for the number prompt, the calendar, the battle realm map
 * and the bottle. Packets written in hex open or update a window, clicks and typing work it, and
 * the requests it sends are compared byte by byte. TakeRequests hands over only what was sent
 * since it was last called, so the order of the checks matters. The bottle tests extend the common
 * fixture with a prepared bag and an open bottle window.
 */
#include "base/ByteWriter.h"
#include "net/Command.h"
#include "tests/support/Hex.h"
#include "tests/support/ShownTexts.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UIAutoPassword.h"
#include "windows/character/UIBattleRealm.h"
#include "windows/character/UIBottle.h"
#include "windows/character/UIMemorial.h"
#include "windows/items/ItemGrid.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using platform::Key;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::SizeIs;

namespace
{
class TrainingWindows : public testing::Test
{
protected:
    void Click(const CJ8UIBase& window, std::string_view id) { world.Click(*window.GetChildByID(id)); }

    void Type(const CJ8UIBase& window, std::string_view id, std::string_view text)
    {
        // The click gives the field the focus. Typing adds to what is already there, so a filled
        // field has to be emptied first.
        Click(window, id);
        world.Type(text);
    }

    void Agree() { world.Click(*TestClient::Find("Button_OK", g_pMsgBox)); }

    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
};
}  // namespace

TEST_F(TrainingWindows, TheNumberIsTypedBeforeTheTimeIsUp)
{
    // The number to type is 0x1267, which is 4711. It is the first of three tries, with 0x5A = 90
    // seconds, shown as 1 : 30.
    world.Receive("D8 01 67120000 01 03 5A000000");
    const CUIAutoPassword& window = *ui.GetUIAutoPassword();
    EXPECT_EQ(TextOf(window, "text_password"), "4711");
    EXPECT_EQ(TextOf(window, "text_count"), "1 / 3");
    EXPECT_EQ(TextOf(window, "text_time"), " 1 : 30");
    world.RunFor(1.1);
    EXPECT_EQ(TextOf(window, "text_time"), " 1 : 29");
    // Far past the end the display stops at zero instead of going below it, and the window still
    // takes the number afterwards.
    world.GetClock().Advance(200);
    world.Frames();
    EXPECT_EQ(TextOf(window, "text_time"), " 0 :  0");

    // Accepting an empty field sends nothing and leaves the window open.
    Click(window, "button_accept");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    Type(window, "edit_password", "4711");
    world.Press(Key::Enter);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("D80267120000"));
    EXPECT_FALSE(window.IsVisible());
    // The closed window must let go of the focus, or later keys would still go into its hidden
    // field.
    EXPECT_EQ(g_pFocusedEdit, nullptr);

    world.Receive("D8 01 68120000 02 03 5A000000");
    world.Type("4712");
    world.Press(Key::Enter);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("D80268120000"))
        << "after a wrong one the next is typed at once";
}

// ---- The calendar

TEST_F(TrainingWindows, TheCalendarKeepsDaysOfTheYear)
{
    // Two stored days: row 1 is 14 March without a name, row 3 is 24 December with a name of four
    // letters. Row 2 stays free for the entry below.
    world.Receive("A9 01 02  01 03 0E  03 0C 18 04'Sora'");
    const CUIMemorial& window = *ui.GetUIMemorial();
    ASSERT_TRUE(window.IsVisible());
    EXPECT_EQ(TextOf(window, "String_0"), "3");
    EXPECT_EQ(TextOf(window, "String_5"), "Sora");
    EXPECT_FALSE(window.GetChildByID("Image_6")->IsVisible());

    // The second row: no such day, then the last of February.
    Type(window, "Edit_2", "Leap");
    Type(window, "Edit_3", "2");
    Type(window, "Edit_4", "30");
    Click(window, "Image_5");
    // The 30th of February is turned down without a question, and the field is emptied. The 29th
    // passes, because the days have no year.
    EXPECT_EQ(TestClient::MessageBoxText(), "");
    EXPECT_EQ(TextOf(window, "Edit_4"), "");
    Type(window, "Edit_3", "2");
    Type(window, "Edit_4", "29");
    Click(window, "Image_5");
    Agree();
    // Row 2, month 2, day 0x1D = 29, then the length of the name and its letters.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A90202021D044C656170"));
    world.Receive("A9 02 01");
    EXPECT_EQ(TextOf(window, "String_2"), "Leap");
    EXPECT_TRUE(window.GetChildByID("String_4")->IsVisible());

    // A stored row is counted, or changed; without a name it is deleted.
    Click(window, "Image_2");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A90403"));
    // A click on the stored name opens the row for editing with its old values, so only the day
    // has to be replaced.
    Click(window, "String_5");
    window.GetChildByID<CJ8UIEdit>("Edit_7")->SetString("");
    Type(window, "Edit_7", "25");
    Click(window, "Image_6");
    Agree();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A902030C1904536F7261"));
    world.Receive("A9 02 01");
    Click(window, "String_5");
    window.GetChildByID<CJ8UIEdit>("Edit_5")->SetString("");
    Click(window, "Image_6");
    // Deleting goes out without a question, unlike saving. Once it is granted, the row no longer
    // answers a click on its counter.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A90303"));
    world.Receive("A9 03 01");
    Click(window, "Image_2");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST_F(TrainingWindows, EachDayOfTheCalendarHasItsOwnAnswer)
{
    world.Receive("A9 01 00");
    const CUIMemorial& window = *ui.GetUIMemorial();
    for (const auto& [name, month, day, save] :
         {std::array{"Edit_2", "Edit_3", "Edit_4", "Image_5"}, {"Edit_5", "Edit_6", "Edit_7", "Image_6"}})
    {
        // The id of the field doubles as the name typed into it, which gives each row a name of
        // its own.
        Type(window, name, name);
        Type(window, month, "2");
        Type(window, day, "3");
        Click(window, save);
        Agree();
    }
    // The answers do not say which row they mean, so they are matched to the requests in the order
    // of sending: the first grants row 2, the second refuses row 3.
    world.Receive("A9 02 01");
    world.Receive("A9 02 00");
    EXPECT_EQ(TextOf(window, "String_2"), "Edit_2");
    EXPECT_EQ(TextOf(window, "String_5"), "") << "it has been refused";
}

TEST_F(TrainingWindows, ABirthdayBringsItsMarkToTheOwnPlate)
{
    world.Receive("A9 01 00");
    const CUIMemorial& window = *ui.GetUIMemorial();
    Type(window, "Edit_0", "3");
    Type(window, "Edit_1", "14");
    Click(window, "Image_4");
    Agree();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A90201030E"));
    // The extra byte at the end is the mark, which goes straight to the player's own plate.
    world.Receive("A9 02 01 01");
    EXPECT_EQ(TextOf(window, "String_1"), "14");
    EXPECT_EQ(g_pMyPlayer->m_byPlateMark, 1);
}

// ---- The battle realms

TEST_F(TrainingWindows, AClickOnARealmAsksToTravelThereWhereverTheMapLies)
{
    // The second call comes before the first is answered and must not send another request.
    for (int press = 0; press < 2; ++press)
        ui.GetUIBattleRealm()->RequestInfo();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("BB03E9"));
    world.Receive("BB 03 02  00  01 00000000 04'Peak'");
    CUIBattleRealm& window = *ui.GetUIBattleRealm();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("BE"));
    EXPECT_EQ(TextOf(window, "text_owner_0"), "Peak");
    // Six numbers of four bytes each, lowest byte first: the 17th entry's code, then 2024, 5, 3, 9
    // and 7. Only the minutes are padded to two digits.
    world.Receive("BE 11000000 E8070000 05000000 03000000 09000000 07000000");
    EXPECT_EQ(TextOf(window, "regen_time_1"), "2024-5-3 9:07");

    window.SetPos(0, 0);
    // Read after the window has moved, since the clicks are measured from the map's corner and
    // have to follow it.
    const Point map = window.GetChildByID("map")->GetPos();
    world.Click(map + Point{100, 300});
    EXPECT_EQ(TestClient::MessageBoxText(), "Travel to [Realm 1] Pine Realm?");
    Agree();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("BB02E901"));
    world.Click(map + Point{256, 256});
    Agree();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("BB02E900"));

    // Any other result than 0A00 leaves the window open, so that the player can choose again.
    world.Receive("BB 02 0100 3D000000");
    EXPECT_TRUE(window.IsVisible());
    world.Receive("BB 02 0A00");
    EXPECT_FALSE(window.IsVisible());
}

// ---- Bottles

namespace
{
constexpr int32_t kHealthBottle = 12001;
constexpr int32_t kWine = 12003;  // worth 200 each
constexpr int kBottleSlot = 11;

class BottleWindow : public TrainingWindows
{
protected:
    BottleWindow()
    {
        ItemInstance bottle = ItemAt(kBottleSlot, kHealthBottle);
        // The filling is stored in two bytes, lower one first: 0x0BB8 is 3000.
        bottle.options[0] = 0xB8;  // 3000 of 5000
        bottle.options[1] = 0x0B;
        g_pMyPlayer->AddInvenItem(bottle);
        // Three stacks of five are worth 1000 each, so two of them fill the bottle exactly and the
        // third is too much.
        for (int slot = 12; slot <= 14; ++slot)
            g_pMyPlayer->AddInvenItem(ItemAt(slot, kWine, 5));
        ui.GetInventory()->SetVisible(true);
        world.Frames();

        // The bottle opens on a right click with Shift held. The key is released again, because
        // PutIn needs a plain right click, and the requests of the opening are dropped.
        world.KeyDown(Key::LeftShift);
        world.Click(*OwnIconAt(kBottleSlot), TestClient::MouseButton::Right);
        world.KeyUp(Key::LeftShift);
        world.TakeRequests();
    }

    void PutIn(int slot) { world.Click(*OwnIconAt(slot), TestClient::MouseButton::Right); }
    Point Cell(int cell) const
    {
        return window.GetChildByID(fmt::format("area_{}", cell))->GetRegion().Center();
    }
    // Such as the server sends it for every change.
    void ListItem(int slot, int32_t id, int count)
    {
        ByteWriter body;
        // The fields have to keep this order and these widths. A count of 0 tells the client that
        // the slot is now empty.
        body.U8(Command::NpcService).U8(10).I32(id).U16(0).U16(count).U16(slot).Zeros(34);
        world.Receive(ToHex(body.Data()));
    }

    CUIBottle& window = *ui.GetUIBottle();
};
}  // namespace

TEST_F(BottleWindow, FillsWithWhatThePlayerPutsIn)
{
    ASSERT_TRUE(window.IsVisible());
    for (const int slot : {12, 13, 14})
        PutIn(slot);
    EXPECT_EQ(TextOf(window, "str_4"), "3000 / 5000");
    EXPECT_EQ(TextOf(window, "str_5"), "2000") << "the third would not fit at all";
    EXPECT_TRUE(OwnIconAt(13)->IsDisabled());
    EXPECT_FALSE(OwnIconAt(14)->IsDisabled());

    Click(window, "button_0");
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "the bottle would be full, so the player is asked";
    Agree();
    // The bottle's slot 0x0B = 11, the number of stacks, then their slots 12 and 13.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("59270B00020C000D00"));

    // The server first empties the slots and then reports success. The window stays open with
    // nothing put in, and the bottle's own icon stays disabled.
    for (const int slot : {12, 13})
        ListItem(slot, kWine, 0);
    world.Receive("59 27 0A00");
    EXPECT_EQ(TextOf(window, "str_5"), "0");
    EXPECT_TRUE(OwnIconAt(kBottleSlot)->IsDisabled());

    g_pMyPlayer->SetInvenItemState(14, ItemState::Locked);
    PutIn(14);
    EXPECT_FALSE(OwnIconAt(14)->IsDisabled()) << "it is locked";
    g_pMyPlayer->SetInvenItemState(14, ItemState::Plain);
    PutIn(14);
    Click(window, "button_0");
    Click(window, "button_0");
    EXPECT_THAT(world.TakeRequests(), SizeIs(1)) << "the second click comes before the answer";
    // Closing gives back the icons of the bottle and of the stack still waiting in it.
    Click(window, "button_1");
    EXPECT_FALSE(OwnIconAt(14)->IsDisabled());
    EXPECT_FALSE(OwnIconAt(kBottleSlot)->IsDisabled());
}

TEST_F(BottleWindow, ItsItemsCanBeMovedAboutAndBackToTheBag)
{
    PutIn(12);
    PutIn(13);
    // Picks up the stack in the first cell and puts it down on the second, which swaps them. The
    // request then lists slot 13 before slot 12.
    world.Click(Cell(0));
    world.Click(Cell(1));
    Click(window, "button_0");
    Agree();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("59270B00020D000C00"));

    // Where it lies in the bag it only leaves the window; elsewhere the server moves it.
    world.Click(Cell(0));
    world.Click(OwnIconAt(13)->GetRegion().Center());
    EXPECT_FALSE(OwnIconAt(13)->IsDisabled());
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    world.Click(Cell(1));
    // One cell to the right of slot 14 is the empty slot 15. The request names the wine, 0x2EE3 =
    // 12003, with its old slot 12 and its new slot 15.
    world.Click(OwnIconAt(14)->GetRegion().Center() + Point{ItemGrid::kCellSize, 0});
    EXPECT_EQ(TextOf(window, "str_5"), "0");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5903E32E00000C000F00"));
}
