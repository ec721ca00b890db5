// The charms, the save points and the distant stalls; what is found by its name; the overheated body.

#include "base/CodePage.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "engine/sound/J8SoundMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/ShownTexts.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIString.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIHurtEffect.h"
#include "windows/items/UIItemSearch.h"
#include "windows/items/UIMoveCash.h"
#include "windows/items/UIPersonShop.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/items/UIPremiumItemState.h"
#include "windows/items/UIShopLIstCash.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIMyStateNew.h"
#include "world/Premium.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// Plays a client through save points, distant stalls, charms, overheating and the item search. A
// test builds a TestWorld first, because the windows and the player are fetched from globals
// afterwards. It then feeds in server messages written as hex, clicks controls by their ids and
// compares the requests that the client has sent. TakeRequests hands over what has gathered since
// the last call, so an empty list after a click means that this click sent nothing.
constexpr int32_t kTalisman = 10011;

TEST(Travelling, ASavePointTakesTheItemItsSlotAndTheZone)
{
    TestWorld world;
    CUIMoveCash& places = *g_pUIHandler->GetUIMoveCash();
    places.SetVisible(true);
    g_pMyPlayer->AddInvenItem(ItemAt(12, kTalisman));
    places.SetItem(ItemAt(12, kTalisman));
    // The item moves after the window has taken it. The request below carries slot 13, so the slot
    // is looked up when the request is made and not remembered from SetItem.
    g_pMyPlayer->MoveInvenItem(12, 13);
    // No place is chosen yet, so the button has nothing to send.
    world.Click("Button_0");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    world.Click("String_Text2");  // only for the other factions
    world.Click("Button_0");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    // After this message a chosen place is no longer enough: the button sends nothing until the
    // state has been ended.
    world.Receive("75 01 00 00000000 00000000");
    world.Click("String_Text1");
    world.Click("Button_0");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    // A click on its icon ends the state that was in the way.
    world.Click(*g_pUIHandler->GetUIPremiumItemState()->GetChildByID("Image_4"));
    world.Click("Button_0");
    // The click on the icon sent "75" and Button_0 the rest. 1B270000 is 10011 with the lowest
    // byte first, and 0D00 is slot 13. The round trip through Hex and ToHex only removes the
    // blanks.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("75", ToHex(Hex("29 1B270000 0D00 03"))));
    EXPECT_FALSE(places.IsVisible());
}

TEST(Travelling, WhereNobodyMayLeaveThePlayerIsToldSo)
{
    TestWorld world;
    // A reference into the shared table, so the changes below count at once without loading
    // anything again.
    ZoneTableRow& zone = *g_pTableMgr->zones.Find(TestWorld::kZoneId);
    g_pMyPlayer->AddInvenItem(ItemAt(12, kTalisman));
    g_pMyPlayer->Teleport(TestWorld::Near(-200, -80));
    Messages messages;
    const auto refusal = std::vector{GetMessageText(10054)};

    // Where players fight, a place can be chosen but not reached.
    zone.zoneType = ZoneType::Contested;
    g_pUIHandler->GetUIMoveCash()->SetVisible(true);
    world.Click("String_Text1");
    world.Click("Button_0");
    EXPECT_EQ(messages.Take(), refusal);

    // From here on the item is used directly, and the refusal comes before a place could be
    // chosen.
    zone.itemBlock = 2;
    UseItem(ItemAt(12, kTalisman));
    EXPECT_EQ(messages.Take(), refusal);

    g_pMyPlayer->m_info.zoneId = 255;
    UseOwnItem(*OwnIconAt(12));
    EXPECT_EQ(messages.Take(), refusal);
}

TEST(Travelling, TheShopListVisitsTheStallThatIsShownInTheRow)
{
    TestWorld world;
    CUIShopLIstCash& stalls = *g_pUIHandler->GetUIShopLIstCash();
    stalls.ToggleShopList();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5510"));

    // Eleven to visit from 100 on, one that is only listed, and one that is not even that.
    std::string list = "0D00";
    // An entry is a two-byte id, a kind, a length and the name. 2D is 45: six characters for
    // "Stall ", one letter and 38 digits. The choice of the kind needs its parentheses, since +
    // binds tighter than ?:.
    for (int i = 0; i < 13; ++i)
        list += ToHex(std::array{static_cast<uint8_t>(100 + i)}) + "00" +
                (i == 0   ? "01"
                 : i == 1 ? "03"
                          : "02") +
                "2D 'Stall " + static_cast<char>('A' + i) + "23456789012345678901234567890123456789'";
    const Bytes body = Hex(list);
    ByteReader in(body);
    // The body goes straight to the window, so it starts with the count, 0D00 for 13, and not with
    // a message number.
    stalls.OnShopListPacket(in);
    ASSERT_FALSE(in.Failed());
    // Stall A has kind 1 and is left out, which makes B the first row. Its name is cut from 45 to
    // 40 characters.
    EXPECT_EQ(TextOf("String_Text0"), "Stall B234567890123456789012345678901234");
    // Stall B has kind 3: it is listed but cannot be visited.
    world.DoubleClick(*TestClient::Find("String_Text0"));
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    world.MoveMouse(stalls.GetRegion().Center());
    // One notch moves the list by one row, so the same text now stands for Stall C. Its id is 102,
    // the 6600 in the request.
    world.Wheel(-1);
    world.RunFor(4);
    world.Click("String_Text0");
    world.Click("Button_0");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("55036600"));
    world.Click("Button_0");  // too soon
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    stalls.ToggleShopList();
    EXPECT_FALSE(stalls.IsVisible());
}

