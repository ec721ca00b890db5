/*
 * These tests check a single character without the manager: turning, the way actions become queued
 * motions and clips, what a state refuses, casting, buffs, animals and level or rank texts. Most
 * use a small subclass that records the motions and tracks the base class starts and supplies
 * clips where the base queues none. An action fills the motion queue, the update takes motions
 * from it as clips finish, and the tests read the recorded lists. Time moves in steps of a
 * thirtieth of a second.
 */
#include "world/characters/LifeEntity.h"

#include "base/Random.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "tests/support/TestWorld.h"
#include "world/characters/RankTexts.h"
#include "world/creatures/AnimalEntity.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::ElementsAreArray;

namespace
{
constexpr int kStandClip = 21;
constexpr int kWalkClip = 23;
constexpr int kAttackClip = 71;
constexpr int kEndlessEffect = 503;

// Plays an attack clip, which ends, for every motion that the base leaves alone.
struct Puppet : CLifeEntity
{
    // The model is loaded at once because motions wait for real clips to end, so the client must
    // have been started before a puppet is built.
    explicit Puppet(EntityKind kind = EntityKind::Player) : CLifeEntity(kind)
    {
        LoadModel("Character\\Chr\\swordsman.j8chr");
    }

    int GetStandClip() const override { return kStandClip; }

    // Records the speed and reports success without moving, so a test can count how often a track
    // was started.
    bool SetMove(const TrackRecord& track) override
    {
        tracks.push_back(track.speed);
        return true;
    }

    // The base runs first, so its own clips take precedence. Where it queued none, the clip
    // alternates between 72 and 71 by the count of motions played, so two filled motions in a row
    // do not ask for the same clip.
    void ProcessMotion() override
    {
        CLifeEntity::ProcessMotion();
        played.push_back(static_cast<int>(GetMotion()));
        if (m_clipQueue.empty())
            QueueClip({kAttackClip + static_cast<int>(played.size() % 2)});
    }

    // Packs motion and interrupt flag into one number, as -5 for an interrupting motion 5. Motion
    // 0 cannot show the flag, since its negative is also 0.
    std::vector<int> Queued() const
    {
        std::vector<int> codes;
        for (const MotionEntry& entry : m_motionQueue)
            codes.push_back(static_cast<int>(entry.motion) * (entry.interrupt ? -1 : 1));
        return codes;
    }

    std::vector<int> played;
    std::vector<float> tracks;
};

class LifeEntity : public testing::Test
{
protected:
    LifeEntity() { client.Start(); }

    // The clock moves first, so the updates that follow see the new frame time. Motions are
    // updated before the character ticks, and effects tick last.
    void Run(CLifeEntity& character, int frames)
    {
        for (int frame = 0; frame < frames; ++frame)
        {
            client.GetClock().AdvanceFrame(1.0f / 30);
            character.UpdateMotion();
            character.Tick();
            g_pFXManager->Tick();
        }
    }

    TestClient client;
};
}  // namespace

TEST_F(LifeEntity, TurnsTheShortWayAndFacesWhatItLooksAt)
{
    Puppet puppet;
    // From 10 to 350 degrees the short way is 20 degrees down through zero. One frame covers 18 of
    // them and gives -8; the second stops at -10 without overshooting.
    puppet.SetYaw(ToRadians(10), true);
    puppet.SetYaw(ToRadians(350), false);
    Run(puppet, 1);
    EXPECT_NEAR(ToDegrees(puppet.GetYaw()), -8, 0.01);
    Run(puppet, 1);
    EXPECT_NEAR(ToDegrees(puppet.GetYaw()), -10, 0.01);

    // Height is ignored, so (3, 9, 4) gives the direction (0.6, 0, 0.8). A point straight above
    // has no horizontal direction, and infinite or NaN angles are dropped, so the next three calls
    // change nothing.
    puppet.LookAtPos({3, 9, 4}, true);
    puppet.LookAtPos({0, 5, 0}, true);
    puppet.SetYaw(INFINITY, false);
    puppet.SetYaw(NAN, true);
    EXPECT_TRUE(puppet.GetDirection().IsNear({0.6f, 0, 0.8f}, 0.001f));

    puppet.TurnAwayFrom({3, 0, 4}, true);
    EXPECT_TRUE(puppet.GetDirection().IsNear({-0.6f, 0, -0.8f}, 0.001f));

    // This is finite but far beyond a turn. Whatever becomes of the request, the yaw must stay
    // within two full turns either way.
    puppet.SetYaw(1e30f, false);
    Run(puppet, 30);
    EXPECT_LE(std::abs(puppet.GetYaw()), 2 * kTwoPi);
}

