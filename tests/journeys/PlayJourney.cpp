#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "platform/Files.h"
#include "procedures/GameProcCharacterSelect.h"
#include "tests/support/JourneyRecord.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestSkills.h"
#include "ui/J8UIString.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UICharExp.h"
#include "windows/shell/UIHandler.h"
#include "world/ServerList.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/items/DropedItemMgr.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

using namespace sample_skill;

namespace
{
using platform::Key;
using platform::MouseButton;
using stand_in::Role;
using stand_in::Scene;
using testing::Contains;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::StartsWith;

constexpr int kWolf = Scene::kFirstNpc;
constexpr int kSecondWolf = Scene::kFirstNpc + 1;
constexpr int kBanditChief = Scene::kFirstNpc + 4;
constexpr int kFoxSlot = 13;
constexpr int kFreeSlot = 14;
constexpr stand_in::Place kMeadow{233, 282};

// Height is left out: the distance uses x and z alone.
float DistanceTo(stand_in::Place place)
{
    return place.DistanceTo({g_pMyPlayer->GetPosition().x, g_pMyPlayer->GetPosition().z});
}

// A character that is gone counts as dead, because it may be removed before the next look at it.
bool IsDead(int sid)
{
    const CLifeEntity* character = g_pLifeEntityMgr->Find(sid);
    return !character || character->IsDyingOrDead();
}

// Clicks 0.6 above the ground point, on the body instead of the feet. The character must exist and
// be in view; the check on the target catches a click that hit something else.
void Select(PlayingClient& client, int sid)
{
    client.ClickInWorld(g_pLifeEntityMgr->Find(sid)->GetPosition() + Vector3{0, 0.6f, 0});
    ASSERT_EQ(g_pLifeEntityMgr->GetTargetSID(), sid);
}

// Right-clicks the item in the open bag, then closes all windows so that they do not catch later
// clicks meant for the world.
void Wear(PlayingClient& client, int slot)
{
    client.Press(Key::I);
    ASSERT_TRUE(OwnIconAt(slot));
    client.Click(*OwnIconAt(slot), MouseButton::Right);
    client.Frames(2);
    g_pUIHandler->CloseAll();
}

void WalkRoundTheWell(PlayingClient& client)
{
    constexpr stand_in::Place kWell{251, 241};
    constexpr stand_in::Place kBehindIt{251, 247};
    client.Warp({253, 233});
    client.ClickInWorld(OnGround({247, 0, 246}));
    // The condition is asked again as the walk goes on and notes the smallest distance on the way,
    // so a path through the well shows up even if the walk ends in the right place.
    float nearest = DistanceTo(kWell);
    EXPECT_TRUE(client.RunUntil([&] {
        nearest = std::min(nearest, DistanceTo(kWell));
        return !g_pMyPlayer->IsBusy();
    }));
    EXPECT_GT(nearest, 1);
    // The clicked point (247, 246) is about 4.1 from kBehindIt, so the limit of 5 leaves less than
    // one unit for stopping short on the far side.
    EXPECT_LT(DistanceTo(kBehindIt), 5);
    EXPECT_LT(DistanceTo(client.OnServer().place), 1);
}

// Leaves the player in the meadow, where the next step finds the second wolf without a warp of its
// own.
void KillAndLoot(PlayingClient& client)
{
    client.Warp(kMeadow);
    Select(client, kWolf);
    client.Press(Key::Space);
    ASSERT_TRUE(client.RunUntil([] { return IsDead(kWolf); }));
    EXPECT_THAT(client.TakeRequests(), IsSupersetOf({"CF214E", "4100", "FE01", "FE03"}));
    EXPECT_EQ(g_SkillBook.experience, 9470);
    // Gives the window a moment to take over the new experience before its text is read.
    client.RunFor(0.1);
    EXPECT_EQ(g_pUIHandler->GetUICharExp()->GetChildByID<CJ8UIString>("StrExp")->GetString(),
              "Experience 72.11%");

    // One press of F for each of the two things dropped; the wait below ends when both are off the
    // ground.
    for (int item = 0; item < 2; ++item)
    {
        client.RunFor(1.5);
        client.Press(Key::F);
    }
    ASSERT_TRUE(client.RunUntil([] { return !g_pDropedItemMgr->Find(1) && !g_pDropedItemMgr->Find(2); }));
    EXPECT_EQ(g_pMyPlayer->m_llMoney, 12'040);

    // The loot went into the first free slot. Wearing it is checked at three levels: the request,
    // the item slot and the model's clothes part.
    Wear(client, kFreeSlot);
    EXPECT_THAT(client.TakeRequests(), Contains("5903D10700000E000200"));
    ASSERT_TRUE(g_pMyPlayer->GetInvenItem(item_slot::kClothes));
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(item_slot::kClothes)->itemId, sample_item::kJerkin);
    EXPECT_THAT(std::string(g_pMyPlayer->Model().GetPart(body_part::kClothes)->GetFileName()),
                HasSubstr("armour_leather"));
}

// Relies on KillAndLoot having brought the player near the second wolf, which must still be alive.
void CastASkill(PlayingClient& client)
{
    client.RunFor(1);
    Select(client, kSecondWolf);
    g_pMyPlayer->UseSkill(kWillowCut);
    ASSERT_TRUE(client.RunUntil([] { return g_pLifeEntityMgr->Find(kSecondWolf)->GetHP() <= 10; }));
    EXPECT_THAT(client.TakeRequests(), Contains(StartsWith("42")));
    EXPECT_EQ(g_pMyPlayer->GetMP(), g_pMyPlayer->GetMaxMP() - 7);  // as its tooltip says

    client.RunFor(2);
    g_pMyPlayer->UseSkill(kIronVigour);
    client.RunFor(2);
}

// Setting the flag on the server's own figure makes the chief attack, so the player dies in an
// ordinary fight. Reviving must bring back full health and place him at the valley's home.
void DieAndRevive(PlayingClient& client)
{
    client.Warp({174, 219});
    client.server.Current().scene.figures[kBanditChief].provoked = true;
    ASSERT_TRUE(client.RunUntil([] { return g_pMyPlayer->IsDyingOrDead(); }, 15));
    ASSERT_TRUE(client.RunUntil([] { return g_pUIHandler->IsAnyVisible<CUIWarpMenu>(); }));
    client.RunFor(4);
    client.Click("Button_0");
    client.RunFor(1);
    EXPECT_THAT(client.TakeRequests(), Contains("1201"));
    EXPECT_FALSE(g_pMyPlayer->IsDyingOrDead());
    EXPECT_EQ(g_pMyPlayer->GetHP(), g_pMyPlayer->GetMaxHP());
    EXPECT_LT(DistanceTo(Scene::HomeOf(Scene::kValley)), 1);
}

// Drawing is slow, so the pictures have a short visit of their own.
void TakePictures()
{
    PlayingClient client(TestClient::Screen::Real);
    client.RunFor(1.5);
    client.Shot("world");

    client.Warp({233, 286});
    Select(client, kWolf);
    client.Press(Key::Space);
    // Stops while the wolf still has some health, so that the picture falls in the middle of the
    // fight.
    ASSERT_TRUE(client.RunUntil([] { return g_pLifeEntityMgr->Find(kWolf)->GetHP() < 20; }));
    client.Frames(3);
    client.Shot("combat");

    g_pMyPlayer->UseSkill(kFallingStar);
    client.MoveMouse({300, 500});
    client.RunFor(0.5);
    client.Shot("aim");
}

TEST(Journey, Play)
{
    // The client for the pictures is gone when this returns, so the next one starts in a fresh
    // world with its wolves alive.
    TakePictures();

    PlayingClient client;
    EXPECT_EQ(g_pMyPlayer->GetName(), "Haneul");
    EXPECT_TRUE(g_pLifeEntityMgr->FindPlayer(101));

    // The steps share one client and must keep this order. A fatal failure in one ends the test,
    // as later steps would start from a wrong state.
    for (const auto step : {WalkRoundTheWell, KillAndLoot, CastASkill, DieAndRevive})
        ASSERT_NO_FATAL_FAILURE(step(client));
    EXPECT_EQ(client.MessageBoxText(), "");
}

// The shortest and the longest way that the player covers in one frame of a straight walk.
std::pair<float, float> StepsOfAWalk(PlayingClient& client)
{
    // Both calls start from the same place and take the same straight way, so their results can be
    // compared.
    client.Warp({233, 262});
    client.ClickInWorld(OnGround({251, 0, 262}));
    // Ten frames pass first, to keep the start of the walk out of the measurement.
    client.Frames(10);
    std::vector<float> steps;
    for (int frame = 0; frame < 30; ++frame)
    {
        const Vector3 before = g_pMyPlayer->GetPosition();
        client.Frames();
        steps.push_back(before.FlatDistance(g_pMyPlayer->GetPosition()));
    }
    const auto [shortest, longest] = std::ranges::minmax(steps);
    return {shortest, longest};
}

TEST(Journey, AMonthLaterThePlayerWalksAsSmoothly)
{
    // That is 2,592,000 seconds. A time kept in a float moves there in steps of 0.25, far more
    // than a frame, and the player would stand still in some frames and leap in others.
    constexpr double kMonthSeconds = 30.0 * 24 * 3600;
    journey_record::LeaveOut();
    PlayingClient client;
    const auto [shortest, longest] = StepsOfAWalk(client);
    // A shortest step of 0 would mean a frame in which the player did not move.
    EXPECT_GT(shortest, 0);

    client.GetClock().Advance(kMonthSeconds);
    const auto [shortestLater, longestLater] = StepsOfAWalk(client);
    EXPECT_NEAR(shortestLater, shortest, 0.01);
    EXPECT_NEAR(longestLater, longest, 0.01);
}

TEST(Journey, APetComesAlong)
{
    PlayingClient client;
    Wear(client, kFoxSlot);
    client.WalkTo({250, 218});
    client.RunFor(3);
    ASSERT_TRUE(g_pPetMgr->FindBySlot(0));
    EXPECT_LT(g_pPetMgr->FindBySlot(0)->GetPosition().Distance(g_pMyPlayer->GetPosition()), 8);
}

TEST(Journey, APlayerKillingServersRuleHoldsFromTheFirstEntry)
{
    // This client has not started yet, which leaves time to change the table file before it is
    // read.
    OnlineClient client;
    // Makes one zone peaceful: its rule comes after the name, three numbers and a byte.
    const std::string file = "Data\\tb_ZoneTable.tbl", name = "Maple Hollow";
    std::string table = platform::ReadTextFile(file).value();
    // Three numbers of four bytes and one byte make 13 bytes, counted from the end of the name.
    table.at(table.find(name) + name.size() + 3 * sizeof(int32_t) + 1) = 0;
    ASSERT_TRUE(platform::SaveFile(file, table));

    ASSERT_TRUE(client.Start() && client.LogIn());
    // The groups are known after the login and the kind must be set before a server is chosen, so
    // the change belongs between the two.
    for (auto& [key, group] : g_ServerGroups)
        for (auto& [id, server] : group.servers)
            server.kind = GameServer::kPlayerKillingKind;
    ASSERT_TRUE(client.ChooseServer() && client.EnterWorld());

    // No zone may be left peaceful, not even the one whose rule was set to 0 above.
    for (const ZoneTableRow& zone : g_pTableMgr->zones)
        EXPECT_NE(zone.fightKind, 0) << zone.name;
}

// Goes to another zone and back, which also changes servers, then leaves to the character
// selection, enters again and loses the connection. After each change of server,
// client.server.Current() is a different one.
TEST(Journey, Travel)
{
    PlayingClient client;
    client.Warp({330, 230});
    client.OpenByWord("silence");
    client.ClickInWorld(OnGround({341, 0, 230}));
    ASSERT_TRUE(client.AwaitArrival(Scene::kHollow));
    EXPECT_TRUE(client.RunUntil([] { return g_pMyPlayer->m_buffs.empty(); })) << "no state is for good";
    EXPECT_THAT(client.TakeRequests(), IsSupersetOf({"28E9030000", "24"}));
    EXPECT_EQ(client.server.Current().GetRole(), Role::Game);
    EXPECT_LT(DistanceTo(Scene::HomeOf(Scene::kHollow)), 1);

    // The other server can read these requests only with its own key words.
    client.ClickInWorld(OnGround({101, 0, 128}));
    ASSERT_TRUE(client.AwaitArrival(Scene::kValley));
    EXPECT_EQ(client.server.Current().GetRole(), Role::SecondGame);
    EXPECT_EQ(g_pMyPlayer->GetSID(), 8);
    // Clears what was sent on arrival, so that the requests looked at below come from the walk.
    client.server.TakeRequests();
    g_SkillBook.AddArt(art_code::kMovement, kFeatherStep, 2);
    g_pMyPlayer->SetRunLevel(RunLevel::Low, true);
    client.WalkTo({322, 230});
    const std::vector<stand_in::Request> requests = client.server.TakeRequests();
    ASSERT_FALSE(requests.empty());
    EXPECT_TRUE(requests.front().encrypted);

    client.Press(Key::Escape);
    client.ChooseInSystemMenu(2);
    ASSERT_TRUE(
        client.RunUntil([] { return CGameProc::s_pProcActive == CGameProc::s_pProcCharacterSelect; }, 20));
    EXPECT_THAT(client.TakeRequests(), Contains("0909"));

    ASSERT_TRUE(client.EnterWorld() && client.AwaitArrival(Scene::kValley));
    // The player is back where the walk ended and not at the valley's home, so the server kept his
    // place.
    EXPECT_LT(DistanceTo({322, 230}), 2);
    client.server.Current().HangUp();
    ASSERT_TRUE(client.RunUntil([] { return !TestClient::MessageBoxText().empty(); }));
    EXPECT_THAT(client.MessageBoxText(), HasSubstr("connection"));

    // Nothing is left but to read it, whatever the player tries.
    const Vector3 place = g_pMyPlayer->GetPosition();
    client.KeyDown(Key::W);
    client.RunFor(1);
    // Compared exactly: with the connection gone, holding W must not move the player at all.
    EXPECT_EQ(g_pMyPlayer->GetPosition(), place);
    client.Press(Key::Escape);
    EXPECT_FALSE(client.IsRunning());
}
}  // namespace
