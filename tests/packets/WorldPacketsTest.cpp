/*
 * Feeds packets of the game server to the handler and checks what they do to the local player, the
 * entities, the windows and the messages, and which requests they call forth. Handle passes a body
 * straight in and tells how much of it was left unread, so 0 means that the whole body was
 * understood; world.Receive is used where only the effect counts. Each test has a world of its
 * own, but within a test the packets build on each other, so their order matters. TakeRequests
 * empties the list it returns and so also serves to set aside what came earlier.
 */
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "net/EntryWait.h"
#include "net/GameSocket.h"
#include "net/TickEcho.h"
#include "net/commands/SessionCommands.h"
#include "packets/PacketHandler.h"
#include "platform/TcpSocket.h"
#include "procedures/GameProcMain.h"
#include "settings/Account.h"
#include "tests/support/CharacterBodies.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIString.h"
#include "ui/UILoadingDlg.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemIcon.h"
#include "windows/maps/UIMap.h"
#include "windows/quest/UIBossNPC_HP.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UILockInven2.h"
#include "world/CurrentZone.h"
#include "world/Premium.h"
#include "world/SecondInventory.h"
#include "world/WorldChannel.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/flight/BoomObjectMgr.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

namespace
{

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

// Gives the bytes that were left unread, or -1 for a body that was refused.
int Handle(ByteSpan body)
{
    ByteReader in(body);
    g_pPacketHandler->ProcessPacket(in);
    // A refused body is told apart from one that was read but has bytes to spare.
    return in.Failed() ? -1 : static_cast<int>(in.Remaining());
}

int Handle(const std::string& hex)
{
    return Handle(Hex(hex));
}

Bytes StatusBody(const MyStatusBody& status = {})
{
    // Fields that the caller leaves out have the defaults of MyStatusBody, against which the tests
    // check their numbers.
    return ByteWriter().Write(status).Data();
}

std::string HexPoint(const Vector3& point)
{
    // On the wire the height comes last: x, z, y.
    return HexFloat(point.x) + HexFloat(point.z) + HexFloat(point.y);
}

TEST(WorldPackets, TheOwnCharacterFillsThePlayerItsBagAndItsSkillBook)
{
    TestWorld world;
    // The body of the own character leaves the camp alone, as the 1 must still be there
    // afterwards; the camp comes with the status.
    g_pMyPlayer->m_iCamp = 1;
    ASSERT_EQ(Handle(OwnCharacterBody().Data()), 0);

    const CMyPlayer& me = *g_pMyPlayer;
    EXPECT_EQ(std::tuple(me.m_iCamp, me.m_info.standing), std::tuple(1, 5));
    // The packet gives the player a new number. It must be found under 9, still as the same
    // object, and no longer under the old one.
    EXPECT_EQ(g_pLifeEntityMgr->Find(9), &me);
    EXPECT_EQ(g_pLifeEntityMgr->Find(TestWorld::kMySid), nullptr);
    EXPECT_EQ(me.GetName(), "Mina");
    EXPECT_EQ(std::tuple(me.GetLevel(), me.GetHP(), me.GetMaxHP(), me.GetMP()), std::tuple(12, 80, 100, 30));
    EXPECT_EQ(std::tuple(me.GetPosition().x, me.GetPosition().z), std::tuple(100, 120));
    EXPECT_EQ(std::tuple(g_SkillBook.experience, me.m_llMoney, me.m_attributeBonuses[0]),
              std::tuple(500, 10000, 2));
    EXPECT_EQ(g_Premium.abilityRow, 6);
    ASSERT_NE(me.GetInvenItem(11), nullptr);
    EXPECT_EQ(me.GetInvenItem(11)->count, 5);
    ASSERT_NE(me.m_outfit.FindEquipRecord(item_slot::kWeapon), nullptr);
    EXPECT_EQ(me.m_outfit.FindEquipRecord(item_slot::kWeapon)->itemId, 1001);
    EXPECT_EQ(g_SkillBook.GetSkillLevel(7101), 2);
    EXPECT_EQ(g_SkillBook.GetMovementLevel(), 3);
    EXPECT_EQ(g_SecondInventory.money, 300);
    EXPECT_EQ(g_SecondInventory.lockCode, "4711");
    EXPECT_TRUE(g_pMyPlayer->m_bSecondTabOpen);
    EXPECT_THAT(world.TakeRequests(), Contains(StartsWith("7202")));

    // The same character again, now with an empty bag. The potion must be gone, and the weapon's
    // place holds the item 10,000,000 instead of nothing.
    world.Receive(ToHex(OwnCharacterBody{.bag = {}}.Data()));
    EXPECT_EQ(me.GetInvenItem(11), nullptr);
    ASSERT_NE(me.m_outfit.FindEquipRecord(item_slot::kWeapon), nullptr);
    EXPECT_EQ(me.m_outfit.FindEquipRecord(item_slot::kWeapon)->itemId, 10'000'000);
}

TEST(WorldPackets, ACharacterThatIsSentAgainLosesItsOldStates)
{
    TestWorld world;
    // 0x1FA5 is the buff 8101, and 3C gives it 60 seconds.
    world.Receive("4D 02 A51F0000 01 3C000000 01");
    ASSERT_EQ(g_pMyPlayer->m_buffs.size(), 1u);
    g_pMyPlayer->SetRunLevel(RunLevel::High, true);
    world.Receive(ToHex(OwnCharacterBody().Data()));
    EXPECT_TRUE(g_pMyPlayer->m_buffs.empty());

    // The tile may be walked on but has no other flag. If the high run level had outlived the
    // second packet, the move would be refused.
    g_pTerrain->SetTileFlags(50, 50, tile_flag::kWalkable);
    EXPECT_TRUE(g_pMyPlayer->CanMoveTo(GridCell{50, 50}.Centre())) << "it walks, also where nobody may run";
}

TEST(WorldPackets, WhoEntersAsAGiantShrinksBack)
{
    TestWorld world;
    world.Receive(ToHex(OwnCharacterBody{.own = {.fury = 203}}.Data()));
    // Measured while the player is still a giant. The packet below carries the own number 9 and
    // the value 0, which ends it; only the relation of the sizes is checked.
    const float size = g_pMyPlayer->Model().GetScale().y;
    world.Receive("2F FE 0900 00000000");
    EXPECT_LT(g_pMyPlayer->Model().GetScale().y, size);
}

// Entering alone doesn't bring the fox, as the player is too far from it; it appears after the
// player has moved. A change of zone clears it away, and the packet that places the player brings
// it back.
TEST(WorldPackets, TheEntryStocksTheZoneWithItsAnimals)
{
    constexpr int kMeadowFox = 32001;
    TestWorld world;
    world.Receive(ToHex(OwnCharacterBody().Data()));
    EXPECT_FALSE(g_pLifeEntityMgr->Find(kMeadowFox));

    g_pMyPlayer->SetPosition(TestWorld::Near(-20, 60));
    world.Frames(2);
    EXPECT_TRUE(g_pLifeEntityMgr->Find(kMeadowFox));

    // So does each arrival.
    CGameProc::s_pProcMain->ChangeZoneTo(TestWorld::kZoneId);
    world.Frames(2);
    EXPECT_FALSE(g_pLifeEntityMgr->Find(kMeadowFox));
    world.Receive("24" + HexFloat(230) + HexFloat(290));
    EXPECT_TRUE(g_pLifeEntityMgr->Find(kMeadowFox));
}

TEST(WorldPackets, AShopStaysBehindWhenAScrollCarriesThePlayerOff)
{
    TestWorld world;
    // Places the player at a distance from the starting point and tells whether the shop is still
    // open. The short way has to come first, since the long one closes the window.
    const auto carry = [&](float way) {
        const Vector3 there = TestWorld::Near(way, 0);
        world.Receive("24" + HexFloat(there.x) + HexFloat(there.z));
        return g_pUIHandler->IsAnyVisible<CUIItemShop>();
    };
    g_pUIHandler->ShowItemShop(true);
    EXPECT_TRUE(carry(3));
    EXPECT_FALSE(carry(40));
}

// The packet carries just x and z, so the height has to come from where the player was. At this
// one spot there are two levels, the deck and the ground below it, and each must be kept.
TEST(WorldPackets, OneIsRevivedOnTheBridgeWhereOneFell)
{
    constexpr float kX = 300;
    constexpr float kZ = 230;
    TestWorld world;
    const float deck = g_pShapeMgr->GetHeight({kX, 0, kZ}, 100);
    g_pTerrain->SetTileFlags(CJ8TileMap::IndexOf(kX), CJ8TileMap::IndexOf(kZ),
                             tile_flag::kWalkable | tile_flag::kTwoLevels);
    for (const float before : {deck, g_pTerrain->GetHeight(kX, kZ)})
    {
        g_pMyPlayer->Teleport({kX, before, kZ});
        world.Receive("24" + HexFloat(kX) + HexFloat(kZ));
        EXPECT_EQ(g_pMyPlayer->GetPosition().y, before);
    }
}

TEST(WorldPackets, AnImpossibleCharacterEndsTheClient)
{
    // One body for each rule: a name must not be empty, hold a space or have 21 letters, class and
    // level must not be 0, and the bag can't have more items than there are places.
    const OwnCharacterBody bodies[] = {
        {.name = ""},
        {.name = "a b"},
        {.name = "abcdefghijklmnopqrstu"},
        {.own = {.classCode = 0}},
        {.own = {.level = 0}},
        {.bag = std::vector<ItemFields>(item_slot::kCount + 1)},
    };
    for (const OwnCharacterBody& body : bodies)
    {
        // A new world for every body, since the client is ended by each. The player's number must
        // be the old one, so nothing of the body may have been applied.
        TestWorld world;
        Handle(body.Data());
        EXPECT_THAT(world.SystemMessages(), ElementsAre(HasSubstr("cannot exist")));
        EXPECT_EQ(g_pMyPlayer->GetSID(), TestWorld::kMySid);
    }
}

// Every body is cut at every length short of the whole, and each piece must be refused. A handler
// that applied its fields while still reading would leave traces, which the checks at the end
// would find.
TEST(WorldPackets, ShortOrSenselessBodiesChangeNothing)
{
    TestWorld world;
    const Vector3 start = g_pMyPlayer->GetPosition();
    const std::string point = HexPoint(world.Near(4, 4));
    const std::string whole[] = {ToHex(OwnCharacterBody().Data()),
                                 ToHex(StatusBody()),
                                 "01 07 0A00 02" + point + "0900 01000000 02000000",
                                 "73 02" + point,
                                 "13 0004000000000000 00000000",
                                 "22 0800 01" + point + point + "00008040"};
    for (const std::string& hex : whole)
    {
        const Bytes body = Hex(hex);
        for (size_t size = 1; size < body.size(); ++size)
            ASSERT_EQ(Handle(ByteSpan(body).first(size)), -1) << hex.substr(0, 2) << " cut to " << size;
    }
    // These are long enough but make no sense: a zone FA, a coordinate that is not a number
    // (7FC00000), an infinite one (7F800000), an experience with nothing but the sign bit set,
    // which is the lowest 64-bit value, and a port of 0x10000 = 65536, one more than 16 bits can
    // hold.
    for (const std::string& hex : {"73 FA" + point, std::string("73 02 0000C07F 00000000 00000000"),
                                   std::string("24 0000807F 00000000"), "13" + HexZeros(7) + "80 00000000",
                                   std::string("09 07 00 01 'h' 00000100")})
        EXPECT_EQ(Handle(hex), -1) << hex;

    EXPECT_EQ(g_pMyPlayer->GetSID(), TestWorld::kMySid);
    EXPECT_EQ(g_pMyPlayer->GetPosition(), start);
    EXPECT_THAT(world.SystemMessages(), IsEmpty());
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST(WorldPackets, TheStatusReachesThePlayer)
{
    TestWorld world;
    CMyPlayer& me = *g_pMyPlayer;
    // The standing isn't part of the status, so the 700 must survive, while the camp is set to 5.
    // With the body of the own character it's the other way round.
    me.m_info.standing = 700;
    ASSERT_EQ(Handle(StatusBody()), 0);
    EXPECT_EQ(std::tuple(me.m_iCamp, me.m_info.standing), std::tuple(5, 700));
    EXPECT_EQ(std::tuple(me.GetLevel(), me.GetMaxHP(), me.GetMaxMP()), std::tuple(20, 200, 150));
    EXPECT_EQ(std::tuple(g_SkillBook.experience, me.m_info.nextLevelExperience), std::tuple(800, 2000));
    EXPECT_EQ(std::tuple(me.m_fBaseWalkSpeed, me.m_fBaseRunSpeed, me.m_wAttackSpeed), std::tuple(5, 9, 1200));
    EXPECT_EQ(std::tuple(me.m_status.attackMax, me.m_attributeBonuses[0]), std::tuple(17, -5));
    EXPECT_EQ(me.m_skillDamage.damageScale2, 2);
    EXPECT_FLOAT_EQ(me.m_armourPercent, 13);

    constexpr uint8_t kInvisible = 2, kQuiet = 3, kReturning = 12, kBlinking = 4;
    // Switches on the aura of level 200, the faint look of an invisible game master and the hold
    // on movement, all in one packet.
    Handle(StatusBody({.level = 200,
                       .gameMasterMode = kInvisible,
                       .attributes = {{{30, 25}, {0, 20'000}}},
                       .state = kReturning}));
    EXPECT_NE(me.GetStateFX(StateSlot::AuraLevel200), nullptr);
    EXPECT_FLOAT_EQ(me.GetAlpha(), 0.2f);
    EXPECT_TRUE(me.IsMovementHeld());
    EXPECT_FLOAT_EQ(me.m_armourPercent, 90);

    // The next status names none of these, and all must be undone: a status describes the whole
    // state, not a change of it.
    Handle(StatusBody({.gameMasterMode = kQuiet, .skillReach = 1.5f, .state = kBlinking}));
    EXPECT_EQ(me.m_fSkillAreaBonus, 1.5f);
    EXPECT_EQ(me.GetStateFX(StateSlot::AuraLevel200), nullptr);
    EXPECT_FLOAT_EQ(me.GetAlpha(), 1);
    EXPECT_FALSE(me.IsMovementHeld());
    EXPECT_TRUE(me.m_bBlink);
}

TEST(WorldPackets, TheBagTellsWhatKeepsItsSecondTabOpen)
{
    TestWorld world;
    // The line belongs to the window and stays the same object, so its text can be read again
    // after the second packet.
    const auto* state = g_pUIHandler->GetInventory()->GetChildByID<CJ8UIString>("String_5");
    Handle(OwnCharacterBody().Data());
    EXPECT_NE(state->GetString(), "Open with premium");
    Handle(StatusBody());
    EXPECT_EQ(state->GetString(), "Open with premium");
}

// A place outside the map must neither revive nor move the player, but it still has to be
// confirmed. The second place is a good one and does both.
TEST(WorldPackets, ARelocationRevivesAndIsConfirmed)
{
    TestWorld world;
    CMyPlayer& me = *g_pMyPlayer;
    const Vector3 place = world.Near(2, 2);
    me.m_lifeState = LifeState::Dead;
    g_EntryWait.awaitsAnswer = true;

    Handle("24" + HexFloat(-50) + HexFloat(10));
    EXPECT_TRUE(me.IsDyingOrDead());
    EXPECT_THAT(world.TakeRequests(), Contains("24"));

    Handle("24" + HexFloat(place.x) + HexFloat(place.z));
    EXPECT_THAT(world.TakeRequests(), ElementsAre("24"));
    // The life state isn't read right after the packet; the player gets half a second to come
    // round.
    world.RunFor(0.5);
    EXPECT_TRUE(me.IsLifeNormal());
    EXPECT_TRUE(me.GetPosition().IsNear(place));
}

TEST(WorldPackets, AZoneEntryRenumbersAndMovesThePlayer)
{
    TestWorld world;
    CMyPlayer& me = *g_pMyPlayer;
    const Vector3 place = world.Near(4, 2);
    const std::string zone = fmt::format(" {:02X} ", me.GetZoneId());
    world.AddPlayer(8, world.Near(2, 0));

    g_strSessionKey = "key";
    g_LauncherServer.id = 0x0102;
    ASSERT_EQ(Handle("73" + zone + HexPoint(place)), 0);
    // The answer holds the server's number 0x0102 as 02010000, two zero bytes, the length 3 and
    // the letters of the key. Player 8 belonged to the old surroundings and must be gone.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("73020100000000036B6579"));
    EXPECT_EQ(g_pLifeEntityMgr->Find(8), nullptr);
    EXPECT_EQ(me.GetPosition().Flat(), place.Flat());

    g_EntryWait.zoneRequestSent = true;
    // Here the packet brings a new number, 0C00 or 12, and answers the zone request, so the flag
    // has to be cleared. Places are compared without their height, which the packet gives as that
    // of another ground.
    ASSERT_EQ(Handle("01 07 0A00" + zone + HexPoint(world.Near(0, 0)) + "0C00 01000000 02000000"), 0);
    EXPECT_EQ(g_pLifeEntityMgr->Find(12), &me);
    EXPECT_EQ(g_pLifeEntityMgr->Find(TestWorld::kMySid), nullptr);
    EXPECT_EQ(me.GetPosition().Flat(), world.Near(0, 0).Flat());
    EXPECT_FALSE(g_EntryWait.zoneRequestSent);
}

TEST(WorldPackets, ANewZoneShowsOnlyOnceThePlayerHasBeenPlacedInIt)
{
    TestWorld world;
    const std::string point = HexPoint({100, 0, 120});
    // Goes through a move to another zone, an entry and a move again. After each the loading
    // screen must stand even after a second, until the packet that places the player arrives.
    for (const std::string& entry :
         {"73 03" + point, "01 07 0A00 02" + point + "0700 01000000 02000000", "73 03" + point})
    {
        world.Receive(entry);
        world.RunFor(1);
        EXPECT_FALSE(g_EntryWait.IsWorldShown());
        EXPECT_TRUE(CUILoadingDlg::Shared().IsVisible());

        world.Receive("24" + HexFloat(100) + HexFloat(120));
        EXPECT_TRUE(g_EntryWait.IsWorldShown());
        EXPECT_FALSE(CUILoadingDlg::Shared().IsVisible());
        // The height sent was 0; the player must stand on the ground of the zone it is in now.
        EXPECT_EQ(g_pMyPlayer->GetPosition().y, OnGround(g_pMyPlayer->GetPosition()).y);
    }
}

// Text is begun before the zone changes, and three kinds of input come behind the loading screen:
// typed letters, keys pressed and released, and keys that are still held when the world appears.
// None of it may take effect later, except that a held movement key works on.
TEST(WorldPackets, WhatIsPressedBehindTheLoadingScreenDoesNothing)
{
    using Key = TestClient::Key;
    TestWorld world;
    world.Press(Key::Enter);
    world.Type("Hel");
    world.Receive("73 03" + HexPoint({100, 0, 120}));
    world.TakeRequests();
    world.Type("lo");
    for (const Key key : {Key::Enter, Key::I})
        world.Press(key);
    for (const Key key : {Key::Enter, Key::F9, Key::W})
        world.KeyDown(key);
    // The begun chat line wasn't sent by Enter either.
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    world.Receive("24" + HexFloat(100) + HexFloat(120));
    world.KeyUp(Key::Enter);
    world.KeyUp(Key::F9);
    world.Frames(2);
    ASSERT_TRUE(g_pFocusedEdit);
    EXPECT_EQ(g_pFocusedEdit->GetString(), "Hel") << "what has been begun goes on";
    EXPECT_TRUE(g_bShowUI);
    EXPECT_FALSE(g_pUIHandler->GetInventory()->IsVisible());
    // Leaves the edit, which would otherwise keep the W for itself. The key has been down since
    // the loading screen and must move the player without being pressed again.
    world.Press(Key::Escape);
    const Vector3 start = g_pMyPlayer->GetPosition();
    world.RunFor(1);
    EXPECT_GT(g_pMyPlayer->GetPosition().Distance(start), 1) << "the way of the key that is still held";
}

// The number from the summons goes back with the answer, after a 1 for yes or a 0 for no. The
// first box is answered by hand; the second is left alone and must still be there after 59 seconds
// but not after 61.
TEST(WorldPackets, ASummonsIsAnsweredByThePlayerOrDeclinedAfterAMinute)
{
    TestWorld world;
    world.Receive("76 01 0700 03 4A696E");
    g_pMsgBox->Close(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("7602010700"));

    world.Receive("76 01 0800 03 4A696E");
    world.RunFor(59);
    EXPECT_TRUE(g_pMsgBox->IsVisible());
    world.RunFor(2);
    EXPECT_FALSE(g_pMsgBox->IsVisible());
    EXPECT_THAT(world.TakeRequests(), ElementsAre("7602000800"));
}

TEST(WorldPackets, ProtectionWaitsWhilePlayersFightEachOther)
{
    TestWorld world;
    // Turns zone 3 into a battle zone, while zone 2 stays as it is.
    g_pTableMgr->zones.Find(3)->zoneType = ZoneType::Battle;
    const auto enter = [&](const std::string& zone) {
        world.Receive("73" + zone + HexPoint({100, 0, 120}));
        world.Receive("24" + HexFloat(100) + HexFloat(120));
    };
    const auto isProtected = [] { return g_pMyPlayer->HasBuff(BuffKind::Protection); };

    // Protection can end in two ways: by its own packet, or by being given again with FFFFFFFF,
    // which is -1, as its time. Both must also end one that is merely waiting.
    for (const char* end : {"4D 03 A81F0000", "4D 02 A81F0000 01 FFFFFFFF 01"})
    {
        enter("03");
        world.Receive("4D 02 A81F0000 01 3C000000 01");
        EXPECT_FALSE(isProtected());
        // The time is changed while the buff waits. 1E is 30, and these 30 seconds, not the first
        // 60, must be there when it takes effect in zone 2.
        world.Receive("4D 00 A81F0000 1E000000");
        enter("02");
        ASSERT_TRUE(isProtected());
        EXPECT_EQ(g_pMyPlayer->FindBuff(BuffKind::Protection)->seconds, 30);

        enter("03");
        EXPECT_FALSE(isProtected());
        world.Receive(end);
        enter("02");
        EXPECT_FALSE(isProtected());
    }
}

TEST(WorldPackets, APlayerIsSeenOnItsWayWhateverItsPace)
{
    TestWorld world;
    // The way is 8 long and the speed is the float 4, so three seconds are enough for it. The
    // player is deleted after each mode and starts the next one fresh.
    for (const char* mode : {"01", "02", "03", "04"})
    {
        CPlayer& player = world.AddPlayer(8, world.Near(2, 0));
        Handle(std::string("22 0800") + mode + HexPoint(world.Near(2, 0)) + HexPoint(world.Near(2, 8)) +
               "00008040 00 00");
        world.RunFor(3);
        EXPECT_LT(player.GetPosition().FlatDistance(world.Near(2, 8)), 1) << mode;
        g_pLifeEntityMgr->Delete(8);
    }
}

// While someone is on its way, another report may name a starting point that lies behind the place
// where it is seen. It must go on from where it is: after the next frame it has to be further on,
// not thrown back by 1 or even 6. Players and pets report in different packets and are both tried.
TEST(WorldPackets, AReportThatTookLongerMakesNobodyHop)
{
    TestWorld world;
    const std::pair<const CLifeEntity*, std::string> movers[] = {
        {&world.AddPlayer(8, world.Near(2, 0)), "22 0800 01"},
        {&world.AddPet(2508, 6001, world.Near(2, 0)), "33 CC09 01"},
    };
    for (const auto& [mover, head] : movers)
    {
        const std::string rest = HexPoint(world.Near(2, 16)) + "00008040 00 00";
        Handle(head + HexPoint(world.Near(2, 0)) + rest);
        world.RunFor(1);
        for (const float late : {1.0f, 6.0f})
        {
            const float before = mover->GetPosition().z;
            // Takes the present place less the lag as the reported start; the goal stays the same.
            Handle(head + HexPoint({mover->GetPosition().x, 0, before - late}) + rest);
            world.Frames();
            EXPECT_GT(mover->GetPosition().z, before) << head << " " << late;
        }
    }
}

TEST(WorldPackets, AFollowerWalksAfterTheOneWhoMoves)
{
    TestWorld world;
    const CPlayer& leader = world.AddPlayer(8, world.Near(2, 0));
    g_pMyPlayer->m_iFollowSid = 8;

    // Start and goal are the same, so the leader doesn't move and there is nothing to follow.
    Handle("22 0800 01" + HexPoint(world.Near(2, 0)) + HexPoint(world.Near(2, 0)) + "00000000 00 00");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    EXPECT_EQ(Handle("22 0800 01" + HexPoint(world.Near(2, 0)) + HexPoint(world.Near(8, 0)) + "00008040"), 0);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("22")));
    world.RunFor(4);
    EXPECT_NEAR(leader.GetPosition().x, world.Near(8, 0).x, 1.1);
    // The follower stops about 2 short of its leader: 8 - 2 = 6. The later checks for 14 and 28
    // rest on the same gap.
    EXPECT_NEAR(g_pMyPlayer->GetPosition().x, world.Near(6, 0).x, 1.1);

    // It goes on, and stops half way.
    Handle("22 0800 01" + HexPoint(world.Near(8, 0)) + HexPoint(world.Near(24, 0)) + "00008040 00 00");
    // At a speed of 4, two seconds bring the leader from 8 to 16, half way to 24. The report that
    // follows has this place as both start and goal, which makes it stop.
    world.RunFor(2);
    const std::string stop = HexPoint(leader.GetPosition());
    Handle("22 0800 01" + stop + stop + "00008040 00 00");
    world.RunFor(4);
    EXPECT_NEAR(leader.GetPosition().x, world.Near(16, 0).x, 1.1);
    EXPECT_NEAR(g_pMyPlayer->GetPosition().x, world.Near(14, 0).x, 1.1);

    // Another kind of movement, told by packet 35 and with a speed of 8, must be followed as well.
    Handle("35 0800 04" + stop + HexPoint(world.Near(30, 0)) + "00000041 00");
    world.RunFor(5);
    EXPECT_NEAR(g_pMyPlayer->GetPosition().x, world.Near(28, 0).x, 1.1);

    // The leader walks off towards 10, and the follower must stay at 28. One reason is set at a
    // time, so that each is shown to be enough.
    const auto expectStay = [&](const char* reason) {
        Handle("22 0800 01" + HexPoint(leader.GetPosition()) + HexPoint(world.Near(10, 0)) + "00008040");
        world.RunFor(2);
        EXPECT_NEAR(g_pMyPlayer->GetPosition().x, world.Near(28, 0).x, 1.1) << reason;
    };
    g_pMyPlayer->m_bMeditating = true;
    expectStay("it sits");
    g_pMyPlayer->m_bMeditating = false;
    g_pUIHandler->GetUIItemExchange()->SetVisible(true);
    expectStay("it trades");
}

// The tree fills the cell next to the leader's place, on the side from which the follower comes
// along the same z. The straight way is thus blocked at its very end.
TEST(WorldPackets, AFollowerComesUpToALeaderWhoStopsBehindATree)
{
    TestWorld world;
    const Vector3 stop = GridCellCentre(world.Near(6, 2));
    world.AddPlayer(8, world.Near(6, -4));
    const GridCell tree = GridCell::Of(stop) + GridCell{-1, 0};
    g_pTerrain->SetTileFlags(tree.x, tree.z, 0);
    g_pMyPlayer->Teleport(GridCellCentre(world.Near(-6, 2)));
    g_pMyPlayer->m_iFollowSid = 8;

    Handle("22 0800 01" + HexPoint(world.Near(6, -4)) + HexPoint(world.Near(6, 24)) + "00008040 00 00");
    world.RunFor(0.3);
    // Corrects the leader, who had set out for a point far beyond, to the place behind the tree.
    Handle("22 0800 01" + HexPoint(stop) + HexPoint(stop) + "00008040 00 00");
    world.RunFor(6);
    EXPECT_LT(g_pMyPlayer->GetPosition().FlatDistance(stop), 3);
}

void MoveTo(platform::TcpListener& server)
{
    // A real listener on a free port of this machine, so that the client's connection attempt has
    // somebody to reach. The caller owns it and has to keep it for as long as the connection is
    // needed.
    ASSERT_TRUE(server.Listen());
    const ByteWriter body =
        Request(Command::Session, SessionSub::MoveServer).U8(0).Text8("127.0.0.1").U32(server.Port());
    Handle(body.Data());
}

// The client is waiting for a portal, which otherwise holds requests back. The request for the
// zone must still go out, and again on the second server, although the first has never answered.
TEST(WorldPackets, EveryServerThatThePlayerIsSentToIsAskedForTheZone)
{
    TestWorld world;
    platform::TcpListener servers[2];
    g_EntryWait.AwaitPortal();
    for (platform::TcpListener& server : servers)
    {
        MoveTo(server);
        EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("0107")));
    }
}

// The zone may be the same on the next one, where somebody else has the number.
TEST(WorldPackets, WhoIsMetOnOneServerStaysBehindThere)
{
    TestWorld world;
    platform::TcpListener server;
    // Player 101 is 0x65, hence the 6500 in the packets.
    world.AddPlayer(101, TestWorld::Near(1, 1));
    world.Receive("2A 01 6500");                    // asks for a duel
    world.Receive("A4 01 0A00 6500");               // and for a game
    world.Receive("3C 01 0000 64000000 32000000");  // beside a boss
    g_pMyPlayer->m_duel.running = true;             // with yet another
    world.TakeRequests();

    MoveTo(server);
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUIBossNPC_HP>() || g_pMyPlayer->m_duel.running);
    // Both offers are turned down before the zone is asked for. Behind that request the number 101
    // could mean someone else.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A402006500", "2A02650000", StartsWith("0107")));
}

