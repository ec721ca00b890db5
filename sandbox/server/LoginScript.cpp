// The log-in server: the sample account, a list with a server of every sort, and the way to the game server.

#include "sandbox/server/Handlers.h"
#include "sandbox/server/SampleAccount.h"

#include <cryptopp/filters.h>
#include <cryptopp/hex.h>
#include <cryptopp/sha.h>
#include <fmt/format.h>

namespace stand_in
{
namespace
{

// Takes a client from greeting to log-in, server list and choice of a server. OnGreeting sets
// session.greeted and LogIn sets session.account; OnLogin tests both before it passes a request
// on, so the steps cannot be skipped. The list comes from the constant kGroups, and a choice is
// looked up there by group key and server id. Every choice that is accepted leads to the same game
// server.
enum Sub : uint8_t
{
    kLogIn = 0,
    kLogInReply = 1,
    kListServers = 2,
    kServerList = 3,
    kSelectServer = 4,
    kSelectReply = 5,
};

constexpr uint8_t kRefused = 0;
constexpr uint8_t kAccepted = 1;

// Serves both as the capacity shown in the list and as the limit at which SelectServer turns
// people away.
constexpr uint16_t kCapacity = 1000;
constexpr uint16_t kPlayerKillingKind = 5;

// The defaults describe an ordinary open server, so most rows below need just id, name and users.
struct ListedServer
{
    uint16_t id;
    std::string_view name;
    uint16_t users;
    uint16_t kind = 0;
    bool open = true;
};

struct Group
{
    std::string_view name;
    std::vector<ListedServer> servers;
};

// A group's key is its place here. The ids have gaps, so that a row's number will not do for one.
const std::vector<Group> kGroups = {
    {"East",
     {{1, "Plum Blossom", 140},
      {2, "Willow Bank", 520},
      {4, "Red Cliffs", 830, kPlayerKillingKind},
      {5, "Jade Gate", kCapacity},
      {8, "Old Harbour", 0, 0, false}}},
    {"West", {{11, "Singing Sands", 90}, {12, "Snow Pass", 380, kPlayerKillingKind}}},
};

std::string DigestOf(std::string_view password)
{
    using namespace CryptoPP;
    SHA256 hash;
    std::string digest;
    // The true makes the source push everything through at once, so digest is complete when the
    // constructor returns. Each stage owns the next, which is why nothing is deleted here. The
    // hash is held by reference and must outlive the pipeline. HexEncoder writes capital letters
    // by default, and LogIn compares exactly, so a client's digest needs them too.
    const StringSource pipeline(std::string(password), true,
                                new HashFilter(hash, new HexEncoder(new StringSink(digest))));
    return digest;
}

void LogIn(Server& server, Session& session, Fields& in)
{
    const std::string account = in.Text();
    const std::string proof = in.Text();
    // Read for its range alone; the value has no further effect.
    if (in.U16() > 1)
        throw Fault("the launcher's flag is neither 0 nor 1");

    Body reply = Body(kLogin).U8(kLogInReply);
    // The proof may be the password's digest or the log-in key. That key is handed out in the
    // accepted reply, so a client can use it the next time.
    if (account != sample::kAccount || (proof != DigestOf(sample::kPassword) && proof != sample::kLoginKey))
    {
        session.Send(reply.U8(kRefused).Text("The account or the password is wrong."));
        return;
    }

    // Set on success alone, as OnLogin takes a non-empty account to mean that the log-in is done.
    session.account = account;
    session.Send(
        reply.U8(kAccepted).Text(sample::kLoginKey).Text(sample::kWebKey).Text(sample::kSessionKey).U8(0));
    server.Note(account + " has logged in");
}

void ListServers(Server& server, Session& session)
{
    Body reply = Body(kLogin).U8(kServerList).U16(kGroups.size());
    for (size_t key = 0; key < kGroups.size(); ++key)
    {
        const Group& group = kGroups[key];
        // Each group sends a number counted from 1 and a key counted from 0, so the first goes out
        // as 1 and 0. The client's choice comes back with the key.
        reply.U16(key + 1).U16(key).Text(group.name).U16(group.servers.size());
        for (const ListedServer& listed : group.servers)
            reply.U16(listed.id)
                .Text(listed.name)
                .U16(listed.users)
                .U16(kCapacity)
                .U16(0)
                .U16(listed.kind)
                .U16(listed.open);
    }
    session.Send(reply);
    server.Note(session.account + " sees the server list");
}

// Returns a reference into kGroups, which lives as long as the program. An unknown group and an
// unknown id end in the same fault: group 0 has a server 4 but no 3.
const ListedServer& FindServer(uint16_t groupKey, uint16_t id)
{
    if (groupKey < kGroups.size())
        for (const ListedServer& listed : kGroups[groupKey].servers)
            if (listed.id == id)
                return listed;
    throw Fault(fmt::format("group {} has no server {}", groupKey, id));
}

void SelectServer(Server& server, Session& session, Fields& in)
{
    // Read in a statement of its own, because the order in which a call's arguments are evaluated
    // is not fixed.
    const uint16_t groupKey = in.U16();
    const ListedServer& chosen = FindServer(groupKey, in.U16());

    Body reply = Body(kLogin).U8(kSelectReply);
    // Being exactly full counts as full: Jade Gate with 1000 of 1000 is refused, as is Old
    // Harbour, which is closed.
    if (!chosen.open || chosen.users >= kCapacity)
        reply.U8(kRefused).Text(fmt::format("{} cannot take anyone at the moment.", chosen.name));
    else
        reply.U8(kAccepted).Text(Server::kAddress).U32(server.Port(Role::Game));
    session.Send(reply);
}

}  // namespace

void OnGreeting(Server& server, Session& session, Fields&)
{
    session.greeted = true;
    server.Note("a client has greeted the log-in server");
}

void OnLogin(Server& server, Session& session, Fields& in)
{
    const uint8_t sub = in.U8();
    if (!session.greeted)
        throw Fault("it comes before the greeting");
    // Logging in again is allowed; the other requests need an account.
    if (sub != kLogIn && session.account.empty())
        throw Fault("it comes before the log-in");

    switch (sub)
    {
    case kLogIn: LogIn(server, session, in); break;
    case kListServers: ListServers(server, session); break;
    case kSelectServer: SelectServer(server, session, in); break;
    default: throw Fault("no script knows it");
    }
}

}  // namespace stand_in
