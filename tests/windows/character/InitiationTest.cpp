#include "world/Initiation.h"
#include "tests/support/Hex.h"
#include "tests/support/OwnCharacterBodies.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIString.h"
#include "ui/Question.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UIInitiate.h"
#include "windows/shell/UIHandler.h"
#include "world/ViewedCharacter.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using namespace sample_item;
using namespace testing;

namespace
{
constexpr int kSora = 101;

// A swordswoman of level 12 with a sword in the hand and a potion in the bag.
std::string PartnerBody()
{
    return "A5 02 0A00 36 0C000000 02 0300 0400 05000000 0200 00" + HexZeros(8 + 8) +  // points
           "1400 1800 1900 1700" + HexZeros(16) +                                      // attributes
           "00 00008040 00000041 E803 00002040 DC000000 A0000000 0A00 1400" +          //
           HexZeros(24 + 18 + 3 + 16 + 4) +                                            // other figures
           "0100 E9030000 00 A1 0100 0300" + HexZeros(34) +                            //
           "0100 B90B0000 00 A1 0500 0B00" + HexZeros(34) + "0000 0000 03" +           //
           "591B0000 00 00 00" + HexZeros(6 * 7) + "BD1B0000 02" + HexZeros(167 * 5) + HexZeros(10 * 5);
}

struct Initiation : Test
{
    Initiation()
    {
        world.AddPlayer(kSora, TestWorld::Near(2, 0));
        world.TakeRequests();
    }

    void ClickInBox(std::string_view id) { world.Click(*TestClient::Find(id, g_pMsgBox)); }

    static std::string Text(std::string_view id)
    {
        const CJ8UIBase* text = TestClient::Find(id);
        return text ? static_cast<const CJ8UIString*>(text)->GetString() : "hidden";
    }

    TestWorld world;
    CUIInitiate& hub = *g_pUIHandler->GetUIInitiate();
};
}  // namespace

TEST_F(Initiation, ShowsTheInvitedPlayerWhoThePartnerIs)
{
    world.Receive("A5 01 0A00 6500");
    ClickInBox("Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A502016500"));
    world.Receive(PartnerBody());
    ASSERT_TRUE(hub.IsVisible());
    ASSERT_TRUE(g_ViewedCharacter);
    EXPECT_EQ(g_ViewedCharacter->sheet.level, 12);
    EXPECT_EQ(g_ViewedCharacter->ItemIn(11)->itemId, kPotion);
    EXPECT_EQ(g_ViewedCharacter->skills.GetSkillLevel(7101), 2);

    world.Click("BTN_CharInfo");
    EXPECT_EQ(Text("String_1"), "Player101");
    EXPECT_EQ(Text("StringGroup_0_6"), "220/220");
    EXPECT_EQ(Text("StringGroup_1_10"), "20");
    EXPECT_EQ(Text("StringGroup_1_17"), "+4");
    EXPECT_EQ(Text("StringGroup_1_18"), "hidden") << "a total below its base is no bonus";
    EXPECT_EQ(Text("StringGroup_2_8"), "15");

    // However shortly after another request.
    world.RunFor(2);
    hub.OfferMoney(0x1234);
    hub.SetVisible(false);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A5073412000000000000", "A504"));
    EXPECT_FALSE(g_ViewedCharacter);
}

TEST_F(Initiation, AnswersEachInvitationOnce)
{
    world.Receive("A5 01 0A00 6500");
    world.Receive("A5 01 0A00 6600");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A502006600")) << "one at a time";

    world.GetClock().Advance(101);
    world.Frames();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A502006500"));
    EXPECT_EQ(world.MessageBoxText(), "");

    // Who was refused may ask again.
    world.Receive("A5 01 0A00 6500");
    ClickInBox("Button_Cancel");
    world.GetClock().Advance(101);
    world.Frames();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A502006500"));
}

TEST_F(Initiation, TheInviterWaitsForThePartner)
{
    hub.Invite(kSora);
    hub.Invite(kSora);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A5016500"));
    world.Receive("A5 02 0A00");
    EXPECT_EQ(g_InitiationRole, InitiationRole::Inviter);
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUISystemMenu>());
    EXPECT_EQ(Text("String_Explain"), "Your partner decides now.");
    world.Receive("A5 05 6500");
    EXPECT_EQ(Text("String_Explain"), "Your partner agrees. Confirm, and it is done.");

    world.Receive("A5 04 0A00");
    EXPECT_FALSE(hub.IsVisible());
    EXPECT_EQ(g_InitiationRole, InitiationRole::None);
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST_F(Initiation, WhoWasNotAskedCanBeAskedLater)
{
    hub.Invite(kSora);
    hub.Invite(kSora + 1);  // too soon
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A5016500"));
    world.RunFor(2);
    hub.Invite(kSora + 1);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A5016600"));
}

TEST_F(Initiation, AnInviterOutOfSightIsRefusedWithoutClosingAnotherQuestion)
{
    world.Receive("A5 01 0A00 6600");
    AskYesNo("Stay?", [] {});
    world.GetClock().Advance(101);
    world.Frames();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A502006600"));
    EXPECT_EQ(world.MessageBoxText(), "Stay?");
}

TEST_F(Initiation, ACutBodyStartsNothing)
{
    world.Receive("A5 01 0A00 6500");
    ClickInBox("Button_OK");
    const Bytes whole = Hex(PartnerBody());
    for (const size_t length : {4u, 9u, 60u, 200u, 1000u})
        world.Receive(ToHex(ByteSpan(whole).first(length)));
    EXPECT_FALSE(hub.IsVisible());
}
