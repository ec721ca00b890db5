/*
 * Times whole frames of the client while the sandbox server keeps sending it packets about a
 * crowd. Fair admits the visitors one by one, then plays 120 frames to settle. After that each
 * round calls SendPackets with the timer paused and PlayFrame with it running, in that order, so
 * that the frame has packets to work through. At the end IsInFullSwing checks that the crowd was
 * really there to be drawn. One benchmark has 300 players on the counting screen, the other 50 on
 * the real one.
 */
#include "base/Random.h"
#include "bench/Figure.h"
#include "engine/core/Device.h"
#include "engine/fx/FXRef.h"
#include "engine/fx/J8FXManager.h"
#include "platform/gfx/Device.h"
#include "procedures/GameProc.h"
#include "sandbox/server/Handlers.h"
#include "sandbox/server/RecordFields.h"
#include "sandbox/server/Records.h"
#include "tests/support/Crowd.h"
#include "tests/support/PlayingClient.h"
#include "world/GameEng.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"

#include <benchmark/benchmark.h>

namespace
{
using stand_in::Body;
using stand_in::Place;

constexpr Size kScreen{1024, 768};
constexpr uint16_t kFirstSid = 1001;
constexpr float kStrollSpeed = 2;

// A hundred packets a frame.
constexpr int kMovesPerFrame = 85;
constexpr int kVitalsPerFrame = 14;
constexpr int kChatLinesPerFrame = 1;
constexpr size_t kTalkerCount = 5;

constexpr size_t kEffectCount = 50;
// A hit, a ring, a flame, lightning, a new level, petals, an aura, frost, a ward and venom.
constexpr int32_t kEffects[] = {501, 502, 503, 504, 505, 506, 540, 545, 546, 547};

// Before the camera, and near enough for a plate.
Place PlaceInView()
{
    // Without its height, the direction stays level however the camera is tilted.
    const Vector3 ahead = CGameProc::s_pEng->GetCamera().GetDirection().Flat().Normalized();
    const Vector3 aside = ahead.Cross({0, 1, 0});
    const float depth = Random::Unit() * 16 + 1;
    // The strip widens with the distance, as the view does: half of it is 3.3 at a depth of 1 and
    // 8.7 at 17.
    const float halfWidth = 3 + depth / 3;
    const Vector3 point =
        g_pMyPlayer->GetPosition() + ahead * depth + aside * (halfWidth * (2 * Random::Unit() - 1));
    return {point.x, point.z};
}

// The whole client in the valley, with a crowd of which its server never stops telling.
class Fair
{
public:
    // Needs at least five players, because ReportChat picks among the first kTalkerCount of them.
    Fair(TestClient::Screen screen, size_t playerCount) : m_client(screen, kScreen)
    {
        for (size_t i = 0; i < playerCount; ++i)
            Admit(static_cast<uint16_t>(kFirstSid + i));
        g_pLifeEntityMgr->SelectTarget(kFirstSid);

        // Until everybody has faded in, and the chat window is full.
        for (int frame = 0; frame < 120; ++frame)
        {
            SendPackets();
            PlayFrame();
        }
    }

    // The server's share of a frame.
    void SendPackets()
    {
        // m_moves carries on from frame to frame, so all take turns: with 300 visitors each is
        // told of about every 3.5 frames, with 50 once or twice in each.
        for (int i = 0; i < kMovesPerFrame; ++i)
            ReportMove(m_visitors[m_moves++ % m_visitors.size()]);
        for (int i = 0; i < kVitalsPerFrame; ++i)
            ReportVitals(AnyOfFirst(m_visitors.size()));
        for (int i = 0; i < kChatLinesPerFrame; ++i)
            ReportChat(AnyOfFirst(kTalkerCount));
        m_client.server.Poll(GetElapsedTime().Seconds());
    }

    void PlayFrame()
    {
        for (size_t i = 0; i < kEffectCount; ++i)
        {
            // An effect that still plays keeps its slot; an empty slot starts the same kind again,
            // slot 13 taking 13 % 10 = 3, which is 504.
            if (m_effects[i])
                continue;
            const Place place = PlaceInView();
            m_effects[i] =
                g_pFXManager->TriggerFX(kEffects[i % std::size(kEffects)], OnGround({place.x, 0, place.z}));
        }
        // Reset for each frame, so the counters read after the loop are those of the last frame
        // alone.
        g_pD3DDevice->ResetStats();
        m_client.Frames();
        g_pD3DDevice->Finish();
    }

