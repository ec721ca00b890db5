/*
 * Checks how windows are read from layout records, copied, and tied to the members of a window
 * class. Records come either from raw bytes or from a TestLayout, and damaged ones must fail
 * without leaving half a window behind. SampleWindow shows the usual order: the base Load builds
 * the children, then a ChildBinder looks them up by name and fills the pointers. Some tests put
 * lambdas into the global g_UIHooks and must empty it again, because those lambdas refer to local
 * variables.
 */
#include "platform/Files.h"
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/ui/ControlFixture.h"
#include "ui/ChildBinder.h"
#include "ui/UIHooks.h"

namespace
{

using Layout = ControlFixture;

// Spelled out as bytes, so that reading is tested without relying on TestLayout to write the
// record. The test for damaged records also cuts it short at each possible length.
const Bytes kWindowWithIcon = Hex("01000000 'w' 01000000"
                                  "09000000 00000000 00000000 04000000 'Area'"
                                  "  0B000000 16000000 21000000 2C000000 00000000 00000000 00000000 00000000"
                                  "  00000000 03000000 03000000 'tip' 00000000 00000000"
                                  "04000000 'Main' 0A000000 14000000 6E000000 78000000"
                                  "0A000000 14000000 6E000000 1E000000 02000000 01000000"
                                  "00000000 06000000 'on.wav' 07000000 'off.wav'");

TEST_F(Layout, ReadsARecordAndItsChildren)
{
    CJ8UIBase window;
    LoadContext file(kWindowWithIcon);
    ASSERT_TRUE(window.Load(file));
    // The reader must use up the record exactly, since the size of a part read wrongly would shift
    // everything after it.
    EXPECT_TRUE(file.AtEnd());
    EXPECT_EQ(window.GetID(), "Main");
    EXPECT_EQ(window.GetRegion(), (Rect{10, 20, 110, 120}));
    EXPECT_EQ(window.GetDragRect(), (Rect{10, 20, 110, 30}));
    EXPECT_EQ(window.GetStyle(), ui_style::kModal);

    // Names are found regardless of upper and lower case.
    const auto* area = window.GetChildByID<CJ8UIIcon>("aREA");
    ASSERT_NE(area, nullptr);
    EXPECT_EQ(area->GetRegion(), (Rect{11, 22, 33, 44}));
    EXPECT_EQ(area->GetSubRole(), 3);
    EXPECT_EQ(area->GetTooltipText(), "tip");

    std::vector<std::string> sounds;
    g_UIHooks.playSoundFile = [&](const std::string& name) { sounds.push_back(name); };
    // The window starts out visible, so the first true and the second false change nothing and
    // make no sound.
    for (const bool visible : {true, false, false, true})
        window.SetVisible(visible);
    EXPECT_THAT(sounds, testing::ElementsAre("off.wav", "on.wav"));
    g_UIHooks = {};
}

TEST_F(Layout, ADamagedRecordLeavesNoChildren)
{
    // Each turn wraps the last layout in another window, so the nesting gets deeper than the
    // reader allows.
    TestLayout deep;
    for (int i = 0; i < 40; ++i)
        deep = TestLayout::Window({}, {deep});
    // Each record has one fault: nesting, a type that can't be a child, an unknown type, a region
    // whose width overflows an int, an unknown button kind, or a negative frame margin.
    std::vector<Bytes> damaged = {
        deep.ToBytes(),
        TestLayout::Window({}, {{.type = UIType::Tooltip}}).ToBytes(),
        TestLayout::Window({}, {{.type = UIType{99}}}).ToBytes(),
        TestLayout::Window({INT32_MIN, 0, INT32_MAX, 1}).ToBytes(),
        TestLayout::Window({}, {TestLayout::Button("", {}, CJ8UIButton::Kind{3})}).ToBytes(),
        TestLayout::Window({}, {TestLayout::Picture("", {}, "", {-1, 0, 0, 0})}).ToBytes(),
    };
    for (size_t size = 0; size < kWindowWithIcon.size(); ++size)
        damaged.emplace_back(kWindowWithIcon.begin(), kWindowWithIcon.begin() + size);

    for (const Bytes& bytes : damaged)
    {
        CJ8UIBase window;
        LoadContext file(bytes);
        EXPECT_FALSE(window.Load(file)) << ToHex(bytes);
        // Children that were read before the fault was found must be gone too.
        EXPECT_TRUE(window.GetChildren().empty());
    }
}

TEST_F(Layout, ACopyHasItsOwnChildrenAndLeavesBorrowedOnesOut)
{
    auto window = Open(TestLayout::Window({0, 0, 99, 99}, {TestLayout::Text("Name", {1, 2, 30, 20}, "Ann")}));
    CJ8UIBase borrowed;
    // Attached through SetParent, this child isn't owned by the window, so the copy holds one
    // child and not two.
    borrowed.SetParent(window.get());
    window->SetVisible(false);

    CJ8UIBase& copy = window->CreateCopy(*window);
    // Moving the copy takes its own "Name" from x 1 to 11, while the original stays where it was.
    copy.MoveOffset(10, 0);

    EXPECT_TRUE(copy.IsVisible());
    ASSERT_EQ(copy.GetChildren().size(), 1u);
    EXPECT_EQ(copy.GetChildByID<CJ8UIString>("Name")->GetString(), "Ann");
    EXPECT_EQ(copy.GetChildByID("Name")->GetPos(), (Point{11, 2}));
    EXPECT_EQ(window->GetChildByID("Name")->GetPos(), (Point{1, 2}));
}

class SampleWindow : public CJ8UIBase
{
public:
    SampleWindow() : CJ8UIBase(Escape::Closes) {}

