// Whoever clicks twice wants a thing done once, even when the server has answered the first click by then.
#include "net/IrcClient.h"
#include "settings/IniFile.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIEdit.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/character/UIMemorial.h"
#include "windows/character/UISingong.h"
#include "windows/community/UIFriendList.h"
#include "windows/community/UIPost.h"
#include "windows/crafting/UIItemChangeName.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIJewel.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UISystemMenu.h"
#include "world/ExitCountdown.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace
{
// Members are initialised in the order they are declared, so ui reads g_pUIHandler only after the
// TestWorld has been built; keep world first. gtest makes a new fixture for each test, so each one
// starts with a TestWorld of its own.
class DoubleClick : public testing::Test
{
protected:
    using Button = TestClient::MouseButton;

    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
};

TEST_F(DoubleClick, OpensAWindowAndDoesNotCloseItAgain)
{
    CUIChrInventory_New& bag = *ui.GetInventory();
    bag.SetVisible(true);
    // Each pair is a button and the window it must leave open. A button that merely toggled would
    // show its window on the first press and hide it on the second, so looking once after both
    // presses is enough.
    const std::pair<CJ8UIBase*, CJ8UIBase*> cases[] = {
        {bag.GetChildByID("Button_6"), ui.GetUIWasteBasket()},
        {ui.GetUIInfoMainRight()->GetChildByID("Button_0"), ui.GetUISingong()},
    };
    for (const auto& [button, window] : cases)
    {
        world.DoubleClick(*button);
        EXPECT_TRUE(window->IsVisible()) << window->GetFileName();
    }
}

TEST_F(DoubleClick, PutsGearOnAndDoesNotSwapItBack)
{
    ui.GetInventory()->SetVisible(true);
    // Two pieces of the same kind, at 2 and at 11, so that a second request would have something
    // to swap back.
    g_pMyPlayer->AddInvenItem(ItemAt(2, sample_item::kJerkin));
    g_pMyPlayer->AddInvenItem(ItemAt(11, sample_item::kJerkin));
    const CUIItemIcon& jerkin = *OwnIconAt(11);
    world.Click(jerkin, Button::Right);
    EXPECT_EQ(world.TakeRequests().size(), 1u);
    // Empties the record of pending items while the click is still fresh. Otherwise that record
    // alone could hold back the second request, and the test would pass without the double click
    // being recognised.
    g_PendingItems = {};
    world.ClickAgain(Button::Right);
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST_F(DoubleClick, OnANameDoesNotAnswerTheQuestionThatFollows)
{
    CUIItemChangeName& window = *ui.GetUIItemChangeName();
    window.Open(CUIItemChangeName::Mode::Character, 11061);
    for (const char* edit : {"EDIT_CHANGE", "EDIT_CONFIRM"})
        window.GetChildByID<CJ8UIEdit>(edit)->SetString("Nuri");
    const CJ8UIBase& confirm = *window.GetChildByID("BTN_CONFIRM");
    world.Click(confirm);
    // The answer arrives between the two presses, so the second one meets whatever the answer has
    // brought up.
    world.Receive("A7 03 0A00");
    world.ClickAgain();
    // Nothing is taken between the clicks, so this list covers both and must hold a single
    // request. After A703 come the length 04, the letters 4E757269 for Nuri, and 11061, which is
    // 0x2B35, as four bytes with the lowest first: 352B0000.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A703044E757269352B0000"));
}

TEST_F(DoubleClick, DoesNotEndTheCountdownThatItHasBegun)
{
    ui.GetUISystemMenu()->SetVisible(true);
    world.DoubleClick(*ui.GetUISystemMenu()->GetChildByID("Button_2"));
    // Holds only if the first press started the countdown and the second left it running.
    EXPECT_TRUE(g_ExitCountdown.IsRunning());
}

// The server's answer may be there before the second press.
TEST_F(DoubleClick, DoesOnceWhatTwoClicksWouldUndo)
{
    CIniFile("Server.ini").SetString("MESSENGER", "ADDRESS", "127.0.0.1");
    // Swallows the lines given to it. The sink is static and outlives this test, so it is emptied
    // again at the end.
    CIrcClient::s_lineSink = [](std::string_view) {};
    ItemInstance fox = ItemAt(item_slot::kPet, sample_item::kFox, 80 << 8 | 100);
    fox.options[0] = 90;
    g_pMyPlayer->AddInvenItem(fox);
    g_pMyPlayer->m_info.potency = 1'800'000;

    const struct
    {
        const char* what;
        CJ8UIBase* window;
        const char* button;
        // Hex digits that a request from the first click must begin with. Where there are none,
        // the loop neither looks for a request nor delivers an answer.
        std::string request;
        std::string answer;
        // Null where the click opens no window that could be checked.
        const CJ8UIBase* opened;
    } cases[] = {
        {"takes the other weapon",
         ui.GetUICharacterInfo(),
         "Button_2",
         "590504",
         "59 05 0A00 0700 04 00",
         {}},
        {"opens the calendar", ui.GetUICharacterInfo(), "Button_1", "A901", "A9 01 00", ui.GetUIMemorial()},
        {"opens the jewels", ui.GetUICharacterInfo(), "Button_5", "", "", ui.GetUIJewel()},
        {"opens the messenger", ui.GetUIFriendList(), "Button_Messenger", "", "", ui.GetUIMessanger()},
        {"opens the mail", ui.GetUIAlramButton(), "Image_0", "8B01", "8B 01 0A00 0000", ui.GetUIPost()},
        {"calls the pet", ui.GetUIPetStateButton(), "btn_call", "5101", "51 01 0A00 00", {}},
        {"ends the hunt", ui.GetUIAuto2(), "Btn_Start", "FA00", "FA 0700 00", {}},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.what);
        // Ending a hunt needs one that is running, so this case reports a start first: 01 in the
        // place where the later answer has 00.
        if (c.window == ui.GetUIAuto2())
            world.Receive("FA 0700 01");
        c.window->SetVisible(true);
        world.Frames();
        // Showing the window may send requests of its own; they are dropped so that the next list
        // belongs to the click.
        world.TakeRequests();
        const CJ8UIBase& button = *c.window->GetChildByID(c.button);
        world.Click(button);
        if (!c.request.empty())
        {
            EXPECT_THAT(world.TakeRequests(), Contains(StartsWith(c.request)));
            world.Receive(c.answer);
        }
        // Drops what the answer may have set off, so that anything found after ClickAgain comes
        // from the second press. That check is stricter than the first one: no request of any kind
        // may follow.
        world.TakeRequests();
        world.ClickAgain();
        EXPECT_THAT(world.TakeRequests(), IsEmpty());
        if (c.opened)
            EXPECT_TRUE(c.opened->IsVisible());
        c.window->SetVisible(false);
    }
    CIrcClient::s_lineSink = {};
}

TEST_F(DoubleClick, AsksAboutTheGoodsThatLayThereFirst)
{
    const std::string restOfRecord(68, '0');
    // The two records differ only in their first four bytes, lowest first: E9030000 is 1001 and
    // EB030000 is 1003. The 68 zeros are hex digits, so they fill 34 bytes.
    const std::string sword = "E9030000 00 00 0100 0000" + restOfRecord;
    const std::string spear = "EB030000 00 00 0100 0000" + restOfRecord;
    g_pMyPlayer->m_llMoney = 100'000'000;
    ui.GetUIItemShop()->SetVisible(true);
    world.Click("Button_Item_3");
    world.Receive("AF 02 01" + sword);
    world.TakeRequests();

    const CJ8UIBase& place = *ui.GetUIItemShop()->GetChildByID("Area_Shop");
    const Point cell = place.GetPos() + Point{16, 16};
    world.Click(cell, Button::Right);
    const std::string asked = TestClient::MessageBoxText();
    // Without this, two empty texts would be equal and the last check would pass though no
    // question was ever asked.
    EXPECT_NE(asked, "");
    // Puts other goods in the shop while the question about the first ones is still open.
    world.Receive("AF 02 01" + spear);
    world.ClickAgain(Button::Right);
    EXPECT_EQ(TestClient::MessageBoxText(), asked);
}
}  // namespace
