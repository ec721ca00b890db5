// What a game server may say to a client that stands in the world: bodies, each after its u16 length. An
// empty one lets a frame pass.

#include "base/ByteReader.h"
#include "net/GameSocket.h"
#include "packets/PacketHandler.h"
#include "tests/support/TestWorld.h"
#include "world/LifeEntityMgr.h"

namespace
{

constexpr int kOtherPlayerSid = 8;
constexpr int kWolfSid = 20001;
constexpr int kWolf = 2101;

// This leaves the world, or connects to an address among the bytes.
bool EndsSession(ByteSpan body)
{
    return Command{body.front()} == Command::Session;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    // Made whole only after the start, so that it ends before the statics that the start has made.
    static std::unique_ptr<TestWorld> world = std::make_unique<TestWorld>();
    if (!world->IsRunning() || !world->SystemMessages().empty() || g_bDisconnected)
    {
        world.reset();
        g_bDisconnected = false;
        world = std::make_unique<TestWorld>();
    }

    g_pLifeEntityMgr->Clear();
    if (!g_pLifeEntityMgr->Find(kOtherPlayerSid))
        world->AddPlayer(kOtherPlayerSid, TestWorld::Near(2, 0));
    if (!g_pLifeEntityMgr->Find(kWolfSid))
        world->AddNpc(kWolfSid, kWolf, TestWorld::Near(0, 2));

    ByteReader in({data, size});
    while (!in.AtEnd() && world->IsRunning())
    {
        const size_t length = in.U16();
        const ByteSpan bytes = in.Take(std::min(length, in.Remaining()));
        ByteReader body(bytes);
        if (bytes.empty())
            world->Frames();
        else if (!EndsSession(bytes))
            g_pPacketHandler->ProcessPacket(body);
    }

    if (world->IsRunning())
        world->Frames();
    world->TakeRequests();
    world->Log().Clear();
    return 0;
}
