#pragma once

#include "data/BuffEntry.h"
#include "tests/support/TestClient.h"
#include "world/characters/Appearance.h"

class CHumanEntity;
class CPet;
class CPlayer;

// A TestClient in the main game, without a server: the valley, the world's managers, the UI handler and
// the local player, all reached through their globals.
//
//     TestWorld world;
//     CHumanEntity& wolf = world.AddNpc(20001, 2101, world.Near(3, 0));
//     g_pLifeEntityMgr->SelectTarget(20001);
//     world.RunFor(1);
//     EXPECT_THAT(world.TakeRequests(), ElementsAre("CF214E"));
class TestWorld : public TestClient
{
public:
    static constexpr int kZoneId = 2;
    static constexpr int kMySid = 7;
    static constexpr int kMyPetSid = 2507;
    static constexpr uint8_t kClass = 53;
    static constexpr int kEnemyCamp = 1000;
    static constexpr float kWalkSpeed = 4;
    static constexpr float kRunSpeed = 8;

    explicit TestWorld(Screen screen = Screen::Counting);
    ~TestWorld();

    // A point on the ground, this far from where the local player starts.
    static Vector3 Near(float east, float north);

    // Records of living characters at level 10 that stand still.
    static AppearInfo NpcRecord(int sid, int tid, const Vector3& position, int camp = kEnemyCamp);
    static PlayerAppearInfo PlayerRecord(int sid, const Vector3& position, uint8_t classCode = kClass);
    // These bring them into view, faded in already.
    CHumanEntity& AddNpc(int sid, int tid, const Vector3& position, int camp = kEnemyCamp);
    CPet& AddPet(int sid, int tid, const Vector3& position, int camp = kNoCamp);
    CPlayer& AddPlayer(int sid, const Vector3& position, uint8_t classCode = kClass);

    // Money on the ground, for anybody.
    static void DropCoins(uint16_t dropId, const Vector3& position);

    // An entry whose row is made up, and has nothing but the kind and a name.
    static BuffEntry Buff(BuffKind kind);

    // Hands the packet handler a body, written as for Hex, and runs a frame.
    void Receive(std::string_view hex);
    // The bodies sent since the last call, as by ToHex and without the keep-alives. Given the start of a
    // body, it leaves out the others.
    std::vector<std::string> TakeRequests(std::string_view start = {});

private:
    std::vector<std::string> m_requests;
};
