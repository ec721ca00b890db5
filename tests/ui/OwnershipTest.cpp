/*
 * Checks who deletes a control and when, while other controls, the manager or a running event
 * still point to it. A parent deletes the children it made but only lists the borrowed ones, and
 * either side may go first. UIRef turns empty when its control is deleted, which lets a test watch
 * for that without touching freed memory.
 */
#include "tests/ui/ControlFixture.h"

namespace
{

using Ownership = ControlFixture;

const TestLayout kWindow = TestLayout::Window({0, 0, 99, 99}, {TestLayout::Button("Close", {0, 0, 20, 20})});

TEST_F(Ownership, ParentAndBorrowedChildMayGoInEitherOrder)
{
    auto window = Open(kWindow);
    auto first = MakeUI<CJ8UIBase>();
    auto second = MakeUI<CJ8UIBase>();
    window->AddChild(*first);
    window->AddChild(*second);
    const UIRef<> lent = window->GetChildByID("Close");
    // The button now hangs under second but still belongs to window, so it goes when window does
    // and second must drop it from its list.
    lent->SetParent(second.get());

    first.reset();
    EXPECT_THAT(window->GetChildren(), testing::ElementsAre(second.get()));
    window.reset();
    EXPECT_EQ(second->GetParent(), nullptr);
    EXPECT_FALSE(lent);
    EXPECT_TRUE(second->GetChildren().empty());
}

TEST_F(Ownership, WhatIsDeletedInsideItsOwnEventGoesAfterIt)
{
    using Remove = std::function<void(UIPtr<RecordingWindow>&)>;
    const std::pair<const char*, Remove> cases[] = {
        {"the button", [](auto& window) { window->DeleteChild(window->GetChildByID("Close")); }},
        {"the window", [](auto& window) { window.reset(); }},
        {"the window's contents", [this](auto& window) { window->Init(&manager); }},
    };
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.first);
        auto window = Open(kWindow);
        CJ8UIBase* button = window->GetChildByID("Close");
        const UIRef<> ref = button;
        window->Listen(*button, UIMessage::Click, [&] {
            test.second(window);
            // The control is deleted by now as far as the caller is concerned, but it must live on
            // until its own event is over.
            EXPECT_EQ(button->GetID(), "Close");
        });

        Click({5, 5});
        EXPECT_FALSE(ref);
        // Only the first and third cases keep the window itself, so the manager then still has one
        // child.
        EXPECT_EQ(manager.GetChildren().size(), window ? 1u : 0u);
    }
}

class Ticker : public CJ8UIBase
{
public:
    void Tick() override
    {
        // Counted before the action runs, since the action changes the list that is being walked.
        ++ticks;
        if (action)
            action();
    }

    int ticks = 0;
    std::function<void()> action;
};

TEST_F(Ownership, EveryChildTicksOnceWhileItsSiblingsComeAndGo)
{
    std::array<Ticker*, 5> children;
    for (Ticker*& child : children)
        child = &manager.CreateChild<Ticker>();
    Ticker* added = nullptr;
    // Runs in the middle of the manager's walk: it deletes one sibling that has ticked and one
    // that hasn't, puts itself under the same parent again and adds a new child. It must not tick
    // twice itself, and the newcomer waits for the next Tick.
    children[1]->action = [&] {
        manager.DeleteChild(children[0]);
        manager.DeleteChild(children[3]);
        children[1]->SetParent(&manager);
        added = &manager.CreateChild<Ticker>();
    };

    manager.Tick();

    // Children 0 and 3 are deleted, so their pointers must not be read.
    for (const int survivor : {1, 2, 4})
        EXPECT_EQ(children[survivor]->ticks, 1);
    EXPECT_EQ(added->ticks, 0);
}

TEST_F(Ownership, TheManagerForgetsADeletedWindow)
{
    auto behind = Open(kWindow);
    auto modal = Open({.region = {50, 50, 80, 80}, .dragRect = {50, 50, 80, 80}, .style = ui_style::kModal});
    Press({60, 60});
    ASSERT_EQ(manager.GetCapture(), modal.get());

    // The window goes while it holds the mouse and blocks the others. If the manager remembered
    // either, the click would never reach the button behind.
    modal.reset();
    Click({5, 5});

    EXPECT_EQ(manager.GetVisibleModal(), nullptr);
    EXPECT_EQ(behind->TakeMessages(), (Messages{{"Close", UIMessage::Click}}));
}

}  // namespace