// Pairs an action number with the motion codes it queues. Action 12, for example, queues 14 and
// then an interrupting 16, while 0 and 54 queue nothing.
TEST_F(LifeEntity, ActionsQueueTheirMotions)
{
    // A negative code interrupts.
    const std::pair<int, std::vector<int>> cases[] = {
        {1, {0}},    {2, {-2}},  {6, {-5}},  {9, {27, 28, 29}}, {12, {14, -16}},        {13, {-17, 18}},
        {14, {-18}}, {18, {20}}, {19, {26}}, {22, {25}},        {23, {31, 32}},         {25, {33}},
        {26, {34}},  {44, {52}}, {48, {60}}, {45, {53, 54}},    {46, {56, 57, 58, 59}}, {53, {66}},
        {54, {}},    {0, {}},
    };
    for (const auto& [type, motions] : cases)
    {
        // A fresh puppet for each case keeps earlier motions and states from affecting the queue.
        Puppet puppet;
        puppet.SetAction({static_cast<ActionType>(type)});
        EXPECT_THAT(puppet.Queued(), ElementsAreArray(motions)) << type;
    }
}

TEST_F(LifeEntity, RefusesWhatItsStateForbids)
{
    using Kind = EntityKind;
    using Type = ActionType;
    // The defaults below apply to trailing fields that a row omits. A field written as {} gets the
    // enumerator with value zero instead of the default given here.
    struct Case
    {
        const char* name;
        Kind kind;
        Type type;
        bool taken;
        ActionState state = ActionState::Standing;
        LifeState life = LifeState::Normal;
        int clip = kStandClip;
    };
    const Case cases[] = {
        {"a hit while standing", Kind::Player, Type::Hit, true},
        {"a hit in an attack", Kind::Npc, Type::Hit, false, ActionState::MeleeAttack},
        {"a hit while sheathing", Kind::Npc, Type::Guard, false, {}, {}, 36},
        {"a dead player's move", Kind::Player, Type::Move, false, {}, LifeState::Dead},
        {"a dead player's death", Kind::Player, Type::LieDead, true, {}, LifeState::Dead},
        {"a dead NPC's move", Kind::Npc, Type::Move, true, {}, LifeState::Dead},
        {"another's move in a skill", Kind::Player, Type::Move, true, ActionState::Skill},
    };
    for (const Case& c : cases)
    {
        Puppet puppet(c.kind);
        puppet.SetActionState(c.state);
        puppet.m_lifeState = c.life;
        // Motion and clip are set directly, so a state such as being in clip 36 needs no frames to
        // reach.
        puppet.m_motion = {Motion::Stand};
        puppet.m_clip = {c.clip};
        puppet.SetAction({c.type});
        // A refused action leaves the previous one in place, so comparing the stored type tells
        // whether the new one was taken.
        EXPECT_EQ(puppet.m_action.type == c.type, c.taken) << c.name;
    }
}

TEST_F(LifeEntity, EachMotionWaitsForTheClipBeforeIt)
{
    Puppet puppet;
    Run(puppet, 1);
    EXPECT_EQ(puppet.GetClip(), kStandClip);

    puppet.SetAction({ActionType::Skill});
    // Five frames are too short for the clip of motion 27 to end, so 28 must not have begun. After
    // 200 more the three have run in order and the idle motion 0 returns.
    Run(puppet, 5);
    EXPECT_THAT(puppet.played, ElementsAre(0, 27));
    Run(puppet, 200);
    EXPECT_THAT(puppet.played, ElementsAre(0, 27, 28, 29, 0));
}

// The NPC plays both moves, yet the pending track starts once, with the first. For the player the
// second move replaces the first, and the pending track is not started at all.
TEST_F(LifeEntity, OnlyAnNpcLinesUpItsMovesAndStartsItsTrackOnce)
{
    Puppet npc(EntityKind::Npc);
    Puppet player;
    for (Puppet* puppet : {&npc, &player})
    {
        puppet->SetPendingMove(TrackRecord{.speed = 3});
        puppet->SetAction({ActionType::Move});
        puppet->SetAction({ActionType::Move});
        Run(*puppet, 2);
    }
    EXPECT_THAT(npc.played, ElementsAre(2, 2));
    EXPECT_THAT(npc.tracks, ElementsAre(3));
    EXPECT_THAT(player.played, ElementsAre(2));
    EXPECT_THAT(player.tracks, ElementsAre());
}

TEST_F(LifeEntity, ACastShowsItsEffectWithTheSecondClipUntilItEnds)
{
    Puppet puppet;
    // Holds the first clip, the second clip, the effect and the body point. The effect belongs to
    // the second clip, so two frames into the cast the count is unchanged.
    puppet.m_cast = {kAttackClip, kWalkClip, kEndlessEffect, BodyPoint::Top};
    const size_t before = g_pFXManager->GetCount();
    puppet.SetAction({.type = ActionType::Cast, .point = {1, 0, 0}});
    Run(puppet, 2);
    EXPECT_EQ(puppet.GetActionState(), ActionState::Casting);
    EXPECT_EQ(g_pFXManager->GetCount(), before);

    Run(puppet, 90);
    EXPECT_EQ(g_pFXManager->GetCount(), before + 1);

    // The effect has no end of its own, so it must be stopped when the cast ends. Counting against
    // the number before the cast shows that none is left over.
    puppet.SetAction({ActionType::Stand});
    Run(puppet, 150);
    EXPECT_EQ(g_pFXManager->GetCount(), before);
}

