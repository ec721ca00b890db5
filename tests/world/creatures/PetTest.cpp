/*
 * Checks how pets and companions are created, follow, fight, use skills, change shape and show
 * their plates. A fighter is driven from both sides: the world runs until the pet sends a request,
 * which is compared as hex text, and the server's answer is played back through SetAction or a
 * received message. Taking the requests empties the queue, so many tests discard what was sent
 * before the step they look at. The local player's mode, camp and selection decide whom a pet
 * fights, and the terrain's tile flags decide where it can go. Two plain tables, for threats and
 * for timed events, are tested without a world.
 */
#include "base/Clock.h"
#include "base/Random.h"
#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "engine/core/CameraState.h"
#include "engine/fx/J8FXManager.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/Tile.h"
#include "tests/support/Hex.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIString.h"
#include "world/OwnPet.h"
#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/SkillArea.h"
#include "world/creatures/CompanionMgr.h"
#include "world/creatures/FighterPet.h"
#include "world/creatures/PetMgr.h"
#include "world/flight/Missile.h"
#include "world/flight/MissileMgr.h"
#include "world/items/DropedItemMgr.h"
#include "world/items/ItemInstance.h"
#include "world/items/ItemSlots.h"
#include "world/movement/WorldHeight.h"
#include "world/overhead/OverheadLabel.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

#include <gmock/gmock.h>

#include <climits>

namespace
{
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

constexpr int kMe = TestWorld::kMySid;
// A pet's sid ends in its owner's: 2507, 5007 and 17507 belong to the local player, 7, and 2508 to
// player 8.
constexpr int kMine = TestWorld::kMyPetSid, kMySecond = 5007, kForeign = 2508, kMyCompanion = 17507;
constexpr int kFox = 6001, kMount = 6002, kWolf = 6003, kCub = 6004, kWarWolf = 6005;
// In the requests these appear with the low byte first: 20001 is 214E and 20002 is 224E.
constexpr int kFoe = 20001, kSecondFoe = 20002;
constexpr int kBite = 7901;
constexpr int kBandit = 2001, kArcher = 2002;

std::string Float(float value)
{
    // Gives the value's bytes in the order they have in memory, which is how they stand in a
    // request.
    return ToHex({reinterpret_cast<const uint8_t*>(&value), sizeof value});
}

// A request to run, whose end has whatever height the ground has there.
auto Runs(const Vector3& from, float x, float z, float speed)
{
    // Hex text contains no characters special to a pattern, so positions and numbers can be put in
    // as they are. The eight open places are one float, the height.
    return testing::MatchesRegex("11CB0902" + HexOf(from) + Float(x) + Float(z) + ".{8}" + Float(speed) +
                                 "00");
}

// Each world loads its own tables, so a test may change them.
template <class Row>
Row& Changing(const Row* row)
{
    return const_cast<Row&>(*row);
}

Vector3 At(float x, float z)
{
    // The height given here is replaced by the ground's, so places made this way can be compared
    // with where a pet stands.
    return OnGround({x, 0, z});
}

// The local player stands at (250, 230) and faces +z.
struct Pets : testing::Test
{
    // Nobody fights in the village.
    Pets()
    {
        // A tile is two units wide, so columns 115 to 134 and rows 110 to 119 cover x from 230 to
        // 270 and z from 220 to 240. Setting the flags to walkable alone removes whatever else the
        // tiles had.
        for (int column = 115; column < 135; ++column)
        {
            for (int row = 110; row < 120; ++row)
                g_pTerrain->SetTileFlags(column, row, tile_flag::kWalkable);
        }
    }

    CFighterPet& AddFighter(int sid, int tid, const Vector3& position)
    {
        // A template that is no fighter makes the cast throw, which ends the test at once instead
        // of giving a bad reference.
        return dynamic_cast<CFighterPet&>(world.AddPet(sid, tid, position));
    }

    // Runs until something is sent.
    std::vector<std::string> NextRequests(double seconds = 3)
    {
        // Looking for requests also takes them away, so the condition tests what it already has
        // before it asks again; otherwise a later look could overwrite the find. If the time runs
        // out, the result is empty.
        std::vector<std::string> sent;
        (void)world.RunUntil([&] { return !sent.empty() || !(sent = PetRequests()).empty(); }, seconds);
        return sent;
    }

    std::vector<std::string> PetRequests()
    {
        std::vector<std::string> sent = world.TakeRequests();
        // The sid follows the first byte, and CB09 is 2507 with its low byte first, so the
        // requests of the local player's first pet are kept. The length is checked first, as
        // shorter bodies have no sid to compare.
        std::erase_if(sent,
                      [](const std::string& body) { return body.size() < 6 || body.substr(2, 4) != "CB09"; });
        return sent;
    }

    static std::string NameOn(const CCreature& creature)
    {
        return creature.GetPlate()->GetChildByID<CJ8UIString>("Text_1")->GetString();
    }

