/*
 * Checks how buttons, icons, images, bars, lists, panes and trees respond, mainly by opening a
 * layout in a window and sending mouse gestures at pixel positions. A test then compares the state
 * of the controls with the messages that the window noted. Tests that depend on time hold a
 * DrivenClock. The steps within a test build on one another, so moving or removing one changes the
 * values expected after it.
 */
#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "tests/ui/ControlFixture.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIProgress.h"
#include "ui/J8UIScrollBar.h"
#include "ui/J8UITree.h"
#include "ui/RowList.h"
#include "ui/ScrolledPane.h"

namespace
{

using Controls = ControlFixture;
using Kind = CJ8UIButton::Kind;

constexpr Rect kWindow{0, 0, 200, 200};
// One notch towards the user, which moves the list and the tree below by one row.
constexpr float kWheelDown = -120;

TEST_F(Controls, AClickNeedsPressAndReleaseOnTheSameUsableControl)
{
    auto window = Open(
        TestLayout::Window(kWindow, {TestLayout::Button("Ok", {0, 0, 20, 20}),
                                     {.type = UIType::Static, .id = "Sign", .region = {40, 0, 60, 20}}}));
    auto* button = window->GetChildByID<CJ8UIButton>("Ok");
    constexpr Point kOnButton{5, 5}, kOnSign{45, 5};

    // Press and release fall on different controls, so neither drag is a click. The second ends
    // over the button, which is why it looks highlighted while its state is still normal.
    Drag(kOnButton, kOnSign);
    Drag(kOnSign, kOnButton);
    EXPECT_EQ(window->TakeMessages(), Messages{});
    EXPECT_EQ(button->GetLook(), CJ8UIButton::Look::Highlighted);
    EXPECT_EQ(button->GetState(), UIState::Normal);

    Click(kOnButton);
    Click(kOnSign);
    // Only the click after this one goes unreported; the two before it make up the expected list.
    button->SetState(UIState::Disabled);
    Click(kOnButton);
    EXPECT_EQ(window->TakeMessages(), (Messages{{"Ok", UIMessage::Click}, {"Sign", UIMessage::Click}}));
}

TEST_F(Controls, CheckAndRadioButtonsChangeBeforeTheyReport)
{
    auto window = Open(TestLayout::Window(kWindow, {TestLayout::Button("Check", {0, 0, 9, 9}, Kind::Check),
                                                    TestLayout::Button("A", {20, 0, 29, 9}, Kind::Radio),
                                                    TestLayout::Button("B", {40, 0, 49, 9}, Kind::Radio)}));
    auto* check = window->GetChildByID<CJ8UIButton>("Check");
    std::vector<UIState> seen;
    // The handler reads the state at the moment of the report, so a button that changed only
    // afterwards would show its old state here.
    window->Listen(*check, UIMessage::Click, [&] { seen.push_back(check->GetState()); });

    Click({5, 5});
    Click({5, 5});
    // Sets the states for unchecked and checked, which were Normal and Down. The two clicks above
    // left the box unchecked, so the next one brings Highlighted.
    check->SetCheckStates(UIState::Down, UIState::Highlighted);
    // The last two clicks both hit B: a radio button that is already down stays down, while A came
    // up when B was first chosen.
    for (const int x : {5, 25, 45, 45})
        Click({x, 5});

    EXPECT_THAT(seen, testing::ElementsAre(UIState::Down, UIState::Normal, UIState::Highlighted));
    EXPECT_TRUE(check->IsChecked());
    EXPECT_EQ(window->GetChildByID("A")->GetState(), UIState::Normal);
    EXPECT_EQ(window->GetChildByID("B")->GetState(), UIState::Down);
}

TEST_F(Controls, ADoubleClickCountsOnceButForWhatStepsOn)
{
    auto window = Open(TestLayout::Window(kWindow, {TestLayout::Button("Open", {0, 0, 9, 9}),
                                                    TestLayout::Button("Next", {20, 0, 29, 9}),
                                                    TestLayout::Button("Tick", {40, 0, 49, 9}, Kind::Check),
                                                    TestLayout::ScrollBar("Scroll", {190, 0, 200, 130})}));
    std::string heard;
    const ChildBinder bind(*window, "Window");
    bind.Button("Open").OnClick([&] { heard += 'o'; });
    bind.Button("Next").OnEachClick([&] { heard += 'n'; });
    bind.Button("Tick").OnClick([&] { heard += 't'; });
    bind.ScrollBar("Scroll")->SetRange(0, 50);

    // Open reports a double click once and Next, bound with OnEachClick, twice. Tick is bound like
    // Open but reports twice, since a check box changes with each click.
    for (const int x : {5, 25, 45})
        DoubleClick({x, 5});
    // Hits the forward button, which steps on both presses, from 0 to 2.
    DoubleClick({195, 125});
    EXPECT_EQ(heard, "onntt");
    EXPECT_EQ(bind.ScrollBar("Scroll")->GetCurrentPos(), 2);
}

TEST_F(Controls, AnIconTakesPressesButSharesHoveringWithTheAreaBelow)
{
    auto window =
        Open(TestLayout::Window(kWindow, {{.type = UIType::Icon, .id = "Bag", .region = kWindow},
                                          {.type = UIType::Icon, .id = "Item", .region = {0, 0, 32, 32}}}));
    // Flags of 0 are a mere move, which the upper icon hears first and then the one below. The
    // three presses reach the upper icon alone.
    for (const MouseFlags flags : {0u, mouse::kLeftPress, mouse::kRightPress, mouse::kMiddlePress})
        Mouse(flags, {5, 5});

    EXPECT_EQ(window->TakeMessages(), (Messages{{"Item", UIMessage::IconHover},
                                                {"Bag", UIMessage::IconHover},
                                                {"Item", UIMessage::IconLeftPress},
                                                {"Item", UIMessage::IconRightPress},
                                                {"Item", UIMessage::IconMiddlePress}}));
}

TEST_F(Controls, AnAnimationRestsOnItsLastFrameThenReportsAndRewinds)
{
    ByteWriter fields;
    // The same fields as a plain picture, but with a frame count of 2 and so two rectangles after
    // them. They are the left and right halves, so the left edge, 0 or 0.5, tells which frame is
    // up.
    fields.Text32("").Write(UVRect{}).U32(kWhite).U32(0).Write(Rect{}).F32(4).F32(1).I32(2);
    fields.Write(UVRect{0, 0, 0.5f, 1}).Write(UVRect{0.5f, 0, 1, 1});
    auto window = Open(
        TestLayout::Window(kWindow, {{.type = UIType::Image, .id = "Flash", .ownFields = fields.Data()}}));
    const CJ8UIImage* image = window->GetFirstImage();
    DrivenClock clock;
    // The clock moves once, and every tick below then counts the same 0.125 seconds again.
    clock.AdvanceFrame(0.125f);

    std::vector<float> shown;
    for (int tick = 0; tick < 7; ++tick)
    {
        manager.Tick();
        shown.push_back(image->GetUVRect().left);
    }
    // The second frame comes with tick 2 and stays through tick 4. Tick 5 rewinds, and the
    // animation does not start again, hence the single report.
    EXPECT_THAT(shown, testing::ElementsAre(0, 0.5f, 0.5f, 0.5f, 0, 0, 0));
    EXPECT_EQ(window->TakeMessages(), (Messages{{"Flash", UIMessage::AnimationEnded}}));
}

TEST_F(Controls, AProgressBarClampsAndGlides)
{
    J8UIProgress bar;
    // The width of this range does not fit into 64 signed bits, so the fill cannot come from a
    // plain subtraction of the ends. The value of 0 lies in the middle.
    bar.SetRange(INT64_MIN, INT64_MAX);
    EXPECT_FLOAT_EQ(bar.GetFill(), 0.5f);
    bar.UpdateBar(0);
    // The value is held down to 0, and the bar shows empty.
    bar.SetValues(5);
    EXPECT_EQ(bar.GetValue(), 0);
    EXPECT_EQ(bar.GetFill(), 0);

    DrivenClock clock;
    clock.AdvanceFrame(1);
    bar.SetRange(0, 100);
    // With ticks of one second, the first passes in waiting, the second moves by 50 to half, and
    // the third stops at 75 instead of going on to 100.
    bar.SetValues(75, 1, 50);
    for (const float fill : {0.0f, 0.5f, 0.75f, 0.75f})
    {
        bar.Tick();
        EXPECT_FLOAT_EQ(bar.GetFill(), fill);
    }
}

// Buttons of 10 pixels at either end, and 100 pixels of travel for a thumb of 10.
const TestLayout kScrollBar = TestLayout::ScrollBar("Scroll", {190, 0, 200, 130});
constexpr Point kBackButton{195, 5}, kForwardButton{195, 125};

TEST_F(Controls, AScrollBarReportsOnlyWhatTheUserChanges)
{
    auto window = Open(TestLayout::Window(kWindow, {kScrollBar}));
    auto* bar = window->GetChildByID<CJ8UIScrollBar>("Scroll");
    bar->SetRange(0, 50);

    // Each step starts where the last one left the bar. 100 pixels of travel for 50 units make 2
    // pixels a unit, so dragging the thumb from 15 to 55 gives 20. At 21 the thumb spans 52 to 62,
    // and a click at 20 hits the track before it and goes back by 2. At 19 it spans 48 to 58, so a
    // press at 52 grabs it, and the drag stops at the end of the range.
    const struct
    {
        const char* name;
        Point from, to;
        int position;
        size_t reports;
    } steps[] = {
        {"back at the start", kBackButton, kBackButton, 0, 0},
        {"thumb, leaving the window", {195, 15}, {600, 55}, 20, 1},
        {"forward", kForwardButton, kForwardButton, 21, 1},
        {"track before the thumb", {195, 20}, {195, 20}, 19, 1},
        {"thumb past the end", {195, 52}, {195, 700}, 50, 1},
    };
    for (const auto& step : steps)
    {
        Drag(step.from, step.to);
        EXPECT_EQ(bar->GetCurrentPos(), step.position) << step.name;
        // The parentheses choose the constructor that makes that many copies, so 0 reports means
        // an empty list.
        EXPECT_EQ(window->TakeMessages(), Messages(step.reports, {"Scroll", UIMessage::Scrolled}))
            << step.name;
    }

    bar->SetStep(4);
    bar->SetCurrentPos(38);
    // The bar is now 50 pixels longer and its forward button spans 170 to 180. One click there
    // adds the step: 38 + 4 = 42.
    bar->SetRegion({190, 0, 200, 180});
    Click({195, 175});
    EXPECT_EQ(bar->GetCurrentPos(), 42) << "the button went with the end";
}

TEST_F(Controls, ARowListFollowsScrollBarAndWheelAndDropsALostSelection)
{
    auto window = Open(TestLayout::Window(kWindow, {kScrollBar}));
    std::string rows = "...";
    RowList list;
    // Kept as a function because the list is attached again to a second window below. A row shows
    // a letter for its item, 'a' for item 0, or a dot when it has none.
    const auto attach = [&] {
        list.Attach(*window, *window->GetChildByID<CJ8UIScrollBar>("Scroll"), 3,
                    [&](int row, std::optional<int> item) {
                        rows[row] = item ? static_cast<char>('a' + *item) : '.';
                    });
    };
    attach();

    list.Reset(6);
    // Hits the track beyond the thumb. A page is three rows, so the first item shown goes from 0
    // to 3, the last position for six items.
    Click({195, 115});
    EXPECT_EQ(rows, "def") << "by a page";
    list.ScrollTo(0);
    Click(kForwardButton);
    EXPECT_EQ(rows, "bcd");
    input.SetWheel(kWheelDown);
    // Off the window the list refuses the wheel and leaves it unused, so the same notch still
    // counts in the next call.
    EXPECT_FALSE(list.TakeWheel(*window, {500, 500}));
    EXPECT_TRUE(list.TakeWheel(*window, {5, 5}));
    EXPECT_EQ(rows, "cde");
    // The list starts at item 2 here, so row 2 holds item 4: the selection is kept by item, not by
    // row.
    list.SelectRow(2);
    EXPECT_EQ(list.GetSelection(), 4);
    list.ScrollTo(3);
    EXPECT_EQ(rows, "def");

    // This replaces the first window and its bar. The list keeps its own position and passes it to
    // the new bar when attached.
    window = Open(TestLayout::Window(kWindow, {kScrollBar}));
    attach();
    EXPECT_EQ(window->GetChildByID<CJ8UIScrollBar>("Scroll")->GetCurrentPos(), 3) << "after a reload";

    // With two items for three rows the list returns to the top, and the selected item 4 no longer
    // exists. Row 2 is empty and cannot be selected.
    list.SetItemCount(2);
    EXPECT_EQ(rows, "ab.");
    EXPECT_FALSE(list.SelectRow(2));
    EXPECT_EQ(list.GetSelection(), std::nullopt);
}

TEST_F(Controls, APaneScrollsItsRowsAndHidesThemFromTheMouseOutsideItsArea)
{
    auto window =
        Open(TestLayout::Window(kWindow, {{.id = "Area", .region = {0, 50, 100, 100}}, kScrollBar}));
    auto* bar = window->GetChildByID<CJ8UIScrollBar>("Scroll");
    ScrolledPane pane;
    pane.Attach(*window, *window->GetChildByID("Area"), *bar, 30);
    // There is no content yet, so there is nothing to scroll.
    EXPECT_FALSE(bar->IsVisible());
    auto& row = pane.Content().CreateChild<CJ8UIButton>();
    TestLayout::Button("Row", {0, 50, 100, 140}).LoadInto(row);
    // 90 pixels of content in an area of 50 leave 40 to scroll. The click below takes a step of
    // 30, from 50 to 20.
    pane.SetContentHeight(90);

    Click(kForwardButton);
    EXPECT_EQ(row.GetPos().y, 20);
    window->SetPos(0, 100);
    input.SetWheel(kWheelDown);
    EXPECT_TRUE(pane.TakeWheel({5, 160}));
    // Moving the window put the row at 120. The wheel could add another 30, but only 10 are left,
    // which gives 110.
    EXPECT_EQ(row.GetPos().y, 110);

    window->TakeMessages();
    // The row now spans 110 to 200 but the area only 150 to 200. The click at 130 is on the hidden
    // part and must not count; the one at 160 does.
    Click({5, 130});
    Click({5, 160});
    EXPECT_EQ(window->TakeMessages(), (Messages{{"Row", UIMessage::Click}}));
}

TEST_F(Controls, ATreeOpensScrollsAndSelects)
{
    // The first number is the row height that pick relies on; three such rows fit into the tree's
    // 60 pixels.
    const Bytes fields = ByteWriter().I32(20).I32(10).U32(kBlack).Data();
    auto window = Open(TestLayout::Window(
        kWindow, {{.type = UIType::Tree, .id = "Tree", .region = {0, 0, 100, 60}, .ownFields = fields}}));
    auto* tree = window->GetChildByID<CJ8UITree>("Tree");
    for (const int group : {10, 20})
    {
        UITreeNode& parent = tree->AddNode(nullptr, "group", group);
        for (const int item : {1, 2, 3})
            tree->AddNode(&parent, "item", group + item);
    }
    const auto pick = [&](int row) {
        Click({5, row * 20 + 5});
        return tree->GetSelectedNode() ? tree->GetSelectedNode()->id : 0;
    };

    // Both groups start closed, so only rows 0 and 1 are filled. Picking row 0 then opens group
    // 10, and the click on the empty row has reported nothing.
    EXPECT_EQ(pick(2), 0) << "an empty row";
    EXPECT_EQ(pick(0), 10);
    EXPECT_EQ(window->TakeMessages(), (Messages{{"Tree", UIMessage::TreeLeftPress}}));
    input.SetWheel(kWheelDown);
    // The rows are now 10, 11, 12, 13 and 20. One notch puts 11 at the top, so row 2 is 13.
    EXPECT_EQ(pick(2), 13);

    // Focusing closes the other group and opens that of 23. The rows are 10, 20, 21, 22 and 23,
    // and the last three are in view.
    tree->FocusOn(*tree->FindItem(23));
    EXPECT_FALSE(tree->FindItem(10)->expanded);
    EXPECT_EQ(pick(2), 23);

    // The handler removes every node while the press is still being reported, so the tree must not
    // touch the pressed node afterwards.
    window->Listen(*tree, UIMessage::TreeLeftPress, [&] { tree->Clear(); });
    EXPECT_EQ(pick(0), 0);
    EXPECT_EQ(tree->GetFirstRow(), 0);
}

}  // namespace
