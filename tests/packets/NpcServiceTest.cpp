/*
 * Feeds hand-written packets of the 57 family to the client and checks what the player then sees,
 * hears, owns and sends back. Bodies are hex text whose numbers run low byte first, so E8030000 is
 * 1000. Most go in through TestWorld, whose requests are then taken out and compared, while
 * damaged ones go straight to the packet handler to see whether the reader failed. Windows,
 * message box, inventory and music are reached through globals, so within a test each step starts
 * from what the one before it left.
 */
#include "data/TableMgr.h"
#include "engine/sound/J8SoundMgr.h"
#include "engine/world/BgmMgr.h"
#include "input/CursorMgr.h"
#include "packets/PacketHandler.h"
#include "tests/engine/world/GroundFixture.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/UIMsgBox.h"
#include "windows/crafting/UIItemRags.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/quest/UIQuestInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/ConversationMusic.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

namespace
{
// Sixty hex digits make thirty zero bytes.
const std::string kNoOptions(60, '0');

// Builds one item record of 44 bytes. The caller gives the count and then the slot, two bytes
// each: "0500 0C00" is five items in slot 12.
std::string Potions(const std::string& countAndSlot)
{
    return "B90B0000 00 A1" + countAndSlot + kNoOptions + "00000000";
}

// The handler takes the reader by reference, so running past the end of the body, or rejecting a
// value in it, can be read from the reader afterwards.
bool IsRefused(const Bytes& body)
{
    ByteReader in(body);
    g_pPacketHandler->ProcessPacket(in);
    return in.Failed();
}

// A window is made when it is first called upon.
template <class Window>
bool IsCalled()
{
    return g_pUIHandler->Existing<Window>() != nullptr;
}

// For a window that may have been made already, where existence would prove nothing about the
// reply.
template <class Window>
bool IsShown()
{
    return g_pUIHandler->IsAnyVisible<Window>();
}

TEST(NpcService, AWholeReplyOpensItsWindowAndAShortOneNothing)
{
    struct Service
    {
        std::string body;
        bool (*isOpen)();
        // Whether the inventory must be visible beside the service's window.
        bool bag = false;
    };
    // The rows share one world and a made window goes on existing, so a window tested with
    // IsCalled can have only one row; a second would fail the check made before its reply.
    const Service kServices[] = {
        {"57 47 35080000 01000000 02  01000000 05000000  0A000000 06000000", IsCalled<CUIQuestIllustration>},
        {"57 02 35080000 01000000 01  01000000 05000000", IsCalled<CUIQuestText>},
        {"57 12 01000000", IsCalled<CUIQuestInfo>},
        {"57 03 01 01000000", IsCalled<CUIItemShop>, true},
        {"57 05 01 01" + Potions("0500 0C00"), IsShown<CUIChrInventory2>, true},
        {"57 08 01", IsCalled<CUIItemUpgrade>, true},
        {"57 0F 01", IsCalled<CUIItemMaking>, true},
        {"57 16 01", IsCalled<CUIItemMakingInv>, true},
        {"57 17 01", IsCalled<CUIItemUpgradeInv>, true},
        {"57 39", IsCalled<CUIItemUpgradeSocket>, true},
        {"57 3B 02", IsCalled<CUIItemProduction>},
        {"57 3D", IsCalled<CUIItemFood>},
        {"57 41", IsCalled<CUIItemChangeDress>, true},
        {"57 27", IsCalled<CUIItemDelete>, true},
        {"57 28 00", IsCalled<CUIItemRags>, true},
        {"57 38 01", IsCalled<CUIItemHandover>, true},
        {"57 31", IsCalled<CUIItemPetUpgrade>, true},
        {"57 42", IsCalled<CUIAuctionHouse>},
        {"57 0D", IsCalled<CUIMunpa_Create>},
        {"57 24", IsCalled<CUIMunpaInvenRental>},
        {"57 18 01", IsCalled<CUIPKSystem>},
        {"57 29 01 01 0A 64", IsShown<CUIFieldSelect>},
    };

    TestWorld world;
    for (const Service& service : kServices)
    {
        SCOPED_TRACE(service.body);
        // Cuts one byte at a time from the end, down to the lone 57. A seven-byte body is tried at
        // lengths six to one.
        for (Bytes body = Hex(service.body); body.size() > 1;)
        {
            body.pop_back();
            EXPECT_TRUE(IsRefused(body)) << body.size();
        }
        // None of the short bodies may have left a window or the inventory open before the whole
        // one arrives.
        EXPECT_FALSE(service.isOpen());
        EXPECT_FALSE(g_pUIHandler->GetInventory()->IsVisible());

        world.Receive(service.body);
        EXPECT_TRUE(service.isOpen());
        EXPECT_EQ(g_pUIHandler->GetInventory()->IsVisible(), service.bag);
        // Ends the conversation, which must also hide the inventory, or the next row fails before
        // its own reply is sent.
        world.Receive("57 04");
    }
}

TEST(NpcService, AServiceThatIsNotOpenedOnlyEndsTheConversation)
{
    TestWorld world;
    // These are complete bodies, so they are accepted. Opening the inventory first with 57 07 01
    // makes the ending visible.
    for (const char* body : {"57 03 00 01000000", "57 06 00", "57 07 00", "57 08 00", "57 32 02"})
    {
        world.Receive("57 07 01");
        EXPECT_TRUE(g_pUIHandler->GetInventory()->IsVisible());
        world.Receive(body);
        EXPECT_FALSE(g_pUIHandler->GetInventory()->IsVisible()) << body;
    }
    EXPECT_FALSE(g_pCursorMgr->ShowsSellValue());
    world.Receive("57 06 01");
    EXPECT_TRUE(g_pCursorMgr->ShowsSellValue());
}

TEST(NpcService, QuestionsAreAnsweredWithWhatTheyWereAskedAbout)
{
    const std::string kCost = "This costs 1,000 coins. Is that all right?";
    const struct
    {
        const char* body;
        std::string text;
        BoxAnswer answer;
        // What the answer must send. Refusing 57 22 sends nothing, but refusing 57 25 or 57 26
        // still sends the number asked about, followed by 0000 in place of 0100.
        std::vector<std::string> requests;
    } kQuestions[] = {
        {"57 22 E803000000000000", kCost, BoxAnswer::Ok, {"5722"}},
        {"57 22 E803000000000000", kCost, BoxAnswer::Cancel, {}},
        {"57 25 05000000 E803000000000000",
         "This costs 1,000 coins. Do you agree?",
         BoxAnswer::Ok,
         {"5725050000000100"}},
        {"57 25 05000000 E803000000000000",
         "This costs 1,000 coins. Do you agree?",
         BoxAnswer::Cancel,
         {"5725050000000000"}},
        {"57 26 06000000 03000000",
         "This takes 3 of them. Do you agree?",
         BoxAnswer::Ok,
         {"5726060000000100"}},
    };

    TestWorld world;
    for (const auto& question : kQuestions)
    {
        // Drops requests left from earlier steps, so that the comparison below sees just this
        // answer.
        world.TakeRequests();
        world.Receive(question.body);
        EXPECT_EQ(world.MessageBoxText(), question.text);
        g_pMsgBox->Close(question.answer);
        world.Frames();
        EXPECT_EQ(world.TakeRequests(), question.requests) << question.body;
    }
    // The player has pressed again while the answer was slow.
    for (const auto& question : {kQuestions[0], kQuestions[2], kQuestions[4]})
    {
        world.Receive(question.body);
        world.Receive(question.body);
        // Two answers to the same question asked twice must still send a single request.
        for (int i = 0; i < 2; ++i)
        {
            g_pMsgBox->Close(BoxAnswer::Ok);
            world.Frames();
        }
        EXPECT_EQ(world.TakeRequests(), question.requests) << question.body;
    }
    // Each service hears its own No.
    world.Receive(kQuestions[2].body);
    world.Receive(kQuestions[4].body);
    // Both boxes are refused without a frame between them, and the answers must leave in the order
    // the questions came.
    for (int i = 0; i < 2; ++i)
        g_pMsgBox->Close(BoxAnswer::Cancel);
    EXPECT_THAT(world.TakeRequests(), testing::ElementsAre("5725050000000000", "5726060000000000"));
    world.Receive(kQuestions[2].body);
    world.Click(Point{900, 600});
    EXPECT_EQ(world.MessageBoxText(), kQuestions[2].text) << "a click beside it is no answer";
    // Twenty away from the start is far enough to count as leaving, which must send the same
    // request as Cancel.
    g_pMyPlayer->Teleport(TestWorld::Near(20, 0));
    world.Frames();
    EXPECT_THAT(world.TakeRequests("57"), testing::ElementsAreArray(kQuestions[3].requests))
        << "whoever walks away has refused";
    g_pMyPlayer->ForcedStop();
    ASSERT_TRUE(world.RunUntil([] { return g_pUIHandler->IsAnyVisible<CUIWarpMenu>(); }));
    world.Receive("57 30 0A00 E803000000000000");
    EXPECT_EQ(world.MessageBoxText(), kCost);
}

TEST(NpcService, ItemsMoneyAndProfessionFollowTheServer)
{
    TestWorld world;
    const auto countAt = [](int slot) {
        const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
        return item ? item->count : 0;
    };
    world.Receive("57 0A" + Potions("0500 0C00"));
    EXPECT_EQ(countAt(12), 5);
    world.Receive("57 0A" + Potions("0000 0C00"));
    // Looks at the slot itself, since countAt gives 0 both for an empty slot and for an item whose
    // count is 0.
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(12), nullptr);

