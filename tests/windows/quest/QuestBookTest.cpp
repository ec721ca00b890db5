#include "tests/support/Hex.h"
#include "tests/support/ShownTexts.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "windows/quest/UIQuestWindow.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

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
    world.Receive("57 40 01000000 0100 02000000" + HexZeros(36));
    expect("Grey Wolf | 2 / 3 | Wolf Pelt | 0 / 2");
    g_pMyPlayer->AddInvenItem(ItemAt(kSlot, sample_item::kPelt, 5));
    expect("Grey Wolf | 2 / 3 | Wolf Pelt | 2 / 2");

    // The pelts have been handed over.
    g_pMyPlayer->DeleteInvenItem(kSlot);
    world.Receive("57 40 01000000 0200");
    expect("Grey Wolf | 3 / 3 | Wolf Pelt | 2 / 2");
}
}  // namespace
