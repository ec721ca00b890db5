/*
 * Checks the statistics window by feeding blows and items straight into g_pPlayStats and reading
 * the texts of the window's controls back. Presses go in as control messages, and the helpers let
 * world.Frames() pass before a text is read, so that the window has had time to take up new
 * numbers. The fixture shows the window itself, and a test for another page goes there with
 * OpenTab.
 */
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIString.h"
#include "ui/UIEventScope.h"
#include "windows/crafting/UISynthesisDataView.h"
#include "windows/shell/UIHandler.h"
#include "world/player/PlayStats.h"

#include <gtest/gtest.h>

using namespace sample_item;

namespace
{
class PlayStatistics : public testing::Test
{
protected:
    PlayStatistics() { window.SetVisible(true); }

    static void Press(CJ8UIBase& window, CJ8UIBase* control, UIMessage message = UIMessage::Click)
    {
        // Named, so that it lives until ReceiveMessage has returned; a temporary would be gone
        // before the call.
        const UIEventScope event(*control);
        window.ReceiveMessage(control, message);
    }

    std::string Value(std::string_view page, int number)
    {
        world.Frames();
        return window.GetChildByID(page)
            ->GetChildByID<CJ8UIString>("String_" + std::to_string(number))
            ->GetString();
    }

    void OpenTab(int tab)
    {
        Press(window, window.GetChildByID("Area_Tab_" + std::to_string(tab)), UIMessage::IconLeftPress);
        world.Frames();
    }

    // Must stay above window, whose initializer reads g_pUIHandler: members are built in the order
    // of their declaration.
    TestWorld world;
    CUISynthesisDataView& window = *g_pUIHandler->GetUISynthesisDataView();
};

TEST_F(PlayStatistics, TheSetButtonTellsPlainAttacksFromSkills)
{
    g_pPlayStats->AddDamage(true, CPlayStats::kBasicAttack, 20, false);
    g_pPlayStats->AddDamage(true, CPlayStats::kBasicAttack, 40, false);
    g_pPlayStats->AddDamage(true, 7, 30'000, true);
    CJ8UIBase& page = *window.GetChildByID("Base_0");
    // One press of Button_1 leads from row to row. The skill blow of 30'000 is among the 2 + 1 = 3
    // hits of the first row, yet the range stays 20/40, as it covers plain attacks alone.
    for (const auto& [title, hits, range] : {std::tuple{"All blows", "3", "20/40"},
                                             {"Plain attacks", "2", "20/40"},
                                             {"With skills", "1", "0/0"}})
    {
        EXPECT_EQ(Value("Base_0", 1), hits) << title;
        EXPECT_EQ(Value("Base_0", 14), range) << title;
        EXPECT_EQ(page.GetChildByID<CJ8UIString>("String_Title_0")->GetString(), title);
        Press(window, page.GetChildByID("Button_1"));
    }
    Press(window, page.GetChildByID("Button_0"));
    EXPECT_EQ(Value("Base_0", 1), "0");
}

TEST_F(PlayStatistics, TheItemListFollowsWhatIsWon)
{
    OpenTab(2);
    const auto rows = [&] {
        world.Frames();
        const auto& children = window.GetChildByID("Base_2")->GetChildren();
        std::vector<std::string> texts;
        // A row is a child without an ID, so named controls such as Button_0 are passed over.
        for (const CJ8UIBase* child : children)
            for (const CJ8UIBase* part :
                 child->GetID().empty() ? child->GetChildren() : std::vector<CJ8UIBase*>())
                if (const auto* text = dynamic_cast<const CJ8UIString*>(part))
                    texts.push_back(text->GetString());
        return texts;
    };
    g_pPlayStats->AddItem(kPelt, 2);
    g_pPlayStats->AddItem(123'456'789, 1);  // has no row
    EXPECT_EQ(rows(), (std::vector<std::string>{"Wolf Pelt", "2"}));
    g_pPlayStats->AddItem(kPelt, 1);
    g_pPlayStats->AddItem(kRuby, 1);
    // The ruby came last but stands first, and the pelts share one row: 2 + 1 = 3.
    EXPECT_EQ(rows(), (std::vector<std::string>{"Ruby Chip", "1", "Wolf Pelt", "3"}));
    Press(window, window.GetChildByID("Base_2")->GetChildByID("Button_0"));
    EXPECT_TRUE(rows().empty());
}

TEST_F(PlayStatistics, OnlyAGameMasterSeesTheSkills)
{
    OpenTab(3);
    EXPECT_FALSE(window.GetChildByID("Base_3")->IsVisible());
    window.ShowGMMark();
    for (const int skill : {CPlayStats::kBasicAttack, CPlayStats::kOverTime, 7, 987'654})
        g_pPlayStats->AddDamage(true, skill, 5, false);
    OpenTab(3);
    EXPECT_TRUE(window.GetChildByID("Base_3")->IsVisible());
}
}  // namespace
