/*
 * Sends mouse input through the manager and checks which window receives it, and where windows end
 * up when they are dragged, anchored or placed beside each other. Order follows from two things: a
 * lower layer lies in front of a higher one, and within a layer the window opened or pressed last
 * is in front. Mouse returns kMouseIgnored when input is left to the world behind the windows, so
 * the tests tell a press that was swallowed from one that passed through. Tests that set the
 * global tooltip must clear it before their local one goes.
 */
#include "tests/ui/ControlFixture.h"
#include "ui/J8UITooltip.h"

namespace
{

using Manager = ControlFixture;

// One button fills the window, so a click anywhere on it shows up as a message from that window.
TestLayout AllButton(Rect region)
{
    return TestLayout::Window(region, {TestLayout::Button("Button", region)});
}

TEST_F(Manager, TheFrontmostWindowGetsTheMouse)
{
    auto a = Open(AllButton({0, 0, 100, 100}));
    auto b = Open(AllButton({50, 0, 150, 100}));
    for (const auto& window : {a.get(), b.get()})
        window->SetLayer(kWindowLayer);
    // Gives one letter for each message, so "" means that nobody was clicked and "ab" would mean
    // both. Taking the messages also clears them for the next click.
    const auto clicked = [&](Point point) {
        Click(point);
        return std::string(a->TakeMessages().size(), 'a') + std::string(b->TakeMessages().size(), 'b');
    };
    // The windows overlap from x 50 to 100, so 75 lies on both.
    constexpr Point kOnA{10, 10}, kOnBoth{75, 10};

    EXPECT_EQ(clicked(kOnBoth), "b");
    EXPECT_EQ(clicked(kOnA), "a");
    EXPECT_EQ(clicked(kOnBoth), "a") << "raised by the click";
    b->SetLayer(kWindowLayer - 1);
    EXPECT_EQ(clicked(kOnBoth), "b") << "a lower layer is in front of a raised window";
    EXPECT_EQ(Mouse(0, {500, 500}), kMouseIgnored);

    // A visible modal window keeps the mouse from the windows behind it and from the world as
    // well, even at a point far outside itself.
    b->SetStyle(ui_style::kModal);
    EXPECT_EQ(clicked(kOnA), "");
    EXPECT_NE(Mouse(0, {500, 500}), kMouseIgnored);
    b->SetVisible(false);
    EXPECT_EQ(clicked(kOnBoth), "a");
}

// The first press may open a shop in place of the talk, and the second would send the player away from it.
TEST_F(Manager, BothPressesOfADoubleClickAreForTheSameWindowOrTheWorld)
{
    constexpr Point kPlace{10, 10};
    auto behind = Open(AllButton({0, 0, 100, 100}));
    auto front = Open(AllButton({0, 0, 100, 100}));
    Click(kPlace);
    // The front window goes between the two presses, which leaves the other under the pointer. The
    // second press must reach neither that window nor the world.
    front = nullptr;
    EXPECT_NE(SecondPress(kPlace), kMouseIgnored) << "the first has closed the window";
    Mouse(mouse::kLeftRelease, kPlace);
    EXPECT_EQ(behind->TakeMessages(), Messages{});

    Click(kPlace);
    EXPECT_EQ(behind->TakeMessages().size(), 1U);
    // At x 200 the window no longer lies under the pointer, but the second press still isn't
    // handed to the world.
    behind->SetPos(200, 0);
    EXPECT_NE(SecondPress(kPlace), kMouseIgnored) << "it has moved away";
    Mouse(mouse::kLeftRelease, kPlace);

    // This click falls on the world, as the window is still at 200. Once the window is back, the
    // second press must not count as a click on its button.
    Click(kPlace);
    behind->SetPos(0, 0);
    SecondPress(kPlace);
    Mouse(mouse::kLeftRelease, kPlace);
    EXPECT_EQ(behind->TakeMessages(), Messages{}) << "the world has opened it";
}

TEST_F(Manager, AWindowThatADoubleClickHasOpenedStaysInFront)
{
    constexpr Point kPlace{10, 10};
    auto opener = Open(AllButton({0, 0, 100, 100}));
    auto opened = Open(AllButton({50, 0, 150, 100}));
    for (const auto& window : {opener.get(), opened.get()})
        window->SetLayer(kWindowLayer);
    opened->SetVisible(false);

    // The point lies on the opener only, as the other window starts at x 50.
    Press(kPlace);
    opened->SetVisible(true);
    // An ordinary press raises its window, as the last one here does. The second press of a double
    // click must not, or it would cover what the first has just opened.
    SecondPress(kPlace);
    EXPECT_EQ(g_pJ8UIManager->GetChildren().back(), opened.get());
    Press(kPlace);
    EXPECT_EQ(g_pJ8UIManager->GetChildren().back(), opener.get());
}

TEST_F(Manager, ADraggedWindowFollowsTheMouseUnderOthersAndStaysOnScreen)
{
    auto window = Open({.region = {100, 100, 200, 200},
                        .dragRect = {100, 100, 200, 120},
                        .children = {TestLayout::Button("Close", {180, 100, 200, 120})}});
    auto cover = Open(AllButton({300, 0, 600, 600}));

    Drag({190, 110}, {150, 150});
    EXPECT_EQ(window->GetPos(), (Point{100, 100})) << "a button in the title bar is no handle";
    // The window is gripped 10 pixels in from its corner. The point (410, 5) asks for (400, -5)
    // and gives (400, 0), while (-90, 5) asks for x -100 and gives 0.
    Press({110, 110});
    // The first point comes again at the end: the window must return to x 400, so what was cut off
    // at the edge may not add up.
    for (const Point past : {Point{410, 5}, {-90, 5}, {410, 5}})
        Mouse(mouse::kLeftHeld, past);
    Mouse(mouse::kLeftRelease, {410, 5});
    Mouse(0, {20, 20});

    EXPECT_EQ(window->GetState(), UIState::None);
    // The button moves with its window: it was 80 pixels from the left edge, and 400 + 80 = 480.
    EXPECT_EQ(window->GetChildByID("Close")->GetPos(), (Point{480, 0}));
    EXPECT_EQ(cover->TakeMessages(), Messages{});

    // The cover lies over this point and would take the press.
    cover.reset();
    Press({410, 5});
    window->SetVisible(false);
    // The release comes while the window is hidden. If the drag were still on, the next press
    // would pull the window along.
    Mouse(mouse::kLeftRelease, {410, 5});
    window->SetVisible(true);
    Press({20, 300});
    EXPECT_EQ(window->GetPos(), (Point{400, 0})) << "hiding ends a drag";
}

TEST_F(Manager, HoveringShowsTheInnermostTooltip)
{
    CJ8UITooltip tooltip;
    g_pUITooltip = &tooltip;
    auto window = Open(TestLayout::Window({0, 0, 200, 50}, {TestLayout::Button("Button", {0, 0, 50, 50})}));
    auto cover = Open(TestLayout::Window({150, 0, 200, 50}));
    CJ8UIBase* button = window->GetChildByID("Button");
    window->SetTooltipText("window");
    button->SetTooltipText("button");

    Mouse(0, {100, 10});
    EXPECT_EQ(tooltip.GetOwner(), window.get());
    Mouse(0, {170, 10});
    EXPECT_FALSE(tooltip.IsVisible()) << "the window is covered there";
    // Puts the window's tooltip up again first, so that moving on to the button has to change the
    // owner of a visible tooltip.
    Mouse(0, {100, 10});
    Mouse(0, {10, 10});
    EXPECT_TRUE(tooltip.IsVisible());
    EXPECT_EQ(tooltip.GetOwner(), button);
    Mouse(0, {300, 300});
    EXPECT_FALSE(tooltip.IsVisible());
    g_pUITooltip = nullptr;
}

TEST_F(Manager, ATooltipLiesOverWindowsButUnderWhatAsksUnlessItSpeaksOfThat)
{
    // Static, because the member functions of a local class can't use the ordinary local variables
    // of the function around it.
    static std::string drawn;
    struct Window : CJ8UIBase
    {
        void Render() override { drawn += GetID() + ' '; }
    };
    struct Tooltip : CJ8UITooltip
    {
        void Render() override { drawn += IsVisible() ? "tooltip " : ""; }
    };
    const auto open = [this](std::string_view id, int layer) -> Window& {
        auto& window = manager.CreateChild<Window>();
        window.SetID(id);
        window.SetLayer(layer);
        return window;
    };
    Tooltip shared;
    Tooltip comparison;
    comparison.Init(&manager);
    ASSERT_TRUE(TestLayout::Window({}).LoadInto(comparison));
    g_pUITooltip = &shared;
    CJ8UIBase& keypad = open("keypad", 2);
    CJ8UIBase& bag = open("bag", kWindowLayer);
    open("message", kFrontLayer);

    // Both tooltips come right after their owner's layer. For the bag they stay under the keypad
    // and the message; for the keypad they rise above it but still lie under the message.
    for (const auto& [owner, order] : {std::pair{&bag, "bag tooltip tooltip keypad message "},
                                       {&keypad, "bag keypad tooltip tooltip message "}})
    {
        drawn.clear();
        for (Tooltip* tooltip : {&comparison, &shared})
            tooltip->ShowFor(*owner, "text");
        manager.Render();
        EXPECT_EQ(drawn, order);
    }
    g_pUITooltip = nullptr;
}

TEST_F(Manager, AnchorsMoveShownAndHiddenWindows)
{
    // The screen grows by 256 by 192. Right gives 10 + 256 = 266 and Bottom 20 + 192 = 212, while
    // Middle moves by half the growth, to (138, 116). Centre ignores the old place: (1280 - 100) /
    // 2 = 590 and (960 - 50) / 2 = 455.
    const std::pair<UIAnchor, Point> cases[] = {
        {UIAnchor::None, {10, 20}},
        {UIAnchor::Right, {266, 20}},
        {UIAnchor::Bottom, {10, 212}},
        {UIAnchor::BottomRight, {266, 212}},
        {UIAnchor::Centre, {590, 455}},
        {UIAnchor::Middle, {138, 116}},
        {UIAnchor::BottomLeftCorner, {0, 910}},
        {UIAnchor::BottomCentre, {590, 212}},
        {UIAnchor::CentreX, {590, 20}},
        {UIAnchor::RightCentre, {266, 455}},
    };
    for (const auto& [anchor, expected] : cases)
    {
        manager.SetScreen({1024, 768}, true);
        auto shown = Open(TestLayout::Window({10, 20, 110, 70}));
        auto hidden = Open(TestLayout::Window({10, 20, 110, 70}));
        shown->SetAnchor(anchor);
        hidden->SetAnchor(anchor);
        hidden->SetVisible(false);

        manager.SetScreen({1280, 960}, true);
        // A hidden window must arrive at the same place as a shown one, and showing it a second
        // time must not move it again.
        for (const bool visible : {true, false, true})
            hidden->SetVisible(visible);

        EXPECT_EQ(shown->GetPos(), expected) << static_cast<int>(anchor);
        EXPECT_EQ(hidden->GetPos(), expected) << static_cast<int>(anchor);
    }

    auto placed = Open(TestLayout::Window({10, 20, 110, 70}));
    placed->SetAnchor(UIAnchor::Right);
    placed->SetVisible(false);
    manager.SetScreen({1024, 768}, true);
    // The anchor would still owe this window a shift of -256 from the change of screen. A position
    // set after that change cancels it.
    placed->SetPos(500, 20);
    placed->SetVisible(true);
    EXPECT_EQ(placed->GetPos().x, 500) << "placed for the new screen while hidden";
    placed->SetVisible(false);
    // The window is 100 by 50, so the last place that fits is x 1024 - 100 = 924 and y 768 - 50 =
    // 718.
    placed->SetPos(1000, 740);
    placed->SetVisible(true);
    EXPECT_EQ(placed->GetPos(), (Point{924, 718})) << "it opens wholly on the screen";
}

TEST_F(Manager, AWindowIsPlacedBesideAnotherWhichGivesWayAtTheEdge)
{
    using namespace ui_side;
    // The other window is 200 by 200 and the placed one 100 by 50, so kRight with kBottom gives
    // 400 + 200 = 600 and 300 + 200 - 50 = 450. With kLeft and kCentreX together, kLeft wins, and
    // y stays at 7 because no vertical side is named. At 60 there are 40 pixels too few on the
    // left, so the other window moves to 100. At 800 there are 76 too few on the right, so it
    // moves to 724.
    const struct
    {
        int otherX;
        uint32_t sides;
        Point placed;
        int otherXAfter;
    } cases[] = {
        {400, kLeft | kTop, {300, 300}, 400},        {400, kRight | kBottom, {600, 450}, 400},
        {400, kCentreX | kCentreY, {450, 375}, 400}, {400, kLeft | kCentreX, {300, 7}, 400},
        {60, kLeft | kCentreY, {0, 375}, 100},       {800, kRight | kTop, {924, 300}, 724},
    };
    for (const auto& test : cases)
    {
        auto other = Open(TestLayout::Window(Rect::At({test.otherX, 300}, {200, 200})));
        auto window = Open(TestLayout::Window(Rect::At({7, 7}, {100, 50})));
        window->SetVisible(false);
        window->PlaceNextTo(*other, test.sides);
        EXPECT_EQ(window->GetPos(), test.placed) << test.sides;
        EXPECT_EQ(other->GetPos(), (Point{test.otherXAfter, 300})) << test.sides;
    }
}

}  // namespace
