/*
 * Checks that attack numbers follow the last one granted, and that 1 comes after 250.
 */
#include "world/player/AttackSync.h"

#include <gtest/gtest.h>

TEST(AttackSync, CountsOnFromWhatTheServerHasGranted)
{
    CAttackSync sync;
    EXPECT_EQ(sync.NextSequence(), 1);
    sync.Follow(249);
    EXPECT_EQ(sync.NextSequence(), 250);
    EXPECT_EQ(sync.NextSequence(), 1);
}
