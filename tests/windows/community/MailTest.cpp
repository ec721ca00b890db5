/*
 * Plays both the server and the player for the letter windows: messages go in as hex, the tests
 * click and type, and then they compare the texts shown with the requests sent. The box lists what
 * g_Mailbox holds, while the letter window either reads one of those letters or writes a new one,
 * so starting one use gives up the other. Taking the requests also empties them, so where a test
 * takes them decides what its next check sees. Numbers in the messages have their low byte first.
 */
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "tests/support/Hex.h"
#include "tests/support/ShownTexts.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIEdit.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"
#include "windows/community/UIPost.h"
#include "windows/community/UIPostSub.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace sample_item;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class Mail : public testing::Test
{
protected:
    // Letters of Sora's, by their minutes. The first one has an item in it, and the last has come back.
    void List(const std::vector<int>& minutes)
    {
        // Ids count up from 1 in list order, so the first row's letter is 01000000 in later
        // messages. Minutes take two bytes: 4325 becomes E5 10. A list of one letter makes it both
        // first and last, so it holds an item and has come back as well.
        std::string body = fmt::format("8B 01 0A00 {:02X}00", minutes.size());
        for (size_t i = 0; i < minutes.size(); ++i)
            body += fmt::format("0500'Hello' 0400'Sora' {:02X}000000 {:02X} {:02X}{:02X}0000 00 {:02X}",
                                i + 1, i == 0, minutes[i] % 256, minutes[i] / 256, i + 1 == minutes.size());
        world.Receive(body);
        // The box asks for a list when it opens. That request is dropped here, so that a test
        // compares only what its own steps send.
        world.TakeRequests();
    }

    void Type(std::string_view field, std::string_view text)
    {
        letter.GetChildByID<CJ8UIEdit>(field)->SetString(text);
    }

    // Members are initialised in this order, so the world stands before the two windows are
    // fetched from the handler.
    TestWorld world;
    CUIPost& box = *g_pUIHandler->GetUIPost();
    CUIPostSub& letter = *g_pUIHandler->GetUIPostSub();
};

TEST_F(Mail, ListsLettersAPageAtATime)
{
    // 4325 minutes are three days and five minutes, and from a day upwards only the days are
    // shown. 1439 is 23 * 60 + 59, one minute short of that. Nine letters need two pages because a
    // page holds eight.
    List({1440 * 3 + 5, 1439, 60, 59, 1, 1, 1, 1, 2});
    EXPECT_TRUE(box.IsVisible());
    EXPECT_EQ(TextOf(box, "String_29"), "1 / 2");
    EXPECT_EQ(TextOf(box, "String_5"), "3 d");
    EXPECT_EQ(TextOf(box, "String_6"), "23 h 59 min");
    EXPECT_EQ(TextOf(box, "String_7"), "1 h 0 min");
    EXPECT_EQ(TextOf(box, "String_8"), "59 min");

    // Only the ninth letter is on the second page. It is the last of the list and so the returned
    // one, and with no page after it the button for going on disappears.
    world.Click("Image_9");
    EXPECT_EQ(TextOf(box, "String_14"), "[Return] Hello");
    EXPECT_FALSE(box.GetChildByID("Image_9")->IsVisible());
    // This removes the only letter of page two. The box has to fall back to page one, or it would
    // show an empty page beyond the last.
    world.Receive("8B 10 0A00 09000000");
    EXPECT_EQ(TextOf(box, "String_29"), "1 / 1");
    EXPECT_EQ(g_Mailbox.letters.size(), 8u);
}