    // The amount is 2 to the power 32, which would become 0 if it passed through a 32-bit number.
    world.Receive("57 0B 0000000001000000");
    world.Receive("57 09 03");
    EXPECT_EQ(std::tuple(g_pMyPlayer->m_llMoney, g_pMyPlayer->m_iJob), std::tuple(int64_t{1} << 32, 3));

    // Marks a request as pending, so the reply has something to clear.
    g_pUIHandler->GetUIItemRags()->request.Begin();
    world.Receive("57 28 01 B90B0000");
    EXPECT_FALSE(g_pUIHandler->GetUIItemRags()->request);
    // Long enough to be read, but 03 is not an accepted result.
    EXPECT_TRUE(IsRefused(Hex("57 28 03")));

    // A refused class must leave the presentation unstarted.
    EXPECT_TRUE(IsRefused(Hex("57 21 FF")));
    EXPECT_FALSE(g_pMyPlayer->m_classChange.presenting);
    g_pMyPlayer->AddInvenItem({.itemId = sample_item::kSnowWolf, .count = 1, .slot = item_slot::kPet});
    g_pMyPlayer->RefreshPet();
    // The class change has to meet a player who is really mounted, or the dismounting below would
    // prove nothing.
    ASSERT_TRUE(world.RunUntil([] { return g_pMyPlayer->IsRiding() && g_pMyPlayer->GetClip() == 151; }));
    world.TakeRequests();
    world.Receive("57 21 3F");
    EXPECT_TRUE(g_pMyPlayer->m_classChange.presenting);
    EXPECT_FALSE(g_pMyPlayer->IsRiding());
    EXPECT_THAT(world.TakeRequests(), testing::Contains("5102")) << "the server sends the mount away, too";
}

