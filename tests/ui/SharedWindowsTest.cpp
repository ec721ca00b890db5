/*
 * Tests the message box, the tooltip and the loading screen through the pointer and the clock. One
 * fixture makes a fresh box and tooltip for each test, sends clicks and moves through the control
 * manager, and collects the answers of a box in one list. Where it matters how long a question has
 * been up, a DrivenClock takes over the time, which then moves just when the test advances it.
 */
#include "base/Clock.h"
#include "data/TableMgr.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestEngine.h"
#include "tests/ui/ControlFixture.h"
#include "ui/Attention.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIProgress.h"
#include "ui/J8UITooltip.h"
#include "ui/UILoadingDlg.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{

class SharedWindows : public ControlFixture
{
protected:
    void Hover(Point point) { Mouse(0, point); }
    void Click(const CJ8UIBase& control) { ControlFixture::Click(control.GetRegion().Center()); }
    AnswerCallback Recorder()
    {
        // Appends, so that a question answered twice leaves two entries and not just the later
        // one.
        return [this](BoxAnswer answer) { m_answers.push_back(answer); };
    }
    CJ8UIBase& AddWindow(const Rect& region)
    {
        CJ8UIBase& window = manager.CreateChild<CJ8UIBase>();
        window.SetRegion(region);
        return window;
    }
    static bool IsOnScreen(const CJ8UIBase& control)
    {
        // Cutting to the screen changes a region that sticks out: on a screen 800 wide, one from
        // 790 to 810 comes back ending at 800 and no longer equals the original.
        return control.GetRegion().Intersection(Rect::At({}, g_UIScreen.size)) == control.GetRegion();
    }

    // Members are made in this order and destroyed in reverse, so the files and tables are there
    // before the windows and outlast them.
    TempInstallation m_installation{TempInstallation::Contents::Sample};
    CTableMgr m_tables;
    UIPtr<CUIMsgBox> m_box = CUIMsgBox::CreateShared();
    UIPtr<CJ8UITooltip> m_tooltip = CJ8UITooltip::CreateShared();
    std::vector<BoxAnswer> m_answers;
};

using LoadingDlg = SharedWindows;
using MsgBox = SharedWindows;
using Tooltip = SharedWindows;

}  // namespace

TEST_F(MsgBox, EachButtonGivesItsAnswerOnce)
{
    const struct
    {
        BoxStyle style;
        const char* button;
        // All that the click and the extra Close below may add up to; empty also means that the
        // box stays open on the click.
        std::vector<BoxAnswer> answers;
    } cases[] = {
        {BoxStyle::Ok, "Button_Center", {BoxAnswer::Ok}},
        {BoxStyle::ThreeButtons, "Button_Cancel", {BoxAnswer::Cancel}},
        {BoxStyle::OkCancel, "Button_OK", {BoxAnswer::Ok}},
        {BoxStyle::OkCancel, "Button_Cancel", {BoxAnswer::Cancel}},
        {BoxStyle::ThreeButtons, "Button_Center", {BoxAnswer::Third}},
        {BoxStyle::Waiting, "Button_Center", {}},
    };
    for (const auto& [style, button, answers] : cases)
    {
        m_box->Show("Well?", style, Recorder());
        Click(*m_box->GetChildByID(button));
        EXPECT_EQ(m_box->IsVisible(), answers.empty()) << button;

        // Neither hiding nor closing may answer again: after Ok the list would otherwise hold
        // Cancel as well.
        m_box->SetVisible(false);
        m_box->Close(BoxAnswer::Cancel);
        EXPECT_EQ(std::exchange(m_answers, {}), answers) << button;
    }
}

TEST_F(MsgBox, AnAnswerMayAskTheNextQuestion)
{
    DrivenClock clock;
    // Runs while the first question is being answered, so finishing that answer must not close the
    // question it puts up.
    m_box->Show("Sure?", BoxStyle::OkCancel,
                [this](BoxAnswer) { m_box->Show("Really?", BoxStyle::OkCancel, Recorder()); });
    Click(*m_box->GetChildByID("Button_OK"));
    EXPECT_EQ(m_box->GetText(), "Really?");
    EXPECT_THAT(m_answers, IsEmpty());

    clock.Advance(1);
    Click(*m_box->GetChildByID("Button_Cancel"));
    EXPECT_THAT(m_answers, ElementsAre(BoxAnswer::Cancel));
}

TEST_F(MsgBox, CanBeAnsweredOverAModalWindow)
{
    AddWindow({0, 0, 100, 100}).SetStyle(ui_style::kModal);
    m_box->Show("Sure?", BoxStyle::OkCancel, Recorder());
    Click(*m_box->GetChildByID("Button_OK"));
    EXPECT_THAT(m_answers, ElementsAre(BoxAnswer::Ok));
}