TEST(WorldPackets, ACharacterThatIsTakenInElsewhereIsBroughtThere)
{
    TestWorld world;
    // The character's own zone is already 3 when the move to zone 3 arrives. It must still count
    // as a journey there and not as one within the zone.
    world.Receive(ToHex(OwnCharacterBody{.own = {.zone = 3}}.Data()));
    world.Receive("73 03" + HexPoint({100, 0, 120}));
    EXPECT_EQ(g_iEnterZoneID, 3);
}

// The cases run in one world and build on each other. The experience is sent as a total: 0x4D2 is
// 1,234 and gives a message for the gain from 0, the same total again gives none, and 0x4C8, which
// is 1,224, means a loss of 10.
TEST(WorldPackets, RepliesBecomeTheirMessages)
{
    const std::string potions = " B90B0000 00 00 0500 0B00" + HexZeros(34);
    // The player called %n must appear as written, without being taken for a placeholder. Of the
    // amounts in the long reward, 1,000 and 500 are gains, while D007, 2,000, is the money the
    // player then has. 3D is 61 seconds, shown as 1min1s. The last case closes the connection and
    // so has to stay last.
    const std::pair<std::string, std::vector<std::string>> cases[] = {
        {"13 D204000000000000 00000000", {"You gain 1,234 experience."}},
        {"13 D204000000000000 00000000", {}},
        {"13 C804000000000000 00000000", {"You lose 10 experience."}},
        {"28 FE000000", {}},
        {"28 05000000", {"Your level is too low for this portal."}},
        {"50 03 0A00", {}},
        {"1A 3B08", {"The portal is closed."}},
        {"40 01 02 '%n' 04 'Wolf' 01", {"%n has defeated Wolf "}},
        {"40 02 01 03 'Ann' 04 'Fort'", {"Ann has led the second faction to victory at Fort"}},
        {"BA 24CB0000 03 00 01 'a' 01 'b'", {" a b"}},
        {"BA 24CB0000 03 01 'a' 00 01 'b'", {"a b"}},
        {"BA 24CB0000 01 00", {}},
        {"BB 02 0000", {"You cannot go there."}},
        {"BB 02 0100 3D000000", {"You can go there in 1min1s."}},
        {"10 0700", {"You have reached a new level."}},
        {"59 08 0A00" + potions + "E8030000 F401000000000000 D007000000000000 05000000 FDFFFFFF",
         {"+ Red Potion", "You have gained 1,000 experience.", "You have gained 500 coins.",
          "Your fame has risen by 5.", "Your merit has fallen by 3."}},
        {"59 19 0A00 0B00 00000000", {"The time of Red Potion has run out."}},
        {"59 26 0A00 B90B0000 0500", {"You have received Red Potion 5."}},
        {"76 02 00 04'Sora'", {"Sora does not follow your call."}},
        {"76 02 01 00", {"Your call has been answered."}},
        {"A2 08 00", {"There was no second prize."}},
        {"A2 08 01 B90B0000", {"And a second prize: [Red Potion] "}},
        {"C0 04 0000000000 02", {"You are on different sides."}},
        {"77 01 0700", {"The server has closed the connection. Code: 7 "}},
    };
    TestWorld world;
    Messages messages;
    g_SkillBook.experience = 0;
    for (const auto& [body, expected] : cases)
    {
        // 0 also shows that no byte of the reply was left over.
        EXPECT_EQ(Handle(body), 0) << body;
        EXPECT_EQ(messages.Take(), expected) << body;
    }
    EXPECT_EQ(g_pMyPlayer->m_llMoney, 2000) << "as the reward has left it";
    EXPECT_TRUE(g_bDisconnected);
}

