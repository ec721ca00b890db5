/*
 * Checks the windows around the player's pet, from the buttons that call and order it to its state
 * window and the plate of the target, together with riding. Each test starts with a pet item in
 * its slot, plays the server through world.Receive(), and reads the answer from the buttons, the
 * shown texts or the requests that begin with 51. A button press just sends a request; the pet,
 * the bar and the lit button change when the server's message arrives. Orders travel as a pet
 * number, 00 or 01, and a mode, so 51050102 asks for mode 2 from the second pet.
 */
#include "data/TableMgr.h"
#include "settings/OptionMgr.h"
#include "tests/support/Messages.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIString.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/quest/UIPetStateNew.h"
#include "windows/shell/UIHandler.h"
#include "world/GameBoards.h"
#include "world/OwnPet.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/CompanionMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
constexpr int kSecondPetSid = TestWorld::kMyPetSid + kPlayerSidCount;

class PetWindows : public testing::Test
{
protected:
    // The count packs two values into one number, here 80 in the high byte and 100 in the low one.
    PetWindows() { Wear(sample_item::kFox, 80 << 8 | 100, 90); }

    // The slot is emptied first, so a test can call this again to swap the pet for another. Just
    // the low byte of the health is set, in options[0].
    static void Wear(int32_t petId, int count, uint8_t hp)
    {
        ItemInstance item = ItemAt(item_slot::kPet, petId, count);
        item.options[0] = hp;
        g_pMyPlayer->DeleteInvenItem(item_slot::kPet);
        g_pMyPlayer->AddInvenItem(item);
    }

    // Plays the server's part in calling the pet. With the mode 01 the bar also has the buttons of
    // the second pet, with 00 it has not. Requests are dropped so that the next check starts
    // empty.
    void Call(std::string_view barMode)
    {
        world.Receive("51 01 0A00 00");
        world.Receive("51 07 0A00 " + std::string(barMode));
        world.TakeRequests();
    }

    std::vector<std::string> SentBy(std::string_view button)
    {
        world.Click(button);
        return world.TakeRequests("51");
    }

    TestWorld world;
};

TEST_F(PetWindows, AnOrderGoesOutOnceAndIsLitWhenTheServerAgrees)
{
    CPet& second = world.AddPet(kSecondPetSid, 6003, TestWorld::Near(2, 0));
    Call("01");
    const auto isLit = [](const char* id) { return TestClient::Find(id)->GetState() == UIState::Down; };
    EXPECT_THAT(SentBy("btn_1"), ElementsAre("51050001"));
    EXPECT_FALSE(isLit("btn_1"));
    world.Receive("51 05 0A00 00 01");
    EXPECT_TRUE(isLit("btn_1"));
    // The order is already in force, so pressing its lit button sends nothing.
    EXPECT_THAT(SentBy("btn_1"), IsEmpty());

    // Puts the second pet in mode 1, Assist, and links the two: from here one button orders both.
    EXPECT_THAT(SentBy("btn_check"), ElementsAre("51050101"));
    world.Receive("51 05 0A00 01 01");
    EXPECT_EQ(second.GetMode(), PetMode::Assist);
    EXPECT_THAT(SentBy("btn_2"), ElementsAre("51050002", "51050102"));
    EXPECT_THAT(SentBy("btn_7"), ElementsAre("51050103", "51050003"));
    // Their link goes with the second.
    world.Receive("51 07 0A00 00");
    EXPECT_THAT(SentBy("btn_2"), ElementsAre("51050002"));
    // Bringing the second pet back does not bring back the link.
    world.Receive("51 07 0A00 01");
    EXPECT_FALSE(isLit("btn_check"));

    // In turn: a pet number past 01, a mode past 3, the sid of somebody else, and a message that
    // ends before its mode. None may change the second pet, which stays in Assist with btn_5 lit.
    for (const char* ignored : {"51 05 0A00 02 02", "51 05 0A00 01 04", "51 05 4208 01 02", "51 05 0A00 01"})
        world.Receive(ignored);
    EXPECT_EQ(second.GetMode(), PetMode::Assist);
    EXPECT_TRUE(isLit("btn_5"));
}

