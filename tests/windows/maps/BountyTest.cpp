/*
 * Runs the bounty window on server messages and clicks, from the list to the form that puts a
 * price on a head. Messages that start with 88 carry the bounties and the answers to requests,
 * while 57 18 opens the window and says whether it is only for reading. The fixture holds one
 * world and one window, and the tests read the rows back as text.
 */
#include "tests/support/Messages.h"
#include "tests/support/TestWorld.h"
#include "tests/support/WarBodies.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIEdit.h"
#include "windows/maps/UIPKSystem.h"
#include "windows/shell/UIHandler.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class Bounties : public testing::Test
{
protected:
    std::string TextOf(std::string_view id) { return window.GetChildByID<CJ8UIString>(id)->GetString(); }
    std::string RowText(int row)
    {
        // Joins the name and the grade and passes over column 1. An empty row therefore reads "|".
        return fmt::format("{}|{}", TextOf(fmt::format("TextPreparation_{}_0", row)),
                           TextOf(fmt::format("TextPreparation_{}_2", row)));
    }
    const CJ8UIBase& Part(std::string_view id) { return *window.GetChildByID(id); }

    // Members are built in this order, so the world has to stand before the window is looked up.
    TestWorld world;
    CUIPKSystem& window = *g_pUIHandler->GetUIPKSystem();
};

TEST_F(Bounties, AreGradedSortedAndPaged)
{
    // 4,999,999; 5,000,000; 999,999 and 2^33.
    world.Receive("88 03 04  04'Anna' 3F4B4C0000000000  04'bert' 404B4C0000000000"
                  "          04'Carl' 3F420F0000000000  04'Dora' 0000000002000000");
    world.Receive("57 18 00");
    // The grades change at the amounts sent: 999,999 is a Trifle, 4,999,999 a Curio and 5,000,000
    // a Treasure. Order by name ignores case, or "bert" would come after "Dora".
    EXPECT_EQ(RowText(0), "Anna|Curio");
    EXPECT_EQ(RowText(1), "bert|Treasure");
    EXPECT_EQ(RowText(2), "Carl|Trifle");
    EXPECT_EQ(RowText(3), "Dora|Treasure");
    // By amount the largest comes first. The low four bytes of 2^33 are zero, so an amount cut to
    // 32 bits would put Dora last.
    world.Click(Part("Area_1"));
    EXPECT_EQ(RowText(0), "Dora|Treasure");
    // bert and Dora share a grade, and bert now stands before her although he has less.
    world.Click(Part("Area_2"));
    EXPECT_EQ(RowText(1), "Dora|Treasure");

    // An amount of zero takes Carl off the list. The next message names somebody who is not on it
    // and adds nobody.
    world.Receive("88 04 04'Carl' 0000000000000000");
    world.Receive("88 04 04'Nobo' 0100000000000000");
    EXPECT_EQ(RowText(3), "|");

    std::string many = "88 03 DC ";  // 220 of them, and three from before
    for (int i = 0; i < 220; ++i)
        many += HexText(fmt::format("n{:03}", i)) + "0100000000000000 ";
    world.Receive(many);
    world.Click(Part("Area_0"));
    world.Click(Part("AreaPage_0"));
    EXPECT_EQ(RowText(0), "Anna|Curio");
    world.Click(Part("TextPage_9"));
    // A page has 20 rows. The tenth starts at index 180, and with three names ahead of n000 that
    // is n177.
    EXPECT_EQ(RowText(0), "n177|Trifle");
    world.Click(Part("AreaPage_1"));
    EXPECT_EQ(TextOf("TextPage_0"), "11");
    EXPECT_EQ(RowText(0), "n197|Trifle");
    world.Click(Part("TextPage_1"));
    // Page 12 starts at index 220 and holds the last three of 223.
    EXPECT_EQ(RowText(3), "|");
    world.Click(Part("TextPage_5"));  // beyond the end
    EXPECT_EQ(RowText(0), "n217|Trifle");
}

TEST_F(Bounties, AreAskedForByTheForm)
{
    Messages messages;
    CJ8UIEdit& name = *window.GetChildByID<CJ8UIEdit>("Edit_Name");
    // Fills in the name, presses the button, confirms the question if there is one and returns
    // what was sent.
    const auto ask = [&](std::string_view text) {
        name.SetString(text);
        world.Click("Button_0");
        if (const AnswerCallback answer = messages.TakeAnswer())
            answer(BoxAnswer::Ok);
        return world.TakeRequests();
    };
    world.Receive("57 18 00");
    world.Click("ButtonTap_0");
    world.Click(Part("AreaCheck_2"));
    world.TakeRequests();

    EXPECT_THAT(ask(""), IsEmpty());
    // 21 letters are too many for a name.
    EXPECT_THAT(ask("abcdefghijklmnopqrstu"), IsEmpty());
    messages.Take();
    EXPECT_THAT(ask("Kang"), ElementsAre("8801044B616E670002"));
    EXPECT_THAT(messages.Take(), ElementsAre("You pay 25% on top. Put a price on the head of Kang?"));
    EXPECT_THAT(ask("Kang"), IsEmpty());
    EXPECT_THAT(messages.Take(), ElementsAre("Your last request is still being looked at."));

    // A refusal keeps the window open and lets the next request through.
    world.Receive("88 02 0800");  // refused
    EXPECT_TRUE(window.IsVisible());
    world.Click("ButtonTap_1");
    // The byte after the name follows the tab, 00 before and 01 now. The last is still the choice
    // made with AreaCheck_2.
    EXPECT_THAT(ask("Kang"), ElementsAre("8801044B616E670102"));
    messages.Take();
    world.Receive("88 02 0A00");
    EXPECT_THAT(messages.Take(), ElementsAre("The price on the head of Kang has gone up."));
    EXPECT_FALSE(window.IsVisible());
}

TEST_F(Bounties, MayBeOnlyForReading)
{
    world.Receive("57 18 01");
    world.Frames(2);
    world.Click("ButtonTap_0");
    EXPECT_EQ(window.GetChildByID<CJ8UIButton>("ButtonTap_0")->GetState(), UIState::Disabled);
    EXPECT_FALSE(Part("Edit_Name").IsVisible());
    // Opening the window again must lift the restriction from the last time.
    window.SetVisible(false);
    world.Receive("57 18 00");
    world.Click("ButtonTap_0");
    EXPECT_TRUE(Part("Edit_Name").IsVisible());
}
}  // namespace
