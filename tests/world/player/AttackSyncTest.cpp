#include "world/player/AttackSync.h"

#include "base/Clock.h"

#include <gtest/gtest.h>

TEST(AttackSync, HitsAreTakenInOrderAndExpire)
{
    constexpr int kFoe = 20001;
    DrivenClock clock;
    CAttackSync sync;
    sync.Add(7, kFoe, HitKind::Attack, 0);
    sync.Add(8, kFoe, HitKind::Skill, 5);
    sync.Add(250, kFoe, HitKind::Attack, 0);
    sync.RemoveOthers(9, kFoe, HitKind::Skill, 5);
    EXPECT_EQ(sync.NextSequence(), 1);

    clock.Advance(4.9);
    sync.Expire();
    EXPECT_EQ(sync.Take(kFoe, HitKind::Skill, 5), 1);
    EXPECT_EQ(sync.Take(kFoe, HitKind::Attack, 0), 7);
    clock.Advance(0.2);
    sync.Expire();
    EXPECT_EQ(sync.Take(kFoe, HitKind::Attack, 0), 1);
}