TEST_F(LifeEntity, BuffsCombineReplaceAndAddUp)
{
    Puppet puppet;
    puppet.m_iClass = 50;
    BuffTableRow nameless, tiger, bear;
    nameless.name = "NULL";
    nameless.kind = 2;
    tiger.name = "NULLIFY";
    tiger.kind = bear.kind = 27;
    tiger.bonus = {0, 100, 0};
    bear.bonus = {0, 250, 0};
    bear.classCode = 61;

    // The entry without a row and the one named NULL do not survive. Tiger and bear share kind 27,
    // so the later bear replaces the tiger, which leaves two buffs.
    const BuffEntry buffs[] = {
        {}, {&nameless}, {&tiger}, TestWorld::Buff(BuffKind::RootedAndSilenced), {&bear}};
    puppet.SetBuffs(buffs);
    // Passes the puppet its own list, so SetBuffs must cope with input that is the very container
    // it fills.
    puppet.SetBuffs(puppet.m_buffs);

    EXPECT_EQ(puppet.m_buffs.size(), 2u);
    EXPECT_TRUE(puppet.HasBuff(BuffKind::Rooted) && puppet.HasBuff(BuffKind::Silenced));
    EXPECT_FALSE(puppet.HasBuff(BuffKind::Confused) || puppet.HasBuff(BuffKind::Stealth));
    // The form comes from the bear's class code and not from the puppet's class 50. Bonuses are in
    // thousandths: 250 gives 0.25, where a tiger still in force would make it 0.35. An index out
    // of range gives 0.
    EXPECT_EQ(puppet.GetBuffForm(), 61);
    EXPECT_FLOAT_EQ(puppet.GetBuffBonus(1), 0.25f);
    EXPECT_EQ(puppet.GetBuffBonus(-1), 0);
}

// Runs 60 simulated seconds per radius with the same seed. Radius 0 and 1 both keep the animal in
// place; radius 4 lets it roam, with half a unit of tolerance on the distance, and shows one clip
// more.
TEST_F(LifeEntity, AnAnimalWandersWithinItsRadius)
{
    g_pTableMgr->LoadGameTables(0);
    for (const uint8_t radius : {0, 1, 4})
    {
        Random::Seed(5);
        AnimalPositionRow place;
        place.animalId = 1;
        place.x = place.z = 50;
        place.wanderRadius = radius;
        CAnimalEntity animal;
        ASSERT_TRUE(animal.Create(place));

        float farthest = 0;
        std::set<int> clips;
        for (int frame = 0; frame < 1800; ++frame)
        {
            client.GetClock().AdvanceFrame(1.0f / 30);
            animal.Tick();
            farthest = std::max(farthest, animal.GetPosition().Distance({50, 0, 50}));
            clips.insert(animal.GetClip());
        }
        EXPECT_EQ(farthest > 0, radius > 1);
        EXPECT_LT(farthest, 4.5f);
        EXPECT_EQ(clips.size(), radius > 1 ? 3u : 2u);
    }
}

TEST_F(LifeEntity, LevelsAndRanksHaveTheirTexts)
{
    // The leading space is part of the text. Level 100 shows a surplus of 0, 101 starts a titled
    // count at 1, and 215 reads as 10 with a surplus of 5.
    EXPECT_EQ(FormatLevelText(7), " 7");
    EXPECT_EQ(FormatLevelText(100), " 100 + 0");
    EXPECT_EQ(FormatLevelText(101), "Adept 1");
    EXPECT_EQ(FormatLevelText(215), "Sage 10 + 5");

    // The expected index depends on the rank number alone and does not rise or fall steadily with
    // it: 1 gives 12, 3 gives 6 and 14 gives 9. A huge 10000 shares the 6, and negative ranks are
    // accepted too.
    const std::tuple<int, int, const char*, int> cases[] = {
        {50, 53, "Brawler", 7}, {1, 63, "High Warlord", 12}, {14, 73, "Grand Veteran", 9},
        {-54, 73, "", 5},       {10000, 63, "", 6},          {3, 53, "", 6},
    };
    for (const auto& [rank, classCode, text, expectedIndex] : cases)
    {
        EXPECT_EQ(GetPKRankText(rank, classCode), text);
        EXPECT_EQ(GetPKRank(rank), expectedIndex);
    }
}
