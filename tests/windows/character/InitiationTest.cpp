/*
 * Plays both sides of an initiation between the player and a partner, from the invitation to the
 * end. Server messages are given as hex through Receive; the hub, the message box and the global
 * role and viewed character follow them, and TakeRequests shows what the client sent back. Time is
 * part of the rules: an invitation runs out, requests sent too soon are dropped, and a fresh
 * question does not take a click yet. Tests therefore move the clock on purpose between steps.
 */
#include "world/Initiation.h"
#include "tests/support/CharacterBodies.h"
#include "tests/support/Hex.h"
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
    constexpr uint8_t kClass = 54, kJob = 2, kSkillsLocked = 0, kWeaponSlot = 3;
    constexpr int32_t kLevel = 12, kSkillPoints = 5;
    constexpr uint16_t kArtLevels = 2;
    constexpr int64_t kExperience = 0, kNextLevelExperience = 0;
    constexpr float kSkillReach = 0;
    ByteWriter out;
    // The fields are written without names, so their order and widths are the format itself.
    // Moving one or changing its type shifts everything that follows.
    out.U8(165).U8(2).U16(10).U8(kClass).I32(kLevel).U8(kJob).Write(std::array<uint16_t, 2>{3, 4});
    out.I32(kSkillPoints).U16(kArtLevels).U8(kSkillsLocked).I64(kExperience).I64(kNextLevelExperience);
    // Each pair is the base and the total: 20 and 24 are shown as "20" and "+4". In the second the
    // total is lower, so no bonus appears.
    out.Write(std::array<AttributeFields, 6>{{{20, 24}, {25, 23}}});
    out.Write(FigureFields{.maxHp = 220, .maxMp = 160, .attackLeast = 10, .attackMost = 20}).F32(kSkillReach);
    out.U16(1).Write(ItemFields{.id = kSword, .slot = kWeaponSlot});
    out.U16(1).Write(ItemFields{.id = kPotion, .count = 5, .slot = 11});
    out.U16(0).U16(0).U8(kWeaponSlot);  // two more lists of items
    return ToHex(out.Write(SkillBookFields{}).Data());
}

struct Initiation : Test
{
    Initiation()
    {
        world.AddPlayer(kSora, TestWorld::Near(2, 0));
        world.TakeRequests();
    }

    // Once the question could have been read.
    void ClickInBox(std::string_view id)
    {
        world.RunFor(1);
        world.Click(*TestClient::Find(id, g_pMsgBox));
    }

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
    // 6500 is player 101 with the low byte first. The byte before it is the answer: 01 accepts, 00
    // refuses.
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
    world.Click("BTN_Confirm");
    ASSERT_NE(world.MessageBoxText(), "");
    // A new sum closes the open confirmation, so that nobody confirms an amount other than the one
    // asked about.
    hub.OfferMoney(0x1234);
    EXPECT_EQ(world.MessageBoxText(), "") << "it was about another sum";
    hub.OfferMoney(1);
    EXPECT_EQ(Text("String_money"), "4,660 coins") << "the last came too soon to be sent";
    hub.SetVisible(false);
    // 0x1234 is 4660, sent as eight bytes from the lowest up. The offer of 1 is missing because it
    // was dropped, and the text kept 4,660 to match. Hiding the hub sends A504 and clears the
    // viewed character.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A5073412000000000000", "A504"));
    EXPECT_FALSE(g_ViewedCharacter);
}

TEST_F(Initiation, AnswersEachInvitationOnce)
{
    world.Receive("A5 01 0A00 6500");
    world.Receive("A5 01 0A00 6600");
    // The second inviter, 102 (6600), is refused at once while the first question stays open. That
    // one is refused when its time runs out.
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

    // Who has called it off awaits none.
    world.Receive("A5 01 0A00 6500");
    world.Receive("A5 04 0A00");
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    // Who invites another does not want this one.
    world.Receive("A5 01 0A00 6500");
    // Inviting somebody answers the open question with a refusal first, and then sends the
    // player's own invitation.
    hub.Invite(kSora + 1);
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A502006500", "A5016600"));
}

TEST_F(Initiation, TheInviterWaitsForThePartner)
{
    hub.Invite(kSora);
    // The repeated call must not send a second request.
    hub.Invite(kSora);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A5016500"));
    world.Receive("A5 02 0A00");
    EXPECT_EQ(g_InitiationRole, InitiationRole::Inviter);
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUISystemMenu>());
    EXPECT_EQ(Text("String_Explain"), "Your partner decides now.");
    world.Receive("A5 05 6500");
    EXPECT_EQ(Text("String_Explain"), "Your partner agrees. Confirm, and it is done.");

    world.Click("BTN_Confirm");
    EXPECT_NE(world.MessageBoxText(), "");
    world.Receive("A5 04 0A00");
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_FALSE(hub.IsVisible());
    EXPECT_EQ(g_InitiationRole, InitiationRole::None);
    // The partner has ended it, so the client has nothing to send back.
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

    // It is the first one who has accepted.
    world.Receive("A5 02 0A00");
    world.Receive("A5 05 6500");
    // A5 05 names player 101, although 102 was invited last. The question must go by who accepted.
    world.Click("BTN_Confirm");
    EXPECT_THAT(world.MessageBoxText(), HasSubstr("Player101"));
}

TEST_F(Initiation, AnInviterOutOfSightIsRefusedWithoutClosingAnotherQuestion)
{
    // Player 102 was never added to the world. The requests are taken after the time has run out,
    // so the refusal may come at once or then; what counts is that "Stay?" is still open.
    world.Receive("A5 01 0A00 6600");
    AskYesNo(Asker::Player, "Stay?", [] {});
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
    // Each length ends inside the message, from its head to far into the lists. The whole body
    // must have at least 1000 bytes for the last cut to be possible.
    for (const size_t length : {4u, 9u, 60u, 200u, 1000u})
        world.Receive(ToHex(ByteSpan(whole).first(length)));
    EXPECT_FALSE(hub.IsVisible());
}
