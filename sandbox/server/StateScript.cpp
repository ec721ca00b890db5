// States that last a while. Only the client acts on them: the stand-in's blows stay as they are.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kBegins = 2,
    kEnds = 3,
};

// Rows of tb_buff_infection
enum State : int32_t
{
    kVigour = 8101,
    kStunned = 8105,
    kRooted = 8106,
    kSilenced = 8107,
    kHidden = 8108,
    kWildShape = 8109,
};

template <State Which>
void Grant(Visit& visit)
{
    constexpr int32_t kSeconds = Which == kStunned ? 4 : 10;
    GrantState(visit, Which, kSeconds);
}

// The client asks to be rid of one.
void OnState(Visit& visit, Fields& in)
{
    if (in.U8() != kEnds)
        return Unscripted(visit, in);
    visit.Send(Body(kTimedState).U8(kEnds).I32(in.I32()));
}

}  // namespace

void GrantState(Visit& visit, int32_t state, int32_t seconds)
{
    // Of level 1, and not stacked.
    visit.Send(Body(kTimedState).U8(kBegins).I32(state).U8(1).I32(seconds).U8(1));
    visit.AfterWherever(seconds,
                        [state](Visit& later) { later.Send(Body(kTimedState).U8(kEnds).I32(state)); });
}

void GrantVigour(Visit& visit, double seconds)
{
    GrantState(visit, kVigour, static_cast<int32_t>(seconds));
}

void Stun(Visit& visit)
{
    Grant<kStunned>(visit);
}

Script StateScript()
{
    return {.answers = {{kTimedState, OnState}},
            .pushes = {{"stun", Stun},
                       {"root", Grant<kRooted>},
                       {"silence", Grant<kSilenced>},
                       {"hide", Grant<kHidden>},
                       {"shape", Grant<kWildShape>}}};
}

}  // namespace stand_in
