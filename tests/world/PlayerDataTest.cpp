/*
 * Checks that values registered through PlayerFact survive a change of zone and return to their
 * initial value when the main procedure is released and initialised again.
 */
#include "world/PlayerData.h"

#include "procedures/GameProcMain.h"
#include "tests/support/TestWorld.h"
#include "world/Party.h"

#include <gtest/gtest.h>

namespace
{
int g_newFact = PlayerFact(&g_newFact, 3);

TEST(PlayerData, OutlastsTheZoneButNotTheCharacter)
{
    TestWorld world;
    CGameProcMain& game = *CGameProc::s_pProcMain;
    g_newFact = 7;
    g_Party.role = PartyRole::Leader;
    game.ChangeZoneTo(3);
    EXPECT_EQ(g_newFact, 7);
    EXPECT_EQ(g_Party.role, PartyRole::Leader);

    game.Release();
    game.Init();
    EXPECT_EQ(g_newFact, 3);
    EXPECT_EQ(g_Party.role, PartyRole::None);
}
}  // namespace