TEST_F(Mail, ALateListLeavesTheLetterAloneThatIsBeingWritten)
{
    // The letter is open before the list arrives. The list must still be stored, but the box may
    // not come up, because it would take the letter's place.
    letter.OpenWrite();
    Type("Edit_1", "Hi");
    List({1, 1});
    EXPECT_TRUE(letter.IsVisible());
    EXPECT_FALSE(box.IsVisible());
    EXPECT_EQ(g_Mailbox.letters.size(), 2u);

    // Either would end a hunt.
    letter.SetVisible(false);
    // Both windows are hidden by now, so the check below shows that neither call opens anything
    // while a hunt runs.
    g_AutoHunt.running = true;
    letter.OpenWrite();
    box.SetVisible(true);
    EXPECT_FALSE(letter.IsVisible() || box.IsVisible());
}

TEST_F(Mail, AnswersThatComeLateOpenNothingAndReplaceNothing)
{
    // This list opens the box, which then sends a request of its own. Escape closes it before the
    // answer, so the next list answers a box that is already gone.
    List({1});
    world.Press(TestClient::Key::Escape);
    List({1});
    EXPECT_FALSE(box.IsVisible()) << "this list is the one that it asked for when it opened";
    box.Refresh();
    // The click on the alarm is a new wish to see the box, made while the request of Refresh is
    // still unanswered. The next list has to open it, whichever request it belongs to.
    g_pUIHandler->GetUIAlramButton()->OnAlarmClicked(AlarmKind::Mail);
    List({1});
    EXPECT_TRUE(box.IsVisible()) << "the player wants it again, whether or not the first request is answered";

    world.Receive("D9 02 05000000 B90B0000 05'Feast' EA07 0C00 1A00 0900 0500");
    // The letter is requested first, and then the event in the other tab is opened before the
    // answer arrives. That answer must not write Hello over Feast.
    world.Click(*box.GetChildByID("Area_0"));
    world.Click("String_30");
    world.Click(*box.GetChildByID("Area_0"));
    world.Receive("8B 02 0A00 0500'Hello' 0200'Hi' 0000000000000000 00 0400'Sora' 0000");
    EXPECT_EQ(TextOf(letter, "String_10"), "Feast");

    // The first answer is to the first letter, whichever is open.
    List({1, 1});
    box.ShowTab(CUIPost::Tab::Letters);
    // An answer carries title, text, money and sender but no letter id, so it can be matched only
    // by the order of the requests. The first answer uses up the request of the first row and
    // shows nothing; the second fills the window.
    for (const char* row : {"Area_0", "Area_1"})
        world.Click(*box.GetChildByID(row));
    world.Receive("8B 02 0A00 0500'First' 0200'Hi' 0000000000000000 00 0400'Sora' 0000");
    EXPECT_EQ(TextOf(letter, "String_10"), "");
    world.Receive("8B 02 0A00 0600'Second' 0200'Hi' 0000000000000000 00 0400'Sora' 0000");
    EXPECT_EQ(TextOf(letter, "String_10"), "Second");
}

TEST_F(Mail, AnEventRaisesTheAlarmBeforeTheBoxHasBeenOpened)
{
    // No list has arrived yet, so the event message alone has to raise the alarm. The message with
    // 03 takes the same event away again, and the alarm goes with it.
    world.Receive("D9 02 01000000 B90B0000 04'Gift' E807 0500 0E00 0900 0500");
    EXPECT_TRUE(g_pUIHandler->GetUIAlramButton()->GetChildByID("Image_10")->IsVisible());
    world.Receive("D9 03 01000000");
    EXPECT_FALSE(g_pUIHandler->GetUIAlramButton()->GetChildByID("Image_10")->IsVisible());
}

