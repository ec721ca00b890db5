/*
 * Measures how fast a stream of small packets gets through the socket and the packet pump. Each
 * iteration hands the whole backlog to the socket, then lets a procedure that only counts take the
 * packets out. Two backlog sizes show whether the rate falls as the backlog grows.
 */
#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "bench/Figure.h"
#include "net/GameSocket.h"
#include "procedures/GameProc.h"

#include <benchmark/benchmark.h>

namespace
{
struct CountingProcedure : CGameProc
{
    void Init() override {}
    void Release() override {}
    bool ProcessPacket(ByteReader& packet) override
    {
        packets += packet.U8();
        return true;
    }

    int64_t packets = 0;
};

void Receive(benchmark::State& state, size_t backlogBytes)
{
    ByteWriter backlog;
    // 26 bytes a packet; the length of 20 counts the 1 and the 19 zeros.
    while (backlog.Size() < backlogBytes)
        backlog.U16(0x55AA).U16(20).U8(1).Zeros(19).U16(0xAA55);

    CountingProcedure procedure;
    CGameProc::s_pSocket = std::make_unique<CGameSocket>();
    for (auto _ : state)
    {
        CGameProc::s_pSocket->Receive(backlog.Data());
        procedure.PumpPackets();
    }
    CGameProc::s_pSocket.reset();
    state.SetItemsProcessed(procedure.packets);
}

BENCHMARK_CAPTURE(Receive, small, 16 * 1024)->Name("Net/Receive/16K");
BENCHMARK_CAPTURE(Receive, large, 1024 * 1024)->Name("Net/Receive/1M");
const Figure kSmall = Figure::RateAtLeast("Net/Receive/16K", 5e6);
const Figure kLarge = Figure::RateAtLeast("Net/Receive/1M", 5e6);
const Figure kScaling = Figure::RateAtLeastTimes("Net/Receive/1M", 0.67, "Net/Receive/16K");
}  // namespace
