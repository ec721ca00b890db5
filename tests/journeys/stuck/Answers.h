#pragma once

#include "sandbox/server/Server.h"

#include <vector>

namespace never_stuck
{

// How a server takes what the player asks of it.
enum class Manner
{
    Done,
    Refused,  // for a reason that the client's table of messages has
    Unknown,  // for one that it lacks
    Late,
    Twice,
    Never,
};
inline constexpr Manner kManners[] = {Manner::Done, Manner::Refused, Manner::Unknown,
                                      Manner::Late, Manner::Twice,   Manner::Never};
std::string_view NameOf(Manner manner);

// Stands between the client and the scripts of the stand-in, and answers in the manner that is set. Whatever
// only informs the server always reaches the scripts.
class Answers
{
public:
    explicit Answers(stand_in::Server& server);

    Manner manner = Manner::Done;

    // Answers what a server must answer some day: who waits at a gate is let through.
    void GiveOwed();

private:
    void OnRequest(stand_in::Session& session, stand_in::Bytes body);
    void Serve(stand_in::Session& session, stand_in::ByteSpan body);

    stand_in::Server& m_server;
    std::vector<stand_in::Bytes> m_owed;
};

}  // namespace never_stuck