TEST_F(PetWindows, PetsAreCalledAndPutAwayByOneButton)
{
    EXPECT_FALSE(TestClient::Find("btn_0"));
    g_pLifeEntityMgr->SetStance(TestWorld::kMySid, true, false);
    EXPECT_THAT(SentBy("btn_call"), ElementsAre("5101")) << "also while it meditates";
    // A second press straight after the first is swallowed, which is why the tests wait 1.6 before
    // they press again.
    EXPECT_THAT(SentBy("btn_call"), IsEmpty());
    Call("00");
    EXPECT_TRUE(TestClient::Find("btn_3"));
    EXPECT_FALSE(TestClient::Find("btn_4"));

    world.RunFor(1.6);
    EXPECT_THAT(SentBy("btn_call"), ElementsAre("5102"));
    world.Receive("51 02 0A00");
    EXPECT_FALSE(g_OwnPet.isOut);
    EXPECT_FALSE(TestClient::Find("btn_0"));
}

TEST_F(PetWindows, SomePlacesAndStatesAllowNoPet)
{
    // The cases that put on 6002 need a mount, as these states are about riding. The zone must
    // come last, because the loop does not set petRule back.
    const struct
    {
        const char* why;
        std::function<void()> begin;
    } kCases[] = {
        {"its health is gone", [] { Wear(sample_item::kFox, 100, 0); }},
        {"rooted", [] { g_pMyPlayer->m_buffs.push_back(TestWorld::Buff(BuffKind::Rooted)); }},
        {"nobody rides while swimming",
         [] {
             Wear(6002, 100, 90);
             g_pMyPlayer->m_bSwimming = true;
         }},
        {"nor while meditating",
         [] {
             Wear(6002, 100, 90);
             g_pMyPlayer->m_bMeditating = true;
         }},
        {"nor at a game board",
         [] {
             Wear(6002, 100, 90);
             g_AtGameBoard = true;
         }},
        {"the zone",
         [] {
             for (ZoneTableRow& zone : g_pTableMgr->zones)
                 zone.petRule = 2;
         }},
    };
    for (const auto& c : kCases)
    {
        // Undoes the case before. The call must work first, so that the refusal afterwards can be
        // put down to this one state.
        Wear(sample_item::kFox, 100, 90);
        g_pMyPlayer->m_buffs.clear();
        g_pMyPlayer->m_bSwimming = false;
        g_pMyPlayer->m_bMeditating = false;
        g_AtGameBoard = false;
        world.RunFor(1.6);
        EXPECT_THAT(SentBy("btn_call"), ElementsAre("5101")) << "before: " << c.why;
        // Without this wait the next press would be swallowed for coming too soon, and the check
        // would pass for the wrong reason.
        world.RunFor(1.6);
        c.begin();
        EXPECT_THAT(SentBy("btn_call"), IsEmpty()) << c.why;
    }
}

TEST_F(PetWindows, AnOrderOutlastsThePetsBodyAndNothingKeepsARiderInTheSaddle)
{
    world.AddPet(TestWorld::kMyPetSid, 6003, TestWorld::Near(2, 0));
    Call("00");
    world.Receive("51 05 0A00 00 03");
    // Removes the body but not the order: mode 3, Follow, has to be given to the next body with
    // the same sid.
    g_pPetMgr->Clear();
    EXPECT_EQ(world.AddPet(TestWorld::kMyPetSid, 6003, TestWorld::Near(2, 0)).GetMode(), PetMode::Follow);

    for (ZoneTableRow& zone : g_pTableMgr->zones)
        zone.petRule = 2;
    g_pMyPlayer->m_iTransformNpcId = 2001;
    // The zone now refuses to call a pet, yet one that is out can still be put away.
    EXPECT_THAT(SentBy("btn_call"), ElementsAre("5102"));

    // No 51 02 has come, so the pet still counts as out, and the new item makes it a mount without
    // another call.
    Wear(6002, 100, 90);
    g_pMyPlayer->m_iTransformNpcId = 0;
    g_pMyPlayer->RefreshPet();
    world.RunFor(3);
    ASSERT_TRUE(g_pMyPlayer->IsRiding());
    // Taking the item out of its slot is enough to end the ride, without a message from the
    // server.
    g_pMyPlayer->MoveInvenItem(item_slot::kPet, 20);
    world.RunFor(4);
    EXPECT_FALSE(g_pMyPlayer->IsRiding());
}

