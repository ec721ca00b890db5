#pragma once

#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestSkills.h"
#include "tests/support/TestWorld.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/PathGrid.h"
#include "world/overhead/OverheadLabel.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <gtest/gtest.h>

// The local player with its weapon drawn, enough mana, and the skills of its first technique.
class MyPlayerFixture : public testing::Test
{
protected:
    static constexpr int kFoe = 20001;  // 214E
    static constexpr int kBandit = 2001;

    MyPlayerFixture()
    {
        LearnedTechnique& technique = g_SkillBook.techniques[0] = {.id = sample_skill::kWillowSword};
        for (int cell = 0; cell < 5; ++cell)
            technique.PlaceSkill(cell, sample_skill::kWillowCut + cell, 1);
        me.SetMP(100);
        me.SetCombatStance(true, true);
        world.Frames(2);
    }

    // The ground between the player and the foe is no safe zone any more.
    void AddFoe(int sid, float east, float north)
    {
        world.AddNpc(sid, kBandit, world.Near(east, north), -1);
        const GridCell start = GridCell::Of(world.Near(0, 0));
        for (int x = start.x - 2; x <= start.x + 15; ++x)
            for (int z = start.z - 2; z <= start.z + 2; ++z)
                g_pTerrain->SetTileFlags(x, z, g_pTerrain->GetTileFlags(x, z) & ~tile_flag::kSafeZone);
    }

    // Selected, and all that it causes over.
    CHumanEntity& FaceFoe(const Vector3& position)
    {
        CHumanEntity& foe = world.AddNpc(kFoe, kBandit, position, -1);
        g_pLifeEntityMgr->SelectTarget(kFoe);
        world.Frames(2);
        world.TakeRequests();
        return foe;
    }

    // What the server's answer to an attack does, whatever the target and the kind of blow.
    void GrantAttack(uint8_t sequence) const
    {
        g_pLifeEntityMgr->SetActionOf(
            me.GetSID(),
            {.type = me.m_attack.action, .targetSid = me.m_attack.targetSid, .hitNumber = sequence});
    }

    // The server lets the player strike the foe, use Iron Vigour, or begin to cast a Falling Star.
    void BeginBlow() { world.Receive("41 00 0700 01 214E 00 00 01 00"); }
    void BeginVigour()
    {
        world.Receive("42 0A00 0700 01 C01B0000" + HexOf(me.GetPosition()) + "00 0700 01 0700 01");
    }
    void BeginStar(const Vector3& spot) { world.Receive("49 10 0700" + HexOf(spot) + "214E C11B0000"); }

    // Just over the ground there.
    static Point PixelOf(const Vector3& place)
    {
        return ProjectToScreen(place + Vector3{0, 0.1f, 0}).value().point;
    }

    static Tile& TileAt(const Vector3& position)
    {
        const GridCell cell = GridCell::Of(position);
        return *g_pPathGrid->GetTileMap().GetTile(cell.x, cell.z);
    }

    TestWorld world;
    CMyPlayer& me = *g_pMyPlayer;
};
