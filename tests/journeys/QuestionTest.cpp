#include "ui/Question.h"
#include "tests/support/TestClient.h"
#include "ui/J8UIManager.h"

#include <gtest/gtest.h>

TEST(Journey, AQuestionOutlivesItsWindow)
{
    TestClient client;
    ASSERT_TRUE(client.Start());
    std::string done;
    const auto note = [&done](const char* what) { return [&done, what] { done += what; }; };

    CJ8UIBase& window = g_pJ8UIManager->CreateChild<CJ8UIBase>();
    AskYesNo("Sell it?", note("sold "), WhileAlive(window, note("kept ")));
    window.SetVisible(false);
    client.RunFor(1);
    client.Click("Button_Cancel");
    EXPECT_EQ(done, "kept ");

    AskYesNo("Drop it?", WhileAlive(window, note("dropped ")));
    g_pJ8UIManager->DeleteChild(&window);
    client.Click("Button_OK");

    AskYesNo("Burn it?", note("burnt "));
    AskYesNo("Sell it?", note("sold "));
    client.RunFor(1);
    client.Click("Button_OK");
    EXPECT_EQ(done, "kept sold ");
    EXPECT_EQ(client.MessageBoxText(), "");
}
