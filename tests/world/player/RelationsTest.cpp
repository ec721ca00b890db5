/*
 * Checks how GetRelationTo judges another player from camp, faction, duel and the ground stood on,
 * and that pets and companions get the relation of their owner. The first test works through a
 * table on one pair of players; the second changes only the owner's faction and follows the result
 * on to target choice and area hits.
 */
#include "world/player/Relations.h"
#include "engine/world/J8TileMap.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "world/creatures/CompanionMgr.h"
#include "world/creatures/Pet.h"

#include <gmock/gmock.h>

using namespace testing;
using namespace sample_item;

using Relations = MyPlayerFixture;

TEST_F(Relations, RelationsFollowCampFactionDuelAndSafety)
{
    struct Case
    {
        int myCamp, camp;
        uint8_t faction;
        bool duel, safe;
        Relation expected;
    };
    using enum Relation;
    // Camps below zero ignore the safe ground. A duel makes a foe of one's own camp even there,
    // while for camps 1500 and 3500 it gives Neutral. Between 2000 and 2500 the faction decides: 1
    // is hostile in the open and neutral on safe ground, 0 is neutral.
    const Case cases[] = {
        {2000, -9999, 0, false, false, NeutralObject}, {2000, -5, 0, false, true, Hostile},
        {2000, 2000, 1, false, true, Friendly},        {2000, 2000, 0, true, true, Hostile},
        {2000, 2500, 1, false, false, Hostile},        {2000, 2500, 1, false, true, Neutral},
        {2000, 2500, 0, false, false, Neutral},        {1500, 2500, 0, false, false, Hostile},
        {2000, 3500, 0, false, false, Hostile},        {1500, 3500, 0, true, false, Neutral},
        {2000, 1500, 0, true, false, Hostile},
    };

    CPlayer& other = world.AddPlayer(8, world.Near(6, 0));
    // The player's own tile stays outside the safe zone, so that only the other's tile varies.
    TileAt(me.GetPosition()).flags = tile_flag::kWalkable;
    for (const Case& c : cases)
    {
        me.m_iCamp = c.myCamp;
        me.m_duel.running = c.duel;
        other.m_iCamp = c.camp;
        other.m_byFaction = c.faction;
        TileAt(other.GetPosition()).flags = c.safe ? tile_flag::kSafeZone : 0;
        EXPECT_EQ(GetRelationTo(other), c.expected) << "case " << &c - cases;
    }
}

TEST_F(Relations, PetsAndCompanionsAreJudgedAsTheirOwnerIs)
{
    constexpr int kCub = 6004;
    CPlayer& owner = world.AddPlayer(8, world.Near(6, 0));
    CPet& pet = world.AddPet(2508, kFox, world.Near(4, 0), 2500);
    CPet& second = world.AddPet(5008, kFox, world.Near(4, 1), 2500);
    // The ids 2508, 5008 and 17508 are each a multiple of 2500 plus 8, the owner's id; no other
    // argument names an owner.
    g_pCompanionMgr->Create(TestWorld::NpcRecord(17508, kCub, world.Near(5, 0), 2500));
    TileAt(me.GetPosition()).flags = TileAt(owner.GetPosition()).flags = tile_flag::kWalkable;
    me.m_iCamp = 2000;
    me.m_fReach = 10;
    owner.m_iCamp = 2500;
    g_pLifeEntityMgr->SelectTarget(pet.GetSID());
    for (const uint8_t faction : {1, 0})
    {
        owner.m_byFaction = faction;
        // With camps 2000 and 2500 in the open, only a differing faction makes a foe.
        const bool isFoe = faction != me.m_byFaction;
        for (const CLifeEntity* creature : {static_cast<CLifeEntity*>(&second), g_pCompanionMgr->Find(17508)})
            EXPECT_EQ(GetRelationTo(*creature), isFoe ? Relation::Hostile : Relation::Neutral);
        EXPECT_EQ(ClassifyTarget(pet.GetSID(), TargetType::Enemy) == TargetVerdict::Allowed, isFoe);
        CollectAreaTargets();
        // The list does not become empty without foes: one target is left of the two.
        EXPECT_EQ(me.m_hitTargets.size(), isFoe ? 2 : 1);
    }
}