TEST_F(PetWindows, AMountThatCameFromTheBagCarriesItsRiderWithinTheZoneAndIsGoneWithItsItem)
{
    constexpr int kWolf = 6002, kBagSlot = 20;
    Wear(kWolf, 100, 90);
    g_pMyPlayer->MoveInvenItem(item_slot::kPet, kBagSlot);
    EXPECT_FALSE(TestClient::Find("btn_call"));

    g_pMyPlayer->MoveInvenItem(kBagSlot, item_slot::kPet);
    g_pMyPlayer->m_iFollowSid = 8;
    Messages messages;
    world.Receive("51 01 0A00 00");
    EXPECT_THAT(messages.Take(), IsEmpty()) << "followers may ride";
    world.RunFor(3);
    EXPECT_TRUE(g_pMyPlayer->IsRiding());
    // Moves the player within the zone; the first two numbers are the floats 250 and 230. The ride
    // and the mount must both survive it.
    world.Receive("73 02 00007A43 00006643 00000000");
    world.RunFor(3);
    EXPECT_TRUE(g_pMyPlayer->IsRiding() && g_pMyPlayer->GetMount());

    // 72170000 is 6002, the wolf, whose item is taken away here. The pet must then no longer count
    // as out, or the last press would send 5102 instead of 5101.
    world.Receive("59 02 0A00 01 72170000 0A00");
    EXPECT_FALSE(TestClient::Find("btn_call"));
    world.RunFor(3);
    Wear(kWolf, 100, 90);
    EXPECT_THAT(SentBy("btn_call"), ElementsAre("5101")) << "there is none to put away";
}

TEST_F(PetWindows, WhoeverGetsOffWalksOnWhileTheMountFades)
{
    Wear(6002, 100, 90);
    world.Receive("51 01 0A00 00");
    world.RunFor(3);
    world.Receive("51 02 0A00");
    // The lock on movement ends before the mount has faded, and the walk has to start in between,
    // so both conditions are asserted first.
    ASSERT_TRUE(world.RunUntil([] { return !g_pMyPlayer->IsMotionLocked(); }));
    ASSERT_TRUE(g_pMyPlayer->GetMount());

    const Vector3 goal = TestWorld::Near(-7, 1);
    g_pMyPlayer->WalkTo(goal);
    world.RunFor(4);
    EXPECT_FALSE(g_pMyPlayer->GetMount());
    EXPECT_LT(g_pMyPlayer->GetPosition().FlatDistance(goal), 2);
}

TEST_F(PetWindows, ACompanionTakesTheLastTargetsPlateAway)
{
    constexpr int kBandit = kFirstNpcSid + 1, kCub = kFirstCompanionSid + 8;
    world.AddNpc(kBandit, 2001, TestWorld::Near(3, 0));
    g_pCompanionMgr->Create(TestWorld::NpcRecord(kCub, 6004, TestWorld::Near(-3, 0), kNoCamp));
    // The bandit comes first, so that its plate is up when the companion is chosen.
    for (const int sid : {kBandit, kCub})
    {
        g_pLifeEntityMgr->SelectTarget(sid);
        EXPECT_EQ(g_pUIHandler->GetUINPC_HP()->IsVisible(), sid == kBandit);
    }
}