TEST_F(Mail, DeletesWhatIsMarkedAndEmpty)
{
    List({1, 1, 1});
    // Image_0 marks the whole list, and the images from 1 on belong to single rows. With letter 1
    // among the marked ones nothing is offered for deletion. Image_1 then takes letter 1 out
    // again, which leaves 2 and 3 for the request.
    world.Click(*box.GetChildByID("Image_0"));
    world.Click("Btn_0");
    EXPECT_EQ(world.MessageBoxText(), "") << "the first one holds something";

    world.Click(*box.GetChildByID("Image_1"));
    world.Click("Btn_0");
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("8B04020200000003000000"));
    // Each id in the answer has a result of its own in front of it, since letters are deleted one
    // by one even when they were requested together.
    world.Receive("8B 04 0A00 02 0A00 02000000 0A00 03000000");
    EXPECT_EQ(g_Mailbox.letters.size(), 1u);

    // Opening one marks it, until the player marks another.
    List({1, 1, 1});
    // Letter 2 is marked only because it was opened, so marking row 3 replaces that mark instead
    // of adding to it. Otherwise the request would name both 2 and 3.
    world.Click(*box.GetChildByID("Area_1"));
    world.Click(*box.GetChildByID("Image_3"));
    world.Click(*box.GetChildByID("Btn_0"));
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("8B0202000000", "8B040103000000"));
}

TEST_F(Mail, TakesOutFiveItemsAtMostAndOffersToDeleteThatLetter)
{
    List({1, 1});
    world.Click(*box.GetChildByID("Area_0"));
    EXPECT_THAT(world.TakeRequests(), ElementsAre("8B0201000000"));
    EXPECT_EQ(TestClient::Find("Btn_2", &letter), nullptr) << "nobody can know yet that it is empty";

    std::string body = "8B 02 0A00 0500'Hello' 0200'Hi' 0700000000000000 00 0400'Sora' 0600";
    // Six items go in, with keys 1 to 6 at the end of their records. The second has the id
    // 7FFFFFFF, which belongs to no known item, while the others are potions.
    for (int key = 1; key <= 6; ++key)
        body += fmt::format("01 {} 0000000000000000 0100 02 {:060} 00000000 {:02X}000000",
                            key == 2 ? "FFFFFF7F" : "B90B0000", 0, key);
    world.Receive(body);
    EXPECT_EQ(TextOf(letter, "String_11"), "Hi");
    // Of six items five are taken, and the unknown one gets no icon, which leaves four. State and
    // grade are compared too, so a record read at the wrong offset would not pass.
    EXPECT_EQ(std::ranges::count_if(letter.GetChildren(),
                                    [](const CJ8UIBase* child) {
                                        const auto* icon = dynamic_cast<const CUIItemIcon*>(child);
                                        return icon && icon->item.state == ItemState::Sealed &&
                                               icon->item.grade == 2;
                                    }),
              4)
        << "the second one is unknown";

    world.Click("Btn_2");
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "it is not empty";
    world.Click("Btn_9");
    EXPECT_FALSE(letter.IsVisible());
    // After the letter's id come the count and then pairs of key and item id. The unknown item is
    // requested like the others, although no icon shows it.
    EXPECT_THAT(
        world.TakeRequests(),
        ElementsAre(ToHex(Hex("8B 15 01000000 05 01000000 B90B0000 02000000 FFFFFF7F 03000000 B90B0000"
                              "04000000 B90B0000 05000000 B90B0000"))));

    // Another row is marked by the time the answers come.
    world.Click(*box.GetChildByID("Image_2"));
    // One request is answered by two messages, 05 and then 09. The offer to delete the letter has
    // to wait for the second one.
    world.Receive("8B 05 0A00");
    EXPECT_EQ(world.MessageBoxText(), "") << "the money is still in it";
    world.Receive("8B 09 0A00");
    world.RunFor(1);
    // The question remembers the letter that it was asked about. It deletes letter 1, although row
    // 2 carries the mark by now.
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("8B040101000000"));
    EXPECT_FALSE(g_Mailbox.letters[0].hasAttachments);
}