TEST(WorldPackets, SystemPacketsNameTheWorldLaunchFireworksAndCheckTheTime)
{
    TestWorld world;
    // The first packet has to end this wait.
    g_EntryWait.awaitsSystemPacket = true;
    EXPECT_EQ(Handle("72 01 03 04 'Jade' 02  0100 0200 0300 0400 0500 0600 0000  0700 0800 0900"), 0);
    EXPECT_EQ(g_WorldChannel.worldName, "Jade");
    EXPECT_FALSE(g_EntryWait.awaitsSystemPacket);

    // The same channel of another world.
    EXPECT_EQ(Handle("72 01 04 04 'Opal' 02  0100 0200 0300 0400 0500 0600 0000  0700 0800 0900"), 0);
    // World number and name differ, the channel doesn't. The map must take up the new name even
    // so.
    EXPECT_EQ(g_pUIHandler->GetUIMap()->GetChildByID<CJ8UIString>("Text_Channel")->GetString(), "Opal");

    EXPECT_EQ(Handle("72 09 0800" + HexPoint(world.Near(3, 0)) + "2C01 01" + HexZeros(32 + 104)), 0);
    EXPECT_EQ(g_pBoomObjectMgr->GetCount(), 1u);

    world.TakeRequests();
    // The values are 100, 105 and 110. Neither the first nor the one 5 later is echoed; the one
    // that is 10 past the first goes back.
    for (const std::string value : {"64", "69", "6E"})
        Handle("72 0E" + value + "000000 0A00");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("720E6E0000000A00"));
}

}  // namespace
