/*
 * Puts yes/no questions with AskYesNo and checks which of their callbacks run. A question that
 * belongs to a control must go unanswered once that control or its window is hidden or deleted, a
 * later question of the player replaces the earlier one, and a question raised by an answer
 * ignores keys until some time has passed.
 */
#include "ui/Question.h"
#include "tests/support/TestClient.h"
#include "ui/J8UIManager.h"

#include <gtest/gtest.h>

TEST(Journey, AQuestionEndsWithItsWindow)
{
    TestClient client;
    ASSERT_TRUE(client.Start());
    std::string done;
    // The callbacks append to one string, so it shows how many ran and in which order.
    const auto note = [&done](const char* what) { return [&done, what] { done += what; }; };

    CJ8UIBase& window = g_pJ8UIManager->CreateChild<CJ8UIBase>();
    CJ8UIBase& part = window.CreateChild<CJ8UIBase>();
    // The deletion has to stay last, since each pass begins by showing both controls again.
    const std::function<void()> kEnds[] = {[&] { part.SetVisible(false); }, [&] { window.SetVisible(false); },
                                           [&] { g_pJ8UIManager->DeleteChild(&window); }};
    for (const auto& end : kEnds)
    {
        part.SetVisible(true);
        window.SetVisible(true);
        AskYesNo(Asker::Others, "Join us?", note("joined "), note("refused "));
        AskYesNo(part, "Sell it?", note("sold "), note("kept "));
        end();
        client.RunFor(1);
        client.Click("Button_OK");
        EXPECT_EQ(std::exchange(done, ""), "joined ");
        EXPECT_EQ(client.MessageBoxText(), "");
    }

    AskYesNo(Asker::Player, "Burn it?", note("burnt "));
    AskYesNo(Asker::Player, "Sell it?", note("sold "));
    client.RunFor(1);
    client.Click("Button_OK");
    EXPECT_EQ(std::exchange(done, ""), "sold ");
    EXPECT_EQ(client.MessageBoxText(), "");

    // What an answer leads to has yet to be read.
    AskYesNo(Asker::Player, "Leave it?",
             [&] { AskYesNo(Asker::Player, "It is yours. Dissolve it?", note("dissolved ")); });
    client.Press(TestClient::Key::Enter);
    client.Press(TestClient::Key::Enter);
    // The second Enter came in the same moment as the new question and must not answer it.
    EXPECT_EQ(done, "");
    client.RunFor(1);
    client.Press(TestClient::Key::Enter);
    EXPECT_EQ(done, "dissolved ");
}
