/*
 * Plays one long session with the windows and the quick bar, then draws the result at three screen
 * sizes. The steps run in order on one client and lean on each other: the bar that is filled first
 * is used next and must survive a trip to the character selection, and the windows that one step
 * leaves open are what the following one closes. The server's character and the chat history are
 * copied before leaving, and feed the short visits that take the pictures.
 */
#include "base/CodePage.h"
#include "net/Command.h"
#include "procedures/GameProcCharacterSelect.h"
#include "tests/support/Hex.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestSkills.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/character/UINewChosicInfo.h"
#include "windows/character/UISingong.h"
#include "windows/character/UISkillItem.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatListRow.h"
#include "windows/chat/UIChatListWnd.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/maps/UIMap.h"
#include "windows/quest/UIBossNPC_HP.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using namespace sample_skill;

namespace
{
using platform::Key;
using stand_in::Scene;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

constexpr int kPotionSlot = stand_in::Character::kFirstBagSlot;
constexpr int kFoxSlot = kPotionSlot + 2;
constexpr int kWolf = Scene::kFirstNpc;
constexpr int kSora = 101;
constexpr int kToCharacterSelect = 2;
constexpr int kLeaveGame = 4;

// An empty slot gives 0, so that a comparison simply fails instead of following a null icon.
int32_t IdOnBar(int index)
{
    const CUIItemIcon* icon = g_pUIHandler->GetUIQuickSlot()->GetSlotIcon(index);
    return icon ? icon->item.itemId : 0;
}

// One click picks the icon up, and the next puts it down.
void DragToBar(PlayingClient& client, const CJ8UIBase& icon, int column)
{
    client.Click(icon);
    client.Click(*g_pUIHandler->GetUIQuickSlot()->GetChildByID(fmt::format("Area_0_{}", column)));
}

void OpenSkillBook(PlayingClient& client)
{
    client.Click(*TestClient::Find("Button_0", g_pUIHandler->Existing<CUIInfoMainRight>()));
    client.Frames(2);
}

// Puts the potion in column 0 and the skill in column 1, which UseTheBar then works with the keys
// 1 and 2. The asserts are fatal because the later steps need both.
void FillTheBar(PlayingClient& client)
{
    client.Press(Key::I);
    DragToBar(client, *OwnIconAt(kPotionSlot), 0);
    client.Press(Key::Escape);

    OpenSkillBook(client);
    client.Click("Button_Chosic_0");
    DragToBar(client, *g_pUIHandler->GetUISingong()->GetPanel(0)->GetIcon(0), 1);
    client.Press(Key::Escape);

    ASSERT_EQ(IdOnBar(0), sample_item::kPotion);
    ASSERT_EQ(IdOnBar(1), kWillowCut);
}

void UseTheBar(PlayingClient& client)
{
    client.Warp({233, 282});
    client.ClickInWorld(g_pLifeEntityMgr->Find(kWolf)->GetPosition() + Vector3{0, 0.6f, 0});
    client.Press(Key::Digit2);
    // A drop below the maximum proves that the skill was used, which holds only because MP was
    // full before the key.
    ASSERT_TRUE(client.RunUntil([] { return g_pMyPlayer->GetMP() < g_pMyPlayer->GetMaxMP(); }));
    EXPECT_GT(g_pUIHandler->GetUIQuickSlot()->GetSlotIcon(1)->delay.GetRemaining(), 0);

    client.Warp(Scene::HomeOf(Scene::kValley));
    client.RunFor(2);
    client.OnServer().hpLost = 10;
    client.Press(Key::Digit1);
    client.Frames(2);
    // The server's bag and the icon on the bar keep their own counts, and both must come to 9.
    EXPECT_EQ(client.OnServer().items.at(kPotionSlot).count, 9);
    EXPECT_EQ(g_pUIHandler->GetUIQuickSlot()->GetSlotIcon(0)->item.count, 9);
}

// Two swaps leave the slots as they were, so the sale starts from the potion's own slot. The sale
// is refused, so the potion stays for the steps that follow.
void SwapAndSell(PlayingClient& client)
{
    client.Press(Key::I);
    for (int swap = 0; swap < 2; ++swap)  // there and back
    {
        client.Click(*OwnIconAt(kPotionSlot));
        client.Click(*OwnIconAt(kFoxSlot));
        client.Frames(2);
    }

    // The server keeps silent about the sale, so that the refusal fed in below is the only answer.
    client.server.Ignore(static_cast<uint8_t>(Command::NpcShop));
    g_pUIHandler->ShowItemShop(true);
    client.Click(*OwnIconAt(kPotionSlot), platform::MouseButton::Right);
    client.Click("Button_OK");
    g_pUIHandler->ShowItemShop(false);
    client.Receive("58 02 8017");  // refused
    client.Press(Key::Escape);
}

void EnterAgain(PlayingClient& client)
{
    client.Press(Key::Escape);
    client.ChooseInSystemMenu(kToCharacterSelect);
    ASSERT_TRUE(
        client.RunUntil([] { return CGameProc::s_pProcActive == CGameProc::s_pProcCharacterSelect; }, 20));
    // Arrival is awaited only when entering has succeeded, as && stops at the first failure.
    ASSERT_TRUE(client.EnterWorld() && client.AwaitArrival(Scene::kValley));
    EXPECT_EQ(IdOnBar(0), sample_item::kPotion);
    EXPECT_EQ(IdOnBar(1), kWillowCut);
}

// Sends the line, and gives the newest one of the chat once the server has answered.
std::string Submit(PlayingClient& client, std::string_view text)
{
    client.Type(text);
    client.Press(Key::Enter);
    client.Frames(2);
    const auto& history = g_pChatMgr->GetHistory();
    // An empty history gives an empty string, since back() needs at least one line. The chat keeps
    // CP949, and turning it into UTF-8 lets the Korean line be compared with the literal.
    return history.empty() ? "" : cp949::ToUtf8(history.back().text);
}

// Goes from plain lines to an item link, a forbidden word and a whisper. For the last two it also
// checks what was sent, not just what is shown.
void Talk(PlayingClient& client)
{
    client.Press(Key::I);
    client.Press(Key::Enter);
    EXPECT_EQ(Submit(client, "Good morning!"), "<name>Haneul</name>Good morning!");
    EXPECT_EQ(Submit(client, "안녕하세요"), "<name>Haneul</name>안녕하세요");

    const CUIItemIcon& fox = *OwnIconAt(kFoxSlot);
    client.Type("Who wants a ");
    // With Shift held, the click adds the item's link to the line being typed. Shift is let go
    // before the question mark, and the finished line must read text, link, mark in that order.
    client.KeyDown(Key::LeftShift);
    client.Click(fox);
    client.KeyUp(Key::LeftShift);
    EXPECT_EQ(Submit(client, "?"), "<name>Haneul</name>Who wants a " + fox.GetChatLink() + "?");

    // Empties the record, so that lines sent earlier cannot be taken for the forbidden one.
    client.TakeRequests();
    EXPECT_THAT(Submit(client, "you idiot"), HasSubstr("cannot be said"));
    EXPECT_THAT(client.TakeRequests(), Not(Contains(StartsWith("71"))));

    EXPECT_EQ(Submit(client, "! Sora Meet me at the well"), "<name>Sora</name>Meet me at the well");
    // The name's length takes one byte and the text's takes two, low byte first: 04 for Sora, and
    // 1300 for the 19 characters of the message.
    EXPECT_THAT(client.TakeRequests(), Contains(ToHex(Hex("71 02 04 'Sora' 1300 'Meet me at the well'"))));
}

// Talk has left the bag and the chat's input open.
void CloseFrontToBack(PlayingClient& client)
{
    const CUIHandler& ui = *g_pUIHandler;
    const CJ8UIBase& bag = *g_pUIHandler->GetInventory();
    client.Press(Key::Escape);
    EXPECT_FALSE(g_pChatMgr->IsInputActive());
    EXPECT_TRUE(bag.IsVisible());

    OpenSkillBook(client);
    // The newest line is the whisper that ended Talk, so the right click offers to block Sora.
    client.Click(*g_pChatMgr->GetListWindows().front()->GetLines().back().front(),
                 platform::MouseButton::Right);
    ASSERT_EQ(client.MessageBoxText(), "Block Sora?");
    client.Press(Key::Escape);
    EXPECT_EQ(client.MessageBoxText(), "");
    EXPECT_TRUE(ui.IsAnyVisible<CUISingong>());

    // One press takes down the skill window and the bag together. It must not bring up the system
    // menu as well, and the map stays.
    client.Press(Key::Escape);
    EXPECT_FALSE(bag.IsVisible());
    EXPECT_FALSE((ui.IsAnyVisible<CUISingong, CUISystemMenu>()));
    EXPECT_TRUE(ui.IsAnyVisible<CUIMap>());
}

void Leave(PlayingClient& client)
{
    client.Press(Key::Escape);
    client.ChooseInSystemMenu(kLeaveGame);
    EXPECT_TRUE(client.RunUntil([&] { return !client.IsRunning(); }));
    EXPECT_THAT(client.TakeRequests(), Contains("0906"));
}

// Drawing is slow, so each picture has a short visit of its own, with the bar as the server has kept it.
void TakePicture(Size screen, const stand_in::Character& saved, const std::deque<ChatHistoryLine>& said)
{
    PlayingClient client(TestClient::Screen::Real, screen);
    // Hands the client the saved bar in the form of a packet from the server.
    client.Receive("CC 01" + ToHex(saved.quickSlots));
    for (const ChatHistoryLine& line : said)
        g_pChatMgr->AddChatLine(line.kind, line.text, line.colour);

    // These three share the top of the screen.
    g_pUIHandler->GetUIBossNPC_HP()->SetVisible(true);
    g_pUIHandler->GetUIBossNPC_HP()->SetHP(100, 64);
    // Here the text's length is a single byte, 0F for its 15 characters.
    client.Receive("71 0E 04 'Sora' 0F 'Bandits sighted'");
    client.ClickInWorld(g_pLifeEntityMgr->Find(kSora)->GetPosition() + Vector3{0, 1, 0});

    client.Press(Key::Enter);
    client.Type("On my way");
    // The width alone names the picture, as in hud-800, so the sizes in the list must differ in
    // width.
    client.Shot(fmt::format("hud-{}", screen.width));
}

TEST(Journey, Hud)
{
    stand_in::Character saved;
    std::deque<ChatHistoryLine> said;
    {
        PlayingClient client;
        // A fatal failure only leaves the step it happens in. The wrapper ends the whole test,
        // since the next step would start from a wrong state.
        for (const auto step : {FillTheBar, UseTheBar, SwapAndSell, EnterAgain, Talk, CloseFrontToBack})
            ASSERT_NO_FATAL_FAILURE(step(client));
        // Both are copies taken while the client still lives, because they are needed after this
        // block has destroyed it.
        saved = client.OnServer();
        said = g_pChatMgr->GetHistory();
        Leave(client);
    }
    for (const Size screen : {Size{800, 600}, Size{1024, 768}, Size{1920, 1080}})
        TakePicture(screen, saved, said);
}
}  // namespace
