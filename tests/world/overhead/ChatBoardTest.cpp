/*
 * Gives one speech balloon texts of different widths and checks that the text, its background and
 * a corner image are laid out together around the point passed to ShowAt. The bottom edge read
 * after ShowAt must hold still: each line adds 17 pixels at the top, and a line is at most 340
 * pixels wide.
 */
#include "world/overhead/UIChatBoard.h"

#include "tests/support/TestClient.h"
#include "ui/J8UIString.h"

#include <gtest/gtest.h>

namespace
{
TEST(ChatBoard, GrowsUpwardsFromItsTailAndShrinksAgain)
{
    TestClient client;
    ASSERT_TRUE(client.Start());
    CUIChatBoard::Create();
    const UIPtr<CUIChatBoard> balloon = CUIChatBoard::Create();
    const auto& text = *balloon->GetChildByID<CJ8UIString>("Text_Title");
    balloon->ShowAt({20, 300});
    const int bottom = text.GetRegion().bottom;

    const int letterWidth = text.GetFont().GetTextWidth("m");
    const auto word = [&](int pixels) { return std::string(pixels / letterWidth, 'm'); };
    const std::pair<std::string, int> cases[] = {
        {word(340), 1},
        {word(340) + "m", 2},
        {word(200) + " " + word(200) + " " + word(200), 3},  // two lines' width, but no two words fit a line
        {"Hi", 1},
    };
    // The same balloon takes the cases in turn, so "Hi" after three lines also checks the
    // shrinking.
    for (const auto& [words, lines] : cases)
    {
        balloon->SetText(words);
        const int width = std::min(text.GetFont().GetTextWidth(words), 340);
        // An odd width puts its extra pixel on the left: 15 gives a box from 12 to 27 around x =
        // 20.
        const Rect box{20 - (width + 1) / 2, bottom - 17 * lines, 20 + width / 2, bottom};
        EXPECT_EQ(text.GetRegion(), box) << words;
        EXPECT_EQ(balloon->GetChildByID("ImageChat_0")->GetRegion(), box);
        EXPECT_EQ(balloon->GetChildByID("ImageChat_5")->GetPos(), (Point{box.right, box.bottom}));
    }
}
}  // namespace
