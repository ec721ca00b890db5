#include "windows/shell/UIHandler.h"

#include "data/MsgMgr.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIManager.h"
#include "ui/WindowId.h"
#include "windows/character/UISingong.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UICouponInfo.h"

#include <gtest/gtest.h>

namespace
{
TEST(WindowRegistry, MakesAWindowOnFirstUseOnly)
{
    TestWorld world;
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUICouponInfo>());
    g_pUIHandler->HideExisting<CUICouponInfo>();
    g_pUIHandler->CloseAllExcept(WindowId::None);
    EXPECT_EQ(g_pUIHandler->Existing<CUICouponInfo>(), nullptr);

    CUICouponInfo* window = g_pUIHandler->GetUICouponInfo();
    EXPECT_FALSE(window->IsVisible());
    EXPECT_EQ(window->GetParent(), g_pJ8UIManager);
    EXPECT_EQ(g_pUIHandler->GetUICouponInfo(), window);
}

TEST(WindowStack, EscapeTakesTheMessageBoxThenTheWindowsThenOpensTheMenu)
{
    constexpr int32_t kQuestion = 50059;
    TestWorld world;
    world.Press(platform::Key::I);
    world.Press(platform::Key::K);
    g_pMsgMgr->ShowMessage(kQuestion, {}, kMessageOwnColour, BoxStyle::OkCancel);

    world.Press(platform::Key::Escape);
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_TRUE(g_pUIHandler->GetInventory()->IsVisible());
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUISingong>());

    world.Press(platform::Key::Escape);
    EXPECT_FALSE(g_pUIHandler->GetInventory()->IsVisible());
    EXPECT_FALSE((g_pUIHandler->IsAnyVisible<CUISingong, CUISystemMenu>()));

    world.Press(platform::Key::Escape);
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUISystemMenu>());
    world.Press(platform::Key::I);
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUISystemMenu>());
}

TEST(WindowStack, CloseAllExceptSparesOne)
{
    TestWorld world;
    g_pUIHandler->GetInventory()->SetVisible(true);
    g_pUIHandler->GetUISingong()->SetVisible(true);

    g_pUIHandler->CloseAllExcept(WindowId::Inventory);
    EXPECT_TRUE(g_pUIHandler->IsWindowVisible(WindowId::Inventory));
    EXPECT_FALSE(g_pUIHandler->IsWindowVisible(WindowId::Singong));
}
}  // namespace
