// The charms of a character, of which one works at a time, and the places that an item takes it to.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// Switches a character's charm, turns teleporting on or off at the client, and spends an item to
// go to a zone. CharmScript ties these to the client's commands and to a named push, and sets
// ShowCharms for the arrival.
constexpr size_t kTextSize = 20;

void SwitchCharm(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    const uint8_t kind = in.U8();
    // A kind that the character does not have is refused before charm is touched.
    if (std::ranges::count(visit.character.charms, kind) == 0)
        return visit.Send(Body(kPremiumDraw).U8(sub).U16(kEmpty));
    visit.character.charm = kind;
    visit.Send(OwnStatus(visit.character));
}

void SetTeleporting(Visit& visit, bool on)
{
    visit.Send(Body(kPremiumState).U8(on).Unknown(9));
}

void GoToSavePoint(Visit& visit, Fields& in)
{
    // Read only to reach the slot behind it, which alone decides what is taken.
    in.I32();  // the item's id
    const uint16_t slot = in.U16();
    const uint8_t zone = in.U8();
    Take(visit, slot);
    GoToZone(visit, zone);
}

}  // namespace

void ShowCharms(Visit& visit)
{
    if (visit.character.charms.empty())
        return;
    Body body = Body(kPremiumDraw).U8(0).U8(static_cast<uint8_t>(visit.character.charms.size()));
    for (const uint8_t kind : visit.character.charms)
        body.Unknown(1).U8(kind).Unknown(kTextSize).FixedText("until midnight", kTextSize);
    visit.Send(body);
}

Script CharmScript()
{
    return {.answers = {{kPremiumDraw, SwitchCharm},
                        {kPremiumState, [](Visit& visit, Fields&) { SetTeleporting(visit, false); }},
                        {kSavePoint, GoToSavePoint}},
            .pushes = {{"teleporting", [](Visit& visit) { SetTeleporting(visit, true); }}},
            .arrive = ShowCharms};
}

}  // namespace stand_in