// The parcel is agreed with the server item by item while the letter is being written: 06 puts one
// in and 07 takes it back. That is why the final 03 names only title, text, money and recipient.
TEST_F(Mail, SendsWhatHasBeenWritten)
{
    g_pMyPlayer->m_llMoney = 5000;
    g_pMyPlayer->AddInvenItem(ItemAt(11, kPotion, 3));
    g_pMyPlayer->AddInvenItem(ItemAt(12, kPelt, 2));
    g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kSecondTab.first, kPotion));
    letter.OpenWrite();
    letter.TakeItem(*OwnIconAt(item_slot::kSecondTab.first));
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "that tab is closed";
    g_pMyPlayer->AddInvenItem(ItemAt(13, kPelt, 1, ItemState::Locked));
    letter.TakeItem(*OwnIconAt(13));
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "it is locked";
    letter.TakeItem(*OwnIconAt(11));
    EXPECT_THAT(world.TakeRequests(), ElementsAre("8B060B00B90B0000"));
    // The answer to 06 names no slot. With two requests under way nobody could tell which item was
    // accepted, so the second one is ignored until the first is answered.
    letter.TakeItem(*OwnIconAt(12));
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "the answer is awaited";

    world.Receive("8B 06 0A00");
    // Nothing has been typed as a title so far, so the first item that is accepted lends the
    // letter its name.
    EXPECT_EQ(letter.GetChildByID<CJ8UIEdit>("Edit_1")->GetString(), ItemTable::Find(kPotion)->name);
    EXPECT_TRUE(OwnIconAt(11)->IsDisabled());
    letter.TakeItem(*OwnIconAt(12));
    // A refusal leaves the item free, and the same item can be offered again right away. Here 8017
    // stands where an accepted request has 0A00.
    world.Receive("8B 06 8017");
    EXPECT_FALSE(OwnIconAt(12)->IsDisabled()) << "refused";
    letter.TakeItem(*OwnIconAt(12));
    world.Receive("8B 06 0A00");
    EXPECT_TRUE(TextOf(letter, "String_13").starts_with("2,000"));
    world.TakeRequests();

    // Area_1 is the second place of the parcel, which holds the pelts from slot 12, hence 0C00 in
    // the request.
    world.Click(*letter.GetChildByID("Area_1"), TestClient::MouseButton::Right);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("8B070C00A10F0000"));
    world.Receive("8B 07 0A00");
    EXPECT_FALSE(OwnIconAt(12)->IsDisabled());

    // Sending is confirmed twice: first in the notice with string 3141, then in a message box.
    // This tells whether the first of them is up.
    const auto isNoticeShown = [] {
        return static_cast<CJ8UIString*>(TestClient::Find("String_1"))->GetString() == GetTableString(3141);
    };
    world.Click("Btn_2");
    EXPECT_FALSE(isNoticeShown()) << "nobody to send it to";
    Type("Edit_0", "Sora");
    Type("Edit_1", "it's");
    Type("Edit_2", "here");
    letter.SetMoney(7);
    world.Click("Edit_2");
    // Pressing the button again while the notice is up must neither close it nor go on to the
    // question.
    for (const char* press : {"first", "second"})
    {
        world.Click("Btn_2");
        ASSERT_TRUE(isNoticeShown()) << press;
        world.RunFor(1);
    }
    // Escape takes away only what lies on top. The letter underneath stays open with its text.
    world.Press(TestClient::Key::Escape);
    EXPECT_FALSE(isNoticeShown());
    EXPECT_TRUE(letter.IsVisible());
    world.Click("Btn_2");
    world.Press(TestClient::Key::Enter);
    EXPECT_NE(world.MessageBoxText(), "");
    // The Enter before this one opened the question. A second press at the same moment must not
    // answer it; a second later the same key sends the letter.
    world.Press(TestClient::Key::Enter);
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "pressed twice";
    world.RunFor(1);
    world.Press(TestClient::Key::Enter);
    // The apostrophe in the title is sent as a double quote. The money, 7, takes eight bytes.
    EXPECT_THAT(world.TakeRequests(),
                ElementsAre(ToHex(Hex("8B 03 0400'it\"s' 0400'here' 0700000000000000 0400'Sora'"))));

    world.Receive("8B 03 0A00");
    EXPECT_FALSE(letter.IsVisible());
    EXPECT_FALSE(OwnIconAt(11)->IsDisabled()) << "the bag's news come by themselves";
    EXPECT_THAT(world.TakeRequests(), ElementsAre("8B11"));
    // The recipient outlives a letter that was sent, unlike its text.
    letter.OpenWrite();
    EXPECT_EQ(letter.GetChildByID<CJ8UIEdit>("Edit_0")->GetString(), "Sora");
}