    // Whether the last frame showed what it is timed for, and the client understood every packet.
    bool IsInFullSwing()
    {
        // A visitor must be known, moving, fully opaque and not culled; a single one that is not
        // fails the whole check.
        const auto isWalkingInView = [](const Visitor& visitor) {
            CPlayer* player = g_pLifeEntityMgr->FindPlayer(visitor.sid);
            return player && player->IsOnTheMove() && player->GetAlpha() == 1 &&
                   player->Model().GetLevel() != CJ8Chr::kCulled;
        };
        return std::ranges::all_of(m_visitors, isWalkingInView) && !m_client.Log().Contains("senseless");
    }

private:
    struct Visitor
    {
        uint16_t sid;
        std::string name;
        stand_in::Figure figure;
    };

    void Admit(uint16_t sid)
    {
        const Visitor& visitor = m_visitors.emplace_back(
            Visitor{sid,
                    fmt::format("Guest{}", sid),
                    {stand_in::Figure::Kind::Player, CrowdClass(sid), PlaceInView(), 10}});
        // The name goes into this copy alone; the figure in m_visitors stays without it.
        stand_in::Figure named = visitor.figure;
        named.name = visitor.name;
        m_client.server.Send(Appearance(sid, named, stand_in::Scene::kValley));

        // The client takes a frame for the body, and another for the sword that it came with.
        m_client.Frames(2);
        if (CPlayer* player = g_pLifeEntityMgr->FindPlayer(sid))
            Dress(*player);
    }

    const Visitor& AnyOfFirst(size_t count) const
    {
        return m_visitors[static_cast<size_t>(Random::Below(static_cast<int>(count)))];
    }

    void ReportMove(Visitor& visitor)
    {
        stand_in::Walk& walk = visitor.figure.walk;
        const double now = GetElapsedTime().Seconds();
        // Starts the walk anew from where the visitor is now. With less than 2 units to go, a
        // second's stroll, a new goal is drawn until one is far enough, so that the crowd keeps
        // walking.
        walk = {walk.At(now), walk.to, kStrollSpeed, now};
        while (walk.from.DistanceTo(walk.to) < kStrollSpeed)
            walk.to = PlaceInView();
        m_client.server.Send(Movement(visitor.sid, visitor.figure));
    }

    void ReportVitals(const Visitor& visitor)
    {
        // From 1 up to the maximum, so nobody is reported with no health left.
        const int32_t hp = 1 + Random::Below(visitor.figure.MaxHp());
        m_client.server.Send(
            stand_in::Hit(visitor.sid, visitor.sid, hp, 0, 0).Put(stand_in::PlayersGauges{}));
    }

    void ReportChat(const Visitor& visitor)
    {
        constexpr uint8_t kSpoken = 1;
        // From 2 to 99, so the plural is right.
        const std::string text = fmt::format("Selling {} wolf pelts", 2 + Random::Below(98));
        Body body = Body(stand_in::kChat).U8(kSpoken).U16(visitor.sid).Text(visitor.name);
        m_client.server.Send(
            body.U16(static_cast<uint16_t>(text.size())).Append(Bytes(text.begin(), text.end())));
    }

    // Declared first and so destroyed last: the references in m_effects go before the client does.
    PlayingClient m_client;
    std::vector<Visitor> m_visitors;
    std::array<FXRef, kEffectCount> m_effects;
    size_t m_moves = 0;
};

// From reading the socket to the finished picture.
void PlayAtFair(benchmark::State& state, TestClient::Screen screen, size_t playerCount)
{
    Fair fair(screen, playerCount);
    for (auto _ : state)
    {
        state.PauseTiming();
        fair.SendPackets();
        state.ResumeTiming();
        fair.PlayFrame();
    }

    if (!fair.IsInFullSwing())
        state.SkipWithError("the crowd is not walking in view");
    state.counters["draws"] = static_cast<double>(g_pD3DDevice->Stats().draws);
    state.counters["driverDraws"] = static_cast<double>(g_pD3DDevice->Stats().driverDraws);
    state.counters["triangles"] = static_cast<double>(g_pD3DDevice->Stats().primitives);
}

// A fixed count, because setting the scene takes longer than timing it.
BENCHMARK_CAPTURE(PlayAtFair, counted, TestClient::Screen::Counting, 300)
    ->Name("Game/Frame")
    ->Iterations(300);
BENCHMARK_CAPTURE(PlayAtFair, drawn, TestClient::Screen::Real, 50)
    ->Name("Game/Frame/Drawn")
    ->Iterations(150)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

const Figure kFrame = Figure::AtMostTimes("Game/Frame", 2.1, "Character/Frame/Floor");
// Filling the screen three times in bare OpenGL is the yardstick here, so this figure is judged
// only if Device/Fill/Floor ran too.
const Figure kDrawnFrame = Figure::AtMostTimes("Game/Frame/Drawn", 7, "Device/Fill/Floor");
}  // namespace