TEST_F(MsgBox, KeepsWhatAwaitsAnAnswerAndOnlyTheLastOfTheRest)
{
    const auto captionOfYes = [this] { return m_box->GetChildByID<CJ8UIButton>("Button_OK")->GetText(); };
    m_box->Show("Sell the sword?", BoxStyle::OkCancel, Recorder());
    m_box->SetButtonTexts(m_box->Show("Trade?", BoxStyle::Awaited, Recorder()), "Gladly", "Never");
    m_box->Show("Your bag is full.");
    m_box->Show("Duel?", BoxStyle::Awaited, Recorder());
    m_box->Show("You are too far away.");
    m_box->Show("Sell the cap?", BoxStyle::OkCancel, Recorder());
    m_box->Show("One moment...", BoxStyle::Waiting);
    m_box->EndWaiting();

    // Both awaited questions stay, while the cap takes the place of the sword and the distance
    // that of the full bag. The wait has ended and leaves nothing.
    for (const char* text : {"Sell the cap?", "Trade?", "You are too far away.", "Duel?"})
    {
        EXPECT_EQ(m_box->GetText(), text);
        EXPECT_EQ(captionOfYes() == "Gladly", std::string_view(text) == "Trade?");
        m_box->Close(BoxAnswer::Ok);
    }
    EXPECT_FALSE(m_box->IsVisible());
    // From the cap, the trade and the duel: the notice has no callback, and the sword's question
    // was dropped without an answer.
    EXPECT_EQ(m_answers.size(), 3u);
}

TEST_F(MsgBox, AClickAnswersNothingThatCouldNotBeReadYet)
{
    DrivenClock clock;
    const auto ask = [this] { m_box->Show("Sell it?", BoxStyle::OkCancel, Recorder()); };
    const struct
    {
        const char* what;
        std::function<void()> ask;
        size_t early;
    } cases[] = {
        {"the player has just asked for it", ask, 1},
        {"others ask",
         [&] {
             // Counts what happens as the doing of others until the lambda returns, so the click
             // that follows is the player's own again.
             const OthersAct others;
             ask();
         },
         0},
        {"it has waited for its turn",
         [&] {
             // Comes up first and has no recorder. The click that answers it brings up the sale in
             // the same instant, so an immediate second click must not count.
             m_box->Show("Trade?", BoxStyle::Awaited);
             ask();
             clock.Advance(1);
             Click(*m_box->GetChildByID("Button_OK"));
         },
         0},
    };
    for (const auto& c : cases)
    {
        c.ask();
        Click(*m_box->GetChildByID("Button_OK"));
        EXPECT_EQ(m_answers.size(), c.early) << c.what;
        clock.Advance(1);
        Click(*m_box->GetChildByID("Button_OK"));
        EXPECT_EQ(std::exchange(m_answers, {}).size(), 1u) << c.what;
    }
}

TEST_F(MsgBox, ASteadyClickAcceptsNothingThatAnotherPlayerAsks)
{
    DrivenClock clock;
    {
        const OthersAct others;
        m_box->SetAsker(m_box->Show("Will you go?", BoxStyle::Awaited, Recorder()), Asker::Others);
    }
    for (int click = 0; click < 5; ++click)
    {
        // Clicks come every 0.7 seconds, 3.5 in all, and none is taken, while a pause of 1.1 is
        // enough: the time runs from the last click and not from the question.
        clock.Advance(0.7);
        EXPECT_TRUE(g_Attention.CouldRead(*m_box, Key::Escape)) << "a key needs less";
        Click(*m_box->GetChildByID("Button_OK"));
    }
    EXPECT_THAT(m_answers, IsEmpty());
    clock.Advance(1.1);
    Click(*m_box->GetChildByID("Button_OK"));
    EXPECT_THAT(m_answers, ElementsAre(BoxAnswer::Ok));
}

TEST_F(MsgBox, GrowsWithItsTextAndShrinksBack)
{
    const CJ8UIBase& button = *m_box->GetChildByID("Button_Center");
    const auto& message = *m_box->GetChildByID<CJ8UIString>("Text_Message");
    m_box->Show("Short");
    const Rect small = m_box->GetRegion();
    const Rect buttonWhenSmall = button.GetRegion();

    m_box->Show("1\n2\n3\n4\n5\n6\n7\n8\n9");
    EXPECT_EQ(message.GetHeight(), message.GetTextSize().height);
    EXPECT_GE(button.GetRegion().top, message.GetRegion().bottom);

    // No box on the screen can be tall enough for this, so it has to stop growing with its button
    // still in reach.
    m_box->Show(std::string(20000, 'x'));
    EXPECT_TRUE(IsOnScreen(*m_box));
    EXPECT_TRUE(IsOnScreen(button));

    m_box->Show("Short", BoxStyle::Waiting);
    m_box->Show("Short");
    EXPECT_EQ(m_box->GetRegion(), small);
    EXPECT_EQ(button.GetRegion(), buttonWhenSmall);
}