TEST_F(Mail, TheQuestionWhetherToSendALetterGoesWithIt)
{
    letter.OpenWrite();
    Type("Edit_0", "Sora");
    Type("Edit_1", "Hi");
    world.Click("Btn_2");
    world.Click("Button_0");
    ASSERT_NE(TestClient::MessageBoxText(), "");
    // OpenWrite starts a new letter while the question about the old one is still up. The frames
    // that follow give the box the time to go.
    letter.OpenWrite();
    world.Frames();
    EXPECT_EQ(TestClient::MessageBoxText(), "") << "it would send the new one as it is";
}

TEST_F(Mail, SelectingItsTitleIsNoClickOnWhatLiesAbove)
{
    letter.OpenWrite();
    Type("Edit_1", "A title");
    // The press begins in the title field and ends on String_14 above it. Only a press and a
    // release on the same control may count as a click.
    world.Drag(letter.GetChildByID("Edit_1")->GetRegion().Center(),
               letter.GetChildByID("String_14")->GetRegion().Center());
    EXPECT_TRUE(letter.IsVisible()) << "the list of letters would take its place";
}

TEST_F(Mail, LettingGoOfTheWindowIsNoClickOnWhatThePointerHasReached)
{
    List({1, 1, 1});
    // It stops at the bottom of the screen, and the pointer goes on to the first letter.
    const Point grip = box.GetPos() + Point{60, 10};
    // The row's place is taken relative to the box, which is about to move. On a screen 768 high,
    // with a box of 500 and the row 100 below its top, the pointer goes to 368. The box would
    // follow to 358 but stops at 268, which puts the row exactly at the pointer's height.
    const Point row = box.GetChildByID("Area_0")->GetRegion().Center() - box.GetPos();
    world.Drag(grip, {box.GetPos().x + row.x, g_UIScreen.size.height - box.GetHeight() + row.y});
    EXPECT_EQ(box.GetRegion().bottom, g_UIScreen.size.height);
    EXPECT_THAT(world.TakeRequests("8B"), IsEmpty());
    EXPECT_FALSE(letter.IsVisible());
}

TEST_F(Mail, ALetterStaysOpenWhenAnotherIsSentOrRemoved)
{
    List({1, 1, 1});
    letter.OpenWrite();
    world.Receive("8B 03 0A00");
    world.Receive("8B 04 0A00 01 0A00 01000000");
    EXPECT_TRUE(letter.IsVisible()) << "what has been written would be lost";
    // While a letter is being read, only the removal of that same letter closes the window. Losing
    // letter 3 leaves letter 2 open.
    letter.OpenRead(2, false);
    world.Receive("8B 10 0A00 03000000");
    EXPECT_TRUE(letter.IsVisible());
    world.Receive("8B 04 0A00 01 0A00 02000000");
    EXPECT_FALSE(letter.IsVisible());
}

TEST_F(Mail, GivesUpALetterWhenAnotherIsOpened)
{
    List({1, 1});
    g_pMyPlayer->AddInvenItem(ItemAt(11, kPotion, 3));
    letter.OpenWrite();
    letter.TakeItem(*OwnIconAt(11));
    world.TakeRequests();
    // The item's request is still unanswered here. Turning to another letter sends 11 and frees
    // the item, so the acceptance that follows has no parcel to go into.
    letter.OpenRead(2, false);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("8B11"));
    EXPECT_FALSE(OwnIconAt(11)->IsDisabled());
    world.Receive("8B 06 0A00");
    EXPECT_FALSE(OwnIconAt(11)->IsDisabled()) << "the answer is too late";
}

