/*
 * Drives the friend list window with clicks, typing and raw server messages, then checks the rows
 * it shows and the exact bytes it sends. The fixture feeds in three friends, opens the window and
 * discards the requests made so far, so that a test sees its own requests alone. Messages are hex
 * with quoted text, numbers low byte first, and TakeRequests empties the queue as it reads.
 */
#include "net/EntryWait.h"
#include "tests/support/Hex.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIScrollBar.h"
#include "windows/community/UIFriendList.h"
#include "windows/community/UIPostSub.h"
#include "windows/shell/UIHandler.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class Friends : public testing::Test
{
protected:
    Friends()
    {
        // Sora and Daon have 00 after the name, while Bad has 01, which keeps that one off the
        // list shown first; Button_1 brings it up.
        world.Receive("CB 01 03 05000000 04'Sora' 00 02'Hi' 06000000 04'Daon' 00 00 07000000 03'Bad' 01 00");
        window.SetVisible(true);
        world.Frames();
        world.TakeRequests();
    }

    std::string Row(int row)
    {
        return window.GetChildByID<CJ8UIString>(fmt::format("String_{}", row))->GetString();
    }
    CJ8UIEdit& Field(std::string_view id) { return *window.GetChildByID<CJ8UIEdit>(id); }

    TestWorld world;
    CUIFriendList& window = *g_pUIHandler->GetUIFriendList();
};

TEST_F(Friends, AreAddedAndDeletedByName)
{
    EXPECT_EQ(Row(1) + Row(2) + Row(3), "SoraDaon");
    // No name, a listed name and a name from the other list are all turned down before a request
    // is made.
    for (const std::string_view known : {"", "Daon", "Bad"})
    {
        Field("edit_0").SetString(known);
        world.Click("Button_2");
    }
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    Field("edit_0").SetString("");
    world.Click(Field("edit_0"));
    // The trailing space is cut off, so the request holds three letters.
    world.Type("Ruo ");
    world.Click("Button_2");
    EXPECT_THAT(world.TakeRequests(), ElementsAre(ToHex(Hex("CB 03 03'Ruo' 00"))));
    world.Receive("CB 03 8017 08000000 03'Ruo' 00 01 02");
    EXPECT_EQ(Row(3), "") << "refused";
    world.Receive("CB 03 0A00 08000000 03'Ruo' 00 01 02");
    world.Receive("CB 03 0A00 08000000 03'Ruo' 00 01 02");
    EXPECT_EQ(Row(3) + Row(4), "Ruo") << "said twice";

    // This marks Sora, whose id 5 goes out as 05000000. The row disappears without waiting for the
    // server.
    world.Click("String_1");
    world.Click("Button_3");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("CB0405000000"));
    world.Frames();
    EXPECT_EQ(Row(1), "Daon");
    world.Click("Button_1");
    EXPECT_EQ(Row(1), "Bad");
}

TEST_F(Friends, HaveAMemoEach)
{
    world.Click("Btn_0");
    EXPECT_EQ(Field("edit_1").GetString(), "Hi");
    Field("edit_1").SetString("Ho");
    // While an answer is awaited the click sends nothing and leaves the memo alone, but the field
    // keeps "Ho" for the next try.
    g_EntryWait.awaitsAnswer = true;
    world.Click("Btn_0");
    EXPECT_EQ(g_Friends.Find(5)->memo, "Hi") << "nobody has been told";
    g_EntryWait.awaitsAnswer = false;
    world.Click("Btn_0");
    EXPECT_THAT(world.TakeRequests(), ElementsAre(ToHex(Hex("CB 05 05000000 02'Ho'"))));
    EXPECT_EQ(g_Friends.Find(5)->memo, "Ho");

    // It stays open when something happens to another friend, and goes with its own.
    world.Click("Btn_0");
    world.Receive("CB 02 06000000 01 00");
    world.Type("!");
    world.Press(platform::Key::Enter);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(ToHex(Hex("CB 05 05000000 03'Ho!'"))));
    world.Click("Btn_0");
    world.Click("String_1");
    world.Click("Button_3");
    world.Frames();
    EXPECT_FALSE(Field("edit_1").IsVisible());
}

TEST_F(Friends, AreChosenForGoodWhateverIsScrolled)
{
    // Id 20 is written as 14000000 and named '20'. With Sora and Daon that makes 22 rows to scroll
    // through.
    for (int id = 20; id < 40; ++id)
        world.Receive(fmt::format("CB 03 0A00 {:02X}000000 02'{}' 00 00", id, id));
    world.Click("String_2", TestClient::MouseButton::Right);
    auto& bar = *window.GetChildByID<CJ8UIScrollBar>("Scroll_0");
    const auto scrollTo = [&](int position) {
        bar.SetCurrentPos(position);
        window.ReceiveMessage(&bar, UIMessage::Scrolled);
        world.Frames();
    };
    scrollTo(1);
    world.Click("Button_5");
    EXPECT_THAT(world.TakeRequests(), ElementsAre(ToHex(Hex("C0 03 04'Daon'"))));

    // Scrolled by one, row 1 holds Daon; at position 5 he is above the view.
    world.Click("String_1", TestClient::MouseButton::Right);
    scrollTo(5);
    EXPECT_FALSE(window.GetChildByID("Button_5")->IsVisible()) << "gone with its friend";
}

TEST_F(Friends, OfferWhatCanBeDoneTogether)
{
    world.Click("String_2", TestClient::MouseButton::Right);
    world.Click("Button_5");
    EXPECT_THAT(world.TakeRequests(), ElementsAre(ToHex(Hex("C0 03 04'Daon'"))));
    world.Click("String_2");
    // The right click has to move the mark from Daon to Sora as well, or the menu and the delete
    // button would mean different friends.
    world.Click("String_1", TestClient::MouseButton::Right);
    EXPECT_EQ(Field("edit_0").GetString(), "Sora") << "who is marked would be deleted";
    world.Click("Button_6");
    EXPECT_EQ(g_pUIHandler->GetUIPostSub()->GetChildByID<CJ8UIEdit>("Edit_0")->GetString(), "Sora");
}
}  // namespace
