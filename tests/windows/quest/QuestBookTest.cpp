/*
 * Checks that the quest book keeps up with quest messages and the bag, taking some quests from
 * script files that the tests write themselves. A script is written before its quest is accepted,
 * and the book is read through its shown texts, colours and scroll positions.
 */
#include "platform/Files.h"
#include "tests/support/Hex.h"
#include "tests/support/ShownTexts.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIScrollBar.h"
#include "ui/J8UIString.h"
#include "windows/quest/UIQuestWindow.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace
{
TEST(QuestBook, FollowsWhatIsDoneOfTheQuestThatIsOpen)
{
    constexpr int kSlot = 11;
    TestWorld world;
    CUIQuestWindow& book = *g_pUIHandler->GetUIQuestWindow();
    book.SetVisible(true);
    const auto expect = [&](const char* tasks) {
        world.Frames(2);
        EXPECT_THAT(ShownTexts(book.GetRegion()), testing::Contains(testing::HasSubstr(tasks)));
    };

    world.Receive("57 40 01000000 0100 01000000" + HexZeros(36));
    world.Click(book.GetPos() + Point{80, 78});
    expect("Grey Wolf | 1 / 3 | Wolf Pelt | 0 / 2");
    // The message carries the total, not an addition: after 1 and then 2 the book shows 2, not 3.
    world.Receive("57 40 01000000 0100 02000000" + HexZeros(36));
    expect("Grey Wolf | 2 / 3 | Wolf Pelt | 0 / 2");
    // Five pelts are shown as 2, since the count stops at what the task asks for.
    g_pMyPlayer->AddInvenItem(ItemAt(kSlot, sample_item::kPelt, 5));
    expect("Grey Wolf | 2 / 3 | Wolf Pelt | 2 / 2");

    // The pelts have been handed over.
    g_pMyPlayer->DeleteInvenItem(kSlot);
    // State 2 ends the quest, so both tasks show as full although the last kill count was 2 and
    // the pelts are gone.
    world.Receive("57 40 01000000 0200");
    expect("Grey Wolf | 3 / 3 | Wolf Pelt | 2 / 2");
}

void WriteScript(int id, const std::string& body)
{
    ASSERT_TRUE(platform::SaveFile(fmt::format("quest\\msinfo_{}.lua", id),
                                   fmt::format("function msinfo_{}() {} end", id, body)));
}

// Writes the id as a single byte, so it must stay below 256; 100 becomes 64.
void Accept(TestWorld& world, int id)
{
    world.Receive(fmt::format("57 40 {:02X}000000 0100", id) + HexZeros(40));
}

TEST(QuestBook, ShowsTheEndOfAQuestThatOneInAnotherTabFollows)
{
    TestWorld world;
    CUIQuestWindow& book = *g_pUIHandler->GetUIQuestWindow();
    book.SetVisible(true);
    WriteScript(70, "group('Quests') title('First')");
    WriteScript(71, "group('Tales') previously = 70");
    const auto colour = [] {
        return dynamic_cast<const CJ8UIString&>(*TestClient::Find("Group")).GetColor();
    };
    Accept(world, 70);
    EXPECT_EQ(colour(), 0xFF00FF00);
    // No message says that 70 is done. The book concludes it from 71, which names 70 as the one
    // before it.
    Accept(world, 71);
    EXPECT_EQ(colour(), 0xFF818181);
}

TEST(QuestBook, StaysWhereItIsReadWhileTheTasksAreDone)
{
    TestWorld world;
    CUIQuestWindow& book = *g_pUIHandler->GetUIQuestWindow();
    book.SetVisible(true);
    // Thirty quests and a long text give both sides enough to scroll.
    for (int id = 100; id < 130; ++id)
    {
        WriteScript(id, "group('Quests') scenario(('A tale. '):rep(200))");
        Accept(world, id);
    }
    const auto positions = [&] {
        return std::pair(book.GetChildByID<CJ8UIScrollBar>("leftScroll")->GetCurrentPos(),
                         book.GetChildByID<CJ8UIScrollBar>("rightScroll")->GetCurrentPos());
    };
    world.Click(book.GetPos() + Point{80, 78});
    for (const int x : {80, 380})
    {
        world.MoveMouse(book.GetPos() + Point{x, 100});
        world.Wheel(-1);
    }
    EXPECT_EQ(positions(), std::pair(20, 20));
    Accept(world, 100);
    EXPECT_EQ(positions(), std::pair(20, 20));
}
}  // namespace