    bool Load(LoadContext& file) override
    {
        if (!CJ8UIBase::Load(file))
            return false;

        const ChildBinder bind(*this, "SampleWindow");
        title = bind.Text("Title").Caption("Coupons");
        // The names count from 1 but the handler gets the index from 0, so a click on "Tab_3" sets
        // chosen to 2.
        tabs = bind.Within("Tabs").Buttons<3>("Tab_%d", 1).OnClick([this](int tab) { chosen = tab; });
        // Optional keeps a missing child out of the log, and Hide still has something to work on.
        bind.Optional().Image("Ornament").Hide();
        return true;
    }

    CJ8UIString* title = nullptr;
    std::array<CJ8UIButton*, 3> tabs{};
    int chosen = -1;
};

TEST_F(Layout, TheBinderLogsWhatIsMissingAndHandsOutStandIns)
{
    const TestLayout tabs{
        .id = "Tabs",
        .children = {TestLayout::Button("tab_1", {0, 0, 9, 9}), TestLayout::Button("Tab_3", {20, 0, 29, 9})}};
    const LogCapture log;
    SampleWindow window;
    window.Init(&manager);
    // "Title" exists here but is a fill and not a text, which counts as missing. "Tab_2" isn't
    // there at all, and "tab_1" is found despite its case.
    ASSERT_TRUE(
        TestLayout::Window({0, 0, 99, 99}, {TestLayout::Fill("Title", {}, kWhite), tabs}).LoadInto(window));

    EXPECT_THAT(log.LinesWith("Load Fail"),
                testing::ElementsAre("SampleWindow , Title / Load Fail", "SampleWindow , Tab_2 / Load Fail"));
    window.tabs[1]->SetRegion({0, 0, 99, 99});
    window.tabs[1]->SetVisible(true);
    Click({50, 50});
    EXPECT_EQ(window.chosen, -1);
    Click({25, 5});
    EXPECT_EQ(window.chosen, 2);
}

TEST_F(Layout, AWindowWithADamagedFileIsStillSafeToUse)
{
    const TempInstallation installation;
    ASSERT_TRUE(platform::SaveFile("broken.uif", "junk"));
    SampleWindow window;

    EXPECT_FALSE(window.LoadFromFile("broken.uif"));
    // Only the part of Load behind a successful base Load sets title. LoadFromFile must therefore
    // get that part run even though it returns false for the file.
    ASSERT_NE(window.title, nullptr);
    EXPECT_EQ(window.title->GetString(), "Coupons");
}

TEST_F(Layout, AWindowThatEscapeClosesReportsEvenWhenItWasVisibleAlready)
{
    std::vector<bool> reports;
    g_UIHooks.windowVisible = [&](bool visible, CJ8UIBase&) { reports.push_back(visible); };

    SampleWindow window;
    // The window is visible from the start, yet this call has to be reported. The plain window
    // below wasn't made with Escape::Closes, so hiding it reports nothing.
    window.SetVisible(true);
    window.SetVisible(false);
    CJ8UIBase().SetVisible(false);

    EXPECT_THAT(reports, testing::ElementsAre(true, false));
    g_UIHooks = {};
}

}  // namespace