TEST_F(Tooltip, FollowsTheControlUnderThePointer)
{
    AddWindow({0, 0, 50, 50}).SetTooltipText("Here");
    CJ8UIBase& corner = AddWindow({980, 720, 1024, 768});
    corner.SetTooltipText("A longer text in the corner");

    Hover({10, 10});
    EXPECT_TRUE(m_tooltip->IsVisible());
    Hover({1020, 760});
    EXPECT_EQ(m_tooltip->GetOwner(), &corner);
    EXPECT_TRUE(IsOnScreen(*m_tooltip));
    EXPECT_LE(m_tooltip->GetRegion().bottom, corner.GetPos().y);

    // From here on corner dangles, and the tooltip must not reach for its former owner either.
    manager.DeleteChild(&corner);
    Hover({1020, 760});
    EXPECT_FALSE(m_tooltip->IsVisible());
}

TEST_F(Tooltip, StacksItsLinesAndClearsThem)
{
    const LogCapture log;
    m_tooltip->SetLine(-1, "ignored");
    m_tooltip->SetLine(CJ8UITooltip::kMaxLines, "ignored");
    EXPECT_FALSE(m_tooltip->IsVisible());

    m_tooltip->SetLine(0, "icon\\missing.uif", kWhite, true);
    EXPECT_TRUE(log.Contains("missing.uif"));
    EXPECT_FALSE(platform::QuitRequested());

    m_tooltip->GetLine(1)->SetFontHeight(13);
    m_tooltip->SetLine(1, "Title");
    m_tooltip->SetLine(3, "Attack 12");
    const int width = m_tooltip->GetWidth();
    CJ8UIString& title = *m_tooltip->GetLine(1);
    CJ8UIString& attack = *m_tooltip->GetLine(3);
    EXPECT_EQ(attack.GetRegion().top, title.GetRegion().bottom);
    EXPECT_GT(title.GetHeight(), attack.GetHeight());

    // A child widens its line by its own width, and setting another line makes the tooltip measure
    // again.
    attack.CreateChild<CJ8UIString>().SetString(" (+3)");
    m_tooltip->SetLine(4, " ");
    EXPECT_EQ(m_tooltip->GetWidth(), width + attack.GetFont().GetTextWidth(" (+3)"));

    m_tooltip->Clear();
    EXPECT_EQ(&title.GetFont(), &attack.GetFont());
    EXPECT_THAT(attack.GetChildren(), IsEmpty());
}

TEST_F(Tooltip, APinnedOneStaysUntilItIsClosed)
{
    CJ8UITooltip& second = manager.CreateChild<CJ8UITooltip>();
    ASSERT_TRUE(second.LoadFromFile("UI\\tooltip.uif"));
    second.SetPinned(true);
    second.SetLine(0, "Kept");
    second.SetPos(300, 200);

    Hover({600, 600});
    second.SetLine(1, "and longer");
    EXPECT_EQ(second.GetPos(), (Point{300, 200}));
    EXPECT_EQ(g_pUITooltip, m_tooltip.get());

    Click(*second.GetChildByID("Button_Close"));
    EXPECT_FALSE(second.IsVisible());
    EXPECT_FALSE(second.IsPinned());
}

TEST_F(LoadingDlg, PresentsAFrameThatFillsAnyScreen)
{
    const TestEngine engine;
    manager.SetScreen({800, 600}, true);
    CUILoadingDlg& dialog = CUILoadingDlg::Shared();
    dialog.SetContent(7, 0, nullptr, nullptr, nullptr);
    ShowLoadingProgress(40);

    const CJ8UIBase& panel = *dialog.GetChildByID("Panel");
    EXPECT_EQ(engine.Device().Stats().frames, 1u);
    EXPECT_EQ(dialog.GetFirstImage()->GetRegion(), (Rect{0, 0, 800, 600}));
    EXPECT_TRUE(IsOnScreen(panel));
    EXPECT_FLOAT_EQ(panel.GetChildByID<J8UIProgress>("Progress_0")->GetFill(), 0.4f);
    // The dialog is shared and would outlive the engine of this test, so it goes while the engine
    // is still there.
    g_pLoadingDlg.reset();
}