TEST_F(Mail, ATextThatWasNotSentIsThereForTheNextLetter)
{
    const auto written = [&] { return letter.GetChildByID<CJ8UIEdit>("Edit_2")->GetString(); };
    letter.OpenWrite();
    Type("Edit_0", "Sora");
    Type("Edit_2", "Dear Sora");
    g_pUIHandler->CloseOpenWindows();
    // A letter to Bora starts empty but does not wipe out the draft for Sora. The draft returns
    // both when no recipient is given and when she is named.
    letter.OpenWrite("Bora");
    EXPECT_EQ(written(), "") << "it is for somebody else";
    for (const char* recipient : {"", "Sora"})
    {
        letter.OpenWrite(recipient);
        EXPECT_EQ(written(), "Dear Sora");
        EXPECT_EQ(letter.GetChildByID<CJ8UIEdit>("Edit_0")->GetString(), "Sora");
    }

    // Its parcel comes back too, as far as it is still in the bag.
    for (const int slot : {11, 12, 13})
        g_pMyPlayer->AddInvenItem(ItemAt(slot, kPotion, slot));
    g_pMyPlayer->m_llMoney = 900;
    for (const int slot : {11, 12, 13})
    {
        letter.TakeItem(*OwnIconAt(slot));
        world.Receive("8B 06 0A00");
    }
    letter.SetMoney(500);
    g_pUIHandler->CloseOpenWindows();
    g_pMyPlayer->DeleteInvenItem(12);
    g_pMyPlayer->AddInvenItem(ItemAt(20, kPelt));
    // The potions from slot 13 are now in slot 20, and those from slot 12 are gone. The parcel has
    // to follow the item and not the slot number.
    g_pMyPlayer->SwapInvenItems(ItemSwap::Of(ItemSwap::Kind::Drag, ItemAt(13, kPotion), ItemAt(20, kPelt)));
    world.TakeRequests();
    letter.OpenWrite();
    // Items are offered again one at a time, so the request for slot 20 goes out only after slot
    // 11 has been accepted.
    world.Receive("8B 06 0A00");
    world.Receive("8B 06 0A00");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("8B060B00B90B0000", "8B061400B90B0000"));
    EXPECT_TRUE(OwnIconAt(11)->IsDisabled() && OwnIconAt(20)->IsDisabled());
    EXPECT_EQ(TextOf(letter, "String_12"), "500 coins");

    // What is in the hand or worn by now stays there.
    g_pUIHandler->CloseOpenWindows();
    g_pUIHandler->GetInventory()->SetVisible(true);
    world.Click(*OwnIconAt(11));
    ASSERT_TRUE(CUIItemWndBase::IsItemPicked());
    g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kWeapon, kPelt));
    // The potions from slot 20 move to the weapon slot, and those from slot 11 are held by the
    // pointer. Neither may be put into the parcel again.
    g_pMyPlayer->SwapInvenItems(
        ItemSwap::Of(ItemSwap::Kind::Equip, ItemAt(20, kPotion), ItemAt(item_slot::kWeapon, kPelt)));
    world.TakeRequests();
    letter.OpenWrite();
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    CUIItemWndBase::CancelPickedItem();

    for (const bool isClosedBefore : {false, true})
    {
        Type("Edit_1", "Hi");
        Type("Edit_2", "Dear Sora");
        world.Click("Btn_2");
        world.Click("Button_0");
        g_pMsgBox->Close(BoxAnswer::Ok);
        // The window may already be reading another letter when the acceptance arrives. The draft
        // has to go in that case too.
        if (isClosedBefore)
            letter.OpenRead(2, false);
        world.Receive("8B 03 0A00");
        letter.OpenWrite();
        EXPECT_EQ(written(), "") << "it has been sent";
    }

    // It may also be on its way, and come back.
    for (const bool isAccepted : {true, false})
    {
        Type("Edit_1", "Hi");
        Type("Edit_2", "Dear Sora");
        world.Click("Btn_2");
        world.Click("Button_0");
        g_pMsgBox->Close(BoxAnswer::Ok);
        // A new letter is begun before the server has answered. The text on its way is held back
        // until then: acceptance drops it, and refusal makes it the draft again.
        letter.OpenWrite();
        EXPECT_EQ(written(), "") << "it would be sent twice";
        world.Receive(isAccepted ? "8B 03 0A00" : "8B 03 8017");
        EXPECT_TRUE(letter.IsVisible());
        letter.OpenWrite();
        EXPECT_EQ(written(), isAccepted ? "" : "Dear Sora");
    }
}

