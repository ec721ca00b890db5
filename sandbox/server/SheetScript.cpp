// Points for the stats, and initiations. Sora takes part in any, on either side, and asks no price.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kInvite = 1,
    kAnswer = 2,
    // Shares its number with kAnswer: both go out as 2 and kDone, but the reply to an answer has a
    // sheet behind it.
    kStarted = 2,
    kCancel = 4,
    kConfirm = 5,
    kOver = 6,
    kPrice = 7,
};

constexpr double kSoraThinks = 2;  // seconds

Character Sora()
{
    return {.name = "Sora",
            .classCode = 54,
            .level = 12,
            .items = {{2, {sample_item::kJerkin}},
                      {Character::kWeaponSlot, {sample_item::kSword}},
                      {Character::kFirstBagSlot, {sample_item::kPotion, 7}}}};
}

void SpendPoints(Visit& visit, Fields& in)
{
    const uint8_t stat = in.U8();
    const uint16_t points = in.U16();
    Character& me = visit.character;
    // Three neighbouring stats draw on one pool: stat 4 uses statPoints[1]. The range check stands
    // first so that a stat out of range never indexes a pool.
    if (stat >= me.raisedStats.size() || points > me.statPoints[stat / 3])
        throw Fault("there are not that many points");
    // Read before the points move, so ShowGrowth gets the state from before the change.
    const bool isDead = visit.IsDead();
    me.statPoints[stat / 3] = static_cast<uint16_t>(me.statPoints[stat / 3] - points);
    me.raisedStats[stat] = static_cast<uint16_t>(me.raisedStats[stat] + points);
    ShowGrowth(visit, isDead);
}

void SoraConfirms(Visit& visit)
{
    visit.Send(Body(kInitiation).U8(kConfirm).U16(Scene::kSora));
}

// The client's invitation is answered at once, and Sora's confirmation follows two seconds later.
// The client's own kConfirm then gets its confirmation back and, right behind it, kOver.
void OnInitiation(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    Body reply = Body(kInitiation).U8(sub);
    switch (sub)
    {
    case kInvite:
        // Read although unused, because Dispatch faults a request with bytes left over.
        in.U16();  // whom: only Sora is near enough
        visit.Send(Body(kInitiation).U8(kStarted).U16(kDone));
        return visit.After(kSoraThinks, SoraConfirms);
    case kAnswer:
        // Zero declines and gets no reply, but the id behind it must be read either way.
        if (in.U8() != 0)
            visit.Send(PutSheet(reply.U16(kDone), Sora()));
        in.U16();  // who has asked
        return;
    case kCancel: return visit.Send(reply.U16(kDone));
    case kConfirm:
        visit.Send(reply.U16(visit.Sid()));
        return visit.Send(Body(kInitiation).U8(kOver).U16(kDone));
    case kPrice: return visit.Send(reply.I64(in.I64()));
    default: return Unscripted(visit, in);
    }
}

// Here Sora asks first; the client's reply comes back as kAnswer.
void Invite(Visit& visit)
{
    visit.Send(Body(kInitiation).U8(kInvite).U16(kDone).U16(Scene::kSora));
}

}  // namespace

Script SheetScript()
{
    return {.answers = {{kStatPoints, SpendPoints}, {kInitiation, OnInitiation}},
            .invitations = {{"initiation", Invite}}};
}

}  // namespace stand_in
