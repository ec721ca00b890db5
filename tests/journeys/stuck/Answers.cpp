#include "tests/journeys/stuck/Answers.h"

#include "sandbox/server/Handlers.h"
#include "sandbox/server/Records.h"

#include <algorithm>
#include <utility>

namespace never_stuck
{
namespace
{
using stand_in::Body;
using stand_in::Bytes;
using stand_in::ByteSpan;
using stand_in::Fields;
using stand_in::Session;

constexpr double kLateSeconds = 4;
constexpr uint16_t kUnknownReason = 64'999;
constexpr uint8_t kAnySub = 0;

// A refusal is the command, its sub-command and the reason, unless a row says something else.
struct Refusal
{
    uint8_t command;
    uint8_t request = kAnySub;
    Body (*reply)(uint16_t reason) = nullptr;
};

template <uint8_t Command, uint8_t Sub>
Body With(uint16_t reason)
{
    return Body(Command).U8(Sub).U16(reason);
}

template <uint8_t Command>
Body Without(uint16_t reason)
{
    return Body(Command).U16(reason);
}

Body ClosedPortal(uint16_t)
{
    constexpr uint32_t kPortalClosed = 1;
    return Body(stand_in::kPortal).U32(kPortalClosed);
}

// The answer about a look has no use for a result.
Body NoLook(uint16_t reason)
{
    constexpr uint8_t kLook = 17, kWhich = 0, kHow = 0;
    return Body(stand_in::kItem).U8(kLook).U16(reason).U8(kWhich).U8(kHow);
}

// The first row that fits counts. What has no row cannot be refused.
constexpr Refusal kRefusals[] = {
    {stand_in::kPortal, kAnySub, ClosedPortal},
    {stand_in::kSkill, kAnySub, Without<stand_in::kSkill>},
    {stand_in::kFallen, kAnySub, Without<stand_in::kRevived>},
    {stand_in::kItem, 17, NoLook},
    {stand_in::kItem},
    {stand_in::kCrafting},
    {stand_in::kNpcShop},
    {stand_in::kNpc, 48},  // the price of a revival
    {stand_in::kCashShop},
    {stand_in::kItemLock},
    {stand_in::kBasket, 1},
    {stand_in::kBasket, 3},
    {stand_in::kSkillBook},
    {stand_in::kTechniques, 2},
    {stand_in::kTechniques, 3},
    {stand_in::kTechniques, 4},
    {stand_in::kPetButtons},
    {stand_in::kPetRename},
    {stand_in::kRename},
    {stand_in::kHouse},
    {stand_in::kOtherItems},
    {stand_in::kInitiation, 1},
    {stand_in::kInitiation, 2},
    {stand_in::kBoardGame},
    {stand_in::kDice},
    {stand_in::kAuction},
    {stand_in::kMail},
    {stand_in::kFriends, 3},
    {stand_in::kExchange, 1, With<stand_in::kExchange, 2>},
    {stand_in::kStall, 1},
    {stand_in::kStall, 3},
    {stand_in::kStall, 4, With<stand_in::kStall, 6>},
    {stand_in::kStall, 9},
    {stand_in::kParty, 1, With<stand_in::kParty, 2>},
    {stand_in::kMasterGroup, kAnySub, With<stand_in::kMasterGroup, 255>},
    {stand_in::kGuild, 1},
    {stand_in::kGuild, 15},
    {stand_in::kGuild, 16},
    {stand_in::kGuild, 19},
    {stand_in::kGuild, 27},
    {stand_in::kGuild, kAnySub, With<stand_in::kGuild, 32>},
};

std::optional<Body> Refuse(ByteSpan request, uint16_t reason)
{
    const uint8_t command = request[0];
    const uint8_t sub = request.size() > 1 ? request[1] : uint8_t{0};
    const auto* const row = std::ranges::find_if(kRefusals, [&](const Refusal& refusal) {
        return refusal.command == command && (refusal.request == kAnySub || refusal.request == sub);
    });
    if (row == std::end(kRefusals))
        return std::nullopt;
    return row->reply ? row->reply(reason) : Body(command).U8(sub).U16(reason);
}

// What keeps the connection, the ways in, and what only tells the server where everybody is.
constexpr uint8_t kAlwaysDone[] = {stand_in::kKeepAlive,  stand_in::kPing,     stand_in::kEnterWorld,
                                   stand_in::kLogin,      stand_in::kGreeting, stand_in::kPlaced,
                                   stand_in::kMyPosition, stand_in::kLeap,     stand_in::kCell,
                                   stand_in::kTarget,     stand_in::kPetMove,  stand_in::kPetCell};
// Nobody can go on without an answer to these, and no server stays silent for good.
constexpr uint8_t kNeverForgotten[] = {stand_in::kPortal, stand_in::kEnterZone, stand_in::kLeave};

bool Lists(std::span<const uint8_t> commands, uint8_t command)
{
    return std::ranges::count(commands, command) > 0;
}
}  // namespace

std::string_view NameOf(Manner manner)
{
    constexpr std::string_view kNames[] = {
        "", "refused", "refused for an unknown reason", "answered late", "answered twice", "never answered"};
    return kNames[static_cast<size_t>(manner)];
}

Answers::Answers(stand_in::Server& server) : m_server(server)
{
    for (int command = 0; command <= UINT8_MAX; ++command)
        if (const auto number = static_cast<uint8_t>(command); !Lists(kAlwaysDone, number))
            server.Script(number, [this, number](stand_in::Server&, Session& session, Fields& in) {
                const ByteSpan rest = in.TakeRest();
                Bytes body{number};
                body.insert(body.end(), rest.begin(), rest.end());
                OnRequest(session, std::move(body));
            });
}

void Answers::GiveOwed()
{
    for (const Bytes& body : std::exchange(m_owed, {}))
        Serve(m_server.Current(), body);
}

void Answers::OnRequest(Session& session, Bytes body)
{
    // Among the ways into the world there is one journey, which a click on the map asks for.
    constexpr uint8_t kJourney = 185;
    if (body[0] == stand_in::kCharacter && body[1] != kJourney)
        return Serve(session, body);
    switch (manner)
    {
    case Manner::Done: return Serve(session, body);
    case Manner::Refused:
    case Manner::Unknown:
        if (const auto refusal = Refuse(body, manner == Manner::Refused ? stand_in::kBusy : kUnknownReason))
            return session.Send(*refusal);
        return Serve(session, body);
    case Manner::Late:
        // A server forgets what was asked in the zone before.
        return m_server.After(kLateSeconds, session, [this, &session, number = session.sceneNumber, body] {
            if (number == session.sceneNumber)
                Serve(session, body);
        });
    case Manner::Twice:
        session.stutters = true;
        Serve(session, body);
        session.stutters = false;
        return;
    case Manner::Never:
        if (Lists(kNeverForgotten, body[0]))
            m_owed.push_back(std::move(body));
        return;
    }
}

// After an answer that was late or lost, a request can be about something that is no longer so.
void Answers::Serve(Session& session, ByteSpan body)
{
    Fields in(body);
    const stand_in::Handler handler = FindHandler(session.GetRole(), in.U8());
    if (!handler)
        return m_server.Note(in.Name() + " is not known");
    try
    {
        handler(m_server, session, in);
    }
    catch (const stand_in::Fault& fault)
    {
        m_server.Note(in.Name() + ": " + fault.what());
    }
}

}  // namespace never_stuck