TEST(NpcService, MusicLastsUntilTheConversationEndsAndOneVoiceIsHeardAtATime)
{
    TestWorld world;
    ByteWriter areas;
    areas.U16(0).U16(2).FixedText("Village.mp3", 255).FixedText("petals.fxb", 255);
    ASSERT_TRUE(ground::Load(*g_pBgmMgr, areas.Data()));
    // Four different endings, each after a fresh start of the music. 57 31 is also the reply that
    // opens the pet upgrade window, so opening a service ends the music too.
    for (const char* end : {"57 13 00000000", "57 14", "57 31", "57 15 37000000"})
    {
        world.Receive("57 11 0F000000");
        EXPECT_TRUE(g_ConversationMusic.playing);
        EXPECT_FALSE(g_pBgmMgr->GetDefaultMusic().IsPlaying());
        EXPECT_EQ(g_pBgmMgr->GetEffects().GetCount(), 1u) << "the leaves go on falling";
        world.Receive(end);
        EXPECT_FALSE(g_ConversationMusic.playing) << end;
    }

    // The first picture is what makes its window.
    g_ConversationMusic.Play(15);
    EXPECT_FALSE(g_pUIHandler->GetUIQuestInfo()->IsVisible());
    EXPECT_TRUE(g_ConversationMusic.playing);
    g_pUIHandler->GetUIQuestInfo()->Close();
    EXPECT_FALSE(g_ConversationMusic.playing);

    world.Receive("57 44 0F000000");
    const int first = g_pUIHandler->GetUIQuestIllustration()->voice;
    // Without a real first voice, the check that it has stopped would be meaningless.
    ASSERT_NE(first, kNoSound);
    world.Receive("57 44 0F000000");
    EXPECT_EQ(g_pSoundMgr->GetSoundStatus(first), 0);
    EXPECT_NE(g_pUIHandler->GetUIQuestIllustration()->voice, kNoSound);
}

TEST(NpcService, ACharacterOfASceneTurnsToTheOther)
{
    TestWorld world;
    const CHumanEntity& wolf = world.AddNpc(20001, 2101, TestWorld::Near(2, 0));
    const float before = wolf.GetYaw();
    // FFFFFFFF names no character, so the wolf must keep its direction.
    world.Receive("57 50 FFFFFFFF 07000000 00000000 00000000 00000000");
    EXPECT_EQ(wolf.GetYaw(), before);
    // 214E0000 is 20001, the number the wolf was added under.
    world.Receive("57 50 214E0000 07000000 00000000 8C030000 0F000000");
    // The turn is looked for after some time has run, not straight after the packet.
    world.RunFor(2);
    EXPECT_NE(wolf.GetYaw(), before);
}
}  // namespace