TEST_F(PetWindows, TheTargetsPlateFollowsAPet)
{
    // Creates the pet anew under the same sid, which is how a change reaches a target that is
    // already selected. The name after the bar is the pet's own; when it is empty, the plate shows
    // the name of its kind.
    const auto record = [&](int32_t petId, const char* names, int level) {
        AppearInfo info = TestWorld::NpcRecord(kSecondPetSid, petId, TestWorld::Near(2, 0));
        info.ownerName = names;
        info.level = level;
        g_pPetMgr->Create(info);
        world.Frames(2);
    };
    const auto textOf = [](const char* id) {
        return g_pUIHandler->GetUINPC_HP()->GetChildByID<CJ8UIString>(id)->GetString();
    };
    record(sample_item::kFox, "Mira|Ember", 10);
    g_pLifeEntityMgr->SelectTarget(kSecondPetSid);
    record(sample_item::kFox, "Mira|Rusty", 11);
    EXPECT_EQ(textOf("Text_Name") + textOf("Text_Level"), "Rusty11");
    record(6003, "Mira|", 12);
    EXPECT_EQ(textOf("Text_Name") + textOf("Text_Level"), "Grey Wolf12");
    record(6002, "Mira|", 12);
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kNoSid) << "its owner rides that one";
    EXPECT_FALSE(g_pUIHandler->GetUINPC_HP()->IsVisible());
}

TEST_F(PetWindows, ThePetsStateFollowsItsBodyAndItsItemAndAHungryPetStopsFighting)
{
    const auto textOf = [](const char* id) {
        return g_pUIHandler->GetUIPetStateNew()->GetChildByID<CJ8UIString>(id)->GetString();
    };
    // The item was given 90, but the gauge stops at the maximum, still 60 here.
    EXPECT_EQ(PetGauge::Of(g_pMyPlayer->GetPetItem(), PetGauge::kHealth).now, 60) << "it has no more";
    world.AddPet(TestWorld::kMyPetSid, sample_item::kFox, TestWorld::Near(2, 0)).SetHP(55);
    Call("00");
    // FA00 raises the maximum to 250. The current 55 comes from the body, not from the 90 in the
    // item.
    world.Receive("51 08 0A00 FA00 0A00 1400 05000000 06000000");
    EXPECT_EQ(textOf("Text_Value_0"), "55 / 250");
    EXPECT_EQ(textOf("Text_Value_1"), "80 / 100");
    EXPECT_THAT(world.TakeRequests("51"), IsEmpty());

    ItemInstance hungry = g_pMyPlayer->GetPetItem();
    // The two bytes make 0x012C, which is 300 and is shown as the maximum of 250. The count falls
    // to 50 in the high byte and 0 in the low one, and both pets are told to follow without a
    // press.
    hungry.options[0] = 0x2C;
    hungry.options[1] = 1;
    hungry.count = 50 << 8;
    g_pMyPlayer->UpdateInvenItem(hungry);
    world.Frames(2);
    EXPECT_EQ(textOf("Text_Value_0"), "250 / 250");
    EXPECT_THAT(world.TakeRequests("51"), ElementsAre("51050003", "51050103"));

    // Its item may be told of its death before the blow is.
    hungry.options[0] = hungry.options[1] = 0;
    g_pMyPlayer->UpdateInvenItem(hungry);
    world.Receive("16 CB09 214E 0000 0000 FFFFFFFF 00 00000000 00 00");
    EXPECT_TRUE(g_pPetMgr->Find(TestWorld::kMyPetSid)->IsDyingOrDead());
}

TEST_F(PetWindows, ThePetsNumbersFollowTheSetting)
{
    const CJ8UIBase& health = *g_pUIHandler->GetUIPetStateNew()->GetChildByID("Text_Value_0");
    // Starting with false and ending with true shows the numbers both going and coming back.
    for (const bool on : {false, true})
    {
        g_pOptionMgr->uiValueView = on;
        world.Frames(2);
        EXPECT_EQ(health.IsVisible(), on);
    }
}
}  // namespace