TEST_F(Mail, EachLetterHasItsOwnAnswerHoweverLate)
{
    const auto send = [&](const char* text) {
        letter.OpenWrite();
        Type("Edit_0", "Sora");
        Type("Edit_1", "Hi");
        Type("Edit_2", text);
        world.Click("Btn_2");
        world.Click("Button_0");
        g_pMsgBox->Close(BoxAnswer::Ok);
    };
    const auto nextText = [&] {
        letter.OpenWrite();
        return letter.GetChildByID<CJ8UIEdit>("Edit_2")->GetString();
    };
    // Two letters are under way, and answers count for them in the order of sending. If the first
    // is refused and the second accepted, the text of the first has to come back.
    const struct
    {
        std::vector<const char*> answers;
        std::string kept;
    } cases[] = {
        {{"8B 03 8017", "8B 03 0A00"}, "first"},
        {{"8B 03 0A00", "8B 03 8017"}, "second"},
        {{"8B 03 0A00", "8B 03 0A00"}, ""},
    };
    for (const auto& [answers, kept] : cases)
    {
        send("first");
        send("second");
        // The waiting is over and 31 seconds have passed, but the answers must still find their
        // letters.
        Pending::EndAll();  // as a death does
        world.GetClock().Advance(31);
        for (const char* answer : answers)
            world.Receive(answer);
        EXPECT_FALSE(letter.IsVisible()) << "its money could be sent again";
        EXPECT_EQ(nextText(), kept);
        // The draft outlives the window, so it is emptied here, or it would turn up in the next
        // case.
        letter.GetChildByID<CJ8UIEdit>("Edit_2")->SetString("");
        letter.SetVisible(false);
    }
}

TEST_F(Mail, EventsHaveATabWhileTheyHaveSentSomething)
{
    List({});
    EXPECT_FALSE(box.GetChildByID("String_30")->IsVisible());
    world.Receive("D9 02 05000000 B90B0000 05'Feast' EA07 0C00 1A00 0900 0500");
    // The list contains the event that has just been announced under the same id, 5, so it must
    // replace that entry and not add a second one.
    world.Receive("D9 01 01000000 05000000 B90B0000 05'Feast' EA07 0C00 1A00 0900 0500");
    EXPECT_EQ(g_Mailbox.events.size(), 1) << "the list names it again";
    world.Click("String_30");
    // EA07 is 2026, 0C00 is 12 and 1A00 is 26. The hour is shown without a leading zero and the
    // minute with one, so 9 and 5 become 9:05.
    EXPECT_EQ(TextOf(box, "EventTimeM_0"), "2026/12/26");
    EXPECT_EQ(TextOf(box, "EventTimeT_0"), "9:05");
    world.Click(*box.GetChildByID("Area_0"));
    world.Click("Btn_9");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("D90305000000"));
    // The request alone does not remove the event. It goes when the server confirms it with the
    // same id.
    world.Receive("D9 03 05000000");
    EXPECT_TRUE(g_Mailbox.events.empty());
}
}  // namespace
