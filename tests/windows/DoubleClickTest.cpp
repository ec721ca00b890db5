// Whoever clicks twice wants a thing done once, even when the server has answered the first click by then.
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIEdit.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/character/UISingong.h"
#include "windows/crafting/UIItemChangeName.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UISystemMenu.h"
#include "world/ExitCountdown.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class DoubleClick : public testing::Test
{
protected:
    using Button = TestClient::MouseButton;

    void ClickAgain(const CJ8UIBase& control, Button button = Button::Left)
    {
        for (const bool down : {true, false})
            world.Post(platform::MouseButtonEvent{.button = button,
                                                  .down = down,
                                                  .position = control.GetRegion().Center(),
                                                  .doubleClick = true});
    }

    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
};

TEST_F(DoubleClick, OpensAWindowAndDoesNotCloseItAgain)
{
    CUIChrInventory_New& bag = *ui.GetInventory();
    bag.SetVisible(true);
    const std::pair<CJ8UIBase*, CJ8UIBase*> cases[] = {
        {bag.GetChildByID("Button_6"), ui.GetUIWasteBasket()},
        {ui.GetUIInfoMainRight()->GetChildByID("Button_0"), ui.GetUISingong()},
    };
    for (const auto& [button, window] : cases)
    {
        world.DoubleClick(*button);
        EXPECT_TRUE(window->IsVisible()) << window->GetFileName();
    }
}

TEST_F(DoubleClick, PutsGearOnAndDoesNotSwapItBack)
{
    ui.GetInventory()->SetVisible(true);
    g_pMyPlayer->AddInvenItem(ItemAt(2, sample_item::kJerkin));
    g_pMyPlayer->AddInvenItem(ItemAt(11, sample_item::kJerkin));
    const CUIItemIcon& jerkin = *OwnIconAt(11);
    world.Click(jerkin, Button::Right);
    EXPECT_EQ(world.TakeRequests().size(), 1u);
    g_PendingItems = {};
    ClickAgain(jerkin, Button::Right);
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST_F(DoubleClick, OnANameDoesNotAnswerTheQuestionThatFollows)
{
    CUIItemChangeName& window = *ui.GetUIItemChangeName();
    window.Open(CUIItemChangeName::Mode::Character, 11061);
    for (const char* edit : {"EDIT_CHANGE", "EDIT_CONFIRM"})
        window.GetChildByID<CJ8UIEdit>(edit)->SetString("Nuri");
    const CJ8UIBase& confirm = *window.GetChildByID("BTN_CONFIRM");
    world.Click(confirm);
    world.Receive("A7 03 0A00");
    ClickAgain(confirm);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A703044E757269352B0000"));
}

TEST_F(DoubleClick, DoesNotEndTheCountdownThatItHasBegun)
{
    ui.GetUISystemMenu()->SetVisible(true);
    world.DoubleClick(*ui.GetUISystemMenu()->GetChildByID("Button_2"));
    EXPECT_TRUE(g_ExitCountdown.IsRunning());
}
}  // namespace