TEST(Travelling, ACharmFoldsOutTheOthersAndMakesWayForThem)
{
    TestWorld world;
    CUIPremiumItemDraw& charms = *g_pUIHandler->GetUIPremiumItemDraw();
    // 80 digits are 40 zero bytes, the part of an entry that does not matter here.
    const std::string texts(80, '0');
    world.Receive("4F 00 03  00 01" + texts + " 00 04" + texts + " 00 56" + texts);
    EXPECT_TRUE(g_Premium.charms.size() == 3);

    const auto isShown = [&](std::string_view icon) { return charms.GetChildByID(icon)->IsShown(); };
    // 86 is 56 in hex, the last of the three charms received above.
    g_Premium.activeCharm = 86;
    charms.SetActiveKind();
    charms.ShowIfLoaded();
    EXPECT_TRUE(isShown("Image_Younho"));
    g_Premium.activeCharm = 10;  // has no icon, and leaves the others as they are
    charms.SetActiveKind();
    EXPECT_TRUE(isShown("Image_Younho"));

    world.Click(*charms.GetChildByID("Image_Younho"));
    ASSERT_TRUE(isShown("Image_Tortoise") && isShown("Image_Bigtiger"));
    // The request ends in 04, the number of the second charm. No answer arrives, so the old charm
    // keeps its icon and a click on that folds the others in again.
    world.Click(*charms.GetChildByID("Image_Bigtiger"));
    EXPECT_THAT(world.TakeRequests(), ElementsAre("4F0104"));
    world.Click(*charms.GetChildByID("Image_Younho"));
    EXPECT_FALSE(isShown("Image_Tortoise"));
}

TEST(Travelling, TheScreenPulsesFromSeventyPerCentOn)
{
    TestWorld world;
    g_pUIHandler->GetUIMyStateNew()->SetVisible(true);
    CUIHurtEffect& effect = *g_pUIHandler->GetUIHurtEffect();
    // The count before the effect starts. Reaching it again shows that the sound has ended along
    // with the picture.
    const size_t sounds = g_pSoundMgr->GetCount();
    const auto heatTo = [&](int potency) {
        g_pMyPlayer->m_info.potency = potency;
        world.Frames(2);
        return effect.IsVisible();
    };
    // 70% of 6,000,000 is 4,200,000, so this is one short of the limit.
    EXPECT_FALSE(heatTo(4'199'999));
    EXPECT_TRUE(heatTo(4'200'000));
    world.RunFor(1);
    EXPECT_TRUE(heatTo(5'000'000));
    EXPECT_FALSE(heatTo(4'000'000));
    EXPECT_EQ(g_pSoundMgr->GetCount(), sounds);

    // The heart is not heard any longer once the player has left.
    MakeUI<CUIHurtEffect>()->Start();
    EXPECT_EQ(g_pSoundMgr->GetCount(), sounds);
}

TEST(Travelling, AnItemIsFoundByAnyPartOfItsName)
{
    TestWorld world;
    ItemTableRow& ebony = g_pTableMgr->items.Add(880000);
    ebony.name = cp949::FromUtf8("같나무");
    ebony.inSearch = 1;
    CUIItemSearch& search = *g_pUIHandler->GetUIItemSearch();
    search.requester = CUIItemSearch::Requester::AutoHunting;
    search.SetVisible(true);
    world.Frames();
    EXPECT_EQ(TextOf("szName_0"), "Amber Bead");

    world.Type("Potion");
    world.Press(platform::Key::Enter);
    EXPECT_THAT(TextOf("szName_0"), testing::HasSubstr("Potion"));
    world.Press(platform::Key::Enter);
    // Case matters: "Potion" was found, "potion" brings up the notice.
    world.Type("potion");
    world.Click("btn_0");
    EXPECT_TRUE(TestClient::Find("sz_notice"));
    world.Press(platform::Key::Enter);
    // In code page 949 this letter is B0 B3, and the ebony's first two are B0 B0 B3 AA. A search
    // byte by byte would match from the second byte on, so it has to step by whole letters.
    world.Type("개");
    world.Press(platform::Key::Enter);
    EXPECT_TRUE(TestClient::Find("sz_notice")) << "the ebony's first two letters have its bytes between them";

    world.Press(platform::Key::Enter);
    world.Press(platform::Key::Escape);  // ends only the typing
    ASSERT_TRUE(search.IsVisible());
    world.Press(platform::Key::Enter);
    world.Press(platform::Key::Enter);
    // Needs at least three rows in the list. Choosing one closes the window.
    world.DoubleClick(*TestClient::Find("szName_2"));
    EXPECT_FALSE(search.IsVisible());
}
}  // namespace