    TestWorld world;
};

TEST_F(Pets, AFighterFollowsFindsATargetClosesInAttacksAndReturns)
{
    // A following pet takes its owner's speed, 6; closing in on a foe it runs at its own, 7.
    g_pMyPlayer->m_fMoveSpeed = 6;
    CFighterPet& fox = AddFighter(kMine, kFox, At(241, 231));
    const Vector3 start = fox.GetPosition();

    // Three units from its owner, turned by 252.57 degrees, is (247.14, 229.10).
    EXPECT_THAT(NextRequests(), ElementsAre("20CB0907000700", Runs(start, 247, 229, 6)));
    world.RunFor(2);
    // The spot worked out above lies in tile 123, 114 and is moved to that tile's centre: 2 × 123
    // + 1 is 247 and 2 × 114 + 1 is 229.
    EXPECT_EQ(fox.GetPosition().Flat(), (Vector3{247, 0, 229}));
    // Drops what the run itself sent, so that the silence checked next is that of a pet already at
    // heel.
    PetRequests();
    EXPECT_THAT(NextRequests(1), IsEmpty());

    CHumanEntity& bandit = world.AddNpc(kFoe, kBandit, At(255, 229));
    EXPECT_THAT(NextRequests(1), IsEmpty()) << "it only defends";
    fox.SetMode(PetMode::Hunt);
    const Vector3 heel = fox.GetPosition();
    EXPECT_THAT(NextRequests(), ElementsAre(Runs(heel, 253, 229, 7)));
    // It stops one tile short of the foe at 255. Stopping on the exact number is what lets x be
    // compared with ==.
    ASSERT_TRUE(world.RunUntil([&] { return fox.GetPosition().x == 253; }));
    PetRequests();

    // Always the second of its three attacks. The rest of the world draws from the same numbers.
    world.beforeFrame = [] { Random::Script(std::vector(10'000, 1)); };
    // The request holds the pet, 2507, and the target, 20001, and then the attack that was drawn.
    EXPECT_THAT(NextRequests(), ElementsAre("C1CB09214E0101"));
    // The next blow may not come within 0.7 seconds but must come within 1.1, so this fences in
    // the cool-down.
    EXPECT_THAT(NextRequests(0.7), IsEmpty());
    EXPECT_THAT(NextRequests(0.4), ElementsAre("C1CB09214E0101"));

    // The server's answer.
    ASSERT_TRUE(g_pPetMgr->SetAction(kMine, {ActionType::MeleeAttack, kFoe}));
    EXPECT_EQ(fox.GetClip(), 6);
    EXPECT_TRUE(world.RunUntil([&] { return bandit.GetClip() == npc_clip::kHit; }));

    g_pLifeEntityMgr->Delete(kFoe);
    // The same angle and distance from the new place give (241.14, 229.10), and so the tile centre
    // 241, 229. With the foe gone, the speed is the owner's again.
    g_pMyPlayer->SetPosition(At(244, 230));
    PetRequests();
    const Vector3 fightingPlace = fox.GetPosition();
    EXPECT_THAT(NextRequests(), ElementsAre(Runs(fightingPlace, 241, 229, 6)));
    EXPECT_EQ(fox.GetTargetSID(), kNoSid);
}

TEST_F(Pets, AFighterComesToWhereThereIsRoomBesideItsOwner)
{
    g_pTerrain->SetTileFlags(123, 114, 0);  // where it would stand
    g_pMyPlayer->m_fMoveSpeed = 6;
    const Vector3 start = AddFighter(kMine, kFox, At(241, 231)).GetPosition();
    // This is the centre of tile 126, 115, on the other side of the owner, taken because the usual
    // tile cannot be stood on.
    EXPECT_THAT(NextRequests(), ElementsAre("20CB0907000700", Runs(start, 253, 231, 6)));
}

TEST_F(Pets, AHunterIsNotHeldUpByAFoesPet)
{
    // The foreign pet is as near to the fox as the bandit is, two units. It must neither be chosen
    // nor keep the hunter from going on to the bandit.
    world.AddPet(kForeign, kFox, At(249, 231), TestWorld::kEnemyCamp);
    world.AddNpc(kFoe, kBandit, At(253, 231));
    CFighterPet& fox = AddFighter(kMine, kFox, At(251, 231));
    fox.SetMode(PetMode::Hunt);
    world.RunFor(1);
    EXPECT_EQ(fox.GetTargetSID(), kFoe);
}

TEST_F(Pets, AHunterLooksBeyondAFoeThatItCannotReach)
{
    for (int x = 126; x <= 130; ++x)
        for (int z = 113; z <= 117; ++z)
            if (std::max(std::abs(x - 128), std::abs(z - 115)) == 2)
                g_pTerrain->SetTileFlags(x, z, 0);
    world.AddNpc(kFoe, kBandit, At(257, 231));
    world.AddNpc(kSecondFoe, kBandit, At(249, 225));
    AddFighter(kMine, kFox, At(249, 231)).SetMode(PetMode::Hunt);
    // An attack on 20002 is expected, the foe outside the ring. Each look empties the queue, so
    // requests of other kinds are simply passed over.
    EXPECT_TRUE(world.RunUntil(
        [this] { return testing::Matches(testing::Contains(StartsWith("C1CB09224E")))(PetRequests()); }));
}

TEST_F(Pets, AFighterDefendsAgainstAPlayerWhosePetStrikesToo)
{
    constexpr int kPlayer = 8;
    world.AddPlayer(kPlayer, At(253, 231)).m_iCamp = TestWorld::kEnemyCamp;
    world.AddPet(kForeign, kFox, At(249, 231), TestWorld::kEnemyCamp);
    CFighterPet& fox = AddFighter(kMine, kFox, At(251, 231));
    // The player is reported first and its pet second. The later report must not draw the fox away
    // from the player.
    for (const int attacker : {kPlayer, kForeign})
        g_pPetMgr->OnAttacked(attacker, kMe);
    EXPECT_EQ(fox.GetTargetSID(), kPlayer);

    // Nor does it stay with a pet that its owner strikes.
    fox.SetMode(PetMode::Assist);
    // With this mode on, the owner can have another player's pet as its target. An assisting
    // fighter still does not join in.
    g_pMyPlayer->m_bPKMode = true;
    g_pLifeEntityMgr->SelectTarget(kForeign);
    world.RunFor(1);
    EXPECT_EQ(fox.GetTargetSID(), kNoSid);
}

TEST_F(Pets, AFighterComesAlongThoughThereIsStillSomebodyToFight)
{
    for (const PetMode mode : {PetMode::Assist, PetMode::Hunt})
    {
        g_pMyPlayer->SetPosition(At(250, 230));
        world.AddNpc(kFoe, kBandit, At(253, 231));
        CFighterPet& fox = AddFighter(kMine, kFox, At(251, 231));
        // Both modes would keep the target: one because it stays selected, the other because the
        // foe is still there.
        fox.SetMode(mode);
        g_pLifeEntityMgr->SelectTarget(kFoe);
        world.RunFor(1);
        EXPECT_EQ(fox.GetTargetSID(), kFoe);
        // The owner is suddenly 50 units away. Following must win over the fight, and three
        // seconds are enough to see the fox leave.
        g_pMyPlayer->SetPosition(At(200, 230));
        world.RunFor(3);
        EXPECT_LT(fox.GetPosition().x, 245);
        // Removes the fox, so that the next mode starts with a new one that has no target.
        g_pPetMgr->Clear();
    }
}

TEST_F(Pets, AFighterKeepsUpWithItsOwner)
{
    g_pMyPlayer->SetSpeeds(4, 8);
    CFighterPet& fox = AddFighter(kMine, kFox, At(241, 231));
    g_pMyPlayer->SetOff(At(281, 231));
    world.RunFor(2);
    // The gap is measured after 2 and after 8 seconds. The fox may lag behind but may fall back by
    // no more than one unit further.
    const float behind = fox.GetPosition().Distance(g_pMyPlayer->GetPosition());
    world.RunFor(6);
    EXPECT_LT(fox.GetPosition().Distance(g_pMyPlayer->GetPosition()), behind + 1);
}

TEST_F(Pets, OneBeyondTheSightForCharactersKeepsAPoseOfItsOwn)
{
    // The camera state used below is filled in as frames run, so some have to pass first.
    world.RunFor(0.1);
    const Vector3 ahead = (g_CameraState.lookAt - g_CameraState.eye).Flat().Normalized();
    // Ten units past the sight for characters, straight ahead, so that distance and not the edge
    // of the view is what is tested.
    const Vector3 place = g_pMyPlayer->GetPosition() + ahead * (g_CameraState.characterSight + 10);
    const CFighterPet& wolf = AddFighter(kForeign, kWolf, OnGround(place));
    world.RunFor(0.1);
    EXPECT_NE(wolf.Model().GetLevel(), CJ8Chr::kCulled);
}

TEST_F(Pets, AHunterLeavesTheFallenAlone)
{
    // The fallen bandit is as near as the living one, so a hunter that did not look at hit points
    // could pick it.
    world.AddNpc(kFoe, kBandit, At(253, 231)).SetHP(0);
    world.AddNpc(kSecondFoe, kBandit, At(251, 233));
    CFighterPet& fox = AddFighter(kMine, kFox, At(251, 231));
    fox.SetMode(PetMode::Hunt);
    world.RunFor(1);
    EXPECT_EQ(fox.GetTargetSID(), kSecondFoe);
}

TEST_F(Pets, ARootedFighterFollowsWhenItIsFreeAndGoesRoundABlockedPlace)
{
    CFighterPet& fox = AddFighter(kMine, kFox, At(241, 231));
    fox.m_buffs = {TestWorld::Buff(BuffKind::Rooted)};
    // The first message goes out even while the fox is rooted; the request to run is held back
    // until the buff is gone.
    EXPECT_THAT(NextRequests(), ElementsAre("20CB0907000700"));
    EXPECT_THAT(NextRequests(0.7), IsEmpty());

    fox.m_buffs.clear();
    // An owner without speed would leave the follower standing, so it falls back on its own 7.
    g_pMyPlayer->m_fMoveSpeed = 0;
    const Vector3 start = fox.GetPosition();
    EXPECT_THAT(NextRequests(), ElementsAre(Runs(start, 247, 229, 7))) << "at its own pace";
    // The buff comes back once the run has begun, so it has to stop a move already under way and
    // not just prevent a new one.
    fox.m_buffs = {TestWorld::Buff(BuffKind::Rooted)};
    world.RunFor(2);
    EXPECT_LT(fox.GetPosition().x, 245) << "held on its way";
    fox.m_buffs.clear();
    ASSERT_TRUE(world.RunUntil([&] { return fox.GetPosition().x == 247; }));

    // The tiles west and north of the foe, so that north-east is the first place left.
    g_pTerrain->SetTileFlags(126, 114, 0);
    g_pTerrain->SetTileFlags(127, 115, 0);
    // The foe is on tile 127, 114. With 126, 114 and 127, 115 blocked, the fox goes to 128, 115,
    // whose centre is 257, 231.
    world.AddNpc(kFoe, kBandit, At(255, 229));
    fox.SetMode(PetMode::Hunt);
    PetRequests();
    const Vector3 heel = fox.GetPosition();
    EXPECT_THAT(NextRequests(), ElementsAre(Runs(heel, 257, 231, 7)));
}

TEST_F(Pets, WhomAFighterTakesOnDependsOnItsModeAndKind)
{
    // One foe has struck the owner and the other is selected, so the target tells which of the two
    // the mode listens to. The last kind ignores both hunting and following unless the selected
    // foe is marked.
    const struct
    {
        int tid;
        PetMode mode;
        NpcType selectedType;
        int target;
    } cases[] = {
        {kFox, PetMode::Defend, NpcType::None, kFoe},
        {kFox, PetMode::Assist, NpcType::None, kSecondFoe},
        {kFox, PetMode::Follow, NpcType::None, kNoSid},
        {kWarWolf, PetMode::Hunt, NpcType::None, kNoSid},
        {kWarWolf, PetMode::Follow, NpcType::SideMarked, kSecondFoe},
    };
    world.AddNpc(kFoe, kBandit, At(253, 231));
    CHumanEntity& selected = world.AddNpc(kSecondFoe, kBandit, At(251, 233));
    g_pLifeEntityMgr->SelectTarget(kSecondFoe);

    for (const auto& [tid, mode, selectedType, target] : cases)
    {
        // A new pet for each case also means an empty list of threats, so nothing is carried over
        // from the mode before.
        g_pPetMgr->Clear();
        selected.m_iNPCType = selectedType;
        CFighterPet& pet = AddFighter(kMine, tid, At(251, 231));
        pet.SetMode(mode);
        g_pPetMgr->OnAttacked(kFoe, kMe);
        world.RunFor(1);
        EXPECT_EQ(pet.GetTargetSID(), target) << tid << " in mode " << static_cast<int>(mode);
    }
}

TEST_F(Pets, AFighterHelpsItsOwnerInADuel)
{
    constexpr int kRival = 8, kOnlooker = 9;
    // Owner and rival share a camp, so it is the running duel alone that makes the rival a target.
    // The onlooker is in the enemy's camp and is still left out.
    g_pMyPlayer->m_iCamp = world.AddPlayer(kRival, At(253, 231)).m_iCamp = 5;
    world.AddPlayer(kOnlooker, At(251, 233)).m_iCamp = TestWorld::kEnemyCamp;
    g_pMyPlayer->m_duel.running = true;
    CFighterPet& fox = AddFighter(kMine, kFox, At(251, 231));
    fox.SetMode(PetMode::Assist);
    // The onlooker comes first, so that no target is set when the check for kNoSid is made.
    for (const auto& [selected, target] : {std::pair{kOnlooker, kNoSid}, {kRival, kRival}})
    {
        g_pLifeEntityMgr->SelectTarget(selected);
        world.RunFor(1);
        EXPECT_EQ(fox.GetTargetSID(), target);
    }
}

TEST_F(Pets, AFighterThatAssistsFollowsWhateverIsSelected)
{
    CFighterPet& fox = AddFighter(kMine, kFox, At(251, 231));
    fox.SetMode(PetMode::Assist);
    g_pCompanionMgr->Create(TestWorld::NpcRecord(kMyCompanion, kCub, At(249, 231)));
    // Something is selected, but nothing that can be fought. The fox must treat that like no
    // target and go with its owner.
    g_pLifeEntityMgr->SelectTarget(kMyCompanion);
    world.RunFor(1);
    g_pMyPlayer->SetPosition(At(240, 230));
    world.RunFor(3);
    EXPECT_LT(fox.GetPosition().x, 246);
}

TEST_F(Pets, WhoeverHealsTheOwnerIsNoFoe)
{
    constexpr int kHealer = 9;
    world.AddNpc(kFoe, kBandit, At(253, 231));
    CFighterPet& fox = AddFighter(kMine, kFox, At(251, 231));
    fox.SetHP(100);
    for (CLifeEntity* friendly : {g_pLifeEntityMgr->Find(kMe), static_cast<CLifeEntity*>(&fox),
                                  static_cast<CLifeEntity*>(&world.AddPlayer(kHealer, At(259, 231)))})
        friendly->m_iCamp = 5;

    // The foe, 214E, strikes the pet, CB09. This gives the fox the target that the healing below
    // must not displace.
    world.Receive("16 CB09 214E 5000 0A00 FFFFFFFF 00 00000000 00 00");
    for (const std::string healer : {"0900", "CB09"})
    {
        // Set back to 50 in each round, so that the 80 in the message is a gain and not a loss.
        g_pMyPlayer->SetHP(50);
        // With low bytes first, 0700 is the local player, then comes the healer, player 9 or the
        // pet itself, and 50000000 is 80 hit points.
        world.Receive("16 0700" + healer +
                      "50000000 0A000000 0A000000 00 00000000 00 00 00000000 00000000 00000000");
        EXPECT_EQ(g_pMyPlayer->GetHP(), 80);
        EXPECT_EQ(fox.GetTargetSID(), kFoe);
    }
}

TEST_F(Pets, ASkillNamesEveryEnemyInItsAreaThatFitsTheRequest)
{
    CFighterPet& wolf = AddFighter(kMine, kWolf, At(251, 231));
    // The farther foe is added first, yet the request lists 20001 before 20002, so the order comes
    // from the sids and not from arrival.
    world.AddNpc(kSecondFoe, kBandit, At(255, 231));
    world.AddNpc(kFoe, kBandit, At(253, 231));
    world.AddNpc(20003, kBandit, At(253, 232), kNoCamp);
    world.AddNpc(20004, kBandit, At(257, 231));
    NextRequests();

    wolf.SetMode(PetMode::Hunt);
    // DD1E0000 is 7901, the skill; after it come the pet's position and the target, 20001.
    const std::string head = "C2CB09DD1E0000" + HexOf(wolf.GetPosition()) + "214E";
    // The count, 02, stands before the sids. The NPC without a camp and the one at 257, out of the
    // area, are not among them.
    EXPECT_THAT(NextRequests(), ElementsAre(head + "02214E224E"));
    EXPECT_THAT(NextRequests(), ElementsAre(StartsWith("C1"))) << "while the skill cools down";

    for (int sid = 21000; sid < 21300; ++sid)
    {
        // Plain entities are enough here: for the search they need just a sid, a camp and a place.
        auto extra = std::make_unique<CLifeEntity>(EntityKind::Npc);
        extra->m_iSID = sid;
        extra->m_iCamp = TestWorld::kEnemyCamp;
        extra->SetPosition(At(254, 231));
        g_pLifeEntityMgr->Add(std::move(extra));
    }
    // Moves past the skill's cool-down without running frames.
    world.GetClock().Advance(5);
    const std::vector<std::string> sent = NextRequests();
    // F5 is 245 targets, although more than 300 are in the area; 0852 is 21000, the first of the
    // added ones.
    ASSERT_THAT(sent, ElementsAre(StartsWith(head + "F5214E224E0852")));
    // The head takes 22 bytes with the count, and 245 sids take 490, which makes exactly 512. One
    // more sid would go over the request's limit.
    EXPECT_EQ(sent[0].size(), 2 * 512u);
}

TEST_F(Pets, EachShapeOfSkillReachesItsOwnPlaces)
{
    CPet& wolf = world.AddPet(kMine, kWolf, At(241, 231));
    world.AddNpc(20001, kBandit, At(244, 231));  // the target
    world.AddNpc(20002, kBandit, At(242, 231));  // between the two
    world.AddNpc(20003, kBandit, At(246, 231));  // beyond the target
    world.AddNpc(20004, kBandit, At(239, 231));  // behind the pet
    world.AddNpc(20005, kBandit, At(247, 237));  // out of range
    // The cones depend on where the pet looks, so it is turned towards +x at once.
    wolf.LookAtPos(At(244, 231), true);

    const struct
    {
        AreaType type;
        int target;
        std::set<int> reached;
    } cases[] = {
        {AreaType::OneTarget, 20001, {20001}},
        {AreaType::OneTarget, 20005, {}},
        {AreaType::ConeAtTarget, 20001, {20002}},
        {AreaType::ConeAtCaster, 20005, {20004}},
        {AreaType::CircleAtTarget, 20001, {20001, 20002, 20003}},
        {AreaType::CircleAtTarget, 20005, {}},
        {AreaType::CircleAtCaster, 20005, {20002, 20004, 20005}},
    };
    // The cases work on a copy, so the table stays as it was. With a radius of 2.5, a circle round
    // the target at 244 takes in 242 and 246, each two away, but not 239. A circle round the pet
    // adds the named target even at some 8.5 units.
    SkillTableRow row = *SkillTable::Find(kBite);
    row.areaRadius = 2.5f;
    for (const auto& [type, target, reached] : cases)
    {
        row.skillType = static_cast<uint8_t>(type);
        // The plus sign turns the small number into an int, so that a failure prints digits and
        // not a character.
        EXPECT_EQ(CPetSkill::Create(row)->TryUse(wolf, target), reached)
            << +row.skillType << " at " << target;
    }
}

TEST_F(Pets, ASkillThatReachesNobodyLeavesAFighterItsBlow)
{
    SkillTableRow& bite = Changing(SkillTable::Find(kBite));
    bite.skillType = static_cast<uint8_t>(AreaType::ConeAtTarget);  // it strikes only those beside the target
    // Without a cool-down the skill would be ready each time, so a blow can only come from the
    // skill finding nobody.
    bite.reuseBase = 0;
    world.AddNpc(kFoe, kBandit, At(253, 231));
    AddFighter(kMine, kWolf, At(251, 231)).SetMode(PetMode::Hunt);
    NextRequests();
    EXPECT_THAT(NextRequests(), ElementsAre(StartsWith("C1")));
}

TEST_F(Pets, AFighterStrikesBetweenTwoUsesOfASkillThatHelps)
{
    SkillTableRow& bite = Changing(SkillTable::Find(kBite));
    // Now the skill looks for friends, and player 8 in the party, under the id 1008, is one within
    // its radius of 10.
    bite.targetType = static_cast<uint8_t>(TargetType::Friend);
    bite.skillType = static_cast<uint8_t>(AreaType::CircleAtCaster);
    bite.areaRadius = 10;
    // The skill is always ready, so nothing but the fighter's own turn-taking lets a blow in
    // between.
    bite.reuseBase = 0;
    world.AddPlayer(8, At(251, 232));
    g_Party.members[0].id = 1008;
    world.AddNpc(kFoe, kBandit, At(253, 231));
    AddFighter(kMine, kWolf, At(251, 231)).SetMode(PetMode::Hunt);
    std::string asked;
    while (asked.size() < 6)
        for (const std::string& request : NextRequests())
            asked += request.starts_with("C2") ? "h" : request.starts_with("C1") ? "s" : "";
    EXPECT_EQ(asked.substr(0, 6), "hshshs");
}

TEST_F(Pets, ADashStopsShortOfItsTarget)
{
    // The first phase becomes a dash, and its length of 10 is more than the six units to the
    // target at 253.
    Changing(SkillTable::Find(kBite)).phases[0] = {npc_clip::kSpecialAttack, 10};
    const CFighterPet& wolf = AddFighter(kForeign, kWolf, At(247, 231));
    world.AddNpc(kFoe, kBandit, At(253, 231));
    world.AddNpc(kSecondFoe, kBandit, At(248, 231));

    g_pPetMgr->SetAction(kForeign, {ActionType::MeleeAttack, kSecondFoe});  // on the way to the next
    world.Frames(2);
    g_pPetMgr->SetAction(kForeign, {ActionType::Skill, kFoe, kBite});
    ASSERT_TRUE(world.RunUntil([&] { return wolf.GetClip() == npc_clip::kStand; }));
    // Two to three units of distance are left, so the dash neither reaches the target nor runs
    // through it.
    EXPECT_THAT(wolf.GetPosition().x, testing::AllOf(testing::Ge(250), testing::Lt(251)));

    // Up a slope.
    const CFighterPet& climber = AddFighter(kForeign + 1, kWolf, At(320, 316));
    world.AddNpc(kFoe + 1, kBandit, At(332, 316));
    g_pPetMgr->SetAction(kForeign + 1, {ActionType::Skill, kFoe + 1, kBite});
    ASSERT_TRUE(world.RunUntil([&] { return climber.GetPosition().x > 326; }));
    // Checked in the middle of the dash: the height has to follow the ground at the place reached,
    // not a straight line between the ends.
    EXPECT_EQ(climber.GetPosition().y, At(climber.GetPosition().x, climber.GetPosition().z).y);
}

TEST_F(Pets, AFighterShootsAtEveryRangedAttackAndShowsASkillsHitWhereItStands)
{
    CFighterPet& pet = AddFighter(kForeign, kWolf, At(247, 231));
    CHumanEntity& bandit = world.AddNpc(kFoe, kBandit, At(255, 231));
    // Gives the pet's shots the projectile of that NPC.
    pet.m_nProjectileNpc = kArcher;
    for (int shot = 0; shot < 2; ++shot)
    {
        g_pPetMgr->SetAction(kForeign, {ActionType::RangedAttack, kFoe});
        EXPECT_TRUE(world.RunUntil([] { return g_pMissileMgr->All().size() == 1; }, 2));
        // The first missile has to be gone before the second shot, or the count would not be 1.
        world.RunFor(3);
    }

    pet.SetMove({pet.GetPosition(), At(253, 231), 7, GetElapsedTime(), 0, MoveMode::Run});
    EXPECT_EQ(pet.GetClip(), npc_clip::kRun);
    // Six units at speed 7 take under 0.9 seconds, so the pet has arrived when the skill begins.
    world.RunFor(1.5);
    // The first sid belongs to nobody. It has to be skipped without ending the list, since the
    // bandit comes after it.
    pet.m_hitTargets = {20099, kFoe};
    g_pPetMgr->SetAction(kForeign, {ActionType::Skill, kFoe, kBite});
    EXPECT_TRUE(world.RunUntil([&] { return bandit.GetClip() == npc_clip::kHit; }, 2));
    EXPECT_TRUE(world.RunUntil([&] { return pet.GetClip() == npc_clip::kStand; }, 2));
    // A skill that is no dash leaves the pet where its run ended.
    EXPECT_EQ(pet.GetPosition().x, 253);
}

TEST_F(Pets, ASweepStrikesEveryPetListedAndAHomingShotOnlyOnArrival)
{
    CFighterPet& pet = AddFighter(kForeign, kWolf, At(247, 231));
    CPet& guarded = world.AddPet(kForeign + 1, kFox, At(249, 231));
    const CPet& struck = world.AddPet(kForeign + 2, kFox, At(249, 233));
    // This result is kept for the blow of that attacker, so the first pet guards; the second has
    // none and takes a plain hit.
    guarded.SetHitResult(kForeign, 1);
    pet.m_hitTargets = {20099, kForeign + 1, kForeign + 2};
    g_pPetMgr->SetAction(kForeign, {ActionType::MultiAttack, guarded.GetSID()});
    EXPECT_TRUE(world.RunUntil([&] { return guarded.GetClip() == npc_clip::kGuard; }, 2));
    EXPECT_THAT(struck.GetClip(), testing::AnyOf(npc_clip::kHit, npc_clip::kHit + 1));
    ASSERT_TRUE(world.RunUntil([&] { return pet.GetClip() == npc_clip::kStand; }, 3));

    // A second's flight away.
    const CHumanEntity& bandit = world.AddNpc(kFoe, kBandit, At(267, 231));
    const auto isHit = [&] { return bandit.GetClip() == npc_clip::kHit; };
    pet.m_attackKind = AttackKind::Fan;
    pet.m_iTransformNpcId = kBandit;
    g_pPetMgr->SetAction(kForeign, {ActionType::MeleeAttack, kFoe});
    // The shot has about 20 units to fly, so at 0.9 seconds it is still on its way. A hit shown at
    // the swing itself would fail here.
    EXPECT_FALSE(world.RunUntil(isHit, 0.9));
    EXPECT_TRUE(world.RunUntil(isHit, 2));
}

TEST_F(Pets, ADeadFighterFollowsNoMoreButSinksAndGoes)
{
    g_pMyPlayer->m_fMoveSpeed = 6;
    AddFighter(kMine, kFox, At(241, 231));
    g_pPetMgr->SetAction(kMine, {ActionType::Die});
    // Death is final: a later action is refused and cannot make the pet stand up.
    EXPECT_FALSE(g_pPetMgr->SetAction(kMine, {ActionType::Stand}));
    EXPECT_TRUE(world.RunUntil([] { return !g_pPetMgr->Find(kMine); }));
    // It lay far enough from its owner to have followed; a dead one must not have sent a thing.
    EXPECT_THAT(PetRequests(), IsEmpty());
}

TEST_F(Pets, ARecordCreatesRefreshesOrReplaces)
{
    const auto report = [](int sid, int tid) {
        g_pPetMgr->Create(TestWorld::NpcRecord(sid, tid, At(251, 231)));
        return g_pPetMgr->Find(sid);
    };
    // Refused are an unknown template, a template that is no pet, and a sid from the companions'
    // range.
    EXPECT_FALSE(report(kMine, 9999));
    EXPECT_FALSE(report(kMine, kCub));
    EXPECT_FALSE(report(kMyCompanion, kFox));

    CPet* fox = report(kMine, kFox);
    CPet* second = report(kMySecond, kFox);
    report(kForeign, kMount);
    // The two calls count differently: SlotOf gives 2 for the second pet, while FindBySlot finds
    // it at 1. The result of one must not be passed to the other.
    EXPECT_EQ(g_pPetMgr->SlotOf(kMySecond), 2);
    EXPECT_EQ(g_pPetMgr->SlotOf(kForeign), -1);
    EXPECT_EQ(g_pPetMgr->FindBySlot(1), second);
    world.RunFor(3);
    EXPECT_EQ(fox->GetAlpha(), 1);
    // The second of the own pets ends its fade at half strength.
    EXPECT_EQ(second->GetAlpha(), 0.5f);

    fox->AddBuff(TestWorld::Buff(BuffKind::Rooted));
    const FXRef aura = fox->m_aStateFX[12] = g_pFXManager->TriggerFX(503, fox->GetPosition());
    // The same sid and template refresh the pet in place: the pointer stays good, while the fade
    // starts over and buffs and effects are dropped.
    EXPECT_EQ(report(kMine, kFox), fox);
    EXPECT_EQ(fox->GetAlpha(), 0);
    EXPECT_FALSE(fox->HasBuff(BuffKind::Rooted));
    world.Frames(2);
    EXPECT_FALSE(aura);
    AppearInfo renamed = TestWorld::NpcRecord(kMine, kFox, At(251, 231));
    // The part before the bar is the owner's name, and the pet's own follows it.
    renamed.ownerName = "Mira|Ember";
    g_pPetMgr->Create(renamed);
    EXPECT_EQ(NameOn(*fox), "Ember");
    // Another template under the same sid replaces the pet, so the pointer fox must not be used
    // after this line.
    EXPECT_EQ(report(kMine, kWolf)->GetTID(), kWolf);

    g_pPetMgr->DeleteOwnPetsFrom(1);
    // Called with somebody else's pet, this does nothing: the pet is still found two lines further
    // down.
    g_pPetMgr->DeleteOwnPet(kForeign);
    EXPECT_EQ(g_pPetMgr->CountOwnPets(), 1);
    g_pPetMgr->Find(kForeign)->Leave();
    world.RunFor(2);
    EXPECT_FALSE(g_pPetMgr->Find(kForeign));
}

TEST_F(Pets, APetKeepsItsPlaceThroughEveryShape)
{
    CPet& pet = world.AddPet(kForeign, kFox, At(253, 233));
    const float ownHeight = pet.GetHeight();
    // The new body must take over the place and the finished fade; otherwise the pet would jump or
    // fade in again.
    pet.TransformToNpc(kBandit);
    world.Frames(2);
    EXPECT_EQ(pet.GetPosition(), At(253, 233));
    EXPECT_EQ(pet.GetFadeState(), FadeState::Shown);
    pet.ReloadModel();
    EXPECT_THAT(pet.Model().GetPart(0)->GetFileName(), testing::HasSubstr("fox"));

    AppearInfo walking = TestWorld::NpcRecord(kForeign + 1, kFox, At(247, 231));
    // Six units at speed 3 take two seconds. The shape changes at the start, and after one second
    // the pet has to be near 250, so the walk goes on in the new body.
    walking.destination = At(253, 231);
    walking.speed = 3;
    g_pPetMgr->Create(walking);
    CPet& walker = *g_pPetMgr->Find(walking.sid);
    walker.TransformToNpc(kBandit);
    world.RunFor(1);
    EXPECT_GT(walker.GetPosition().x, 249);

    PlayerAppearInfo shape = TestWorld::PlayerRecord(kForeign, pet.GetPosition());
    pet.m_byForm = PetForm::Human;
    pet.SetHumanForm(shape);
    const ItemInstance sword{.itemId = 1001};
    // All the slots are gone through, and an empty one gets a null item, so that nothing of an
    // earlier look is left on. The weapon's slot comes from the record.
    for (int slot = 0; slot <= 10; ++slot)
        pet.SetHumanPart(slot == shape.weaponSlot ? &sword : nullptr, slot, 0);
    pet.SetPlateInfo("Shadow", 1, kNoGuild);
    world.Frames(2);
    EXPECT_GT(pet.GetHeight(), ownHeight);
    EXPECT_NE(pet.m_attackKind, AttackKind::Unarmed);
    EXPECT_TRUE(pet.Model().GetPlug(0));
    EXPECT_EQ(NameOn(pet), "Shadow");

    pet.m_attackKind = AttackKind::Fan;
    // A fan has three attack clips in turn; the fourth call starts again at 87. Asking for the
    // clip moves the turn on, so each call counts.
    for (const int clip : {87, 88, 89, 87})
        EXPECT_EQ(pet.GetAttackClip(), clip);

    const float plainScale = pet.Model().GetScale().y;
    world.AddPlayer(pet.GetOwnerSID(), At(255, 233)).m_iPKState = 2;
    // The owner's rank is read here, so the call is repeated after the rank has changed.
    pet.SetPlateInfo("Shadow", 1, kNoGuild);
    EXPECT_FLOAT_EQ(pet.Model().GetScale().y, plainScale * 1.1f) << "it grows with its owner's rank";
}

TEST_F(Pets, ACostumeGoesOnlyOnItsKindOfPetAndComesOffAgain)
{
    const ItemInstance coat{.itemId = 1001}, misfit{.itemId = 1002};
    ItemTableRow& row = Changing(ItemTable::Find(coat.itemId));
    // The coat is made to fit by giving its row the fox's own kind; the other item is left
    // unfitting.
    row.petKind = PetTable::Find(kFox)->kind;
    row.petModels[0].body = PetTable::Find(kFox)->parts[0];
    CPet& fox = world.AddPet(kForeign, kFox, At(253, 233));
    // As with a mount, the second equipment slot is part 2 of the model.
    const int secondSlot = item_slot::kPetEquipment.first + 1;
    const auto isDressed = [&] {
        const CJ8CPart* part = fox.Model().GetPart(2);
        return part && !part->GetFileName().empty();
    };

    fox.SetCostumePart(misfit, secondSlot, 0);
    EXPECT_FALSE(isDressed());
    fox.SetCostumePart(coat, secondSlot, 0);
    // An item that does not fit must leave the slot alone and not take off the coat already there.
    fox.SetCostumePart(misfit, secondSlot, 0);
    EXPECT_TRUE(isDressed());
    fox.ResetCostumeParts();
    EXPECT_FALSE(isDressed());
}

TEST_F(Pets, OnlyTheOwnFirstPetsPlateHasTheGauge)
{
    const CPet& mine = world.AddPet(kMine, kFox, At(251, 233));
    const CPet& second = world.AddPet(kMySecond, kFox, At(249, 233));
    CPet& foreign = world.AddPet(kForeign, kFox, At(253, 233));
    world.Frames(2);
    EXPECT_TRUE(mine.GetPlate()->IsVisible());
    EXPECT_FALSE(foreign.GetPlate()->IsVisible());
    EXPECT_EQ(NameOn(mine), "Red Fox");
    // The second pet has no name of its own here, so its plate adds a word to the template's name.
    EXPECT_EQ(NameOn(second), "Red Fox (helper)");

    for (const int sid : {kMine, kMySecond, kForeign})
    {
        // Selecting a pet shows its plate whoever owns it. The bar for hit points comes with each
        // of them, the other one with the own first pet alone.
        g_pLifeEntityMgr->SelectTarget(sid);
        world.Frames(2);
        const CUISelectEntity& plate = *g_pPetMgr->Find(sid)->GetPlate();
        EXPECT_TRUE(plate.GetChildByID("ProgressBar_HP")->IsVisible());
        EXPECT_EQ(plate.GetChildByID("ProgressBar_MP")->IsVisible(), sid == kMine);
    }

    g_pLifeEntityMgr->SelectTarget(kMySecond);
    // value() throws if the point is not on the screen, so a wrong camera ends the test here.
    const Point spot = ProjectToScreen(second.GetMidPos()).value().point;
    EXPECT_EQ(g_pPetMgr->PickAt(spot.x, spot.y), &second);
    // Flag 1 is the second pet, counted from 0. Hiding it while it is selected must also clear the
    // selection, or the target would be something that cannot be seen.
    g_pMyPlayer->SetPetSlotFlag(1, false);
    world.Frames();
    EXPECT_EQ(g_pPetMgr->PickAt(spot.x, spot.y), nullptr) << "a hidden one takes no clicks";
    EXPECT_FALSE(second.GetPlate()->IsVisible());
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kNoSid);
    g_pMyPlayer->SetPetSlotFlag(1, true);
    EXPECT_TRUE(second.m_bShown);
}

TEST_F(Pets, WhatALootingPetPicksUpFliesToIt)
{
    const CPet& fox = world.AddPet(kMine, kFox, At(253, 233));
    world.DropCoins(1, At(255, 237));
    // This flag sends the picked-up coins to the pet; without it they would have no reason to end
    // there.
    g_OwnPet.isLooter = true;

    g_pDropedItemMgr->ShowPickUp(1);
    ASSERT_EQ(g_pMissileMgr->All().size(), 1u);
    Vector3 last;
    ASSERT_TRUE(world.RunUntil([&] {
        for (const auto& flight : g_pMissileMgr->All())
            last = flight->GetPosition();
        return g_pMissileMgr->All().empty();
    }));
    // The owner stands more than four units from the fox, so this distance tells the two apart.
    EXPECT_LT(last.Distance(fox.GetPosition()), 1.5f);
}

TEST_F(Pets, ACompanionStandsWhereReportedAndLeavesWithItsCell)
{
    const auto report = [](int sid, float x, const std::string& name) {
        AppearInfo info = TestWorld::NpcRecord(sid, kCub, At(x, 231));
        info.ownerName = name;
        // The record says it is walking, six units at speed 5. A companion ignores that and stands
        // where it was reported, as the check for 192 shows.
        info.destination = At(x + 6, 231);
        info.speed = 5;
        g_pCompanionMgr->Create(info);
        return static_cast<CCreature*>(g_pCompanionMgr->Find(sid));
    };
    const CCreature& mine = *report(kMyCompanion, 192, "Mira|Ember");
    EXPECT_EQ(NameOn(mine), "Ember");
    // A name without a bar holds the owner alone, so the plate falls back on the template's name.
    EXPECT_EQ(NameOn(*report(17508, 191, "Hu")), "Fox Cub");
    // Pets' sids are refused here, just as the pets' manager refuses those of companions.
    EXPECT_FALSE(report(kMine, 200, "Mira"));

    // The result says whether the cell had a companion to remove; no companion is in a cell with
    // -1.
    EXPECT_FALSE(g_pCompanionMgr->CullByCell(-1, 7));
    EXPECT_TRUE(g_pCompanionMgr->CullByCell(7, 7));
    world.RunFor(2);
    EXPECT_FALSE(g_pCompanionMgr->Find(17508));
    ASSERT_TRUE(g_pCompanionMgr->Find(kMyCompanion));
    EXPECT_EQ(mine.GetPosition().x, 192);
    // Picking at a point that hits nothing clears marks, but the own companion keeps its mark.
    g_pCompanionMgr->PickAt(0, 0);
    EXPECT_TRUE(mine.m_bSelectMark) << "its name stays";
}

TEST(PetTargetTable, MarksGoBeforeDamageAndTheOwnersMarkNeverWrapsRound)
{
    CPetTargetTable table;
    // At 10 each, 3 is the target. One more point takes 5 to 11 and back to the front.
    table.AddThreat(5, 10);
    table.AddThreat(3, 10);
    EXPECT_EQ(table.GetTarget(), 3);
    table.AddThreat(5, 1);
    EXPECT_EQ(table.GetTarget(), 5);
    table.SetFound(7);
    // A negative amount is a mark and not damage: 8 goes before the found 7 and before 5 with its
    // 11.
    table.AddThreat(8, -1);
    EXPECT_EQ(table.GetTarget(), 8);

    // 300 marks are more than a byte can count. The owner's choice has to stay on top however
    // often it is repeated.
    for (int tick = 0; tick < 300; ++tick)
        table.AddThreat(1, CPetTargetTable::kChosenByOwner);
    // Sid 5 already has 11, so the sum would pass the largest int. It must not turn negative, or 5
    // would not be the target once the marks are gone.
    table.AddThreat(5, INT_MAX);
    EXPECT_EQ(table.GetTarget(), 1);
    for (const int sid : {1, 7, 8})
        table.RemoveTarget(sid);
    EXPECT_EQ(table.GetTarget(), 5);
}

TEST(TimedEventTable, EventsOnlyGrowAndAStaleOneResetsAll)
{
    CTimedEventTable events;
    events.SetEvent(TimedEvent::AttackCoolDown, 2, TimePoint{100});
    // The shorter event must not cut the longer one: at 102 it still runs, though one second from
    // 100 would have ended at 101.
    events.SetEvent(TimedEvent::AttackCoolDown, 1, TimePoint{100});
    EXPECT_TRUE(events.IsRunning(TimedEvent::AttackCoolDown, TimePoint{102}));
    EXPECT_FALSE(events.IsRunning(TimedEvent::AttackCoolDown, TimePoint{122.5}));
    EXPECT_FALSE(events.IsRunning(TimedEvent::SkillCoolDown, TimePoint{122.5}));
    // Asking also changes the table. At 122.5 the ended event is merely over; by 127 it is stale,
    // and the question resets all events. The answer is still false, but afterwards even the
    // skill's event, which was never set, is running at 128. So the order of these checks matters.
    EXPECT_FALSE(events.IsRunning(TimedEvent::AttackCoolDown, TimePoint{127}));
    EXPECT_TRUE(events.IsRunning(TimedEvent::SkillCoolDown, TimePoint{128}));
}
}  // namespace
